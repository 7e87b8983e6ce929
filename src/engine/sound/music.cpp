/*
 * Reads pieces of music from a list and turns each into a clip that goes round. `readMusic` keeps
 * only the lines without mistakes; `play` hands a piece to a `Player`, which goes through its
 * phrases bar by bar, lays a calm or a driving accompaniment, and puts a tune over phrases with a
 * capital letter. On the way, steps of the scale become keys and beats become seconds. `Band` adds
 * all notes onto two tracks, where whatever rings beyond the end goes on at the beginning.
 */
#include "engine/sound/music.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/canvas.h"
#include "host/listfile.h"
#include "host/spelling.h"

namespace engine::sound {
namespace {

constexpr int beatsABar = 4;

// Semitones above the root. Each scale has seven steps, and the chord digits 1 to 7 and
// `nearestOfChord` count on that.
const std::map<std::string, std::vector<int>>& scales() {
  static const std::map<std::string, std::vector<int>> all{{"major", {0, 2, 4, 5, 7, 9, 11}},
                                                           {"minor", {0, 2, 3, 5, 7, 8, 10}},
                                                           {"dorian", {0, 2, 3, 5, 7, 9, 10}},
                                                           {"lydian", {0, 2, 4, 6, 7, 9, 11}},
                                                           {"phrygian", {0, 1, 3, 5, 7, 8, 10}}};
  return all;
}

// Puts the notes of a piece on two tracks that go round. Notes that come again are made once.
class Band {
 public:
  explicit Band(double seconds) : length(samplesIn(seconds)), sound{Track(length), Track(length)} {}

  // Sides run from -1, left, to 1.
  void tone(const char* timbre, double key, double at, double seconds, double volume, double side,
            double attack = 0.004, bool held = false) {
    // Volume and side are not part of the key, as `mix` applies them to the finished note. Neither
    // is `held`: two calls that differ in it must differ in something else as well, as the two
    // uses of the horn do in their attack.
    Track& note = notes[{timbre, key, seconds, attack}];
    if (note.empty()) {
      const double pitch = pitchOfKey(key);
      addTone(note, *timbreOf(timbre), {0, seconds, attack, 1, pitch, pitch, held});
    }
    mix(note, at, volume, side);
  }
  // A drum or a rattle: a pitch that falls, and noise.
  void beat(double pitch, double falls, double noise, double at, double seconds, double volume, double side) {
    // `falls` is missing from the key, so drums of the same pitch, length and noise must also fall
    // alike.
    Track& note = notes[{"beat", pitch, seconds, noise}];
    if (note.empty()) {
      // A drum that does not fall is noise alone, such as the rattle in `driveBar`.
      if (falls < 1) addTone(note, *timbreOf("wood"), {0, seconds, 0.002, 1 - noise, pitch, pitch * falls});
      addNoise(note, {0, seconds, 0.002, noise, pitch * 8, pitch * 6}, 0.9, 5);
    }
    mix(note, at, volume, side);
  }

  // Leaves the band without its tracks, so it can be called only once, after the last note.
  Stereo take() { return std::move(sound); }

 private:
  void mix(const Track& note, double at, double volume, double side) {
    // The squares of both gains add up to the square of the volume, which keeps a note equally
    // strong wherever it stands: side 0 gives 0.71 to each ear, side 0.35 gives 0.57 left and 0.82
    // right.
    const float left = float(volume * std::sqrt((1 - side) / 2));
    const float right = float(volume * std::sqrt((1 + side) / 2));
    // The length must not be 0. With 1000 samples, a note of 250 that starts at 900 puts 100 at
    // the end and the other 150 at the beginning; a note longer than the whole goes round again.
    size_t place = samplesIn(at) % length;
    for (size_t done = 0; done < note.size();) {
      const size_t count = std::min(note.size() - done, length - place);
      for (size_t i = 0; i < count; ++i) {
        sound.left[place + i] += left * note[done + i];
        sound.right[place + i] += right * note[done + i];
      }
      done += count;
      place = 0;
    }
  }

  // Has to stay above `sound`, because members are initialised in the order of their declaration
  // and the tracks get their size from it.
  const size_t length;
  Stereo sound;
  std::map<std::tuple<std::string, double, double, double>, Track> notes;
};

// One note of a tune: when in its phrase, for how many beats, and how far it steps from the one before.
struct TuneNote {
  double beat;
  double length;
  int step;
};

// The rhythm and the steps of a tune of so many bars. Its first bar comes back as the third.
std::vector<TuneNote> inventTune(Dice dice, bool fight, size_t bars) {
  static const std::vector<std::vector<double>> calmBars{{2, 1, 1}, {3, 1}, {1, 1, 2}, {1.5, 0.5, 2}, {2, 2}};
  static const std::vector<std::vector<double>> fightBars{
      {1, 0.5, 0.5, 1, 1}, {1.5, 0.5, 2}, {1, 1, 1.5, 0.5}, {0.5, 0.5, 1, 2}, {2, 1, 1}};
  const auto& choices = fight ? fightBars : calmBars;
  static constexpr int steps[] = {1, 1, -1, -1, 2, -2, 0, 1};
  std::vector<TuneNote> tune;
  std::vector<TuneNote> opening;
  for (size_t bar = 0; bar < bars; ++bar) {
    const double start = double(bar) * beatsABar;
    // Comes before the test for the third bar, so a tune of three bars ends on its long note
    // instead of repeating the opening.
    if (bar + 1 == bars) {
      tune.push_back({start, 3.5, 0});
    } else if (bar == 2) {
      for (TuneNote note : opening) tune.push_back({start + note.beat, note.length, note.step});
    } else {
      double beat = 0;
      for (const double length : choices[size_t(dice.below(int(choices.size())))]) {
        const TuneNote note{beat, length, steps[dice.below(int(std::size(steps)))]};
        // Kept with beats counted from the start of the bar, and with steps instead of keys, so
        // the repeat can lie higher or lower than the opening.
        if (bar == 0) opening.push_back(note);
        tune.push_back({start + note.beat, note.length, note.step});
        beat += length;
      }
    }
  }
  return tune;
}

// What drives a fight, the same in each of its bars: the beats of the drums and of the strings, and the half
// beats on which the bass leaves the root.
struct Groove {
  std::vector<double> kicks;
  std::vector<double> snares;
  std::vector<double> chords;
  std::vector<int> fifths;
};

Groove inventGroove(Dice dice) {
  // All choices draw from the same dice, one after the other; another order of the calls below
  // would give the pieces other grooves.
  const auto choose = [&](const auto& choices) { return choices[size_t(dice.below(int(choices.size())))]; };
  using Beats = std::vector<std::vector<double>>;
  static const Beats kicks{{0, 1.5, 2, 3.5}, {0, 0.5, 2, 2.5}, {0, 1.5, 2.5}, {0, 0.75, 1.5, 2.5, 3.25}};
  static const Beats snares{{1, 3}, {2}, {1, 2.75, 3}};
  static const Beats chords{{0.5, 1.5, 2.5, 3}, {0, 1.5, 3}, {0.5, 1, 2.5, 3.5}};
  static const std::vector<std::vector<int>> fifths{{3, 6}, {3, 7}, {5, 6}, {1, 5}};
  Groove groove;
  groove.kicks = choose(kicks);
  groove.snares = choose(snares);
  groove.chords = choose(chords);
  groove.fifths = choose(fifths);
  return groove;
}

class Player {
 public:
  explicit Player(const Piece& piece)
      : piece(piece),
        groove(inventGroove(Dice("groove" + piece.name))),
        second(60 / piece.tempo),
        band(double(barsOf(piece)) * beatsABar * second) {}

  Stereo play() {
    double start = 0;
    for (const Piece::Phrase& phrase : piece.phrases) {
      for (size_t bar = 0; bar < phrase.chords.size(); ++bar) {
        const double at = start + double(bar) * beatsABar;
        piece.fight ? driveBar(at, phrase.chords[bar], bar + 1 == phrase.chords.size())
                    : calmBar(at, phrase.chords[bar], bar);
      }
      // `start` counts beats from the beginning of the piece. Under a small letter the
      // accompaniment plays alone.
      if (std::isupper(static_cast<unsigned char>(phrase.letter))) playTune(start, phrase);
      start += double(phrase.chords.size()) * beatsABar;
    }
    return band.take();
  }

 private:
  static size_t barsOf(const Piece& piece) {
    size_t bars = 0;
    for (const Piece::Phrase& phrase : piece.phrases) bars += phrase.chords.size();
    return bars;
  }

  // The key of a step of the scale, counted from 0 and over all octaves.
  double keyOf(int step, int octave = 0) const {
    // Rounds down for negative steps too, so that the index into the scale is never negative: in a
    // scale of seven, step -1 gives turn -1 and index 6, the last step of the octave below. In C
    // major with root 60 that is 60 - 12 + 11 = 59.
    const int size = int(piece.scale.size());
    const int turns = step >= 0 ? step / size : -((size - 1 - step) / size);
    return piece.root + 12 * (turns + octave) + piece.scale[size_t(step - turns * size)];
  }
  double time(double beat) const { return beat * second; }
  // The octave in which the root of a chord is a bass, from C2 to B2.
  int bassOctave(int root) const { return -int((keyOf(root) - 36) / 12); }

  void calmBar(double at, int chord, size_t bar) {
    const int root = chord - 1;
    const double whole = time(beatsABar);
    // Every other step of the scale from the root makes the chord. Chords 5 to 7 go down an octave
    // to stay near the others. Each pad lasts 1.15 bars and so overlaps the next one.
    for (const int step : {0, 2, 4}) {
      band.tone("pad", keyOf(root + step, root > 3 ? -1 : 0), time(at), whole * 1.15, 0.11, step * 0.2 - 0.4,
                whole * 0.35, true);
    }
    band.tone("string", keyOf(root, bassOctave(root)), time(at), whole * 0.9, 0.5, 0, 0.02);
    // Broken chords on a harp, up and down by turns.
    static constexpr int up[] = {0, 4, 7, 9, 11, 9, 7, 4};
    static constexpr int down[] = {7, 4, 9, 7, 4, 2, 4, 0};
    for (int i = 0; i < 8; ++i) {
      // `bar` counts within the phrase, so each phrase begins with the upward pattern.
      const int step = bar % 2 == 0 ? up[i] : down[i];
      // A hand does not strike all strings alike.
      const double strength = i % 4 == 0 ? 0.2 : 0.13 + 0.02 * (i % 3);
      band.tone("string", keyOf(root + step, root > 3 ? -1 : 0), time(at + i * 0.5), 1.4, strength, 0.35);
    }
  }

  void driveBar(double at, int chord, bool last) {
    const int root = chord - 1;
    const int low = bassOctave(root);
    for (int i = 0; i < 8; ++i) {
      const double beat = at + i * 0.5;
      // The groove holds half beats: 3 and 6 put the fifth of the chord, four steps above its
      // root, on beats 1.5 and 3.
      const int step = std::count(groove.fifths.begin(), groove.fifths.end(), i) > 0 ? 4 : 0;
      band.tone("horn", keyOf(root + step, low), time(beat), time(0.48), i % 4 == 0 ? 0.42 : 0.3, -0.1,
                0.012);
      band.beat(900, 1, 1, time(beat), 0.05, i % 2 == 0 ? 0.05 : 0.085, 0.4);
    }
    for (const double beat : groove.kicks)
      band.beat(125, 0.5, 0.3, time(at + beat), 0.26, beat == 0 ? 0.62 : 0.42, 0);
    for (const double beat : groove.snares) band.beat(210, 0.8, 0.7, time(at + beat), 0.2, 0.42, -0.15);
    // A roll leads out of the phrase: four drums on beats 3, 3.25, 3.5 and 3.75, with pitches of
    // 150, 132, 114 and 96, growing louder and moving from the right to the left.
    if (last) {
      for (int i = 0; i < 4; ++i)
        band.beat(150 - i * 18, 0.6, 0.25, time(at + 3 + i * 0.25), 0.26, 0.4 + i * 0.08, 0.3 - i * 0.2);
    }
    // Strings strike between the beats.
    for (const double beat : groove.chords) {
      for (const int step : {0, 2, 4}) {
        band.tone("string", keyOf(root + step, root > 3 ? -1 : 0), time(at + beat), 0.3, 0.16,
                  step * 0.25 - 0.5);
      }
    }
  }

  void playTune(double start, const Piece::Phrase& phrase) {
    // Phrases of the same letter start the dice from the same seed, so a letter that returns can
    // bring its tune back; the keys still follow the chords of each phrase.
    const std::string seed = piece.name + phrase.letter;
    // The range is nine steps, 0 to 8 in a fight and 3 to 11 in a calm piece; the tune sets out
    // from step 4 in both.
    const int lowest = piece.fight ? 0 : 3;
    int step = 4;
    for (const TuneNote& note : inventTune(Dice(seed), piece.fight, phrase.chords.size())) {
      // The division of whole numbers finds the bar: beat 6.5 becomes 6 / 4 = 1, the second chord.
      // Chords are written from 1, steps count from 0.
      const int chord = phrase.chords[size_t(note.beat) / beatsABar] - 1;
      // It turns back at the ends of its range.
      int way = note.step;
      // In a calm piece at step 3, a way of -1 becomes 1. The move to a chord note further down
      // may still lead a little past the range; the next step then turns back.
      if (step + way < lowest) way = std::abs(way);
      if (step + way > lowest + 8) way = -std::abs(way);
      const int before = step;
      step += way;
      // On the strong beats, and where it rests, the tune belongs to the chord.
      if (std::fmod(note.beat, 2) == 0 || note.length >= 1) {
        const int onwards = way < 0 ? -1 : 1;
        step = nearestOfChord(step, chord, onwards);
        // Keeps the tune moving when the chord pulls it back to where it was. Over chord 1, step 4
        // with way 1 comes to 5, and the nearest chord note onwards or back is 4 again; the second
        // search starts from 6 and finds 7.
        if (step == before && way != 0) step = nearestOfChord(step + 2 * onwards, chord, onwards);
      }
      const char* timbre = piece.fight ? "horn" : "flute";
      band.tone(timbre, keyOf(step), time(start + note.beat), time(note.length) * 0.95,
                piece.fight ? 0.25 : 0.2, piece.fight ? 0.2 : -0.25, piece.fight ? 0.025 : 0.07, true);
    }
  }

  // Looks onwards first, or else the tune would often stay where it is.
  static int nearestOfChord(int step, int chord, int way) {
    // `above` is the distance from the chord's root within an octave, made positive for steps
    // below it; 0, 2 and 4 are the notes of the chord. With a way of 1 or -1, one of the three
    // places always fits.
    for (const int off : {0, way, -way}) {
      const int above = ((step + off - chord) % 7 + 7) % 7;
      if (above == 0 || above == 2 || above == 4) return step + off;
    }
    return step;
  }

  // Only a reference, so the piece must outlive the player.
  const Piece& piece;
  const Groove groove;
  // Must be declared before `band`, whose length is computed from it: at tempo 120 a beat takes
  // 0.5 seconds, and 8 bars take 8 * 4 * 0.5 = 16.
  const double second;  // of a beat
  Band band;
};

}  // namespace

std::map<std::string, Piece> readMusic() {
  std::map<std::string, Piece> pieces;
  for (host::ListFile list("sound/music.txt"); list.next();) {
    Piece piece;
    piece.name = list.word();
    const std::string manner = list.word(), root = list.word(), scale = list.word(), tempo = list.word();
    const double pitch = pitchOf(root + "4");
    // A tempo that is no number becomes 0 and fails the range check below.
    piece.tempo = host::numberIn(tempo).value_or(0);
    std::string mistake = host::notKnown(manner, "manner", {"calm", "fight"});
    if (mistake.empty()) mistake = host::notKnown(scale, "scale", host::keysOf(scales()));
    if (pitch <= 0) mistake = "\"" + root + "\" is no key, such as C or F#";
    if (piece.tempo < 40 || piece.tempo > 200) mistake = "\"" + tempo + "\" is no tempo from 40 to 200";
    if (pieces.contains(piece.name)) mistake = piece.name + " has a line already";
    for (std::string phrase; !(phrase = list.word()).empty();) {
      Piece::Phrase next{phrase[0], {}};
      // The digits are converted before the phrase is checked; wrong ones do no harm, since the
      // mistake keeps the whole piece out.
      for (size_t i = 2; i < phrase.size(); ++i) next.chords.push_back(phrase[i] - '0');
      const bool understood = phrase.size() > 2 && std::isalpha(static_cast<unsigned char>(phrase[0])) &&
                              phrase[1] == ':' && phrase.find_first_not_of("1234567", 2) == std::string::npos;
      if (!understood) mistake = "\"" + phrase + "\" is no phrase, such as A:1451 with chords from 1 to 7";
      piece.phrases.push_back(next);
    }
    if (piece.phrases.empty()) mistake = "no phrase follows, such as A:1451";
    if (!mistake.empty()) {
      list.complain(mistake);
      continue;
    }
    piece.fight = manner == "fight";
    // `at` finds the scale, because a line with an unknown one never gets this far.
    piece.scale = scales().at(scale);
    // Turns the pitch into a key number with twelve to the octave: 440 gives 69, and 261.63 gives
    // 60.
    piece.root = int(std::lround(69 + 12 * std::log2(pitch / 440)));
    pieces[piece.name] = piece;
  }
  return pieces;
}

Clip play(const Piece& piece, double loudness) {
  Stereo sound = Player(piece).play();
  // A fight gets less room than a calm piece. The room is added to the complete mix, so all
  // instruments share it.
  addRoom(sound, piece.fight ? 0.16 : 0.3, true);
  return finish(std::move(sound), loudness, true);
}

}  // namespace engine::sound
