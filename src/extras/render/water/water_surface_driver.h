#pragma once

#include "framework/framework.h"
#include "platform/graphics/camera_listener.h"

namespace game {

class ReflectionSurface;
class WaterDepthQuality;

/// Moves the waves of a surface. Informs `Reflection` and `DepthQuality` before a camera renders the surface.
class WaterSurfaceDriver : public Behaviour, public CameraListener {
 public:
  Ref<ReflectionSurface> Reflection;
  Ref<WaterDepthQuality> DepthQuality;
  FIELDS(Behaviour, Reflection, DepthQuality)

  void CacheComponents();
  void Awake() override { CacheComponents(); }
  void Update() override;
  void OnWillRenderObject() override;
};

}  // namespace game
