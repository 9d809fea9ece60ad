// What a battle shares about those who fight in it.

#include "app/prefabs/vehicle_prefabs.h"
#include "battle/hud/gauges/ammunition_gauges.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/markers/aim_marker.h"
#include "battle/teams/hostility.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/weapon_charge.h"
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
#include "practice/practice_arsenal.h"
#include "practice/practice_battle.h"
#include "practice/practice_stock.h"
#include "render/decals/impact_mark.h"
#include "ui/looks/ui_surface.h"

namespace game {

// Shares two entities for one fighter, first the player, then his vehicle. Both hold the same
// player and side group components, which is how they belong together. Name, Spawn and Vehicle are
// read from fighters[number] here, so they must be filled in before this call.
void PracticeBattle::ShareFighter(int number) {
  const PracticeVehicle& vehicle = VehicleOf(number);
  const auto player = std::make_shared<PlayerGroupComponent>(PlayerId(number));
  // Without sides, SideOf gives the number itself, so fighter 4 gets a group of his own with the
  // id first + 14.
  const auto side = std::make_shared<TeamGroupComponent>(SideId(SideOf(number)));
  const auto team = [&] {
    // Each entity gets a team component of its own from this lambda. TeamOf knows two teams even
    // where everybody fights for himself: with rules.Team at 1, the person has 1 and all others
    // have 3 - 1 = 2.
    return Make<TeamComponent>([&](auto& value) { value.Team = static_cast<std::uint8_t>(TeamOf(SideOf(number))); });
  };
  std::vector<ComponentPointer> components{player, side, team()};
  if (number == Person)
    components.push_back(Make<LocalPlayerComponent>());  // first of all: names are told in his colours
  components.push_back(Make<NameComponent>([&](auto& name) { name.Name = fighters[number].Result.Name; }));
  components.push_back(Make<IconComponent>([&](auto& icon) { icon.Number = number; }));
  client.Share(PlayerId(number), components, "player");

  components = {std::make_shared<VehicleGroupComponent>(VehicleId(number)),
                player,
                side,
                team(),
                Make<TargetMarkerComponent>(),
                Make<CollidableVehicleComponent>()};
  for (auto& setting : VehicleKinds::Medium()) {
    // The cast gives a second pointer to the same setting, so the component pushed below already
    // has this vehicle's speed. Settings of other types go through unchanged.
    auto speed = std::dynamic_pointer_cast<SpeedConfigComponent>(setting);
    if (speed) speed->MaxSpeed = vehicle.Speed;
    components.push_back(setting);
  }
  components.push_back(Make<MovementRevisionComponent>([](auto& revision) { revision.Revision = 1; }));
  // Range and health start from the same number, so the vehicle begins with full health.
  components.push_back(Make<HealthRangeComponent>([&](auto& range) { range.Value = vehicle.Health; }));
  components.push_back(Make<HealthComponent>([&](auto& health) { health.Value = vehicle.Health; }));
  components.push_back(Make<GhostComponent>());
  components.push_back(Make<SpawnMovementComponent>([&](auto& spawn) { spawn.State = fighters[number].Spawn; }));
  if (number == Person) {
    components.push_back(Make<DriveInputComponent>());
    components.push_back(Make<VehicleIconsComponent>([&](auto& icons) {
      icons.Vehicle = vehicle.Hull;
      icons.Weapon = vehicle.Gun;
    }));
  }
  if (IsBot(number)) {
    components.push_back(Make<BotDestination>([&](auto& destination) {
      destination.Active = destination.FollowEntity = true;
      // This entity is made for its id alone and nothing is looked up in the client, so the
      // target's vehicle may be shared later than this one.
      destination.TargetEntity = std::make_shared<ServerEntity>(VehicleId(FirstTarget(number)));  // travels as its id
    }));
    components.push_back(Make<BotCombat>([=, this](auto& combat) {
      constexpr float ofEnemies = 0.6f;  // else his side would lose nearly always while the person is learning
      combat.Engaged = true;
      // Bots aim better as the person's level rises, up to a limit: level 1 gives 0.30, level 5
      // and above give 0.5. The factor for enemies comes after the limit, so theirs run from 0.18
      // to 0.30. Without sides, every bot counts as an enemy here.
      combat.Accuracy = std::min(0.25f + 0.05f * static_cast<float>(level), 0.5f);
      if (SideOf(number) != SideOf(Person)) combat.Accuracy *= ofEnemies;
    }));
  }
  components.push_back(Make<VehiclePartsComponent>([&](auto& parts) {
    // The body's name depends on the hull alone, while the hull's name has the paint in its
    // middle. Models A for the hull and B for the paint give ABody and ABHull.
    const std::string hull = PracticeStock::ModelOf(vehicle.Hull);
    parts.Body = hull + "Body";
    parts.Hull = hull + PracticeStock::ModelOf(vehicle.Paint) + "Hull";
    parts.TurretView = PracticeStock::ModelOf(vehicle.Gun) + "TurretView";
  }));
  client.Share(VehicleId(number), components, "vehicle");
}

// Shares the weapon as an entity of its own, tied to vehicle, player and side by the same group
// ids that ShareFighter uses. It also sets the fighter's firing state: a full magazine before the
// components are built, and the pause at the end.
void PracticeBattle::ShareWeapon(int number) {
  std::vector<ComponentPointer> components{std::make_shared<VehicleGroupComponent>(VehicleId(number)),
                                           std::make_shared<PlayerGroupComponent>(PlayerId(number)),
                                           std::make_shared<TeamGroupComponent>(SideId(SideOf(number)))};
  for (auto& setting : VehicleKinds::MediumTurret()) components.push_back(setting);
  const PracticeGun& gun = PracticeGun::Of(VehicleOf(number).Gun);
  // The battle keeps this count for every fighter, bots too; the components that show it go to the
  // person's weapon alone.
  fighters[number].Shells = gun.Shells;
  for (auto& part : gun.Parts()) components.push_back(part);
  components.push_back(Make<ShotCooldownSettings>([&](auto& cooldown) { cooldown.Seconds = PauseOf(number); }));
  components.push_back(Make<ChargeOwnerComponent>(
      [&](auto& charge) { charge.Owner = std::make_shared<ServerEntity>(VehicleId(number)); }));  // travels as its id
  if (number == Person) {
    components.push_back(Make<TargetMarkerSettings>());
    components.push_back(Make<SightSettings>());
    components.push_back(Make<AimMarkerColor>([&](auto& mark) {
      // The charge is asked first, so a gun with both a charge and several shells has the warning
      // colour. White is left for one shell without a charge.
      mark.Color = gun.HasCharge() ? UiSurface::Warning : gun.Shells > 1 ? UiSurface::Main : Color::White;
    }));
    if (gun.Shells > 1) components.push_back(Make<ShellCount>([&](auto& shells) { shells.Count = gun.Shells; }));
    if (gun.HasMagazine())
      components.push_back(Make<MagazineSettings>([&](auto& magazine) {
        // This is the same number that Shells has just been set to, so the magazine starts full.
        magazine.Capacity = gun.Shells;
        magazine.ReloadTime = VehicleOf(number).Reload;
      }));
  }
  components.push_back(Make<WeaponKindComponent>([&](auto& kind) { kind.Kind = gun.Kind; }));
  components.push_back(Make<WeaponPartsComponent>([&](auto& parts) { parts.Turret = gun.Turret; }));
  client.Share(WeaponId(number), components, "weapon");
  // This comes after Share, so the weapon's entity is already there when the pause is set.
  SetPause(number);
}

// There is one mark in a battle, under one fixed id. It is tied to the person's vehicle by the
// group id and holds no pointer to it.
void PracticeBattle::ShareMark() {
  client.Share(MarkId(),
               {std::make_shared<VehicleGroupComponent>(VehicleId(Person)),
                Make<MarkLookComponent>([](auto& look) { look.IconKey = "flag"; }),
                Make<AssetRequestComponent>(
                    [](auto& prefab) { prefab.Reference = std::make_shared<AssetReference>("ImpactMark"); })},
               "mark");
}

}  // namespace game
