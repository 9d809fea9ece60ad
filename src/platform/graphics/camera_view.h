#pragma once

#include <array>
#include <vector>

#include "platform/core/color.h"
#include "platform/core/geometry.h"
#include "platform/core/matrix.h"
#include "platform/core/ref.h"

namespace platform {

class Camera;
class GameObject;
class Material;
class Transform;

/// What a camera sees, as plain values, because the camera may move or lose its target before the picture is drawn.
struct CameraView {
  Ref<platform::Camera> Camera;  // for canvases and meshes that only this camera shows
  // Camera space looks along -z. `CameraToTarget` leads to the clip space of the whole target, not only of `Area`.
  Matrix4x4 WorldToCamera, CameraToTarget;
  Rect Area = {0, 0, 1, 1};  // part of the target, from 0 to 1
  int CullingMask = -1;
  std::vector<Ref<Transform>> Hidden;
  int ClearFlags = 1;
  Color BackgroundColor;
  Ref<Material> Sky;
  float FarClipPlane = 1000;
  std::array<float, 32> LayerCullDistances = {};  // 0 means the far plane

  Matrix4x4 WorldToTarget() const { return CameraToTarget * WorldToCamera; }
  bool Shows(int layer) const { return static_cast<unsigned>(CullingMask) >> (layer & 31) & 1; }
  bool Shows(const GameObject& object) const;
};

}  // namespace platform
