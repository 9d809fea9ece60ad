#pragma once

#include "framework/framework.h"
#include "platform/graphics/camera.h"

namespace game {

/// Moves an object to the mouse pointer, with a delay.
class CursorFollower : public Behaviour {
 public:
  static constexpr std::string_view CameraName = "CursorCamera";

  Ref<Transform> Target;
  Vector3 Offset;           // pixels
  float SmoothTime = 0.5f;  // seconds
  FIELDS(Behaviour, Target, Offset, SmoothTime)
  Ref<Camera> ViewCamera;
  float Depth = 0;
  Vector3 Velocity;

  void Start() override { Depth = Target->Position().Z; }
  void Update() override;
};

}  // namespace game
