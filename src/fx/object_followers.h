/*
 * Small behaviours that control a transform, one keeping its object upright and one following the
 * mouse, and a plain component with a reference and two flags.
 */
#pragma once

#include "framework/component.h"
#include "platform/graphics/camera.h"

namespace game {

/// Its object never leans or turns.
class KeepUpright : public Behaviour {
 public:
  void Start() override { Straighten(); }
  // This runs after the Update calls of the frame, so a tilt made there is corrected before
  // drawing.
  void LateUpdate() override { Straighten(); }

 private:
  void Straighten() { GetTransform()->SetUp(Vector3::Up); }
};

/// Moves an object after the mouse.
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

  // Target must be set before this runs. Its world Z is read once, so later changes of depth are
  // not noticed here.
  void Start() override { Depth = Target->Position().Z; }
  void Update() override;
};

struct ReferenceFlagsComponent : PlainComponent {
  Ref<Object> Reference;
  bool FlagA = false, FlagB = false;
  FIELDS(PlainComponent, Reference, FlagA, FlagB)
};

}  // namespace game
