#include "app/prefabs/vehicle_prefabs.h"
#include "fx/weapons/weapon_looks.h"
#include "platform/core/assets.h"

namespace game {

namespace {

/// Registers a turret with the look and the sounds of one kind of weapon.
void Register(const char* name, void (*addLooks)(GameObject&), const GunKind& gun) {
  AssetBundle::RegisterMaker(name, [=](auto&) {
    return GameObject::Prefab(name, [=](GameObject& turret) {
      VehiclePrefabs::BuildTurret(turret, gun);
      addLooks(turret);
    });
  });
}

// Registers the prefabs under the names that the content uses.
const bool areKnownToBundles = [] {
  Register("ArcTurret", &WeaponLooks::AddArc, VehiclePrefabs::ArcGun);
  Register("SprayTurret", &WeaponLooks::AddSpray, VehiclePrefabs::SprayGun);
  Register("BoltTurret", &WeaponLooks::AddBolt, VehiclePrefabs::HeavyGun);
  Register("PelletTurret", &WeaponLooks::AddPellets, VehiclePrefabs::PelletGun);
  Register("LauncherTurret", &WeaponLooks::AddLauncher, VehiclePrefabs::LauncherGun);
  Register("SurgeTurret", &WeaponLooks::AddSurge, VehiclePrefabs::SurgeGun);
  Register("RepeaterTurret", &WeaponLooks::AddRepeater, VehiclePrefabs::RepeaterGun);
  Register("SeekerTurret", &WeaponLooks::AddSeeker, VehiclePrefabs::SeekerGun);
  Register("RocketTurret", &WeaponLooks::AddRocket, VehiclePrefabs::RocketGun);
  return true;
}();

}  // namespace

}  // namespace game
