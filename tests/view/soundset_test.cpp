#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "core/datatable.h"
#include "engine/sound/soundbook.h"
#include "view/sound.h"

// The synthesised sounds, held to the tables that name them and measured as a set.
namespace qv {
namespace {

using engine::sound::Clip;

std::set<std::string> everySound() {
  std::set<std::string> paths{"sound/adventure.mp3"};
  for (const DataRow* row : getDataTable("Sound")->rows()) paths.insert(getSoundPath(row->text("Name")));
  for (const DataRow* unit : getDataTable("Unit")->rows()) {
    for (const ColumnName column : ColumnNames{"Voice atk", "Voice atk2", "Voice atk3", "Voice ult",
                                               "Voice Move", "Voice Ready", "Voice Upgrade"}) {
      if (const std::string& voice = unit->text(column); !voice.empty()) paths.insert(voice);
    }
  }
  for (const std::string& name : engine::sound::soundNames()) paths.insert(getSoundPath(name));
  return paths;
}

std::string familyOf(const std::string& path) {
  static const std::map<std::string, std::string> families{
      {"click", "tap"},     {"back", "tap"},        {"slide", "tap"},     {"count", "tap"},
      {"open", "window"},   {"close", "window"},    {"notice", "answer"}, {"alert", "answer"},
      {"fail", "answer"},   {"success", "answer"},  {"sword", "combat"},  {"axe", "combat"},
      {"hammer", "combat"}, {"claws", "combat"},    {"arrow", "combat"},  {"gun", "combat"},
      {"hit", "combat"},    {"fall", "combat"},     {"fire", "spell"},    {"ice", "spell"},
      {"heal", "spell"},    {"magic", "spell"},     {"water", "spell"},   {"wind", "spell"},
      {"earth", "spell"},   {"lightning", "spell"}, {"darkness", "spell"}};
  if (path.find("voice_") != std::string::npos) return "call";
  if (path.find("music_") != std::string::npos) return "music";
  const std::string name = path.substr(6, path.rfind('_') - 6);
  const auto found = families.find(name);
  return found == families.end() ? "" : found->second;
}

double levelOf(const Clip& clip) {
  engine::sound::Stereo sound;
  for (size_t i = 0; i < clip.samples.size(); i += 2) {
    sound.left.push_back(float(clip.samples[i]) / 32768);
    sound.right.push_back(float(clip.samples[i + 1]) / 32768);
  }
  return engine::sound::loudness(sound);
}

TEST(SoundSet, EveryNamedSoundIsMadeAndClean) {
  std::map<std::string, std::vector<std::pair<double, std::string>>> families;
  for (const std::string& path : everySound()) {
    SCOPED_TRACE(path);
    const engine::sound::Maker maker = engine::sound::makerOf(path);
    ASSERT_TRUE(maker);
    const Clip clip = maker();
    const bool isMusic = path.find("music_") != std::string::npos;
    const std::vector<int16_t>& samples = clip.samples;
    EXPECT_GT(clip.seconds(), isMusic ? 35 : 0.05);
    EXPECT_LT(clip.seconds(), isMusic ? 100 : 3.5);

    int peak = 0;
    double sum = 0;
    double widestStep = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
      peak = std::max(peak, std::abs(int(samples[i])));
      sum += samples[i];
      if (i >= 2) widestStep = std::max(widestStep, std::fabs(double(samples[i]) - samples[i - 2]));
    }
    EXPECT_GT(peak, 32768 * 0.03);
    EXPECT_LT(peak, 32768 * 0.9);
    EXPECT_NEAR(sum / double(samples.size()), 0, 32);
    for (const size_t side : {0, 1}) {
      const int first = samples[side];
      const int last = samples[samples.size() - 2 + side];
      if (isMusic) {
        // From the end to the beginning is no wider a step than any other.
        EXPECT_LE(std::abs(first - last), widestStep);
      } else {
        EXPECT_LT(std::abs(first), 200);
        EXPECT_LT(std::abs(last), 20);
      }
    }
    families[familyOf(path)].emplace_back(levelOf(clip), path);
  }
  families.erase("");
  EXPECT_EQ(families.size(), 7u);
  for (auto& [family, sounds] : families) {
    std::sort(sounds.begin(), sounds.end());
    EXPECT_GT(sounds.size(), 1u) << family;
    EXPECT_LT(sounds.back().first - sounds.front().first, 3)
        << family << ": " << sounds.front().second << " is softer than " << sounds.back().second;
  }
}

TEST(SoundSet, GivesEveryReportItsSound) {
  for (const DataRow* row : getDataTable("ReportSound")->rows()) {
    EXPECT_NE(sound(row->text("Group"), row->text("Entry")), "")
        << row->text("Screen") << " " << row->text("Key");
  }
}

TEST(SoundSet, IsTheSameEveryTime) {
  for (const char* path : {"sound/coins_1.mp3", "sound_menu/heroes_voice/voice_Ursa_ult.mp3"}) {
    EXPECT_EQ(engine::sound::makerOf(path)().samples, engine::sound::makerOf(path)().samples);
  }
  EXPECT_NE(engine::sound::makerOf("sound_menu/heroes_voice/voice_Ursa_ult.mp3")().samples,
            engine::sound::makerOf("sound_menu/heroes_voice/voice_Luna_ult.mp3")().samples);
  EXPECT_FALSE(engine::sound::makerOf("sound/nothing_1.mp3"));
  // But no blow is quite like the one before.
  EXPECT_NE(engine::sound::makerOf("sound/hit_1.mp3")().samples,
            engine::sound::makerOf("sound/hit_2.mp3")().samples);
}

}  // namespace
}  // namespace qv
