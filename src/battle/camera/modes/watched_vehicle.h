#pragma once

#include "battle/camera/modes/camera_modes.h"
#include "battle/camera/modes/follow_camera.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "framework/node.h"
#include "model/vehicle/model_objects.h"

namespace game {

/// The vehicle that the camera watches.
struct WatchedVehicleNode : Node {
  Has<CameraTargetMarker> IsWatched;
  Has<GameObjectComponent> View;
  Has<HullRendererComponent> Hull;
  Has<BodyCollidersComponent> Colliders;

  FollowedVehicle Followed() const {
    const auto* moving = Entity->TryGetComponentOf<RigidbodyComponent>();
    FollowedVehicle followed{View->GameObject->GetTransform(), Hull->Renderer->LocalBounds(),
                             Colliders->BoundsCentre()};
    if (moving && moving->Rigidbody) {
      const auto* seen = Entity->TryGetComponentOf<SceneObjectComponent>();
      if (seen && seen->GameObject) {  // the visible vehicle, which lags behind its body
        const Vector3 middle = moving->Transform()->InverseTransformPoint(followed.PivotPoint);
        followed.PivotPoint = seen->GameObject->GetTransform()->TransformPoint(middle);
      }
      followed.Velocity = moving->Rigidbody->Velocity();
      followed.Turning = moving->Rigidbody->AngularVelocity().Y * Mathf::Rad2Deg;
    }
    return followed;
  }
};

/// On a camera whose vehicle was moved to another place in this frame.
struct CameraSnapPending : PlainComponent {};

}  // namespace game
