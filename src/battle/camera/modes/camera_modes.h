#pragma once

#include "framework/entity.h"
#include "platform/graphics/renderer.h"

namespace game {

// What the camera does: its entity has one of these, and none until there is something to watch.
struct FollowModeMarker : PlainComponent {};  // stays behind a vehicle
struct OrbitModeMarker : PlainComponent {};   // is turned around a vehicle
struct FreeModeMarker : PlainComponent {};    // is flown by hand
struct TransitionMarker : PlainComponent {};  // flies to the place where another mode begins
struct SightModeMarker : PlainComponent {};   // sits on a gun

struct CameraModes {
  static void Leave(IEntity& camera);
  template <class Mode>
  static void Enter(IEntity& camera) {  // anew, when it is in this mode already
    Leave(camera);
    camera.AddComponentOf<Mode>();
  }
};

// On vehicles that are there.

/// What a camera looks at: the visible turret.
struct GameObjectComponent : PlainComponent {
  Ref<platform::GameObject> GameObject;
  FIELDS(PlainComponent, GameObject)
};
/// Shows the hull, whose length the camera keeps clear of.
struct HullRendererComponent : PlainComponent {
  Ref<platform::Renderer> Renderer;
  FIELDS(PlainComponent, Renderer)
};

/// The camera watches it. `CameraTarget::Watch` gives it to one vehicle and takes it from the others.
struct CameraTargetMarker : PlainComponent {};
struct CameraTarget {
  static void Watch(IEntity& vehicle);
  static void WatchNothing();
};

}  // namespace game
