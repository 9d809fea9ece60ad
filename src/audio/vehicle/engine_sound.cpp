/*
 * Gives vehicles whose parts are shown their own instance of the engine sound and drives it from
 * the vehicle's state. Attach creates the instance, stores its driver in the component and then
 * adds EngineSoundReadyMarker, which the later handlers require. From there, gaining control
 * starts the sound, each frame copies the power demand into Target, and losing control starts the
 * fade-out.
 */
#include "audio/vehicle/engine_sound.h"

#include "audio/vehicle/engine_sound_driver.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/driving/speed_ramp.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(EngineSoundComponent);

namespace {

/// Plays the sounds of all engines. The player's own engine has a different mix.
class EngineSoundSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<EngineSoundComponent> Engine;
    Has<SceneObjectComponent> Model;
    Has<PartsShownMarker> IsThere;
  };
  struct OwnNode : VehicleNode {
    Has<DriveInputComponent> Driver;
  };
  struct OtherNode : VehicleNode {
    Lacks<DriveInputComponent> Driver;
  };
  struct DrivingNode : Node {
    Has<EngineSoundComponent> Engine;
    Has<EngineSoundReadyMarker> IsReady;
    Has<ControlEnabledComponent> Control;
  };
  struct DemandNode : Node {
    Has<EngineSoundComponent> Engine;
    Has<EngineSoundReadyMarker> IsReady;
    Has<SpeedRampComponent> Demand;
  };

  EngineSoundSystem() {
    On<&EngineSoundSystem::AttachPrimary>();
    On<&EngineSoundSystem::AttachSecondary>();
    On<&EngineSoundSystem::BeginSound>();
    On<&EngineSoundSystem::StopSound>();
    On<&EngineSoundSystem::UpdateTarget>();
  }

  void AttachPrimary(ComponentAddedEvent&, OwnNode& vehicle) { Attach(vehicle, true); }
  void AttachSecondary(ComponentAddedEvent&, OtherNode& vehicle) { Attach(vehicle, false); }

  // Attach stores the driver before it adds the marker that DrivingNode requires, so Driver is
  // already set here.
  void BeginSound(ComponentAddedEvent&, DrivingNode& vehicle) { vehicle.Engine->Driver->Begin(); }
  void StopSound(ComponentRemovedEvent&, DrivingNode& vehicle) {
    if (vehicle.Engine->Driver) vehicle.Engine->Driver->BeginStop();
  }
  void UpdateTarget(FrameEvent&, DemandNode& vehicle) {
    if (vehicle.Engine->Driver) vehicle.Engine->Driver->Target = vehicle.Demand->Current;
  }

 private:
  static void Attach(VehicleNode& vehicle, bool primaryMix) {
    // The marker goes first and comes back last, so that a vehicle already under control matches
    // DrivingNode anew and BeginSound starts the new driver too.
    vehicle.Entity->RemoveComponentIfPresent<EngineSoundReadyMarker>();
    // Replaces the sound, because the player's own vehicle has a different mix.
    if (vehicle.Engine->Driver) Object::Destroy(vehicle.Engine->Driver->GetGameObject());
    Ref<GameObject> sound = Object::Instantiate(vehicle.Engine->Prefab);
    SceneObjectUtil::AttachAndReset(sound->GetTransform(), vehicle.Model->GameObject->GetTransform());
    Ref<EngineSoundDriver> driver = sound->GetComponent<EngineSoundDriver>();
    // The prefab is inactive, so nothing in the instance has woken up yet. Prepare stores the mix
    // before it activates the object, because the layers read the mix in their Awake.
    driver->Prepare(primaryMix);
    vehicle.Engine->Driver = driver;
    vehicle.Entity->AddComponentOf<EngineSoundReadyMarker>();
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, EngineSoundSystem);

}  // namespace game
