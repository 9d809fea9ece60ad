/*
 * Carries out the active modules of people and bots. Use chooses the effect by the item: repairs,
 * shields, drones and camouflage run here on timers, while the client works out jumps, blasts and
 * strikes from the settings that AddSettings provides. Hits reported by the client come back
 * through OnHits, which turns them into damage. Raised shields are kept in a table against which
 * shots are tested, and drones are entities that are looked up by id for each shot. Delayed steps
 * check again whether the user or the entity still exists, since both can be lost in the meantime.
 */
#include "practice/battle/practice_modules.h"

#include <algorithm>

#include "app/maps/practice_map.h"
#include "battle/camera/shake/shake_triggers.h"
#include "battle/teams/hostility.h"
#include "battle/weapons/firing/body_pose_shot.h"
#include "battle/weapons/hits/area_hit.h"
#include "battle/weapons/hits/vehicle_blast.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/world/objects/deploy_placement.h"
#include "battle/world/objects/ground_object.h"
#include "fx/vehicle_model/materials/transparency_fade.h"
#include "fx/vehicle_model/part_effects.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/vehicle/companion.h"
#include "practice/battle/practice_bots.h"
#include "practice/battle/practice_effects.h"
#include "practice/battle/practice_guns.h"
#include "practice/battle/practice_mines.h"
#include "practice/battle/practice_objects.h"
#include "practice/battle/practice_places.h"
#include "practice/battle/practice_slots.h"
#include "practice/practice_items.h"

namespace game {

BATTLE_TOPIC(130, PracticeModules);

// A module's bonus lengthens the shield, the drone and the camouflage, but not the rapid fire.
static constexpr float RapidFireTime = 4, ShieldTime = 8, DroneTime = 12, CamouflageTime = 8;  // seconds
static constexpr double TimeToLift = 0.5;  // seconds until a jumping vehicle has reported its flight
static constexpr float HealthOfARepairStep = 100;
static constexpr float DroneReach = 50;  // m
static constexpr float BlastDamage = 120, StrikeDamage = 150, DroneDamage = 40;

PracticeModules::PracticeModules(PracticeBattle& battle) : BattleTopic(battle) {
  // The kind of event decides the base damage: a splash report counts as a blast with 120, a list
  // of projectile hits as a strike with 150.
  Answer<SplashResultEvent>([this](auto& blast, auto& targets) { OnHits(targets, blast.SplashHits, BlastDamage); });
  Answer<ProjectileHitListEvent>([this](auto& strike, auto& targets) { OnHits(targets, strike.Hits, StrikeDamage); });
}

/// Damages the vehicles that were hit by the module in a slot. Guns and mines report their hits in the same events.
void PracticeModules::OnHits(const Targets& source, const std::vector<HitSnapshot>& hits, float damage) {
  PracticeFighter* user = source.empty() ? nullptr : Battle.OwnerOf(source.front());
  // Without the test of the slot, the splash of a gun would deal the damage of the module as well.
  if (!user || !PracticeSlots::IsAt(PracticeSlots::WeaponModule, *source.front())) return;
  for (const HitSnapshot& hit : hits) {
    PracticeFighter* victim = Battle.FighterOf(hit.Entity);
    // The bonus is that of the module on the weapon. With 0.5, a strike deals 150 * 1.5 = 225.
    if (victim) Battle.Damage(*victim, *user, damage * (1 + user->Vehicle.OfWeapon.Bonus));
  }
}

void PracticeModules::OnStart() {
  constexpr double interval = 15;  // seconds
  // One turn serves at most one bot of the whole battle, so with several bots each waits longer
  // than 15 seconds between uses.
  Later.Every(interval, [this] { UseThoseOfBots(); });
}

void PracticeModules::AddSettings(std::vector<ComponentPointer>& components, const PracticeModule& module) {
  if (module.Item == PracticeItem::Blast) {
    components.push_back(Make<BlastSettings>());
    // The bonus raises the impulse and leaves the radius at 14 m: 0.2 gives an impulse of 12. The
    // damage gets its bonus separately, in OnHits.
    PracticeMines::AddBlast(components, 14, 10 * (1 + module.Bonus));
  } else if (module.Item == PracticeItem::Strike) {
    components.push_back(Make<BlastSettings>([](auto& strike) { strike.Range = 25; }));
  } else if (module.Item == PracticeItem::Jump) {
    components.push_back(Make<VerticalImpulseSettings>([](auto& jump) { jump.Force = 800000, jump.WorldUp = true; }));
    components.push_back(Make<ImpulseAmount>([&](auto& amount) { amount.Value = 1 + module.Bonus; }));
  } else if (module.Item == PracticeItem::Shield) {
    components.push_back(Make<NeedsGroundAhead>());
  }
}

void PracticeModules::Use(PracticeFighter& user, const PracticeModule& module) {
  // Item 0 passes even when the vehicle is destroyed. Repair tests for life itself, before the
  // effect and at each step.
  if (module.Item != 0 && !user.IsAlive()) return;
  const float bonus = module.Bonus;
  // Set by the cases that end with `break`. Those that return never reach ShowEffect at the end,
  // so their slot shows no running time.
  float seconds = 0;
  PracticeEffects& effects = Battle.Topic<PracticeEffects>();
  switch (module.Item) {
    case 0:
      return Repair(user, HealthOfARepairStep);
    case PracticeItem::FieldRepair:
      return Repair(user, HealthOfARepairStep * (1 + bonus));
    case PracticeItem::RapidFire:
      seconds = RapidFireTime;
      Battle.Topic<PracticeGuns>().FireRapidly(user, seconds);
      effects.Show(user, Make<TurretEffectOn>(), seconds);
      break;
    case PracticeItem::Mine:
      return Battle.Topic<PracticeMines>().Lay(user, bonus);
    case PracticeItem::Shield:
      seconds = ShieldTime * (1 + bonus);
      RaiseShield(user, seconds);
      break;
    case PracticeItem::Drone:
      seconds = DroneTime * (1 + bonus);
      SendDrone(user, seconds);
      break;
    case PracticeItem::Camouflage:
      seconds = CamouflageTime * (1 + bonus);
      Hide(user, seconds);
      break;
    case PracticeItem::Jump:  // the client lifts the vehicle
      // PracticeNeighbours takes the vehicle as flying until this time, though its last known
      // position is still on the ground. It therefore asks for movement every 0.1 seconds from the
      // start of the jump.
      user.FliesUntil = Later.Now + TimeToLift;
      effects.Show(user, Make<HullEffectOn>(), 2 * TimeToLift);
      return Shake(user, true);
    case PracticeItem::Blast:  // the client reports which vehicles are hit
    case PracticeItem::Strike:
      // Only the camera is handled here. The damage follows in OnHits when the report of the
      // client arrives.
      return Shake(user, false);
    default:
      throw InvalidOperationError(FormatText("Use has no effect for module {0}", module.Item));
  }
  if (user.IsPerson()) Battle.Topic<PracticeSlots>().ShowEffect(user, module.Item, seconds);
}

/// Shakes the camera of the module's user after a jump or a blast.
void PracticeModules::Shake(const PracticeFighter& user, bool isUpwards) {
  constexpr float seconds = 0.7f;
  ServerEntity& vehicle = user.VehicleEntity();
  if (!isUpwards) {
    Stage.Replace(vehicle, Make<ShakeDurationComponent>([](auto& shake) { shake.Seconds = seconds; }));
    return;
  }
  // Tests for presence at each call, because the second push comes 0.7 seconds later and the user
  // may have left by then.
  const auto push = [this, &user](float scale) {
    if (!user.IsHere()) return;
    Stage.SendTo(user.PlayerId(),
                 Make<ShakeDirectionEvent>([=](auto& shake) { shake.Direction = Vector3::Up, shake.Scale = scale; }),
                 {&user.VehicleEntity()});
  };
  push(0.5f);
  // Follows the first push with one of scale 0. The timer holds a copy of `push`, since the local
  // one ends with this method.
  Later.After(seconds, [=] { push(0); });
}

void PracticeModules::Repair(PracticeFighter& user, float healthOfAStep) {
  constexpr int steps = 4;
  constexpr double pause = 0.5;  // seconds
  if (user.IsAlive()) Battle.Topic<PracticeEffects>().Show(user, Make<BurstEffectOn>(), pause * steps);
  // Spreads the repair over two seconds: with 100 health a step, up to 100 is restored after 0.5,
  // 1, 1.5 and 2 seconds, 400 in all. A step that finds the vehicle destroyed is skipped, but the
  // later ones stay scheduled.
  for (int step = 1; step <= steps; ++step) {
    Later.After(pause * step, [=, this, &user] {
      if (user.IsAlive()) Battle.Heal(user, healthOfAStep);
    });
  }
}

/// Whether the place for the shield is free of walls and vehicles.
bool PracticeModules::HasRoomForShield(const PracticeFighter& user) const {
  constexpr float distance = DeployPlacement::ProbeDistance, room = 6;  // m
  const Vector3 place = user.PresentPosition(), ahead = user.Heading() * Vector3::Forward;
  // Looks one metre beyond the place of the shield, so a wall directly at that place counts as an
  // obstacle too.
  return PracticeWalls::RoomBefore(place, ahead, distance + 1) > distance &&
         Battle.Topic<PracticePlaces>().IsFree(place + ahead * distance, room);
}

void PracticeModules::RaiseShield(const PracticeFighter& user, float seconds) {
  const EntityId shield =
      Battle.Topic<PracticeObjects>()
          .Share({std::make_shared<VehicleGroupComponent>(user.VehicleId()),
                  std::make_shared<TeamGroupComponent>(Battle.SideId(user.Side)), Make<TeamComponent>([&](auto& team) {
                    team.Team = static_cast<std::uint8_t>(Battle.TeamOf(user.Side));
                  }),
                  Make<DeployedObjectComponent>()},
                 "shield")
          .Id();
  const Quaternion heading = user.Heading();
  // IsShielded works from this entry and not from the entity. It needs the middle of the shield
  // and the direction it faces, both fixed at the moment of raising, so the shield does not follow
  // the vehicle.
  shields[shield] = {user.Position() + heading * Vector3::Forward * DeployPlacement::ProbeDistance, heading};
  Later.After(seconds, [=, this] {
    constexpr float fade = 0.5f;
    // From here on shots pass, while the entity stays for another half second without its team. It
    // is looked up by id because it may already be gone.
    shields.erase(shield);
    if (ServerEntity* sinking = Stage.Find(shield)) Stage.Remove<TeamComponent>(*sinking);
    Later.After(fade, [=, this] { Stage.Unshare(shield); });
  });
}

bool PracticeModules::IsShielded(const Vector3& from, const Vector3& to) const {
  constexpr float halfWidth = 3;  // m
  return std::ranges::any_of(shields, [&](const auto& each) {
    const Quaternion back = Quaternion::Inverse(each.second.Orientation);
    // Moves both ends of the shot into the frame of the shield, where the shield lies along X at Z
    // = 0. Height and side play no part, so a shield stops shots from both directions and of all
    // fighters.
    const Vector3 start = back * (from - each.second.Position), end = back * (to - each.second.Position);
    if (start.Z * end.Z >= 0) return false;
    // The ends have opposite signs of Z here, so the divisor cannot be 0. A shot from X 0, Z -6 to
    // X 4, Z 2 crosses after -6 / -8 = 0.75 of its way, at X = 3. That is not below the half
    // width, so it just passes the edge.
    return std::abs(Mathf::Lerp(start.X, end.X, start.Z / (start.Z - end.Z))) < halfWidth;
  });
}

/// Fades out the vehicle. The game of its own driver shows it half transparent.
void PracticeModules::Hide(PracticeFighter& user, float seconds) {
  constexpr int steps = 10;
  constexpr double pause = 0.1, timeToReturn = 2;  // seconds
  PracticeEffects& effects = Battle.Topic<PracticeEffects>();
  // These settings last two seconds longer than FadeOutProgress below, so they are still present
  // while the vehicle fades in again.
  for (const ComponentPointer& setting : {ComponentPointer(Make<FadeRenderQueue>()),
                                          ComponentPointer(Make<FadeRange>()), ComponentPointer(Make<FadeInSpeed>())})
    effects.Show(user, setting, seconds + timeToReturn);
  effects.Show(user, Make<FadeOutProgress>(), seconds);
  for (int step = 1; step <= steps; ++step) {
    // Raises the amount from 0.1 to 1 within a second; step 3 sets 0.3 after 0.3 seconds. The
    // vehicle's id is taken now, and a step does nothing if that vehicle has gone or the effect
    // has ended early.
    Later.After(pause * step, [=, this, vehicle = user.VehicleId()] {
      ServerEntity* fading = Stage.Find(vehicle);
      if (!fading || !fading->HasComponentOf<FadeOutProgress>()) return;
      Stage.Change<FadeOutProgress>(*fading, [=](auto& way) { way.Amount = static_cast<float>(step) / steps; });
    });
  }
  user.HiddenUntil = Later.Now + seconds;
  Battle.Topic<PracticeBots>().Lose(user, seconds);
}

/// Sends a drone, which hovers above its owner and shoots at its current target.
void PracticeModules::SendDrone(PracticeFighter& user, float seconds) {
  const EntityId drone =
      Battle.Topic<PracticeObjects>()
          .ShareFor(
              seconds,
              {std::make_shared<TeamGroupComponent>(Battle.SideId(user.Side)), Make<TargetMarkerComponent>(),
               Make<OwnerReferenceComponent>([&](auto& owner) { owner.OwnerEntity = user.VehicleEntity().Share(); }),
               Make<BodyPoseShotSettings>([](auto& gun) { gun.Range = DroneReach, gun.FirstAimValue = 0.5f; }),
               Make<AutoTargetingSettings>([](auto& search) { search.Period = 0.5f; }),
               Make<CompanionSettings>([](auto& flight) {
                 flight.Offset = {0, 3.5f, 0};
                 flight.PullGain = 400;
                 flight.MaxPullForce = 4000;
               })},
              "drone")
          .Id();
  // Plans one shot a second, strictly before the end: 12 seconds give 11 shots, at most 440
  // damage. If the drone is shot down earlier, the remaining timers find no entity and do nothing.
  for (float second = 1; second < seconds; ++second) {
    Later.After(second, [this, &user, drone] { ShootWithDrone(user, drone); });
  }
}

void PracticeModules::ShootWithDrone(PracticeFighter& user, EntityId drone) {
  const ServerEntity* body = Stage.Find(drone);
  // SendDrone does not add this component, so a drone can be without it. It then has no target and
  // skips the shot.
  const auto* aim = body ? body->TryGetComponentOf<CompanionTargetComponent>() : nullptr;
  // The target can be a drone of the other side, which a single shot removes.
  if (aim) ShootDownDrone(aim->Target, user);
  PracticeFighter* target = aim ? Battle.FighterOf(aim->Target) : nullptr;
  if (!target || !user.IsAlive() || !target->IsAlive()) return;
  const Vector3 from = user.Position(), to = target->Position();
  // Range, walls and shields are judged from the owner's position, not from that of the drone
  // above.
  if (Vector3::Distance(from, to) > DroneReach || PracticeWalls::StandBetween(from, to) || IsShielded(from, to)) return;
  Battle.Damage(*target, user, DroneDamage);
}

void PracticeModules::ShootDownDrone(const EntityPointer& hit, const PracticeFighter& shooter) {
  const ServerEntity* drone = hit ? Stage.Find(hit->Id()) : nullptr;
  // CompanionSettings tells drones from other entities. SendDrone adds it together with the team
  // group, which is why the group below is read without a test.
  if (!drone || !drone->HasComponentOf<CompanionSettings>()) return;
  if (drone->GetComponentOf<TeamGroupComponent>().Key != Battle.SideId(shooter.Side))
    Battle.Topic<PracticeObjects>().Vanish(drone->Id());
}

/// Uses the module of the next bot that can use one.
void PracticeModules::UseThoseOfBots() {
  auto& fighters = Battle.Fighters();
  for (std::size_t tries = 0; tries < fighters.size(); ++tries) {
    // The counter goes on from call to call, and the remainder turns it into an index. Bots thus
    // take turns, and the one that acted last is asked last. The loop stops after one round if
    // nobody can act, and an empty list never reaches the division.
    PracticeFighter& user = fighters[nextUser++ % fighters.size()];
    const PracticeModule& module = user.Vehicle.OfHull;
    if (user.IsPerson() || !user.IsAlive() || module.Item == 0) continue;
    // A bot without room for its shield gives this turn to the next one.
    if (module.Item == PracticeItem::Shield && !HasRoomForShield(user)) continue;
    return Use(user, module);
  }
}

}  // namespace game
