// Modules that are used in a battle, and what they leave on its map.

#include <algorithm>

#include "app/maps/practice_map.h"
#include "battle/camera/shake/shake_triggers.h"
#include "battle/hud/slots/slot_state.h"
#include "battle/hud/timers/countdowns.h"
#include "battle/teams/team_relations.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/body_pose_shot.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/hits/hit_snapshot.h"
#include "battle/weapons/hits/vehicle_blast.h"
#include "battle/weapons/targeting/target_watch.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/world/objects/companion.h"
#include "battle/world/objects/deploy_placement.h"
#include "battle/world/objects/ground_object.h"
#include "battle/world/objects/ground_point.h"
#include "battle/world/objects/keyed_spawning.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "practice/practice_arsenal.h"
#include "practice/practice_battle.h"
#include "practice/practice_items.h"

namespace game {
namespace {

constexpr float RepairStepTime = 0.5f, RapidFireTime = 4, ShieldTime = 8, DroneTime = 12, MineTime = 60;  // seconds
constexpr int RepairSteps = 4, RepairKits = 5;
constexpr float HealthOfARepairStep = 100;
constexpr float DroneReach = 50;  // m
constexpr float MineDamage = 350, BlastDamage = 120, DroneDamage = 40;

struct AbilityKind {
  EntityId Module = 0;    // on the market; the kit is none
  const char* Icon = "";  // on the screen
  float Pause = 20;       // seconds until the next use
};
constexpr AbilityKind kinds[] = {{0, "repair"},
                                 {PracticeItem::FieldRepair, "wrench"},
                                 {PracticeItem::RapidFire, "shell"},
                                 {PracticeItem::Shield, "shield"},
                                 {PracticeItem::Mine, "mine", 15},
                                 {PracticeItem::Jump, "jump", 8},
                                 {PracticeItem::Blast, "blast", 15},
                                 {PracticeItem::Drone, "drone", 30}};
const AbilityKind& KindOf(EntityId module) { return *std::ranges::find(kinds, module, &AbilityKind::Module); }

void AddBlast(std::vector<ComponentPointer>& parts, float radius, float impulse) {
  parts.push_back(Make<AreaRadius>([=](auto& area) { area.Radius = radius, area.TargetHeight = 1; }));
  parts.push_back(Make<ImpactStrength>([=](auto& impact) { impact.Impulse = impulse; }));
  parts.push_back(
      Make<SplashSettings>([=](auto& splash) { splash.MaxRadius = radius, splash.MinRadius = radius / 2; }));
}

/// What the player's machine has to know to do it by itself.
void AddOwnPart(std::vector<ComponentPointer>& parts, const PracticeAbility& ability) {
  if (ability.Module == PracticeItem::Blast) {
    parts.push_back(Make<BlastSettings>());
    AddBlast(parts, 14, 10 * (1 + ability.Bonus));
  } else if (ability.Module == PracticeItem::Jump) {
    parts.push_back(Make<VerticalImpulseSettings>([](auto& jump) { jump.Force = 800000, jump.WorldUp = true; }));
    parts.push_back(Make<ImpulseAmount>([&](auto& amount) { amount.Value = 1 + ability.Bonus; }));
  } else if (ability.Module == PracticeItem::Shield) {
    parts.push_back(Make<NeedsGroundAhead>());
  }
}

bool IsUsedUp(const ServerEntity& slot) {
  const auto* stock = slot.TryGetComponentOf<SlotStockComponent>();
  return stock && stock->Count <= 0;
}

}  // namespace

const PracticeAbility& PracticeBattle::AbilityAt(int place) const {
  static constexpr PracticeAbility kit;
  if (place == RepairKit) return kit;
  return place == WeaponModule ? VehicleOf(Person).OfWeapon : VehicleOf(Person).OfHull;
}

/// The kit is everybody's; the others are his active modules. Each has its light, which shines when it is loaded.
void PracticeBattle::ShareSlots() {
  for (const int place : {RepairKit, HullModule, WeaponModule}) {
    const PracticeAbility& ability = AbilityAt(place);
    if (place != RepairKit && ability.Module == 0) continue;
    const AbilityKind& kind = KindOf(ability.Module);
    std::vector<ComponentPointer> parts{
        std::make_shared<VehicleGroupComponent>(VehicleId(Person)),
        Make<SlotIndexComponent>([=](auto& slot) { slot.Index = static_cast<std::uint8_t>(place); }),
        Make<SlotIconComponent>([&](auto& look) { look.Key = kind.Icon; }),
        Make<SlotChargesComponent>([](auto& charges) { charges.Max = charges.Charges = 1; }),
        Make<SlotRateComponent>(),
        Make<SlotUsableComponent>()};
    if (place == RepairKit) {
      parts.push_back(Make<SlotStockComponent>([](auto& stock) { stock.Count = RepairKits; }));
    } else {
      parts.push_back(Make<ChargePool>([](auto& store) { store.Max = store.Current = 1; }));
      parts.push_back(Make<PoolRegeneration>([&](auto& store) { store.Rate = 1 / kind.Pause; }));
      parts.push_back(Make<AbilityChargeCost>([](auto& use) { use.Cost = 0.99f; }));
    }
    AddOwnPart(parts, ability);
    client.Share(SlotId(place), parts, "slot");
  }
  BlockRepairs();
}

/// Nobody spends them on a vehicle that is whole.
void PracticeBattle::BlockRepairs() {
  const bool isWhole = Vehicle(Person).GetComponentOf<HealthComponent>().Value >= VehicleOf(Person).Health;
  for (const int place : {RepairKit, HullModule, WeaponModule}) {
    ServerEntity* slot = client.Find(SlotId(place));
    const EntityId module = AbilityAt(place).Module;
    if (!slot || (module != 0 && module != PracticeItem::FieldRepair)) continue;
    if (isWhole == slot->HasComponentOf<SlotBlockedComponent>()) continue;
    isWhole ? client.Add(*slot, Make<SlotBlockedComponent>()) : client.Remove<SlotBlockedComponent>(*slot);
  }
}

void PracticeBattle::UseSlot(int place) {
  ServerEntity* slot = client.Find(SlotId(place));
  if (!slot || !slot->HasComponentOf<SlotUsableComponent>() || slot->HasComponentOf<SlotBlockedComponent>()) return;
  const PracticeAbility& ability = AbilityAt(place);
  const float pause = KindOf(ability.Module).Pause;
  client.Remove<SlotUsableComponent>(*slot);
  if (slot->HasComponentOf<ChargePool>()) client.Change<ChargePool>(*slot, [](auto& store) { store.Current = 0; });
  if (slot->HasComponentOf<SlotStockComponent>())
    client.Change<SlotStockComponent>(*slot, [](auto& stock) { --stock.Count; });
  if (IsUsedUp(*slot)) {
    client.Add(*slot, Make<SlotOverlayMarker>());
  } else {
    client.Add(*slot, Make<SlotCooldownComponent>([&](auto& cooldown) {
      cooldown.Duration = static_cast<int>(pause * 1000);
      cooldown.Start = MomentOf(timeline.Now);
    }));
    loads[place].Left = pause;
    AwaitLoad(place);
  }
  client.Send(Make<SlotChangedEvent>(), {slot});
  Use(Person, ability);
}

void PracticeBattle::AwaitLoad(int place) {
  Load& load = loads[place];
  load.Since = timeline.Now;
  timeline.After(load.Left / loadRate, [=, this, number = ++load.Number] {
    if (number == loads[place].Number) LoadSlot(place);
  });
}

void PracticeBattle::SetLoadRate(float rate) {
  const float before = std::exchange(loadRate, rate);
  if (before == rate) return;
  for (const int place : {RepairKit, HullModule, WeaponModule}) {
    ServerEntity* slot = client.Find(SlotId(place));
    if (!slot) continue;
    client.Change<SlotRateComponent>(*slot, [=](auto& speed) { speed.Factor = rate; });
    client.Send(Make<SlotRateChangedEvent>(), {slot});
    if (slot->HasComponentOf<PoolRegeneration>())
      client.Change<PoolRegeneration>(*slot, [=](auto& store) { store.Rate *= rate / before; });
    if (!slot->HasComponentOf<SlotCooldownComponent>()) continue;
    loads[place].Left -= (timeline.Now - loads[place].Since) * before;
    AwaitLoad(place);
  }
}

void PracticeBattle::RefillSlot(int place) {
  ServerEntity* slot = client.Find(SlotId(place));
  if (!slot) return;
  if (slot->HasComponentOf<SlotStockComponent>())
    client.Change<SlotStockComponent>(*slot, [](auto& stock) { ++stock.Count; });
  if (slot->HasComponentOf<ChargePool>())
    client.Change<ChargePool>(*slot, [](auto& store) { store.Current = store.Max; });
  if (slot->HasComponentOf<SlotOverlayMarker>()) client.Remove<SlotOverlayMarker>(*slot);
  LoadSlot(place);
  client.Send(Make<SlotChangedEvent>(), {slot});
}

void PracticeBattle::LoadSlot(int place) {
  ServerEntity* slot = client.Find(SlotId(place));
  if (!slot || slot->HasComponentOf<SlotUsableComponent>() || IsUsedUp(*slot)) return;
  if (slot->HasComponentOf<SlotCooldownComponent>()) client.Remove<SlotCooldownComponent>(*slot);
  client.Add(*slot, Make<SlotUsableComponent>());
  client.Send(Make<SlotChangedEvent>(), {slot});
}

/// The slot shows how long it still works.
void PracticeBattle::ShowEffect(EntityId module, float seconds) {
  for (const int place : {HullModule, WeaponModule}) {
    ServerEntity* slot = AbilityAt(place).Module == module ? client.Find(SlotId(place)) : nullptr;
    if (!slot) continue;
    client.Add(*slot, Make<SlotEffectComponent>([&](auto& effect) {
      effect.Duration = seconds * 1000;
      effect.Start = MomentOf(timeline.Now);
    }));
    timeline.After(seconds, [=, this] {
      ServerEntity* slot = client.Find(SlotId(place));
      if (slot && slot->HasComponentOf<SlotEffectComponent>()) client.Remove<SlotEffectComponent>(*slot);
    });
  }
}

void PracticeBattle::Use(int number, const PracticeAbility& ability) {
  if (ability.Module != 0 && !IsAlive(number)) return;
  const float bonus = ability.Bonus;
  float seconds = 0;
  switch (ability.Module) {
    case 0:
      return Mend(HealthOfARepairStep);
    case PracticeItem::FieldRepair:
      return Mend(HealthOfARepairStep * (1 + bonus));
    case PracticeItem::RapidFire:
      seconds = RapidFireTime;
      FireRapidly();
      break;
    case PracticeItem::Mine:
      return LayMine(number, bonus);
    case PracticeItem::Shield:
      seconds = ShieldTime * (1 + bonus);
      RaiseShield(number, seconds);
      break;
    case PracticeItem::Drone:
      seconds = DroneTime * (1 + bonus);
      SendDrone(number, seconds);
      break;
    default:
      return Shake(ability.Module == PracticeItem::Jump);  // his machine does the rest, and tells whom it has hit
  }
  if (number == Person) ShowEffect(ability.Module, seconds);
}

/// What throws a vehicle up or to all sides is felt in it.
void PracticeBattle::Shake(bool isUpwards) {
  constexpr float seconds = 0.7f;
  ServerEntity& vehicle = Vehicle(Person);
  if (!isUpwards) {
    if (vehicle.HasComponentOf<ShakeDurationComponent>()) client.Remove<ShakeDurationComponent>(vehicle);
    client.Add(vehicle, Make<ShakeDurationComponent>([](auto& shake) { shake.Seconds = seconds; }));
    return;
  }
  const auto push = [this](float scale) {
    if (IsHere(Person))
      client.Send(Make<ShakeDirectionEvent>([=](auto& shake) { shake.Direction = Vector3::Up, shake.Scale = scale; }),
                  {&Vehicle(Person)});
  };
  push(0.5f);
  timeline.After(seconds, [=] { push(0); });
}

void PracticeBattle::Mend(float healthOfAStep) {
  for (int step = 1; step <= RepairSteps; ++step) {
    timeline.After(RepairStepTime * static_cast<float>(step), [=, this] {
      if (IsAlive(Person)) Heal(Person, healthOfAStep);
    });
  }
}

void PracticeBattle::FireRapidly() {
  const auto change = [this](bool isRapid) {
    fighters[Person].FiresRapidly = isRapid;
    const int shells = PracticeGun::Of(VehicleOf(Person).Gun).Shells;
    if (IsHere(Person)) shells > 1 ? SetShells(Person, shells) : SetPause(Person);
  };
  change(true);
  timeline.After(RapidFireTime, [=] { change(false); });
}

/// Behind him, or before the wall there. Its owner is not hurt.
void PracticeBattle::LayMine(int number, float bonus) {
  constexpr float behind = 6, halfWidth = 0.5f;  // m
  constexpr float bestBonus = 0.2f;
  const EntityId mine = NextObjectId();
  const Vector3 back = HeadingOf(number) * -Vector3::Forward;
  const float room = PracticeWalls::RoomBefore(PositionOf(number), back, behind + halfWidth) - halfWidth;
  std::vector<ComponentPointer> parts{
      std::make_shared<VehicleGroupComponent>(VehicleId(number)),
      std::make_shared<TeamGroupComponent>(SideId(SideOf(number))),
      Make<PrefabKeyComponent>([](auto& look) { look.Key = PrefabKeys::Mine; }),
      Make<ObjectRadiusComponent>([](auto& area) { area.Radius = 2; }),
      Make<ObjectPositionComponent>([&](auto& place) { place.Position = PositionOf(number) + back * room; }),
      Make<WatchTiming>(),
      Make<BodyPoseShotSettings>([](auto& watch) { watch.Range = 15; }),
      Make<ContactLinkComponent>([&](auto& link) { link.Entity = Vehicle(number).Share(); })};
  if (bonus >= bestBonus)
    parts.push_back(Make<PrefabStyleComponent>([](auto& look) { look.Style.Name = PrefabKeys::StyleText; }));
  AddBlast(parts, 8, 8);
  client.Share(mine, parts, "mine");
  mines[mine] = {number, MineDamage * (1 + bonus)};
  timeline.After(MineTime, [=, this] { Vanish(mine); });
}

/// It does not begin in a wall or in somebody.
bool PracticeBattle::HasRoomForShield(int number) const {
  constexpr float distance = DeployPlacement::ProbeDistance, room = 6;  // m
  const Vector3 place = PresentPlaceOf(number), ahead = HeadingOf(number) * Vector3::Forward;
  return PracticeWalls::RoomBefore(place, ahead, distance + 1) > distance && IsFree(place + ahead * distance, room);
}

void PracticeBattle::RaiseShield(int number, float seconds) {
  const EntityId shield = NextObjectId();
  client.Share(shield,
               {std::make_shared<VehicleGroupComponent>(VehicleId(number)),
                std::make_shared<TeamGroupComponent>(SideId(SideOf(number))),
                Make<TeamComponent>([&](auto& team) { team.Team = static_cast<std::uint8_t>(TeamOf(SideOf(number))); }),
                Make<DeployedObjectComponent>()},
               "shield");
  const Quaternion heading = HeadingOf(number);
  shields[shield] = {PositionOf(number) + heading * Vector3::Forward * DeployPlacement::ProbeDistance, heading};
  timeline.After(seconds, [=, this] {
    constexpr float fade = 0.5f;
    shields.erase(shield);
    if (ServerEntity* sinking = client.Find(shield)) client.Remove<TeamComponent>(*sinking);
    timeline.After(fade, [=, this] { client.Unshare(shield); });
  });
}

bool PracticeBattle::IsShielded(const Vector3& from, const Vector3& to) const {
  constexpr float halfWidth = 3;  // m
  return std::ranges::any_of(shields, [&](const auto& each) {
    const Quaternion back = Quaternion::Inverse(each.second.Orientation);
    const Vector3 start = back * (from - each.second.Position), end = back * (to - each.second.Position);
    if (start.Z * end.Z >= 0) return false;
    return std::abs(Mathf::Lerp(start.X, end.X, start.Z / (start.Z - end.Z))) < halfWidth;
  });
}

/// It hovers above him and shoots at the enemy on whom it has locked.
void PracticeBattle::SendDrone(int number, float seconds) {
  const EntityId drone = NextObjectId();
  client.Share(drone,
               {std::make_shared<TeamGroupComponent>(SideId(SideOf(number))),
                Make<OwnerReferenceComponent>([&](auto& owner) { owner.OwnerEntity = Vehicle(number).Share(); }),
                Make<BodyPoseShotSettings>([](auto& gun) { gun.Range = DroneReach, gun.FirstAimValue = 0.5f; }),
                Make<AutoTargetingSettings>([](auto& search) { search.Period = 0.5f; }),
                Make<CompanionSettings>([](auto& flight) {
                  flight.Offset = {0, 3.5f, 0};
                  flight.PullGain = 10;
                  flight.MaxPullForce = 100;
                })},
               "drone");
  for (float second = 1; second < seconds; ++second) {
    timeline.After(second, [=, this] { ShootWithDrone(number, drone); });
  }
  timeline.After(seconds, [=, this] { client.Unshare(drone); });
}

void PracticeBattle::ShootWithDrone(int number, EntityId drone) {
  const ServerEntity* body = client.Find(drone);
  const auto* aim = body ? body->TryGetComponentOf<CompanionTargetComponent>() : nullptr;
  const int target = aim && aim->Target ? NumberOf(*aim->Target) : 0;
  if (!IsAlive(number) || !IsAlive(target)) return;
  const Vector3 from = PositionOf(number), to = PositionOf(target);
  if (Vector3::Distance(from, to) > DroneReach || PracticeWalls::StandBetween(from, to) || IsShielded(from, to)) return;
  Damage(target, number, DroneDamage);
}

/// A mine or barrel, the player's own blast, or a shell.
void PracticeBattle::ExplodeAt(const IEntity& source, const std::vector<HitSnapshot>& hits) {
  constexpr float shareBesideAShell = 0.5f;
  if (const int number = NumberOf(source)) return OnHits(number, hits, shareBesideAShell);
  const auto mine = mines.find(source.Id());
  if (mine == mines.end() && source.Id() != SlotId(WeaponModule)) return;
  const auto [owner, damage] =
      mine != mines.end() ? mine->second : Mine{Person, BlastDamage * (1 + AbilityAt(WeaponModule).Bonus)};
  for (const HitSnapshot& hit : hits) {
    const int victim = NumberOf(*hit.Entity);
    owner == 0 ? Burn(victim, damage) : Damage(victim, owner, damage);
  }
  if (mine != mines.end()) Vanish(source.Id());
}

void PracticeBattle::Vanish(EntityId object) {
  constexpr double fade = 1;
  ServerEntity* gone = client.Find(object);
  if (!gone || gone->HasComponentOf<DestroyedComponent>()) return;
  mines.erase(object);
  // A vehicle with a destroyed part is a wreck.
  if (gone->HasComponentOf<VehicleGroupComponent>()) client.Remove<VehicleGroupComponent>(*gone);
  client.Add(*gone, Make<DestroyedComponent>());
  timeline.After(fade, [=, this] { client.Unshare(object); });
}

/// One after the other.
void PracticeBattle::UseModulesOfOthers() {
  for (std::size_t tries = 0; tries < numbers.size(); ++tries) {
    const int number = numbers[lastUser++ % numbers.size()];
    const PracticeAbility& ability = VehicleOf(number).OfHull;
    if (!IsBot(number) || !IsAlive(number) || ability.Module == 0) continue;
    if (ability.Module == PracticeItem::Shield && !HasRoomForShield(number)) continue;
    return Use(number, ability);
  }
}

}  // namespace game
