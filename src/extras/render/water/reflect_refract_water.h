/*
 * Combines the settings of a water surface with the two views it renders for itself. The mode in
 * use is the lower one of what is desired and what the material supports, and it decides which
 * views are needed.
 */
#pragma once

#include "platform/graphics/camera_listener.h"
#include "render/water/planar_reflection.h"
#include "render/water/water_material.h"

namespace game {

/// Water that reflects, and shows the ground below it if its shader supports that.
class ReflectRefractWater : public Behaviour, public CameraListener {
 public:
  // An upper limit; a simpler material lowers the mode further.
  int DesiredMode = WaterKeywords::Refractive;
  bool DisablePixelLights = true;  // only for its own cameras
  int TextureSize = 256;
  float ClipPlaneOffset = 0.07f;
  // -1 selects all layers; the water's own layer is removed when rendering.
  int ReflectLayers = -1, RefractLayers = -1;
  FIELDS(Behaviour, DesiredMode, DisablePixelLights, TextureSize, ClipPlaneOffset, ReflectLayers, RefractLayers)
  int SupportedMode = WaterKeywords::Refractive;

  static int SupportedModeOf(const GameObject& object);
  int CurrentMode() const { return std::min(SupportedMode, DesiredMode); }
  static void UpdateCameraModes(const Camera& source, const Ref<Camera>& destination);

  void Update() override;
  void OnWillRenderObject() override;
  void OnDisable() override;

 private:
  std::pair<Ref<Camera>, Ref<Camera>> CreateWaterObjects(const Ref<Camera>& viewer);
  void RenderReflection(const Camera& viewer, Camera& mirror) const;
  void RenderRefraction(const Camera& viewer, Camera& below) const;

  // Prepared on demand for the viewing camera and destroyed in OnDisable.
  WaterView reflection{"Water reflection"}, refraction{"Water refraction"};
};

}  // namespace game
