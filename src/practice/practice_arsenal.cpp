/*
 * Describes the guns of the practice server as lists of components and chooses among them. Small
 * helpers make single components, one function per gun puts them together, and a table ties each
 * function to an item and a turret. Callers look a gun up by its item or let the level of another
 * player decide. Which gauge a gun has is not stored but found by looking for certain components
 * in its list, so a changed list can change the gauge too.
 */
#include "practice/practice_arsenal.h"

#include <algorithm>

#include "battle/hud/gauges/ammunition_gauges.h"
#include "battle/weapons/barrels/recoil.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/scattered_shots.h"
#include "battle/weapons/firing/shot_power.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/targeting/line_of_sight.h"
#include "battle/weapons/targeting/spread_pattern.h"
#include "battle/weapons/weapon_settings.h"
#include "fx/vehicle_model/animators/fitted_animation.h"
#include "fx/vehicle_model/animators/magazine_animation.h"
#include "fx/vehicle_model/animators/spin_animation.h"
#include "model/vehicle/weapon_state.h"
#include "practice/practice_stock.h"

namespace game {
namespace {

using Parts = std::vector<ComponentPointer>;

// Shared by the component lists and the table below, so the number of shots is the same in both
// places.
constexpr int PelletCount = 16, RepeaterShells = 3;

ComponentPointer Push(float impulse) {
  return Make<ImpactStrength>([=](auto& impact) { impact.Impulse = impulse; });
}
ComponentPointer Recoil(float impulse) {
  return Make<RecoilComponent>([=](auto& recoil) { recoil.Impulse = impulse; });
}
ComponentPointer Charge() {
  return Make<WeaponCharge>([](auto& charge) { charge.Value = 1; });
}
// Takes times and stores rates: 4 seconds to fill and 8 to empty become 0.25 and 0.125.
ComponentPointer Stream(float secondsToFill, float secondsToEmpty) {
  return Make<StreamChargeRates>(
      [=](auto& rates) { rates.FillRate = 1 / secondsToFill, rates.DrainRate = 1 / secondsToEmpty; });
}
// One angle serves as the limit both upwards and downwards.
ComponentPointer Muzzle(float range, float tilt) {
  return Make<AimSettings>([=](auto& aim) { aim.Range = range, aim.MaxUp = aim.MaxDown = tilt; });
}

// Also the base of Heavy, Surge and Repeater, so a change here reaches those guns as well.
Parts Light() {
  return {Make<BarrelShotSettings>([](auto& shot) { shot.Range = 300; }), Make<TwoSidedFanSettings>([](auto& fan) {
            fan.FirstAngle = fan.SecondAngle = 6;
            fan.FirstCount = fan.SecondCount = 9;
          }),
          Push(2), Recoil(1)};
}
Parts Heavy() {
  // Starts with range, fan, push and recoil of Light; the lines below add to them and replace
  // none.
  Parts parts = Light();
  parts.push_back(Make<ShotDelay>([](auto& delay) { delay.Seconds = 0.5f; }));
  parts.push_back(Make<WeaponGaugeValue>());
  parts.push_back(Make<WeaponGaugeLimit>([](auto& limit) { limit.Value = 1; }));
  // The radius equals the `MaxRadius` of the splash on the next line. Launcher and Rocket keep the
  // same pairing with 8, so the two values should be changed together.
  parts.push_back(Make<AreaRadius>([](auto& blast) { blast.Radius = 7, blast.TargetHeight = 1; }));
  parts.push_back(Make<SplashSettings>([](auto& blast) { blast.MaxRadius = 7, blast.MinRadius = 2; }));
  parts.push_back(Make<FitWindowComponent>([](auto& window) { window.End = window.Rate = 1; }));
  parts.push_back(Make<FireNoticesEnabled>());
  return parts;
}
Parts Pellets() {
  return {Muzzle(80, 6), Make<SpreadPattern>([](auto& spread) {
            spread.SpreadX = spread.SpreadY = 3, spread.Count = PelletCount, spread.Seed = 7;
          }),
          Make<FrameStampComponent>(), Push(2.0f / PelletCount), Recoil(2)};  // each pellet adds its share of the push
}
// The charge begins full at 1 and has equal rates for filling and draining. Having a charge also
// means that HasMagazine is false for this gun.
Parts Spray() {
  return {Make<ConeAimSettings>([](auto& aim) { aim.Range = 20, aim.MaxUp = aim.MaxDown = 8, aim.HalfWidth = 8; }),
          Make<ConeFanSettings>([](auto& fan) { fan.RaysPerDegree = 1; }),
          Push(0.1f),
          Charge(),
          Make<ChargeFillRate>([](auto& rate) { rate.Rate = 0.2f; }),
          Make<ChargeDrainRate>([](auto& rate) { rate.Rate = 0.2f; }),
          Make<RampTimesComponent>()};
}
// Uses Stream for its rates where Spray has separate components for filling and draining. Draining
// takes twice as long as filling.
Parts Arc() {
  return {Muzzle(50, 8),
          Make<RayFanSettings>([](auto& fan) { fan.Angle = 6, fan.Count = 4, fan.Rows = 4; }),
          Make<LineOfSightSettings>(),
          Make<TargetSelectionSettings>([](auto& choice) { choice.Interval = 0.5f, choice.SelectsSurface = true; }),
          Make<ShotPower>(),
          Make<ImpactRange>([](auto& impact) { impact.Upper = 0.15f; }),
          Charge(),
          Stream(4, 8)};
}
// A shot costs 0.3 of a charge that begins at 1, so three shots use 0.9 and the rest does not pay
// for a fourth until it has filled up again.
Parts Launcher() {
  return {Muzzle(300, 8),
          Make<ProjectileSettings>([](auto& shell) { shell.StandOff = 0.5f, shell.Speed = 70; }),
          Make<AreaRadius>([](auto& blast) { blast.Radius = 8, blast.TargetHeight = 1; }),
          Make<SplashSettings>([](auto& blast) { blast.MaxRadius = 8, blast.MinRadius = 2; }),
          Make<ElevationDrive>([](auto& drive) { drive.MaxSpeed = 20, drive.Acceleration = 40; }),
          Make<FalloffSettings>([](auto& fall) { fall.InnerRadius = 15, fall.OuterRadius = 90, fall.MinPercent = 20; }),
          Push(4),
          Recoil(1),
          Charge(),
          Make<ChargeFillRate>([](auto& rate) { rate.Rate = 0.2f; }),
          Make<ChargeShotCost>([](auto& shot) { shot.Cost = 0.3f; })};
}

// WeaponReadiness is what sets this gun apart from Light, and HasMagazine looks for it.
Parts Surge() {
  Parts parts = Light();
  parts.push_back(Make<WeaponReadiness>());
  parts.push_back(Make<ReadinessSettings>());
  return parts;
}
Parts Repeater() {
  Parts parts = Light();
  // Hold level, run count and the `Shells` entry in the table share one constant, so they stay
  // equal when it changes.
  parts.push_back(Make<HoldLevels>([](auto& hold) { hold.Level = RepeaterShells; }));
  parts.push_back(Make<RunCountComponent>([](auto& shots) { shots.Count = RepeaterShells; }));
  parts.push_back(Make<CycleTimeComponent>());
  parts.push_back(Make<SplitTimeComponent>());
  parts.push_back(Make<FireNoticesEnabled>());
  return parts;
}

// Has neither a charge nor readiness; DrainDuration alone keeps HasMagazine false.
Parts Seeker() {
  return {Make<DirectedShotSettings>([](auto& shot) { shot.Range = 150; }),
          Make<ReleasePoint>(),
          Make<TimedHold>([](auto& pause) { pause.HoldNeeded = 0.2f; }),
          Make<DrainDuration>([](auto& gauge) { gauge.Seconds = 0.6f; }),
          Make<FireNoticesEnabled>(),
          Push(2),
          Recoil(1)};
}

// Close to Launcher, but slower, with a stronger recoil and without a charge, so HasMagazine is
// true for it.
Parts Rocket() {
  return {Muzzle(300, 8),
          Make<ProjectileSettings>([](auto& rocket) { rocket.StandOff = 0.5f, rocket.Speed = 50; }),
          Make<AreaRadius>([](auto& blast) { blast.Radius = 8, blast.TargetHeight = 1; }),
          Make<SplashSettings>([](auto& blast) { blast.MaxRadius = 8, blast.MinRadius = 2; }),
          Push(4),
          Recoil(2)};
}

/// Bots choose from the first guns of this list. Higher levels add the later ones.
constexpr PracticeGun guns[] = {
    {.Item = PracticeStock::Weapon, .Kind = 1, .Turret = "PracticeTurret", .Parts = Light},
    {.Item = PracticeStock::PelletGun,
     .Kind = 5,
     .Turret = "PelletTurret",
     .Parts = Pellets,
     .Near = 15,
     .Pellets = PelletCount,
     .Shells = 2,
     .ShellPause = 0.6f},
    {.Item = PracticeStock::SprayGun, .Kind = 2, .Turret = "SprayTurret", .Parts = Spray, .Near = 12},
    {.Item = PracticeStock::HeavyGun, .Kind = 6, .Turret = "BoltTurret", .Parts = Heavy},
    {.Item = PracticeStock::ArcGun, .Kind = 4, .Turret = "ArcTurret", .Parts = Arc},
    {.Item = PracticeStock::LauncherGun, .Kind = 11, .Turret = "LauncherTurret", .Parts = Launcher},
    {.Item = PracticeStock::SurgeGun, .Kind = 7, .Turret = "SurgeTurret", .Parts = Surge},
    {.Item = PracticeStock::RepeaterGun,
     .Kind = 10,
     .Turret = "RepeaterTurret",
     .Parts = Repeater,
     .Shells = RepeaterShells,
     .ShellPause = 0.8f},
    {.Item = PracticeStock::SeekerGun, .Kind = 10, .Turret = "SeekerTurret", .Parts = Seeker},
    {.Item = PracticeStock::RocketGun, .Kind = 9, .Turret = "RocketTurret", .Parts = Rocket}};

template <class T>
bool HasPart(const PracticeGun& gun) {
  // Builds a complete list just to search it and drops it afterwards. The cast also finds classes
  // derived from T.
  return std::ranges::any_of(gun.Parts(), [](auto& part) { return dynamic_cast<T*>(part.get()); });
}

}  // namespace

const PracticeGun& PracticeGun::Of(EntityId item) {
  // The item is the key because `Kind` is not unique: two guns have kind 10.
  const auto* found = std::ranges::find(guns, item, &PracticeGun::Item);
  // An item that is not in the table gets the first gun, so the reference is valid for any id.
  return found == std::end(guns) ? guns[0] : *found;
}

const PracticeGun& PracticeGun::ForOther(int place, int level) {
  constexpr int highestLevel = 6;
  // Below level 2 there is one gun. Levels 2 to 5 open the first 4 to 7 guns, and level 6 opens
  // the whole table. The sum must not exceed the table's length, so a shorter table or a higher
  // `highestLevel` needs a look at this line.
  const int kinds = level < 2 ? 1 : level < highestLevel ? level + 2 : std::size(guns);
  // Neighbouring places get different guns and the choice repeats after the last: at level 3 there
  // are 5 kinds, so place 7 gets entry 2, the spray gun. The place must not be negative.
  return guns[place % kinds];
}

bool PracticeGun::HasCharge() const { return HasPart<WeaponCharge>(*this); }
bool PracticeGun::HasMagazine() const {
  // A magazine is what remains when no other gauge fits. A new kind of gauge therefore needs its
  // own test here, or its guns would count as having a magazine.
  return !HasCharge() && !HasPart<WeaponReadiness>(*this) && !HasPart<DrainDuration>(*this);
}

}  // namespace game
