#pragma once

#include "framework/framework.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {
class Camera;
class RectTransform;
}  // namespace platform

namespace game {

/// Tilts its object towards the pointer, and moves two layers by different distances.
class PointerTilt : public UIBehaviour {
 public:
  bool Follow = true;
  Ref<RectTransform> LayerNear, LayerFar, Area;  // all can be null; without an area, the whole screen counts
  float TiltDegrees = 10, NearOffset = 10, FarOffset = 20, FollowSpeed = 20;
  FIELDS(UIBehaviour, Follow, LayerNear, LayerFar, Area, TiltDegrees, NearOffset, FarOffset, FollowSpeed)

  void Start() override;
  void Update() override;

 private:
  Vector2 ScreenPosition() const;
  void FollowPointer();
  void ReturnToRest();
  Ref<Camera> camera;
  Vector2 smoothed;
};

}  // namespace game
