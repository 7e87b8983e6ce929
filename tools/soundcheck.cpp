/*
 * Checks the length, loudness, peak, offset and edges of the game's sounds and exits with 1 when
 * one of them has a fault. The paths come from the data tables and the sound book; a file is
 * decoded when there is one, otherwise the clip is made by code. Threads then measure the clips,
 * each writing into a Sound of its own. Only when all have finished are the sounds sorted by
 * family and loudness, and compare relies on that order to find the middle of each family.
 */
#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <numbers>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include "core/datatable.h"
#include "engine/sound/soundbook.h"
#include "host/files.h"
#include "view/sound.h"

// Measures all sounds as ears and small speakers take them, and names those that stand out of their family.
namespace {

using engine::sound::Clip;
using engine::sound::Stereo;

struct Sound {
  std::string path;
  std::string family;
  double seconds = 0;
  double loudness = -100;  // of its loudest moment, in LUFS
  double lost = 0;         // decibels of that which a small speaker does not play
  double peak = 0;         // 1 is the highest that there is
  std::vector<std::string> faults;

  void expect(bool fine, const std::string& fault) {
    if (!fine) faults.push_back(fault);
  }
};

constexpr double moment = 0.4;  // seconds

// A set, since several rows may name the same path, which is then measured once.
std::set<std::string> everyPath() {
  std::set<std::string> paths{"sound/adventure.mp3"};
  for (const qv::DataRow* row : qv::getDataTable("Sound")->rows())
    paths.insert(qv::getSoundPath(row->text("Name")));
  for (const qv::DataRow* unit : qv::getDataTable("Unit")->rows()) {
    for (const qv::ColumnName column : qv::ColumnNames{"Voice atk", "Voice atk2", "Voice atk3", "Voice ult",
                                                       "Voice Move", "Voice Ready", "Voice Upgrade"}) {
      if (const std::string& voice = unit->text(column); !voice.empty()) paths.insert(voice);
    }
  }
  for (const std::string& name : engine::sound::soundNames()) paths.insert(qv::getSoundPath(name));
  return paths;
}

// What the game plays of a file.
Clip readClip(const std::filesystem::path& file) {
  // Opened at the first call and kept for the later ones. The dummy driver needs no sound card; if
  // opening fails, each clip comes back empty and is reported as one that cannot be played.
  static const bool open =
      setenv("SDL_AUDIODRIVER", "dummy", 1) == 0 && SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 &&
      Mix_OpenAudioDevice(engine::sound::sampleRate, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0;
  Clip clip;
  Mix_Chunk* const chunk = open ? Mix_LoadWAV(file.string().c_str()) : nullptr;
  if (!chunk) return clip;
  // The mixer converts what it loads to the format of the device, so these are 16-bit samples,
  // left and right in turn; alen counts bytes.
  const auto* const samples = reinterpret_cast<const int16_t*>(chunk->abuf);
  clip.samples.assign(samples, samples + chunk->alen / sizeof(int16_t));
  Mix_FreeChunk(chunk);
  return clip;
}

// What the speaker of a phone or of a small laptop leaves: less and less below 450 vibrations a second.
void playSmall(std::vector<float>& track) {
  constexpr double turn = 2 * std::numbers::pi * 450 / engine::sound::sampleRate;
  // Two second-order high-pass filters one after the other. With these two values they form a
  // Butterworth filter of fourth order, flat above the turn and falling by about 24 decibels for
  // each octave below it.
  for (const double sharpness : {0.5412, 1.3066}) {
    const double width = std::sin(turn) / (2 * sharpness);
    const double in = (1 + std::cos(turn)) / 2 / (1 + width);
    const double last = 2 * std::cos(turn) / (1 + width);
    const double beforeLast = (width - 1) / (1 + width);
    // What the filter carries over from the last two samples; it starts at zero for each pass, so
    // no track hears the one before.
    double kept = 0;
    double keptLonger = 0;
    for (float& sample : track) {
      const double out = in * sample + kept;
      kept = -2 * in * sample + last * out + keptLonger;
      keptLonger = in * sample + beforeLast * out;
      sample = float(out);
    }
  }
}

void measure(Sound& sound, const Clip& clip) {
  const std::vector<int16_t>& samples = clip.samples;
  // Less than one sample for each side. Without this return, the look at the last two samples
  // below would reach outside the clip.
  if (samples.size() < 2) return sound.expect(false, "cannot be played");
  Stereo heard;
  double sum = 0;
  int widestStep = 0;
  for (size_t i = 0; i < samples.size(); ++i) {
    const float sample = float(samples[i]) / 32768;
    (i % 2 == 0 ? heard.left : heard.right).push_back(sample);
    sum += sample;
    sound.peak = std::max(sound.peak, std::fabs(double(sample)));
    // Two back is the sample before on the same side, as the sides alternate.
    if (i >= 2) widestStep = std::max(widestStep, std::abs(samples[i] - samples[i - 2]));
  }
  sound.seconds = clip.seconds();
  // Has to come before playSmall, which changes the tracks in place; the second measurement below
  // gives the difference.
  sound.loudness = loudness(heard, moment);
  playSmall(heard.left);
  playSmall(heard.right);
  sound.lost = sound.loudness - loudness(heard, moment);

  const bool loops = sound.family == "music";
  // The ends of battles go on under the result.
  const bool goesOn = sound.family == "fanfare" || sound.family == "defeat";
  sound.expect(sound.seconds > (loops ? 35 : 0.05), "is too short");
  sound.expect(sound.seconds < (loops ? 100 : goesOn ? 30 : 3.5), "is too long");
  sound.expect(sound.peak > 0.03, "is all but silent");
  sound.expect(sound.peak < 0.9, "clips");
  sound.expect(std::fabs(sum / double(samples.size())) < 0.001, "has an offset");
  for (const size_t side : {0, 1}) {
    const int first = samples[side];
    const int last = samples[samples.size() - 2 + side];
    if (loops) {
      // The jump from the end to the beginning may be as wide as the widest within the track. From
      // 300 to -200 is 500, which passes if a step of 500 or more occurs elsewhere.
      sound.expect(std::abs(first - last) <= widestStep, "clicks where it begins anew");
    } else {
      // Out of 32768. The end is judged more strictly than the beginning.
      sound.expect(std::abs(first) < 200, "begins with a click");
      sound.expect(std::abs(last) < 20, "ends with a click");
    }
  }
  constexpr double mostLost = 5;
  sound.expect(sound.lost < mostLost, "is too deep for small speakers");
}

std::vector<Sound> measureAll() {
  std::vector<Sound> sounds;
  // Runs parallel to sounds: the maker at an index belongs to the sound at the same index, so each
  // turn of the loop must add one to both.
  std::vector<engine::sound::Maker> makers;
  for (const std::string& path : everyPath()) {
    sounds.push_back({path, engine::sound::familyOf(path)});
    if (const auto file = host::KorvaxGetResourcePath(path)) {
      // Files are decoded here, in one thread, and only the finished clip is handed on; the other
      // makers do their work later in the threads.
      makers.push_back([clip = readClip(*file)] { return clip; });
    } else {
      makers.push_back(engine::sound::makerOf(path));
    }
  }
  std::atomic<size_t> next = 0;
  // The number of cores may be reported as 0 when it is unknown, so at least one thread is made.
  std::vector<std::jthread> hands(std::max(1u, std::thread::hardware_concurrency()));
  for (std::jthread& hand : hands) {
    hand = std::jthread([&] {
      // Each index is handed out once by the atomic counter, so no two threads touch the same
      // Sound and no lock is needed.
      for (size_t i = next++; i < sounds.size(); i = next++)
        measure(sounds[i], makers[i] ? makers[i]() : Clip());
    });
  }
  // Joins the threads; sorting before that would move sounds that are still being measured.
  hands.clear();
  std::sort(sounds.begin(), sounds.end(), [](const Sound& one, const Sound& other) {
    return std::pair(one.family, one.loudness) < std::pair(other.family, other.loudness);
  });
  return sounds;
}

// The sounds of a family are about as loud as the one in its middle.
void compare(std::vector<Sound>& sounds) {
  constexpr double furthest = 2;
  for (auto first = sounds.begin(); first != sounds.end();) {
    const auto end =
        std::find_if(first, sounds.end(), [&](const Sound& sound) { return sound.family != first->family; });
    // The sounds lie from soft to loud, so this is the median, or the louder of the two middle
    // ones. For -20, -18, -17 and -12 it is -17: the first is too soft, the last too loud, and the
    // others pass.
    const double usual = (first + (end - first) / 2)->loudness;
    for (; first != end; ++first) {
      first->expect(!first->family.empty(), "is of no family");
      first->expect(first->loudness < usual + furthest, "is too loud for its family");
      first->expect(first->loudness > usual - furthest, "is too soft for its family");
    }
  }
}

}  // namespace

// Names what stands out, and tells all figures of the families named on the command line.
int main(int count, char** arguments) {
  const std::set<std::string> told(arguments + 1, arguments + count);
  std::vector<Sound> sounds = measureAll();
  compare(sounds);
  size_t outliers = 0;
  for (const Sound& sound : sounds) {
    outliers += !sound.faults.empty();
    // A sound without faults is printed only if its family was named; the counts at the end cover
    // all sounds.
    if (sound.faults.empty() && !told.contains(sound.family)) continue;
    std::printf("%s: %s, %.1f LUFS, %.1f dB less on small speakers, %.2f s, peak %.2f", sound.path.c_str(),
                sound.family.c_str(), sound.loudness, sound.lost, sound.seconds, sound.peak);
    for (const std::string& fault : sound.faults) std::printf("; %s", fault.c_str());
    std::printf("\n");
  }
  std::printf("%zu sounds, %zu outliers\n", sounds.size(), outliers);
  return outliers == 0 ? 0 : 1;
}
