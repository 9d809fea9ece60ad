/*
 * Sends impact reports of different kinds and strengths to one vehicle and checks which clip plays
 * and how loud it is. A case without a clip must leave the playing clips as they were.
 */
#include "audio/weapons/impact_sounds.h"

#include <gtest/gtest.h>

#include "audio/sound_battle.h"
#include "battle/vehicle/contacts/impact_report.h"

using namespace game;
using test::IsHeard;
using test::SoundBattle;
using test::SourceOf;

TEST(ImpactSounds, HarderLandingsAreLouder) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({});
  struct Case {
    float Strength;
    ImpactKind Kind;
    const char* Clip;
    float Volume;
  };
  // The expected volumes lie on a line from 0 at strength 1 to 1 at strength 64, with (32.5 - 1) /
  // 63 = 0.5, and 200 stays at 1. The soft clips take turns, so the order of the cases matters.
  for (const Case& c : std::vector<Case>{{1, ImpactKind::SlopeLanded, nullptr, 0},
                                         {32.5f, ImpactKind::Level, "LandSoft1", 0.5f},
                                         {200, ImpactKind::SlopeLanded, "LandSoft2", 1},
                                         {64, ImpactKind::Wall, "LandHard", 1},
                                         {64, ImpactKind::SlopeHit, "LandSoft3", 1},
                                         {64, ImpactKind::Level, "LandSoft1", 1}}) {
    const auto before = test::PlayingClips();
    ImpactReportEvent impact;
    impact.NormalSpeedSquared = c.Strength;
    impact.Kind = c.Kind;
    tank.Vehicle->ScheduleEvent(impact);
    if (c.Clip) {
      ASSERT_TRUE(IsHeard(c.Clip)) << c.Clip;
      EXPECT_EQ(SourceOf(c.Clip)->Volume(), c.Volume) << c.Clip;
    } else {
      EXPECT_EQ(test::PlayingClips(), before);
    }
    battle.Run(1.5f);
  }
}
