/*
 * Checks when the turret sounds start, loop and stop, for turning by key and by pointer. Each test
 * lets a SoundBattle run for a short time and then asks which clips are heard or how often the
 * start clip was played. The sound must follow what the player asks of the turret and not its
 * movement alone, so several cases move the turret without such a wish.
 */
#include "audio/vehicle/turret_sound.h"

#include <gtest/gtest.h>

#include "audio/sound_battle.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "platform/graphics/camera.h"

using namespace game;
using test::IsHeard;
using test::SoundBattle;

TEST(TurretSound, TurretPlaysStartLoopAndStopSounds) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({.IsOwn = true});
  Press(KeyCode::X);
  battle.Run(0.3f);
  EXPECT_TRUE(IsHeard("TurretStart"));
  battle.Run(0.4f);
  EXPECT_FALSE(IsHeard("TurretStart"));
  EXPECT_TRUE(IsHeard("TurretLoop"));
  Release(KeyCode::X);
  battle.Run(0.2f);
  EXPECT_FALSE(IsHeard("TurretLoop"));
  EXPECT_TRUE(IsHeard("TurretStop"));

  Press(KeyCode::X);
  battle.Run(0.25f);
  tank.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  // Control was lost 0.25 s into the start sound. Waiting until 0.85 s after the key press goes
  // past the moment when the loop took over in the first part.
  battle.Run(0.6f);
  EXPECT_FALSE(IsHeard("TurretLoop")) << "also when its start was cut short";
  // Makes the turret report a movement although the vehicle has no control, to show that movement
  // alone starts nothing.
  tank.Weapon->GetComponentOf<TurretState>().EffectiveAxis = 1;
  TurretMovedEvent moved;
  tank.Weapon->ScheduleEvent(moved);
  EXPECT_FALSE(IsHeard("TurretStart")) << "it turns, because the wreck does";

  // X has been held since the second press, so the sound must return with the control and without
  // a new key press.
  tank.Vehicle->AddComponentOf<ControlEnabledComponent>();
  battle.Run(0.8f);
  EXPECT_TRUE(IsHeard("TurretLoop"));
  tank.Vehicle->RemoveComponentOf<DriveInputComponent>();
  battle.Run(0.2f);
  EXPECT_FALSE(IsHeard("TurretLoop")) << "the player drives it no more";
}

TEST(TurretSound, SmallStepsSoundLikeOneMovement) {
  SoundBattle battle;
  battle.Add({.IsOwn = true});
  GameObject::Create("Camera", [](GameObject& camera) {
    camera.Tag = "MainCamera";
    camera.AddComponent<Camera>();
  });
  // Counts over the whole test, as the log is not cleared. The expected numbers 1, 2, 2 and 3 are
  // therefore totals.
  const auto starts = [] {
    return std::ranges::count_if(SoundCalls(), [](auto& call) {
      return call.What == SoundCall::Play && call.Source && call.Source->Clip &&
             call.Source->Clip->Name() == "TurretStart";
    });
  };
  battle.Options().GetComponentOf<MouseAimSettingsComponent>().Sensitivity = 0.75f;
  for (int i = 0; i < 180; ++i) {
    // The pointer moves in one of three frames, and the pauses between these steps must not end
    // the sound and start it anew.
    if (i % 3 == 0) MovePointerBy({3, 0});
    battle.Frame();
  }
  EXPECT_EQ(starts(), 1);
  battle.Run(1);
  Press(KeyCode::D);
  battle.Run(1);
  // Turning the hull makes the turret turn against it, which is a second movement.
  EXPECT_EQ(starts(), 2) << "it keeps its direction above the hull that turns";
  Release(KeyCode::D);
  battle.Run(1);

  Press(KeyCode::N);
  // The pointer moves while N holds the turret. The new direction is kept, and the turret goes
  // there with a third start after the release.
  for (int i = 0; i < 20; ++i) {
    MovePointerBy({20, 0});
    battle.Frame();
  }
  battle.Run(1);
  EXPECT_EQ(starts(), 2) << "it is held";
  Release(KeyCode::N);
  battle.Run(0.3f);
  EXPECT_EQ(starts(), 3) << "it goes where the player has looked meanwhile";
}

TEST(TurretSound, ShortTurnIsHeardOnlyIfThePlayerCausesIt) {
  SoundBattle battle;
  const test::BattleVehicle tank = battle.Add({.IsOwn = true});
  // Accepts either clip, because a short turn may already have reached its stop sound.
  const auto hasSound = [] { return IsHeard("TurretStart") || IsHeard("TurretStop"); };
  Press(KeyCode::X);
  battle.Run(0.1f);
  EXPECT_TRUE(hasSound());
  Release(KeyCode::X);
  battle.Run(2);

  GameObject::Create("Camera", [](GameObject& camera) {
    camera.Tag = "MainCamera";
    camera.AddComponent<Camera>();
  });
  for (int i = 0; i < 4; ++i) {
    MovePointerBy({10, 0});
    battle.Frame();
  }
  EXPECT_TRUE(hasSound());
  // Lets the earlier sounds end, so that the loop below hears nothing left over from them.
  battle.Run(2);

  const TurretState& turret = tank.Weapon->GetComponentOf<TurretState>();
  const float angle = turret.Angle;
  tank.Body().SetAngularVelocity({0, 0.5f, 0});  // a bump turns the hull, so the turret corrects its aim
  for (int i = 0; i < 20; ++i) {
    battle.Frame();
    EXPECT_FALSE(hasSound());
  }
  // Proves that the turret has really moved during the silent frames. Without this the test would
  // also pass for a turret that stands still.
  EXPECT_GT(std::fabs(turret.Angle - angle), 1);
}

TEST(TurretSound, TurretThatIsAddedLaterPlaysSoundsToo) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({.IsOwn = true});
  battle.Engine().DeleteEntity(*tank.Weapon);
  battle.AddGun(*tank.Vehicle);
  // Gives the sounds time to find the new gun before the key is pressed.
  battle.Run(0.1f);
  Press(KeyCode::X);
  battle.Run(0.3f);
  EXPECT_TRUE(IsHeard("TurretStart"));
}
