/*
 * Gives each vehicle that appears a `DistanceCheck` on its body object, measured from the camera.
 * Vehicle and camera can arrive in either order, as each has its own handler.
 */
#include "battle/camera/distance_check.h"

#include "battle/camera/camera_component.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "framework/system.h"

namespace game {

REGISTER(DistanceCheck);

namespace {

/// Adds a DistanceCheck to every vehicle, with the camera as the viewer.
class DistanceCheckSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<BodyObjectComponent> Body;
    // Keeps a vehicle that already has a check from getting a second one.
    Lacks<DistanceCheck> IsNew;
  };
  struct CameraNode : Node {
    Has<CameraComponent> Camera;
  };

  struct CheckedNode : Node {
    Has<DistanceCheck> Check;
  };

  DistanceCheckSystem() {
    On<&DistanceCheckSystem::AttachDistanceCheck>();
    On<&DistanceCheckSystem::TakeNewCamera>();
  }

  void AttachDistanceCheck(ComponentAddedEvent&, VehicleNode& vehicle, All<Optional<CameraNode>> camera) {
    Ref<DistanceCheck> check = vehicle.Body->GameObject->AddComponent<DistanceCheck>();
    // Without a camera the target stays null and the distance counts as 0, until `TakeNewCamera`
    // sets it.
    if (camera) check->Target = camera->Camera->Camera->GetTransform();
    check->Enabled = true;
    vehicle.Entity->AddComponent(check);
  }
  void TakeNewCamera(ComponentAddedEvent&, CameraNode& camera, All<NodeList<CheckedNode>> vehicles) {
    // Existing checks still point to the previous camera or to none, so all are redirected.
    for (CheckedNode& vehicle : vehicles) vehicle.Check->Target = camera.Camera->Camera->GetTransform();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, DistanceCheckSystem);

}  // namespace game
