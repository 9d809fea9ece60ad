/*
 * Checks what the ammunition gauge shows for different kinds of weapon: magazines, cooldowns,
 * draining and charged weapons, and the ratio slider. Each test puts its settings on the weapon
 * before calling Enter, then sends events or changes components and reads the gauge through Shown.
 * ExchangeMap is used mid-test to check that a running reload or drain keeps its progress.
 */
#include "battle/hud/gauges/ammunition_gauges.h"

#include <gtest/gtest.h>

#include "battle/hud/gauges/gauge_test.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/weapon_settings.h"
#include "model/vehicle/weapon_state.h"

namespace game {
namespace {

TEST_F(AmmunitionGauges, MagazineLosesShellsWithShotsAndReloadsOneByOne) {
  weapon.AddComponentOf<MagazineSettings>([](auto& magazine) { magazine.Capacity = 4, magazine.ReloadTime = 8; });
  weapon.AddComponentOf<ShellCount>().Count = 3;
  Enter();
  EXPECT_EQ(Shown(), 3);
  Send<FireEvent>(weapon);
  EXPECT_EQ(Shown(), 2);
  Send<ReloadStartedEvent>(weapon);
  Frame(3);
  Frame();
  // Reloading does not build on the 2 shells left, as the gauge is now below 2. The value fits 2
  // seconds per shell: one is full after 3 seconds, and the half-loaded next one counts as 0.5 *
  // 0.5 = 0.25.
  EXPECT_EQ(Shown(), 1.25f);
  // Losing and regaining control must neither restart nor finish the reload.
  vehicle->RemoveComponentOf<ControlEnabledComponent>();
  vehicle->AddComponentOf<ControlEnabledComponent>();
  Frame();
  EXPECT_GT(Shown(), 1.25f) << "loading continues when the player can drive again";
  EXPECT_LT(Shown(), 2);
  Send<MagazineFullEvent>(weapon);
  Frame();
  EXPECT_EQ(Shown(), 4);
}

TEST_F(AmmunitionGauges, MagazineWithoutShellCountFillsUntilTheNextShot) {
  weapon.AddComponentOf<MagazineSettings>().Capacity = 1;
  weapon.AddComponentOf<ShotCooldownSettings>().Seconds = 2;
  Enter();
  for (float seconds : {2.0f, 0.5f, 0.0f}) {
    weapon.GetComponentOf<ShotCooldown>().Value = seconds;
    Frame();
    // The gauge follows the remaining cooldown: 2 of 2 seconds give 0, 0.5 gives 0.75, and none
    // gives 1.
    EXPECT_EQ(Shown(), 1 - seconds / 2);
  }
}

TEST_F(AmmunitionGauges, MagazineIsShownCorrectlyOnAnotherMap) {
  weapon.AddComponentOf<MagazineSettings>([](auto& magazine) { magazine.Capacity = 4, magazine.ReloadTime = 8; });
  weapon.AddComponentOf<ShellCount>().Count = 3;
  Enter();
  ExchangeMap();
  EXPECT_EQ(Shown(), 3);
  Send<ReloadStartedEvent>(weapon);
  Frame(3);
  ExchangeMap();
  // Only near 1.25, since some time may pass while the map is exchanged.
  EXPECT_NEAR(Shown(), 1.25f, 0.1f);
}

TEST_F(AmmunitionGauges, GaugeEmptiesWhenTheLastWeaponIsRemoved) {
  const auto load = [&](IEntity& gun, int shells) {
    gun.AddComponentOf<MagazineSettings>([=](auto& magazine) { magazine.Capacity = shells; });
    gun.AddComponentOf<ShellCount>().Count = shells;
  };
  load(weapon, 4);
  Enter();
  EXPECT_EQ(Shown(), 4);
  IEntity& next = Entity();
  next.JoinGroup<VehicleGroupComponent>(*vehicle);
  load(next, 3);
  // The remaining weapon of the vehicle takes over the gauge with its own capacity of 3. Removing
  // that one empties the gauge without a frame.
  World().DeleteEntity(weapon);
  Frame();
  EXPECT_EQ(Shown(), 3);
  World().DeleteEntity(next);
  EXPECT_EQ(Shown(), 0);
}

TEST_F(AmmunitionGauges, DrainingGaugeFollowsACurve) {
  weapon.AddComponentOf<DrainDuration>().Seconds = 4;
  Enter();
  Send<DrainStartedEvent>(weapon);
  Frame(2);
  Frame();
  // Halfway through 4 seconds the gauge is at 0.75, not 0.5, which fits 1 - 0.5 * 0.5: it drains
  // slowly at first.
  EXPECT_EQ(Shown(), 0.75f);
  ExchangeMap();
  EXPECT_NEAR(Shown(), 0.75f, 0.05f);
  Send<DrainEndedEvent>(weapon);
  DrainValueEvent refill;
  refill.Value = 0.5f;
  Send(weapon, refill);
  Frame();
  EXPECT_EQ(Shown(), 0.5f);
}

TEST_F(AmmunitionGauges, WeaponIsReadyIfChargedAndNotCoolingDown) {
  weapon.AddComponentOf<WeaponGaugeValue>().Value = 0.5f;
  float& charge = weapon.AddComponentOf<WeaponGaugeLimit>().Value;
  Enter();
  // The gauge shows WeaponGaugeLimit, and WeaponGaugeValue is the 0.5 it has to reach. Exactly 0.5
  // is enough, while 0.9 is not ready during a cooldown.
  for (auto [value, cooldown, isReady] : {std::tuple(0.4f, 0.0f, false), {0.5f, 0.0f, true}, {0.9f, 1.0f, false}}) {
    charge = value;
    weapon.GetComponentOf<ShotCooldown>().Value = cooldown;
    Frame();
    EXPECT_EQ(Shown(), value);
    EXPECT_EQ(weapon.HasComponentOf<WeaponReadyMarker>(), isReady);
  }
}

TEST_F(AmmunitionGauges, RatioMovesTheSliderAndIncrementsLetTheGaugePulse) {
  const Ref<Slider>& bar = Widget<RatioSliderView>().Bar;
  weapon.AddComponentOf<WeaponKindComponent>();
  weapon.AddComponentOf<MagazineSettings>().Capacity = 4;
  Enter();
  auto& ratio = weapon.AddComponentOf<RatioComponent>([](auto& share) { share.Value = 1, share.Full = 4; });
  EXPECT_EQ(bar->Value(), 0.25f);
  EXPECT_TRUE(bar->IsActiveAndEnabled());
  // Changing the value does not move the slider by itself; the event makes it read 3 / 4.
  ratio.Value = 3;
  Send<RatioChangedEvent>(weapon);
  EXPECT_EQ(bar->Value(), 0.75f);
  IEntity& shorter = Entity();
  shorter.AddComponentOf<RatioComponent>([](auto& share) { share.Value = 1, share.Full = 4; });
  EXPECT_EQ(bar->Value(), 0.75f) << "the longest one counts";
  // The slider falls back to the other entity's 1 / 4 and is hidden only when no ratio is left.
  weapon.RemoveComponentOf<RatioComponent>();
  EXPECT_EQ(bar->Value(), 0.25f);
  World().DeleteEntity(shorter);
  EXPECT_FALSE(bar->IsActiveAndEnabled());
  AmountIncrementEvent increment;
  increment.Value = 1.5f;
  // Discards the states recorded so far, so the check below sees just the two pulses.
  States();
  Send(weapon, increment);
  Send(weapon, increment);
  EXPECT_EQ(weapon.GetComponentOf<AccumulatedAmount>().Value, 3);
  EXPECT_EQ(States(), "++");
}

}  // namespace
}  // namespace game
