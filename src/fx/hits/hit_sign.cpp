/*
 * Shows an object above a vehicle when an impact hits it. The impact event reaches the vehicle's
 * node, HitSource::IsOther decides from the targets whether the hit counts, and a copy of the
 * prefab is then created and given its end at once.
 */
#include "fx/hits/hit_sign.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/weapons/hits/hit_source.h"
#include "battle/weapons/hits/impact_event.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(HitSpawnSettings);

namespace {

class HitSpawnSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<RigidbodyComponent> Body;  // excludes the weapon, which gets the same event as the vehicle
    Has<HitSpawnSettings> Settings;
    Has<SceneObjectComponent> Scene;
  };

  HitSpawnSystem() { On<&HitSpawnSystem::SpawnAtObject>(); }

  void SpawnAtObject(ImpactEvent&, VehicleNode& vehicle, AmongTargets<All<NodeList<Node>>> targets) {
    if (!HitSource::IsOther(*vehicle.Entity, targets)) return;
    // The offset is added in world axes and the copy gets no parent, so it stays where the hit
    // happened while the vehicle drives on. With the default offset a vehicle at height 3 gets it
    // at height 4.
    const Vector3 place = vehicle.Scene->GameObject->GetTransform()->Position();
    const HitSpawnSettings& settings = *vehicle.Settings;
    Object::Destroy(Object::Instantiate(settings.Prefab, place + settings.Offset, Quaternion::Identity),
                    settings.Lifetime);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, HitSpawnSystem);

}  // namespace game
