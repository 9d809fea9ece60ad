#pragma once

#include "framework/entity.h"
#include "framework/node.h"
#include "platform/graphics/renderer.h"

namespace game {

// The mode of the camera. The camera's entity has one of these markers, but none before the first vehicle appears.
struct FollowModeMarker : PlainComponent {};  // the camera stays behind a vehicle
struct OrbitModeMarker : PlainComponent {};   // the player turns the camera around a vehicle
struct FreeModeMarker : PlainComponent {};    // the player flies the camera
struct TransitionMarker : PlainComponent {};  // the camera flies to the start of another mode
struct SightModeMarker : PlainComponent {};   // the camera is at a gun

/// A camera that has no mode yet.
template <class CameraNode>
struct WithoutMode : CameraNode {
  Lacks<FollowModeMarker> DoesNotFollow;
  Lacks<OrbitModeMarker> DoesNotOrbit;
  Lacks<FreeModeMarker> IsNotFree;
  Lacks<TransitionMarker> DoesNotFly;
  Lacks<SightModeMarker> IsAtNoGun;
};

struct CameraModes {
  static void Leave(IEntity& camera);
  template <class Mode>
  static void Enter(IEntity& camera) {  // restarts the mode if the camera is already in it
    Leave(camera);
    camera.AddComponentOf<Mode>();
  }
};

// On visible vehicles.

/// The object that the camera looks at: the visible turret.
struct GameObjectComponent : PlainComponent {
  Ref<platform::GameObject> GameObject;
  FIELDS(PlainComponent, GameObject)
};
/// The renderer of the hull. A longer hull keeps the camera farther away.
struct HullRendererComponent : PlainComponent {
  Ref<platform::Renderer> Renderer;
  FIELDS(PlainComponent, Renderer)
};

/// On the vehicle that the camera watches. `CameraTarget::Watch` moves this marker to another vehicle.
struct CameraTargetMarker : PlainComponent {};
struct CameraTarget {
  static void Watch(IEntity& vehicle);
  static void WatchNothing();
};

}  // namespace game
