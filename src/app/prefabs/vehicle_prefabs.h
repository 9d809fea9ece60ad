#pragma once

#include "framework/component.h"
#include "fx/vehicle_model/vehicle_shapes.h"

namespace game {

/// Builds the parts of a vehicle and its weapon. The hull stands on the ground at y = 0.
struct VehiclePrefabs {
  static constexpr GunKind HeavyGun{
      .Name = "Heavy", .Turret = {2.2f, 0.8f, 3}, .Barrel = 5, .Radius = 0.17f, .ShotPitch = 0.8f};
  static constexpr GunKind ArcGun{
      .Name = "Arc", .Turret = {1.9f, 0.8f, 2.2f}, .Barrel = 2.8f, .Radius = 0.15f, .Tubes = 3, .Streams = true};
  static constexpr GunKind SprayGun{
      .Name = "Spray", .Turret = {2, 0.7f, 2.8f}, .Barrel = 2.9f, .Radius = 0.2f, .Tubes = 3, .Streams = true};
  static constexpr GunKind PelletGun{
      .Name = "Pellet", .Turret = {2.1f, 0.7f, 2.4f}, .Barrel = 3.2f, .Radius = 0.22f, .ShotPitch = 0.92f};
  static constexpr GunKind LauncherGun{
      .Name = "Launcher", .Turret = {2.3f, 1, 2.8f}, .Barrel = 3.4f, .Radius = 0.28f, .ShotPitch = 0.86f};
  static constexpr GunKind SurgeGun{
      .Name = "Surge", .Turret = {2.2f, 0.7f, 2.6f}, .Barrel = 4.4f, .Radius = 0.12f, .Tubes = 2, .ShotPitch = 1.12f};
  static constexpr GunKind RepeaterGun{.Name = "Repeater",
                                       .Turret = {1.8f, 0.7f, 2.8f},
                                       .Barrel = 3.7f,
                                       .Radius = 0.11f,
                                       .Tubes = 3,
                                       .ShotPitch = 1.25f};
  static constexpr GunKind SeekerGun{
      .Name = "Seeker", .Turret = {2, 0.9f, 2.4f}, .Barrel = 3.9f, .Radius = 0.14f, .Tubes = 2, .ShotPitch = 1.05f};
  static constexpr GunKind RocketGun{
      .Name = "Rocket", .Turret = {2.2f, 0.9f, 2.6f}, .Barrel = 3, .Radius = 0.2f, .Tubes = 2, .ShotPitch = 0.75f};

  static Ref<GameObject> Body(const HullKind& kind = {});                                 // only colliders
  static Ref<GameObject> Hull(const std::string& paint = {}, const HullKind& kind = {});  // the visible hull
  static Ref<GameObject> Turret();                                       // the part that turns, with the muzzles
  static void BuildTurret(GameObject& turret, const GunKind& gun = {});  // adds what all turrets have
  static Ref<GameObject> TurretView(const GunKind& gun = {});            // the visible turret, which flies off a wreck
};

/// The driving behaviour of each kind of vehicle.
struct VehicleKinds {
  using Components = std::vector<std::shared_ptr<IComponent>>;

  static Components Medium();  // 12 m/s, agile
  static Components MediumTurret();
};

}  // namespace game
