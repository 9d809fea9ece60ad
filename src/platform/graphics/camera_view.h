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

/// What a camera sees, as values: it may move on or lose its target before somebody looks.
struct CameraView {
  Ref<platform::Camera> Camera;             // tells whose canvases and meshes are its own
  Matrix4x4 WorldToCamera, CameraToTarget;  // camera space looks along -z; the target's clip space, within the area
  Rect Area = {0, 0, 1, 1};                 // of the target
  int CullingMask = -1;
  std::vector<Ref<Transform>> Hidden;
  int ClearFlags = 1;
  Color BackgroundColor;
  Ref<Material> Sky;
  float FarClipPlane = 1000;
  std::array<float, 32> LayerCullDistances = {};  // 0: the far plane

  Matrix4x4 WorldToTarget() const { return CameraToTarget * WorldToCamera; }
  bool Shows(int layer) const { return static_cast<unsigned>(CullingMask) >> (layer & 31) & 1; }
  bool Shows(const GameObject& object) const;
};

}  // namespace platform
