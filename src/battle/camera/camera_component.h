/*
 * Makes a platform camera available as a component. The accessors forward to it, so `Camera` must
 * be set before they are used and no setting is stored twice.
 */
#pragma once

#include "framework/component.h"
#include "platform/graphics/camera.h"

namespace game {

struct CameraComponent : PlainComponent {
  Ref<platform::Camera> Camera;
  FIELDS(PlainComponent, Camera)

  bool Enabled() const { return Camera->Enabled(); }
  void SetEnabled(bool value) { Camera->SetEnabled(value); }
  float FieldOfView() const { return Camera->FieldOfView; }  // degrees
  void SetFieldOfView(float value) { Camera->FieldOfView = value; }
  int DepthTextureMode() const { return Camera->DepthTextureMode; }
  void SetDepthTextureMode(int value) { Camera->DepthTextureMode = value; }
  Matrix4x4 ProjectionMatrix() const { return Camera->ProjectionMatrix(); }
  Matrix4x4 WorldToCameraMatrix() const { return Camera->WorldToCameraMatrix(); }
};

/// The field of view that suits the shape of the screen.
struct AspectFieldOfView : PlainComponent {
  // Half of `FullAngleRadians`, converted to degrees: a full angle of pi / 2 gives 45.
  float Fov = 0;  // degrees
  FIELDS(PlainComponent, Fov)

  static float FullAngleRadians(int width, int height);
};

}  // namespace game
