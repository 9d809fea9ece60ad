/*
 * Tests the ways in which a weapon can fire: after charging up, after a long enough hold, on
 * release, or after a delay. Each test gives the player's weapon the settings of one way, works
 * the space key and runs frames of mostly 0.1 s. Results are read from the weapon's state
 * components and from the events that WeaponTest keeps in Heard. Event counts grow through a test,
 * so later checks include the earlier shots.
 */
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/weapon_kinds.h"
#include "battle/weapons/weapon_test.h"
#include "model/groups.h"
#include "platform/machine/testing.h"

using namespace game;
using test::BattleVehicle;

namespace {

/// Keeps which shots left, and when.
struct FiringTest
    : WeaponTest<FireEvent, FireFollowEvent, DelayedFireEvent, FireStoppedEvent, FireReleasedEvent, ShotStrengthEvent> {
  FiringTest() {
    own = world.Add({.IsOwn = true});
    // Its key is read by each way of firing that has its settings.
    weapon = own.Weapon;
  }
  // Each call also checks that every fire event has its follow event, so a shot that is only half
  // sent fails the test.
  static std::size_t Shots() {
    EXPECT_EQ(Heard<FireEvent>::Events.size(), Heard<FireFollowEvent>::Events.size());
    return Heard<FireEvent>::Events.size();
  }
  // Runs in fixed steps, so that a setting in seconds can be counted in frames: 0.5 s is five of
  // them.
  void Frames(int count, float seconds = 0.1f) {
    for (int i = 0; i < count; ++i) world.Frame(seconds);
  }
  BattleVehicle own;
  IEntity* weapon;
};

}  // namespace

TEST_F(FiringTest, AWeaponThatChargesShootsOnceWhenItIsReady) {
  Give<ReadinessSettings>(weapon, [](auto& settings) { settings.ChargeTime = 0.5f, settings.DrainTime = 0.2f; });
  Give<ShotCooldownSettings>(weapon, [](auto& settings) { settings.Seconds = 0.1f; });
  auto& readiness = Give<WeaponReadiness>(weapon, [](auto&) {});
  Press(KeyCode::Space);
  // 0.4 s of the 0.5 s that charging takes.
  Frames(4);
  EXPECT_LT(readiness.Value, 1);
  EXPECT_EQ(Shots(), 0u);
  // Ten frames in all would leave time for more shots after a pause of 0.1 s, yet the held key
  // gives only one.
  Frames(6);
  EXPECT_EQ(Shots(), 1u);
  EXPECT_TRUE(weapon->HasComponentOf<FiringState>()) << "until the key is free";
  Release(KeyCode::Space);
  Frames(3);
  EXPECT_TRUE(weapon->HasComponentOf<DrainingState>());
  // Six frames since the release are longer than the drain time of 0.2 s, so the next shot has to
  // charge again.
  Frames(3);
  EXPECT_LT(readiness.Value, 1);
  Press(KeyCode::Space);
  Frames(12);
  EXPECT_EQ(Shots(), 2u);
}

TEST_F(FiringTest, NobodyShootsWithoutControlOrFocus) {
  Give<WeaponReadiness>(weapon, [](auto& readiness) { readiness.Value = 1; });
  Frames(2);
  // Either state will do here.
  ASSERT_TRUE(weapon->HasComponentOf<ReadyToFireState>() || weapon->HasComponentOf<TimestampedFlagComponent>());
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  Press(KeyCode::Space);
  Frames(5);
  EXPECT_EQ(Shots(), 0u);
  // The key has been down all the time; the shot below needs no new press.
  own.Vehicle->AddComponentOf<ControlEnabledComponent>();
  // Two frames use up 0.2 s of this pause and leave 0.05 s, so the shot comes within the three
  // after them.
  weapon->GetComponentOf<ShotCooldown>().Value = 0.25f;
  Frames(2);
  EXPECT_EQ(Shots(), 0u) << "the last shot was too recent";
  Frames(3);
  EXPECT_EQ(Shots(), 1u);
}

TEST_F(FiringTest, AShotThatWaitsForItsPauseEndsWithTheControl) {
  Give<WeaponReadiness>(weapon, [](auto& readiness) { readiness.Value = 1; });
  // The weapon is ready, but this pause makes the shot wait, which the component checked below
  // shows.
  weapon->GetComponentOf<ShotCooldown>().Value = 1;
  Press(KeyCode::Space);
  Frames(3);
  ASSERT_TRUE(weapon->HasComponentOf<TimestampedValueComponent>());
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  // Long enough for the pause to run out, so only the lack of control still holds the shot back.
  Frames(10);
  EXPECT_EQ(Shots(), 0u);
  own.Vehicle->AddComponentOf<ControlEnabledComponent>();
  Frames(2);
  EXPECT_EQ(Shots(), 1u);
}

TEST_F(FiringTest, AVehicleCanHaveTwoGuns) {
  IEntity& second = world.Engine().CreateEntity("Second gun");
  // Membership in the vehicle's group lets the second gun follow the same key and lose control
  // along with the first.
  second.JoinGroup<VehicleGroupComponent>(*own.Vehicle);
  Give<WeaponKindComponent>(&second, [](auto& kind) { kind.Kind = 1; });
  for (IEntity* gun : {weapon, &second}) Give<WeaponReadiness>(gun, [](auto& readiness) { readiness.Value = 1; });
  Press(KeyCode::Space);
  Frames(3);
  EXPECT_EQ(Shots(), 2u);
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  // Both guns are reset as soon as control is gone, before another frame runs.
  EXPECT_TRUE(weapon->HasComponentOf<ResetState>() && second.HasComponentOf<ResetState>());
}

TEST_F(FiringTest, AChargeHasToBeHeld) {
  // The level is just short of 1, so the shot must not leave even when the hold has lasted 0.5 s.
  auto& hold = Give<HoldLevels>(weapon, [](auto& levels) { levels.HoldNeeded = 0.5f, levels.Level = 0.99f; });
  Give<FireNoticesEnabled>(weapon, [](auto&) {});
  Press(KeyCode::Space);
  std::vector<float> timer;
  // The timer starts in the first frame of the press and passes the needed 0.5 s in the third.
  for (int frame = 0; frame < 3; ++frame) {
    Frames(1, 0.2f);
    timer.push_back(hold.HoldTimer);
  }
  EXPECT_EQ(timer, (std::vector{0.2f, 0.4f, 0.6f}));
  Frames(5);
  EXPECT_EQ(Shots(), 0u) << "the level is too low";
  hold.Level = 1;
  Frames(5);
  EXPECT_EQ(Shots(), 1u);
  EXPECT_TRUE(weapon->HasComponentOf<FireChargedState>());
  Release(KeyCode::Space);
  Frames(3);
  EXPECT_TRUE(weapon->HasComponentOf<FireIdleState>());
  EXPECT_EQ(hold.HoldTimer, 0);
  EXPECT_EQ(Heard<FireStoppedEvent>::Events.size(), 1u);

  // With the lockout, a short press sends no stop notice, so the count stays at 1.
  hold.Lockout = 1;
  Press(KeyCode::Space);
  Frames(2);
  Release(KeyCode::Space);
  Frames(2);
  EXPECT_EQ(Heard<FireStoppedEvent>::Events.size(), 1u) << "goes idle quietly";
  // Blocked, the weapon stays idle even while the key is held for ten frames.
  Give<FireBlocked>(weapon, [](auto&) {});
  Press(KeyCode::Space);
  Frames(10);
  EXPECT_TRUE(weapon->HasComponentOf<FireIdleState>());
}

TEST_F(FiringTest, ShotsThatAreHeldOrReleased) {
  // Two frames of 0.1 s are enough for the hold, and the value of 0.7 has to arrive as the scale
  // of the shot's strength.
  Give<ShotHold>(weapon, [](auto& hold) { hold.HoldNeeded = 0.2f, hold.ShotValue = 0.7f; });
  Press(KeyCode::Space);
  Frames(10);
  EXPECT_EQ(Shots(), 1u);
  EXPECT_EQ(weapon->GetComponentOf<FireShotState>().Direction, own.Turret()->GetTransform()->Forward());
  EXPECT_EQ(Heard<ShotStrengthEvent>::Events.at(0).Scale, 0.7f);
  Release(KeyCode::Space);
  Frames(2);
  // The next part tests firing on release, without the hold settings.
  weapon->RemoveComponentOf<ShotHold>();

  Give<FireNoticesEnabled>(weapon, [](auto&) {});
  Give<ReleasePoint>(weapon, [](auto& release) { release.Position = {1, 2, 3}; });
  Press(KeyCode::Space);
  Frames(3);
  // Still the one shot from above: holding the key fires nothing now, and only the release adds
  // the second.
  EXPECT_EQ(Shots(), 1u);
  Release(KeyCode::Space);
  Frames(3);
  EXPECT_EQ(Shots(), 2u);
  ASSERT_EQ(Heard<FireReleasedEvent>::Events.size(), 1u);
  EXPECT_EQ(Heard<FireReleasedEvent>::Events[0].Position, Vector3(1, 2, 3));
  EXPECT_TRUE(weapon->HasComponentOf<FireIdleState>());
}

TEST_F(FiringTest, DelayedShotsLeaveLaterOrNotAtAll) {
  Give<ShotDelay>(weapon, [](auto& delay) { delay.Seconds = 0.5f; });
  Give<ShotCooldownSettings>(weapon, [](auto& settings) { settings.Seconds = 10; });
  // A gauge of 2 over a limit of 1 stops even the event that starts the delay. A gauge equal to
  // the limit is allowed, as the change to 1 below shows.
  auto& gauge = Give<WeaponGaugeValue>(weapon, [](auto& value) { value.Value = 2; });
  Give<WeaponGaugeLimit>(weapon, [](auto& limit) { limit.Value = 1; });
  Give<WeaponComponentJ>(weapon, [](auto&) {});
  Press(KeyCode::Space);
  Frames(2);
  EXPECT_TRUE(Heard<DelayedFireEvent>::Events.empty()) << "the gauge is too high";
  gauge.Value = 1;
  // At most 0.4 s of the delay of 0.5 s has passed here; the next four frames complete it.
  Frames(4);
  EXPECT_EQ(Shots(), 0u);
  Frames(4);
  EXPECT_EQ(Shots(), 1u);
  EXPECT_EQ(Heard<DelayedFireEvent>::Events.size(), 1u);

  // Ends the pause of 10 s, so that the held key starts a second delayed shot.
  weapon->GetComponentOf<ShotCooldown>().Value = 0;
  Frames(2);
  EXPECT_EQ(Heard<DelayedFireEvent>::Events.size(), 2u);
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  // Twice the delay: the shot was already announced, but it is dropped with the control.
  Frames(10);
  EXPECT_EQ(Shots(), 1u) << "who is destroyed does not shoot";
}
