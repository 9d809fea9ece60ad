/*
 * Supplies a table of eleven weapon setups, from which the road tests build guns on the practice
 * server. Each row pairs a kind number with a function that makes the components, and with flags
 * for what the tests should expect of that gun. The private helpers make the components that
 * several rows have in common, so one value there changes every row that calls the helper. The
 * distances and speeds fit a target that the tests hold 15 units in front of the gun.
 */
#pragma once

#include "battle/weapons/barrels/recoil.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/targeting/line_of_sight.h"
#include "battle/weapons/targeting/spread_pattern.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/make.h"
#include "model/vehicle/weapon_state.h"

namespace test {

using namespace game;
using Parts = std::vector<std::shared_ptr<IComponent>>;

/// The settings of a weapon: aiming, firing and pushing.
struct WeaponCase {
  // The kinds run from 1 to 11 without gaps and in table order, so a test can find a kind at
  // All()[kind - 1]. A new row belongs at the end, with the next number.
  int Kind;
  // A function instead of a finished list: the components are made when a gun is armed, not once
  // for the static table.
  std::function<Parts()> Settings;
  // When true, the gauge must show more than two different values while the gun fires and rests;
  // when false, two at most.
  bool HasGauge = false;
  // When true, a shot must create a flying projectile, and the shot alone must not push the
  // target.
  bool HasProjectile = false;
};

/// Has one weapon of each kind, with components that a server may share.
class WeaponCases {
 public:
  static const std::vector<WeaponCase>& All() {
    // Built on the first call and kept until the program ends, so references to the rows stay
    // valid between tests.
    static const std::vector<WeaponCase> kinds{
        {1,
         [] {
           return Parts{Barrel(), Make<TwoSidedFanSettings>([](auto& fan) {
                          // One chained assignment gives both sides of the fan the same angle, 6,
                          // and the same ray count, 9.
                          fan.FirstAngle = fan.SecondAngle = 6, fan.FirstCount = fan.SecondCount = 9;
                        }),
                        Cooldown(), Push()};
         }},
        {2,
         [] {
           return Parts{
               Cone(),     Make<ConeFanSettings>([](auto& fan) { fan.RaysPerDegree = 1; }),
               Cooldown(), Push(),
               Charge(),   Make<StreamChargeRates>([](auto& rates) { rates.FillRate = 0.2f, rates.DrainRate = 0.3f; })};
         },
         true},
        {3,
         [] {
           // Has the same values as kind 2, but the fill rate 0.2 and the drain rate 0.3 come as
           // two components instead of one StreamChargeRates. This covers both ways to describe a
           // charge.
           return Parts{Cone(),
                        Make<ConeFanSettings>([](auto& fan) { fan.RaysPerDegree = 1; }),
                        Cooldown(),
                        Push(),
                        Charge(),
                        Make<ChargeFillRate>([](auto& rate) { rate.Rate = 0.2f; }),
                        Make<ChargeDrainRate>([](auto& rate) { rate.Rate = 0.3f; })};
         },
         true},
        {4,
         [] {
           // Takes its aim settings from Muzzle(), yet the tests expect AltRayTargeting and no
           // AimPoint for this kind.
           return Parts{Muzzle(),
                        Make<RayFanSettings>([](auto& fan) { fan.Angle = 6, fan.Count = 4, fan.Rows = 4; }),
                        Cooldown(),
                        Push(),
                        Charge(),
                        Make<LineOfSightSettings>(),
                        Make<TargetSelectionSettings>([](auto& choice) { choice.Interval = 0.5f; }),
                        Make<StreamChargeRates>([](auto& rates) { rates.FillRate = 0.2f, rates.DrainRate = 0.3f; })};
         },
         true},
        {5,
         [] {
           return Parts{Muzzle(), Make<SpreadPattern>([](auto& spread) {
                          spread.SpreadX = spread.SpreadY = 3, spread.Count = 16, spread.Seed = 7;
                        }),
                        Cooldown(), Push(), Falloff()};
         }},
        {6,
         [] {
           // Carries gauge components but leaves HasGauge false, so its gauge may show at most two
           // values in the test.
           return Parts{Barrel(),
                        Cooldown(),
                        Push(),
                        Make<ShotDelay>([](auto& delay) { delay.Seconds = 0.5f; }),
                        Make<WeaponGaugeValue>(),
                        Make<WeaponGaugeLimit>([](auto& limit) { limit.Value = 0.8f; }),
                        Make<PierceFalloff>([](auto& share) { share.Percent = 50; }),
                        Make<PierceAttenuation>([](auto& share) { share.Percent = 50; })};
         }},
        {7,
         [] {
           return Parts{Barrel(),
                        Cooldown(),
                        Push(),
                        Falloff(),
                        Make<RecoilStrength>([](auto& recoil) { recoil.Value = 0.5f; }),
                        Make<WeaponReadiness>(),
                        Make<ReadinessSettings>([](auto& time) { time.ChargeTime = time.DrainTime = 0.5f; })};
         },
         true},
        {8,
         [] {
           return Parts{Muzzle(),
                        Make<RayFanSettings>([](auto& fan) { fan.Angle = 2, fan.Count = 2, fan.Rows = 2; }),
                        Cooldown(),
                        Make<ImpactRange>([](auto& range) { range.Upper = 1; }),
                        Make<WeaponGaugeValue>(),
                        Make<WeaponGaugeLimit>([](auto& limit) { limit.Value = 0.8f; })};
         }},
        {9,
         [] {
           // Both flags are written out because HasProjectile is the last field: a single true
           // would set HasGauge.
           return Parts{Projectile(),
                        Muzzle(),
                        Cooldown(),
                        Push(),
                        Make<AreaRadius>([](auto& area) { area.Radius = 6, area.TargetHeight = 1; }),
                        Make<SplashSettings>([](auto& splash) { splash.MaxRadius = 6, splash.MinRadius = 2; })};
         },
         false, true},
        {10,
         [] {
           // Uses none of the three shared aim helpers; its range of 200 is set in
           // DirectedShotSettings.
           return Parts{Make<DirectedShotSettings>([](auto& aim) { aim.Range = 200; }),
                        Cooldown(),
                        Push(),
                        Make<ElevationDrive>([](auto& drive) { drive.MaxSpeed = 20, drive.Acceleration = 40; }),
                        Make<ShotHold>([](auto& hold) { hold.HoldNeeded = 0.3f, hold.ShotValue = 0.5f; }),
                        Make<FireNoticesEnabled>()};
         }},
        {11,
         [] {
           // The only row with both flags set: its shots fly, and its charge moves the gauge.
           return Parts{Projectile(),
                        Muzzle(),
                        Cooldown(),
                        Push(),
                        Charge(),
                        Make<ChargeFillRate>([](auto& rate) { rate.Rate = 0.2f; }),
                        Make<ChargeShotCost>([](auto& shot) { shot.Cost = 0.3f; })};
         },
         true, true},
    };
    return kinds;
  }

 private:
  static std::shared_ptr<IComponent> Barrel() {
    return Make<BarrelShotSettings>([](auto& aim) { aim.Range = 200; });
  }
  static std::shared_ptr<IComponent> Muzzle() {
    return Make<AimSettings>([](auto& aim) { aim.Range = 200, aim.MaxUp = aim.MaxDown = 6; });
  }
  static std::shared_ptr<IComponent> Cone() {
    // One chain sets the limits up, down and to the side to 8. The range of 50 still covers a
    // target at 15.
    return Make<ConeAimSettings>([](auto& aim) { aim.Range = 50, aim.MaxUp = aim.MaxDown = aim.HalfWidth = 8; });
  }
  static std::shared_ptr<IComponent> Cooldown() {
    return Make<ShotCooldownSettings>([](auto& shot) { shot.Seconds = 0.5f; });
  }
  static std::shared_ptr<IComponent> Push() {
    return Make<ImpactStrength>([](auto& impact) { impact.Impulse = 1; });
  }
  static std::shared_ptr<IComponent> Falloff() {
    // A target at 15 lies well inside the inner radius of 50.
    return Make<FalloffSettings>([](auto& fall) { fall.InnerRadius = 50, fall.OuterRadius = 100; });
  }
  static std::shared_ptr<IComponent> Charge() {
    return Make<WeaponCharge>([](auto& charge) { charge.Value = 1; });
  }
  static std::shared_ptr<IComponent> Projectile() {
    // At speed 60 a shell needs about 0.25 s for 15 units. The late player test relies on this: it
    // expects the shell in the air after 0.1 s and gone after 0.5 s.
    return Make<ProjectileSettings>([](auto& shell) { shell.StandOff = 0.5f, shell.Speed = 60; });
  }
};

}  // namespace test
