/*
 * Checks what the weapon gauge shows for charge, readiness, draining and countdowns, and when it
 * refuses a press of the fire key. The tests set components on a weapon that belongs to the
 * player's vehicle, let a frame pass and read the panel. States returns only the animations since
 * its last call, so it is also called just to discard earlier ones before a key press.
 */
#include "battle/hud/gauges/weapon_gauges.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "battle/hud/feed_lines.h"
#include "battle/hud/gauges/ammunition_gauges.h"
#include "battle/hud/gauges/gauge_test.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/messages/message_feed.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/entity.h"
#include "model/groups.h"
#include "model/vehicle/weapon_state.h"
#include "platform/machine/input.h"
#include "services/loop/game_time.h"
#include "support/chosen_systems.h"

namespace game {
namespace {

using WeaponGauges = AmmunitionGauges;

TEST_F(WeaponGauges, GaugeShowsTheChargeAndRefusesFireWithoutIt) {
  for (bool isStream : {false, true}) {
    IEntity& gun = Entity<WeaponCharge>();
    // The two calls return different types, so both are cast to void to fit into one conditional
    // expression.
    isStream ? void(gun.AddComponentOf<StreamChargeRates>()) : void(gun.AddComponentOf<ChargeFillRate>());
    IEntity& owner = OwnVehicle();
    gun.JoinGroup<VehicleGroupComponent>(owner);
    // The marker is added again after the gun has joined the group, so the vehicle is announced
    // with its gun.
    owner.RemoveComponentOf<PartsShownMarker>();
    owner.AddComponentOf<PartsShownMarker>();
    gun.GetComponentOf<WeaponCharge>().Value = 0.4f;
    States();
    Frame();
    EXPECT_EQ(Shown(), 0.4f) << isStream;
    Tap(KeyCode::Space);
    EXPECT_EQ(States(), "-");
    // A weapon that is already firing is not refused, although its charge is still 0.4.
    gun.AddComponentOf<TriggerFiringState>();
    Tap(KeyCode::Space);
    EXPECT_EQ(States(), "");
    World().DeleteEntity(gun);
    World().DeleteEntity(owner);
  }
}

/// Installs the system for the weapon's own trigger, in addition to the display.
void AddTrigger(IEngineService& engine) { test::InstallChosen(engine, {"TriggerStateSystem"}); }
INSTALL("HudInstaller.RegisterSystems", 500, &AddTrigger);

TEST_F(WeaponGauges, TriggerPressIsRefusedOnlyIfTheWeaponDoesNotFire) {
  // The reference is used after more components are added, so the component must keep its address.
  float& charge = weapon.AddComponentOf<WeaponCharge>().Value;
  weapon.AddComponentOf<ChargeFillRate>();
  weapon.AddComponentOf<WeaponKindComponent>();
  Enter();
  for (auto [value, states] : {std::pair{0.5f, ""}, {0.0f, "-"}}) {
    charge = value;
    // The frame lets the gauge react to the new charge, and States then drops those animations,
    // leaving only the answer to the key.
    Frame();
    States();
    Tap(KeyCode::Space);
    EXPECT_EQ(States(), states) << value;
  }
}

TEST_F(WeaponGauges, NewsFeedReportsEachChargedWeaponOnce) {
  Enter();
  // The feed keeps its lines between rounds, so told is the total: 1 after the first gun and 2
  // after the second, despite three bursts each.
  for (std::size_t told : {1, 2}) {
    IEntity& gun = Entity<WeaponCharge>();
    gun.JoinGroup<VehicleGroupComponent>(*vehicle);
    for (int burst = 0; burst < 3; ++burst) {
      vehicle->AddComponentOf<ChargeFullMarker>();
      Run(0.2f);
      vehicle->RemoveComponentOf<ChargeFullMarker>();
    }
    const auto lines = LinesOf(*Widget<HudChargedText>().GetComponent<HudMessageFeed>());
    EXPECT_EQ(std::ranges::count(lines, "hudCharged"), told);
    World().DeleteEntity(gun);
  }
}

TEST_F(WeaponGauges, GaugeFollowsReadinessDrainAndCountdown) {
  float& readiness = weapon.AddComponentOf<WeaponReadiness>().Value;
  Enter();
  EXPECT_EQ(Widget<BattleHudPanel>().SegmentMax(), 1);
  readiness = 0.8f;
  Frame();
  EXPECT_EQ(Shown(), 0.8f);
  weapon.AddComponentOf<DrainingState>();
  // Draining scales the level shown when it began: 0.8 * 0.5 = 0.4.
  readiness = 0.5f;
  States();
  Tap(KeyCode::Space);
  EXPECT_EQ(Shown(), 0.4f) << "half of what it was";
  EXPECT_EQ(States(), "-");
  weapon.RemoveComponentOf<DrainingState>();
  weapon.AddComponentOf<ResetState>();
  EXPECT_EQ(Shown(), 0);

  weapon.AddComponentOf<GaugeCountdownComponent>([](auto& countdown) {
    countdown.Duration = 10;
    // With 7 of 10 already elapsed the gauge shows 0.7. The very short frame below keeps it within
    // the tolerance.
    countdown.Start = GameTime::Now() - 7;
  });
  Frame(0.001f);
  EXPECT_EQ(Widget<BattleHudPanel>().SegmentMax(), 2) << "a countdown fills a second half";
  EXPECT_NEAR(Shown(), 0.7f, 0.01f);
  // The countdown is now past its duration and must stop at 1 instead of running on to 1.01.
  Run(3.1f);
  EXPECT_EQ(Shown(), 1);
  weapon.RemoveComponentOf<GaugeCountdownComponent>();
  weapon.RemoveComponentOf<ResetState>();
  Frame();
  EXPECT_EQ(Widget<BattleHudPanel>().SegmentMax(), 1) << "full readiness fills the gauge";
}

TEST_F(WeaponGauges, GaugeFollowsACountdownThatIsOlderThanTheVehicle) {
  weapon.AddComponentOf<DrainDuration>();
  weapon.AddComponentOf<GaugeCountdownComponent>([](auto& countdown) {
    countdown.Duration = 10;
    // The countdown starts from this level, so halfway through it the gauge shows 1 + 5 / 10 =
    // 1.5.
    countdown.Level = 1;
    countdown.Start = GameTime::Now() - 5;
  });
  Enter();
  Frame();
  EXPECT_EQ(Widget<BattleHudPanel>().SegmentMax(), 2);
  EXPECT_NEAR(Shown(), 1.5f, 0.01f);
  weapon.RemoveComponentOf<GaugeCountdownComponent>();
  Run(0.1f);
  EXPECT_EQ(Widget<BattleHudPanel>().SegmentMax(), 1);
  EXPECT_EQ(Shown(), 1) << "the gun is loaded";
}

}  // namespace
}  // namespace game
