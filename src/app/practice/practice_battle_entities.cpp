// What a battle shares about those who fight in it.

#include "app/practice/practice_battle.h"
#include "app/practice/practice_stock.h"
#include "app/prefabs/vehicle_prefabs.h"
#include "battle/hud/gauges/ammunition_gauges.h"
#include "battle/hud/slots/slot_state.h"
#include "battle/teams/hostility.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/barrels/recoil.h"
#include "battle/weapons/sight.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/weapons/weapon_state.h"
#include "battle/world/bots/bot_brain.h"
#include "battle/world/player.h"
#include "content/assets/asset_request.h"
#include "framework/make.h"
#include "fx/beams/targeting_display.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "render/decals/impact_mark.h"

namespace game {

// Shares two entities for each fighter, first the player and then his vehicle. Both carry the same
// player and side group components, and these keys are what ties them together; ShareWeapon
// repeats the keys for the weapon.
void PracticeBattle::ShareFighter(int number) {
  const PracticeVehicle& vehicle = VehicleOf(number);
  const auto player = std::make_shared<PlayerGroupComponent>(PlayerId(number));
  const auto side = std::make_shared<TeamGroupComponent>(SideId(SideOf(number)));
  // A function rather than a value, because the player and the vehicle each need a team component
  // of their own, whereas the group components are shared by both.
  const auto team = [&] {
    return Make<TeamComponent>([&](auto& value) { value.Team = static_cast<std::uint8_t>(TeamOf(SideOf(number))); });
  };
  std::vector<ComponentPointer> components{player, side, team()};
  if (number == Person)
    components.push_back(Make<LocalPlayerComponent>());  // first of all: names are told in his colours
  components.push_back(Make<NameComponent>([&](auto& name) { name.Name = fighters[number].Result.Name; }));
  components.push_back(Make<IconComponent>([&](auto& icon) { icon.Number = number; }));
  client.Share(PlayerId(number), components, "player");

  // The assignment drops the player's components, so from here on the list describes the vehicle
  // only.
  components = {std::make_shared<VehicleGroupComponent>(VehicleId(number)),
                player,
                side,
                team(),
                Make<TargetMarkerComponent>(),
                Make<CollidableVehicleComponent>()};
  // The patrol keeps the slow settings as they are. All others take the medium ones, with the top
  // speed replaced by that of their own vehicle; for settings of other classes the cast gives null
  // and they pass unchanged.
  for (auto& setting : number == Patrol ? VehicleKinds::Slow() : VehicleKinds::Medium()) {
    auto speed = std::dynamic_pointer_cast<SpeedConfigComponent>(setting);
    if (speed && number != Patrol) speed->MaxSpeed = vehicle.Speed;
    components.push_back(setting);
  }
  components.push_back(Make<MovementRevisionComponent>([](auto& revision) { revision.Revision = 1; }));
  // The range and the current value start out equal, so a vehicle enters the battle with full
  // health.
  components.push_back(Make<HealthRangeComponent>([&](auto& range) { range.Value = vehicle.Health; }));
  components.push_back(Make<HealthComponent>([&](auto& health) { health.Value = vehicle.Health; }));
  components.push_back(Make<GhostComponent>());
  components.push_back(Make<SpawnMovementComponent>([&](auto& spawn) { spawn.State = fighters[number].Spawn; }));
  if (number == Person) components.push_back(Make<DriveInputComponent>());
  // Bots get a target to follow and leave to fight; the person's vehicle gets the input component
  // instead.
  if (IsBot(number)) {
    components.push_back(Make<BotDestination>([&](auto& destination) {
      destination.Active = destination.FollowEntity = true;
      destination.TargetEntity = std::make_shared<ServerEntity>(VehicleId(RoleOf(number).Target));  // travels as its id
    }));
    components.push_back(Make<BotCombat>([this](auto& combat) {
      combat.Engaged = true;
      // Accuracy grows with the level up to a ceiling: level 1 gives 0.3, level 4 gives 0.6, and
      // higher levels stay there.
      combat.Accuracy = std::min(0.2f + 0.1f * static_cast<float>(level), 0.6f);
    }));
  }
  // Part names are put together from model names. With hull A, paint B and gun C they are "ABody",
  // "ABHull" and "CTurretView", so a new paint needs a hull of its own but no new body.
  components.push_back(Make<VehiclePartsComponent>([&](auto& parts) {
    const std::string hull = PracticeStock::ModelOf(vehicle.Hull);
    parts.Body = hull + "Body";
    parts.Hull = hull + PracticeStock::ModelOf(vehicle.Paint) + "Hull";
    parts.TurretView = PracticeStock::ModelOf(vehicle.Gun) + "TurretView";
  }));
  client.Share(VehicleId(number), components, "vehicle");
}

// Builds its group components anew from the same ids as ShareFighter; equal keys are enough to
// join the weapon to its vehicle, player and side.
void PracticeBattle::ShareWeapon(int number) {
  std::vector<ComponentPointer> components{std::make_shared<VehicleGroupComponent>(VehicleId(number)),
                                           std::make_shared<PlayerGroupComponent>(PlayerId(number)),
                                           std::make_shared<TeamGroupComponent>(SideId(SideOf(number)))};
  for (auto& setting : VehicleKinds::MediumTurret()) components.push_back(setting);
  components.push_back(Make<BarrelShotSettings>([](auto& shot) { shot.Range = 300; }));
  // Both sides of the fan get the same angle and count, which keeps it symmetrical.
  components.push_back(Make<TwoSidedFanSettings>([](auto& fan) {
    fan.FirstAngle = fan.SecondAngle = 6;
    fan.FirstCount = fan.SecondCount = 9;
  }));
  components.push_back(Make<ImpactStrength>([](auto& impact) { impact.Impulse = 2; }));
  components.push_back(Make<RecoilComponent>([](auto& recoil) { recoil.Impulse = 1; }));
  components.push_back(
      Make<ShotCooldownSettings>([&](auto& cooldown) { cooldown.Seconds = VehicleOf(number).Reload; }));
  // Only the person aims through a display, so bots do without the marker, the sight and the
  // magazine. One shot fills the magazine.
  if (number == Person) {
    components.push_back(Make<TargetMarkerSettings>());
    components.push_back(Make<SightSettings>());
    components.push_back(Make<MagazineSettings>([](auto& magazine) { magazine.Capacity = 1; }));
  }
  // The gun decides on everything that follows: the heavy one gets a delay of half a second, a
  // gauge that ends at 1, and its own kind and turret. The kind and the turret have to change
  // together with these components.
  const bool isHeavy = VehicleOf(number).Gun == PracticeStock::HeavyGun;
  if (isHeavy) {
    components.push_back(Make<ShotDelay>([](auto& delay) { delay.Seconds = 0.5f; }));
    components.push_back(Make<WeaponGaugeValue>());
    components.push_back(Make<WeaponGaugeLimit>([](auto& limit) { limit.Value = 1; }));
  }
  components.push_back(Make<WeaponKindComponent>([=](auto& kind) { kind.Kind = isHeavy ? 6 : 1; }));
  components.push_back(
      Make<WeaponPartsComponent>([=](auto& parts) { parts.Turret = isHeavy ? "BoltTurret" : "PracticeTurret"; }));
  client.Share(WeaponId(number), components, "weapon");
}

/// The kit is everybody's; the others are his active modules.
void PracticeBattle::ShareSlots() {
  const PracticeVehicle& vehicle = VehicleOf(Person);
  // Only the first row names its type, and the others are converted to it, so a row put in front
  // has to name it too.
  for (auto [place, icon, isThere] : {std::tuple{RepairKit, "repair", true},
                                      {FieldRepair, "wrench", vehicle.FieldRepair > 0},
                                      {RapidFire, "shell", vehicle.HasRapidFire}}) {
    // A module that the vehicle lacks gets no slot at all, rather than an unusable one: with
    // FieldRepair at 0 and no rapid fire, only the kit is shared.
    if (!isThere) continue;
    client.Share(SlotId(place),
                 {std::make_shared<VehicleGroupComponent>(VehicleId(Person)),
                  Make<SlotIndexComponent>([=](auto& slot) { slot.Index = static_cast<std::uint8_t>(place); }),
                  Make<SlotIconComponent>([=](auto& look) { look.Key = icon; }),
                  Make<SlotChargesComponent>([](auto& charges) { charges.Max = charges.Charges = 1; }),
                  Make<SlotUsableComponent>()},
                 "slot");
  }
}

// The mark belongs to the person's vehicle through the group key, and names its prefab by
// reference instead of carrying it.
void PracticeBattle::ShareMark() {
  client.Share(MarkId(),
               {std::make_shared<VehicleGroupComponent>(VehicleId(Person)),
                Make<MarkLookComponent>([](auto& look) { look.IconKey = "flag"; }),
                Make<AssetRequestComponent>(
                    [](auto& prefab) { prefab.Reference = std::make_shared<AssetReference>("ImpactMark"); })},
               "mark");
}

}  // namespace game
