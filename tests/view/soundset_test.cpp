#include <gtest/gtest.h>

#include "core/datatable.h"
#include "engine/sound/soundbook.h"
#include "view/sound.h"

// The synthesised sounds, held to the tables that name them. `soundcheck` measures them.
namespace qv {
namespace {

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
