#pragma once

#include "framework/framework.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/render_texture.h"

namespace game {

/// Renders the main camera's view into a texture for all shaders, but not in every frame.
class AuxiliaryCameraTexture : public Behaviour {
 public:
  static constexpr const char* TextureName = "_AuxiliaryView";

  float ResolutionScale = 1;
  int TextureFormat = 0, TextureFilter = 0;
  int CullingMask = ~(1 << 4);  // all layers except water
  int PathOverride = 0;
  int MovingRate = 40, StillRate = 20;  // renderings per second; StillRate applies after 50 frames without movement
  FIELDS(Behaviour, ResolutionScale, TextureFormat, TextureFilter, CullingMask, PathOverride, MovingRate, StillRate)

  Ref<RenderTexture> Texture;
  Ref<Camera> AuxCamera;

  void Update() override;
  void OnDisable() override;
  void ShowCamera() { SetActive(true); }
  void HideCamera() { SetActive(false); }

 private:
  void CreateCamera();
  void ReleaseCamera();
  void WatchView();
  Routine Request(bool still, int perSecond);
  void SetActive(bool on);

  Vector3 lastPosition;
  Quaternion lastRotation;
  bool requested = false, isStill = false;
  int stillFrames = 0;
};

}  // namespace game
