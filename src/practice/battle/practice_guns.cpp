/*
 * Keeps count of shells, sets the pause between shots and turns reported hits into damage. Events
 * enter through the constructor: a shot goes to `OnShot`, which redraws the gauge and takes a
 * shell, while hits go to `OnHits`. Shells and running rapid uses lie in `magazines`; `PauseOf`
 * derives the pause from them and `SetPause` writes it to the weapon entity. `ShareWeapon` has to
 * come first for a fighter, because `PauseOf` looks up a magazine entry that must already exist.
 */
#include "practice/battle/practice_guns.h"

#include <algorithm>

#include "app/maps/practice_map.h"
#include "app/prefabs/vehicle_prefabs.h"
#include "battle/hud/gauges/ammunition_gauges.h"
#include "battle/hud/gauges/weapon_gauges.h"
#include "battle/hud/markers/aim_marker.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/shot_power.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/hits/area_hit.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/sight.h"
#include "battle/weapons/weapon_settings.h"
#include "content/assets/asset_request.h"
#include "fx/beams/targeting_display.h"
#include "fx/vehicle_model/animators/magazine_animation.h"
#include "model/groups.h"
#include "model/vehicle/weapon_state.h"
#include "practice/battle/practice_effects.h"
#include "practice/battle/practice_modules.h"
#include "practice/battle/practice_objects.h"
#include "practice/practice_arsenal.h"
#include "practice/practice_stock.h"
#include "render/decals/impact_mark.h"
#include "ui/looks/ui_surface.h"

namespace game {

BATTLE_TOPIC(40, PracticeGuns);

static bool Burns(const PracticeGun& gun) { return gun.Item == PracticeStock::SprayGun; }

PracticeGuns::PracticeGuns(PracticeBattle& battle) : BattleTopic(battle) {
  AnswerFighter<BarrelDirectionEvent>([this](auto&, PracticeFighter& shooter) { OnShot(shooter); });
  AnswerFighter<HitListEvent>([this](auto& shot, PracticeFighter& shooter) {
    // Only a gun with `ShotPower` scales its damage by the factor in the event. The clamp keeps
    // that damage between nothing and the full amount.
    const bool hasPower = shooter.WeaponEntity().HasComponentOf<ShotPower>();
    OnHits(shooter, shot.Hits, hasPower ? Mathf::Clamp01(shot.Factor) : 1);
  });
  AnswerFighter<ProjectileHitListEvent>([this](auto& shell, PracticeFighter& shooter) { OnHits(shooter, shell.Hits); });
  AnswerFighter<SplashResultEvent>([this](auto& blast, PracticeFighter& shooter) {
    constexpr float shareNextToAShell = 0.5f;
    OnHits(shooter, blast.SplashHits, shareNextToAShell);
  });
}

void PracticeGuns::OnJoin(PracticeFighter& person) {
  constexpr int id = 30;
  Battle.Topic<PracticeObjects>().ShareOwn(
      person, id,
      {std::make_shared<VehicleGroupComponent>(person.VehicleId()),
       Make<MarkLookComponent>([&](auto& look) { look.IconKey = person.Vehicle.Sign; }),
       Make<AssetRequestComponent>(
           [](auto& prefab) { prefab.Reference = std::make_shared<AssetReference>("ImpactMark"); })},
      "mark", true);
  if (person.IsAlive()) DrainGauge(person);  // the game of a latecomer first shows an empty gauge
}

void PracticeGuns::ShareWeapon(const PracticeFighter& fighter) {
  std::vector<ComponentPointer> components{std::make_shared<VehicleGroupComponent>(fighter.VehicleId()),
                                           std::make_shared<PlayerGroupComponent>(fighter.PlayerId()),
                                           std::make_shared<TeamGroupComponent>(Battle.SideId(fighter.Side))};
  for (auto& setting : VehicleKinds::MediumTurret()) components.push_back(setting);
  const PracticeGun& gun = PracticeGun::Of(fighter.Vehicle.Gun);
  // This must precede `PauseOf` below, which throws without an entry. Only the shells are reset:
  // `RapidUses` and `Shots` carry on, because timers that are still running compare or change
  // them.
  magazines[fighter.Number].Shells = gun.Shells;
  for (auto& part : gun.Parts()) {
    components.push_back(part);
    if (auto cycle = std::dynamic_pointer_cast<CycleTimeComponent>(part)) cycle->Value = fighter.Vehicle.Reload;
    constexpr float overlap = 0.5f;  // seconds; loading begins during the last shot
    // With a reload of 8 s and a shell pause of 2 s, the value is 8 - 2 + 0.5 = 6.5 s.
    if (auto split = std::dynamic_pointer_cast<SplitTimeComponent>(part))
      split->Value = fighter.Vehicle.Reload - gun.ShellPause + overlap;
  }
  components.push_back(Make<ShotCooldownSettings>([&](auto& cooldown) { cooldown.Seconds = PauseOf(fighter); }));
  components.push_back(Make<ChargeOwnerComponent>(
      // Only the id is sent.
      [&](auto& charge) { charge.Owner = std::make_shared<ServerEntity>(fighter.VehicleId()); }));
  // Sights, markers and counters serve a player's screen, so the weapons of bots go without them.
  // `SetShells` relies on this when it stops at a weapon without `ShellCount`.
  if (fighter.IsPerson()) {
    components.push_back(Make<TargetMarkerSettings>());
    if (!Burns(gun)) components.push_back(Make<SightSettings>());  // flames would fill the whole sight
    components.push_back(Make<AimMarkerColor>([&](auto& mark) {
      mark.Color = gun.HasCharge() ? UiSurface::Warning : gun.Shells > 1 ? UiSurface::Main : Color::White;
    }));
    const bool isHeavy = gun.Item == PracticeStock::HeavyGun;
    if (isHeavy) components.push_back(Make<BeamSightSettings>());
    if (isHeavy || Burns(gun)) components.push_back(Make<MultiTargetMarker>());
    if (gun.Shells > 1) components.push_back(Make<ShellCount>([&](auto& shells) { shells.Count = gun.Shells; }));
    if (gun.HasMagazine())
      components.push_back(Make<MagazineSettings>([&](auto& magazine) {
        magazine.Capacity = gun.Shells;
        magazine.ReloadTime = fighter.Vehicle.Reload;
      }));
    if (!gun.HasCharge()) AddCountdown(components);
  }
  components.push_back(Make<WeaponKindComponent>([&](auto& kind) { kind.Kind = gun.Kind; }));
  components.push_back(Make<WeaponPartsComponent>([&](auto& parts) { parts.Turret = gun.Turret; }));
  Stage.Share(fighter.WeaponId(), components, "weapon");
  // The entity has to be shared before this call, which finds it by its id and also sets the times
  // of `ReadinessSettings` if the gun's parts include them.
  SetPause(fighter);
}

/// Fills the gauge of a gun until the battle starts.
void PracticeGuns::AddCountdown(std::vector<ComponentPointer>& components) const {
  // Before the start, the time left includes the wait: 610 s left of a battle of 600 s gives 10 s
  // to the start, and a countdown of 10.5 s.
  const double toStart = Battle.TimeLeft() - Rules.Length;  // seconds; negative after the start
  if (toStart <= 0) return;
  constexpr double delay = 0.5;  // seconds until a slow client knows of the start; a full gauge would show a refusal
  components.push_back(Make<GaugeCountdownComponent>([&](auto& gauge) {
    gauge.Level = 1;  // the first half of the gauge is full from the beginning
    gauge.Duration = static_cast<float>(toStart + delay);
    gauge.Start = Later.In(0);
  }));
}

void PracticeGuns::OnStart() {
  constexpr double interval = 0.1;  // seconds
  Later.Every(interval, [this] {
    for (const PracticeFighter& fighter : Battle.Fighters()) SeekTarget(fighter);
  });
  for (const PracticeFighter& fighter : Battle.Fighters()) {
    if (ServerEntity* weapon = Stage.Find(fighter.WeaponId())) Stage.Remove<GaugeCountdownComponent>(*weapon);
    // The game of a latecomer can still be creating the vehicle, and then shows an empty gauge.
    fighter.IsAlive() && !fighter.HasMoved() ? DrainGauge(fighter) : FillGauge(fighter);
  }
}

/// Moves the point at which a seeker gun shoots to the nearest enemy before the turret. Without such an enemy, the gun
/// shoots straight ahead.
void PracticeGuns::SeekTarget(const PracticeFighter& shooter) {
  constexpr float range = 100, halfAngle = 20;  // m, degrees
  if (!shooter.IsAlive() || !shooter.WeaponEntity().HasComponentOf<ReleasePoint>()) return;
  const Vector3 place = shooter.PresentPosition(), ahead = shooter.Aim();
  // The goal doubles as the limit for the search. It begins 100 m ahead, and each enemy that is
  // accepted pulls it closer: after one at 60 m, another at 80 m is skipped before the costlier
  // check for walls.
  Vector3 goal = place + ahead * range;
  for (const PracticeFighter& enemy : Battle.Fighters()) {
    if (enemy.Side == shooter.Side || !enemy.IsAlive()) continue;
    const Vector3 there = enemy.PresentPosition();
    if (Vector3::Distance(place, there) >= Vector3::Distance(place, goal)) continue;
    if (Vector3::Angle(ahead, there - place) < halfAngle && !PracticeWalls::StandBetween(place, there)) goal = there;
  }
  constexpr float change = 0.1f;  // m
  // The search runs ten times a second, so tiny movements are not worth a message to the clients.
  if (Vector3::Distance(shooter.WeaponEntity().GetComponentOf<ReleasePoint>().Position, goal) < change) return;
  Stage.Change<ReleasePoint>(shooter.WeaponEntity(), [&](auto& point) { point.Position = goal; });
}

void PracticeGuns::FillGauge(const PracticeFighter& shooter, float value) {
  ServerEntity* weapon = Stage.Find(shooter.WeaponId());
  if (!weapon || !weapon->HasComponentOf<DrainDuration>()) return;
  Stage.SendTo(shooter.PlayerId(), Make<DrainValueEvent>([=](auto& gauge) { gauge.Value = value; }), {weapon});
}

/// Empties the gauge of a gun that has fired, then fills it until the next shot.
void PracticeGuns::DrainGauge(const PracticeFighter& shooter) {
  const auto* gauge = shooter.WeaponEntity().TryGetComponentOf<DrainDuration>();
  if (!gauge) return;
  constexpr int steps = 20;
  // The drain takes at most half of the pause, which leaves the other half for filling.
  const float pause = PauseOf(shooter), drain = std::min(gauge->Seconds, pause / 2);
  // Each call takes a new shot number, and its timers act only while that number is the latest. A
  // newer shot thus silences the remaining steps of the older one, which would otherwise make the
  // gauge jump. The timers hold a reference to the fighter, so it must outlive them.
  const auto after = [this, &shooter, shot = ++magazines[shooter.Number].Shots](float seconds, auto act) {
    Later.After(seconds, [=, this, &shooter] {
      if (shooter.IsAlive() && shot == magazines[shooter.Number].Shots) act();
    });
  };
  const auto tell = [this, &shooter](std::shared_ptr<EcsEvent> event) {
    Stage.SendTo(shooter.PlayerId(), std::move(event), {&shooter.WeaponEntity()});
  };
  tell(Make<DrainStartedEvent>());
  after(drain, [=] { tell(Make<DrainEndedEvent>()); });
  for (int step = 1; step <= steps; ++step) {
    const float share = static_cast<float>(step) / steps;
    // With a drain of 0.3 s and a pause of 2 s, step 10 of 20 comes after 0.3 + 1.7 / 2 = 1.15 s
    // and shows a half-full gauge.
    after(Mathf::Lerp(drain, pause, share), [=, this, &shooter] { FillGauge(shooter, share); });
  }
}

/// Removes a shell from the magazine. An empty magazine is reloaded as a whole.
void PracticeGuns::OnShot(const PracticeFighter& shooter) {
  // The gauge comes before the shell is removed, because it needs the pause after the shot just
  // fired. Once the count has dropped, `PauseOf` describes the following shot: a magazine going
  // from 2 to 1 would already show the long reload.
  if (shooter.IsHere()) DrainGauge(shooter);
  const int all = PracticeGun::Of(shooter.Vehicle.Gun).Shells;
  // A reference, so the check after `SetShells` sees the reduced count.
  const Magazine& magazine = magazines[shooter.Number];
  // Guns with a single shell have no magazine to count, and shots during rapid fire cost no
  // shells.
  if (all < 2 || magazine.Shells < 1 || magazine.RapidUses > 0 || !shooter.IsHere()) return;
  SetShells(shooter, magazine.Shells - 1);
  if (magazine.Shells > 0) return;
  constexpr float ahead = 0.2f;  // seconds; the shooter's client must know the shells before the next shot
  Later.After(shooter.Vehicle.Reload - ahead, [this, &shooter, all] {
    if (shooter.IsHere()) SetShells(shooter, all);
  });
}

void PracticeGuns::SetShells(const PracticeFighter& fighter, int shells) {
  ServerEntity& weapon = fighter.WeaponEntity();
  // The count must change before `SetPause`, which derives the next pause from it.
  magazines[fighter.Number].Shells = shells;
  SetPause(fighter);
  if (weapon.HasComponentOf<RunCountComponent>())
    Stage.Change<RunCountComponent>(weapon, [=](auto& count) { count.Count = shells; });
  const bool isEmpty = shells == 0, isFull = shells == PracticeGun::Of(fighter.Vehicle.Gun).Shells;
  // True only when the gun passes between empty and loaded. In a magazine of 3, going from 3 to 2
  // changes nothing here; 1 to 0 sets the level to 0 and blocks the gun, and the reload to 3 sets
  // the level to 3 and unblocks it.
  if (weapon.HasComponentOf<HoldLevels>() && isEmpty != weapon.HasComponentOf<FireBlocked>()) {
    Stage.Change<HoldLevels>(weapon, [=](HoldLevels& hold) { hold.Level = static_cast<float>(shells); });
    Stage.Mark<FireBlocked>(weapon, isEmpty);
  }
  if (!weapon.HasComponentOf<ShellCount>()) return;
  Stage.Change<ShellCount>(weapon, [=](ShellCount& count) { count.Count = shells; });
  if (isEmpty) Stage.Send(Make<ReloadStartedEvent>(), {&weapon});
  if (isFull) Stage.Send(Make<MagazineFullEvent>(), {&weapon});
}

/// Returns the pause after the next shot. The last shell of a magazine is followed by the time for reloading. The
/// shooter's client gets each pause before the shot, so that a slow connection does not matter.
float PracticeGuns::PauseOf(const PracticeFighter& fighter) const {
  const PracticeGun& gun = PracticeGun::Of(fighter.Vehicle.Gun);
  const Magazine& magazine = magazines.at(fighter.Number);
  // With 3 shells, the pauses after the first two shots are `ShellPause`, and the one after the
  // third is `Reload`.
  const bool loads = gun.Shells == 1 || magazine.Shells == 1;
  const float pause = loads ? fighter.Vehicle.Reload : gun.ShellPause;
  constexpr float rapidPause = 0.4f;
  if (magazine.RapidUses == 0) return pause;
  // Rapid fire halves the pause of a gun with a charge, so 3 s become 1.5 s. Other guns wait 0.4 s
  // at most, and a shorter pause stays as it is.
  return gun.HasCharge() ? pause / 2 : std::min(pause, rapidPause);
}

void PracticeGuns::SetPause(const PracticeFighter& fighter) {
  ServerEntity* weapon = Stage.Find(fighter.WeaponId());
  if (!weapon) return;
  const float pause = PauseOf(fighter);
  Stage.Change<ShotCooldownSettings>(*weapon, [=](auto& cooldown) { cooldown.Seconds = pause; });
  if (!weapon->HasComponentOf<ReadinessSettings>()) return;
  constexpr float drains = 0.2f;  // share of the pause in which the charge empties; it refills in the rest
  // The two times add up to the pause: 2 s are split into 0.4 s of draining and 1.6 s of charging.
  Stage.Change<ReadinessSettings>(
      *weapon, [=](auto& times) { times.DrainTime = drains * pause, times.ChargeTime = (1 - drains) * pause; });
}

void PracticeGuns::FireRapidly(const PracticeFighter& fighter, float seconds) {
  const auto change = [this, &fighter](int uses) {
    // Uses are counted because they can overlap. Two uses of 10 s that begin at 0 s and 4 s give
    // counts of 1, 2, 1 and 0, so rapid fire ends at 14 s and not at 10 s. The count also changes
    // while the fighter is not here; otherwise a start and its end would not cancel out.
    magazines[fighter.Number].RapidUses += uses;
    const int shells = PracticeGun::Of(fighter.Vehicle.Gun).Shells;
    // A magazine is filled both at the start and at the end of a use. `SetShells` updates the
    // pause itself, so only guns with one shell need `SetPause`.
    if (fighter.IsHere()) shells > 1 ? SetShells(fighter, shells) : SetPause(fighter);
  };
  change(1);
  Later.After(seconds, [change] { change(-1); });
}

/// Damages each victim once, by the share of the pellets that hit it.
void PracticeGuns::OnHits(PracticeFighter& shooter, const std::vector<HitSnapshot>& hits, float share) {
  // A gun with 50 damage and 10 pellets causes 5 per pellet, so 4 hits cost the victim 20, or 10
  // at a share of one half.
  const auto ofOne = share * shooter.Vehicle.Damage / static_cast<float>(PracticeGun::Of(shooter.Vehicle.Gun).Pellets);
  for (PracticeFighter& victim : Battle.Fighters()) {
    const auto count =
        std::ranges::count_if(hits, [&](const HitSnapshot& hit) { return Battle.FighterOf(hit.Entity) == &victim; });
    // Without this, fighters that were not hit would be heated by a burning gun too.
    if (count == 0) continue;
    Battle.Damage(victim, shooter, ofOne * static_cast<float>(count));
    if (victim.Side != shooter.Side && Burns(PracticeGun::Of(shooter.Vehicle.Gun)))
      Battle.Topic<PracticeEffects>().Heat(victim);
  }
  // Drones belong to no fighter's count above, so each hit is also offered to the modules.
  for (const HitSnapshot& hit : hits) Battle.Topic<PracticeModules>().ShootDownDrone(hit.Entity, shooter);
}

}  // namespace game
