/*
 * Presses, holds, taps and releases the fire key on weapons whose components decide when a shot
 * leaves: after a hold, after a delay or on release. Components are added and removed on the same
 * weapon to switch between these ways. The shot counter adds up over a whole test, and each time
 * it also checks that the events that go with a shot came equally often.
 */
#include <gtest/gtest.h>

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/firing_test.h"
#include "battle/weapons/weapon_kinds.h"
#include "battle/weapons/weapon_test.h"
#include "platform/machine/testing.h"

using namespace game;

namespace {

using HoldToFireTest = FiringTest;

}  // namespace

TEST_F(HoldToFireTest, AWeaponWithLevelsFiresAfterItsHoldTime) {
  auto& hold = Give<HoldLevels>(weapon, [](auto& levels) { levels.HoldNeeded = 0.5f, levels.Level = 0.99f; });
  Give<FireNoticesEnabled>(weapon, [](auto&) {});
  Give<ShotCooldownSettings>(weapon, [](auto& settings) { settings.Seconds = 1; });
  Press(KeyCode::Space);
  std::vector<float> timer;
  for (int frame = 0; frame < 3; ++frame) {
    Frames(1, 0.2f);
    timer.push_back(hold.HoldTimer);
  }
  // The timer runs on although the level of 0.99 forbids a shot. At 0.6 s the needed 0.5 s have
  // passed, so from here only the level holds the shot back.
  EXPECT_EQ(timer, (std::vector{0.2f, 0.4f, 0.6f}));
  Frames(5);
  EXPECT_EQ(Shots(), 0u) << "the level is too low";
  hold.Level = 1;
  Frames(5);
  EXPECT_EQ(Shots(), 1u);
  EXPECT_TRUE(weapon->HasComponentOf<FireChargedState>());
  // These 1.5 s are longer than the pause of 1 s but shorter than two, so exactly one more shot is
  // due.
  Frames(15);
  EXPECT_EQ(Shots(), 2u) << "the key is still held";
  Release(KeyCode::Space);
  Frames(3);
  EXPECT_TRUE(weapon->HasComponentOf<FireIdleState>());
  EXPECT_EQ(hold.HoldTimer, 0);
  EXPECT_EQ(Heard<FireStoppedEvent>::Events.size(), 1u);

  // With the lockout set, a press and release must not add a second stop event, so the count stays
  // at the one from before.
  hold.Lockout = 1;
  Press(KeyCode::Space);
  Frames(2);
  Release(KeyCode::Space);
  Frames(2);
  EXPECT_EQ(Heard<FireStoppedEvent>::Events.size(), 1u) << "goes idle quietly";
  Give<FireBlocked>(weapon, [](auto&) {});
  Press(KeyCode::Space);
  Frames(10);
  EXPECT_TRUE(weapon->HasComponentOf<FireIdleState>());
}

TEST_F(HoldToFireTest, SomeWeaponsFireWhileHeldAndOthersOnRelease) {
  Give<ShotHold>(weapon, [](auto& hold) { hold.HoldNeeded = 0.2f, hold.ShotValue = 0.7f; });
  Give<ShotCooldownSettings>(weapon, [](auto& settings) { settings.Seconds = 1.5f; });
  Press(KeyCode::Space);
  Frames(10);
  // The key is held for 1 s, less than the pause of 1.5 s, so a second shot cannot be due yet.
  EXPECT_EQ(Shots(), 1u);
  EXPECT_EQ(weapon->GetComponentOf<FireShotState>().Direction, own.Turret()->GetTransform()->Forward());
  EXPECT_EQ(Heard<ShotStrengthEvent>::Events.at(0).Scale, 0.7f);
  Release(KeyCode::Space);
  Frames(2);
  weapon->RemoveComponentOf<ShotHold>();
  // Together with the two frames before, this outlasts the rest of the pause, so the old cooldown
  // cannot hold back the weapon that fires on release.
  Frames(10);

  Give<FireNoticesEnabled>(weapon, [](auto&) {});
  Give<ReleasePoint>(weapon, [](auto& release) { release.Position = {1, 2, 3}; });
  Press(KeyCode::Space);
  Frames(3);
  EXPECT_EQ(Shots(), 1u);
  Release(KeyCode::Space);
  Frames(3);
  EXPECT_EQ(Shots(), 2u);
  ASSERT_EQ(Heard<FireReleasedEvent>::Events.size(), 1u);
  EXPECT_EQ(Heard<FireReleasedEvent>::Events[0].Position, Vector3(1, 2, 3));
  EXPECT_TRUE(weapon->HasComponentOf<FireIdleState>());
}

TEST_F(HoldToFireTest, DelayedShotsAreCancelledWithoutControl) {
  Give<ShotDelay>(weapon, [](auto& delay) { delay.Seconds = 0.5f; });
  Give<ShotCooldownSettings>(weapon, [](auto& settings) { settings.Seconds = 10; });
  auto& gauge = Give<WeaponGaugeValue>(weapon, [](auto& value) { value.Value = 2; });
  Give<WeaponGaugeLimit>(weapon, [](auto& limit) { limit.Value = 1; });
  Give<WeaponComponentJ>(weapon, [](auto&) {});
  Press(KeyCode::Space);
  Frames(2);
  EXPECT_TRUE(Heard<DelayedFireEvent>::Events.empty()) << "the gauge is too high";
  // A gauge equal to the limit is enough to start the delay. After 0.4 s the delay of 0.5 s is
  // still running, and after 0.8 s the shot has left.
  gauge.Value = 1;
  Frames(4);
  EXPECT_EQ(Shots(), 0u);
  Frames(4);
  EXPECT_EQ(Shots(), 1u);
  EXPECT_EQ(Heard<DelayedFireEvent>::Events.size(), 1u);

  // With the pause cleared and the key still down, a second delay starts. Control is lost 0.2 s
  // into it, before its shot is due.
  weapon->GetComponentOf<ShotCooldown>().Value = 0;
  Frames(2);
  EXPECT_EQ(Heard<DelayedFireEvent>::Events.size(), 2u);
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  Frames(10);
  EXPECT_EQ(Shots(), 1u) << "the vehicle can no longer shoot";
}

TEST_F(HoldToFireTest, AHeldWeaponWithoutAPauseFiresAfterEachDelay) {
  auto& delay = Give<ShotDelay>(weapon, [](auto& settings) { settings.Seconds = 0.45f; });
  Give<WeaponGaugeValue>(weapon, [](auto&) {});
  Give<WeaponGaugeLimit>(weapon, [](auto&) {});
  Give<WeaponComponentJ>(weapon, [](auto&) {});
  Press(KeyCode::Space);
  Frames(20);
  // A delay of 0.45 s ends in its fifth frame of 0.1 s. The 20 frames therefore hold three
  // finished delays and a fourth that has begun, which still fires after the release.
  EXPECT_EQ(Shots(), 3u);
  Release(KeyCode::Space);
  Frames(10);
  EXPECT_EQ(Shots(), 4u) << "the last delay had already started";

  delay.Seconds = 0;
  Press(KeyCode::Space);
  Frames(10);
  EXPECT_EQ(Shots(), 5u) << "without a delay, each press fires once";
}

TEST_F(HoldToFireTest, TappingTheKeyDoesNotShortenThePause) {
  Give<ShotCooldownSettings>(weapon, [](auto& settings) { settings.Seconds = 2; });
  const auto tap = [&](int times) {
    for (int i = 0; i < times; ++i) {
      Press(KeyCode::Space);
      Frames(1, 0.05f);
      Release(KeyCode::Space);
      Frames(1, 0.05f);
    }
  };
  Give<ReleasePoint>(weapon, [](auto&) {});
  tap(30);
  // Thirty taps of 0.1 s take 3 s. With a pause of 2 s, shots are possible near 0 s and 2 s, and a
  // pause that restarted with each release would allow more.
  EXPECT_EQ(Shots(), 2u) << "in 3 s";
  weapon->RemoveComponentOf<ReleasePoint>();
  // Waits a full pause, so the other way of firing starts with no cooldown left and can add two
  // shots of its own.
  Frames(20);
  Give<ShotHold>(weapon, [](auto&) {});
  tap(30);
  EXPECT_EQ(Shots(), 4u);
}

TEST_F(HoldToFireTest, AWeaponWithoutAPauseFiresOnceForEachPress) {
  // Counts only the shots since the press. The key is held for 1 s, so a weapon that repeated
  // without a pause would give more than one.
  const auto shotsOfAPress = [&] {
    const std::size_t before = Shots();
    Press(KeyCode::Space);
    Frames(10);
    Release(KeyCode::Space);
    Frames(5);
    return Shots() - before;
  };
  const auto expectOne = [&](std::string_view kind) {
    EXPECT_EQ(shotsOfAPress(), 1u) << kind;
    // The second press shows that the release has made the weapon ready again.
    EXPECT_EQ(shotsOfAPress(), 1u) << kind << ", again";
  };
  Give<HoldLevels>(weapon, [](auto& levels) { levels.Level = 1; });
  expectOne("charge");
  // The old way of firing is removed before the next is added, or both could answer the same
  // press.
  weapon->RemoveComponentOf<HoldLevels>();
  Give<ShotHold>(weapon, [](auto&) {});
  expectOne("shot");
  weapon->RemoveComponentOf<ShotHold>();
  Give<WeaponReadiness>(weapon, [](auto& readiness) { readiness.Value = 1; });
  expectOne("readiness");
}

TEST_F(HoldToFireTest, EachReleaseFiresHoweverLongTheTriggerWasHeld) {
  Give<ReleasePoint>(weapon, [](auto&) {});
  Give<TimedHold>(weapon, [](auto& pause) { pause.HoldNeeded = 0.3f; });
  for (std::size_t frames = 1; frames <= 10; ++frames) {
    Press(KeyCode::Space);
    Frames(static_cast<int>(frames));
    Release(KeyCode::Space);
    Frames(6);
    // The holds last from 0.1 s to 1 s, on both sides of the needed 0.3 s. Each round adds one
    // shot to the running total, so the total equals the round number.
    EXPECT_EQ(Shots(), frames);
  }
}

TEST_F(HoldToFireTest, AWeaponThatOnlyHasATimedHoldIsIdleAfterTheRelease) {
  Give<TimedHold>(weapon, [](auto& pause) { pause.HoldNeeded = 0.1f; });
  // Lets the weapon settle before the press, so that the states checked below come from this press
  // alone.
  Frames(5);
  Press(KeyCode::Space);
  Frames(3);
  ASSERT_TRUE(weapon->HasComponentOf<FirePressedState>());
  Release(KeyCode::Space);
  Frames(3);
  EXPECT_TRUE(weapon->HasComponentOf<FireIdleState>());
}
