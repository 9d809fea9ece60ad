#pragma once

#include "platform/graphics/camera_listener.h"
#include "render/water/planar_reflection.h"

namespace game {

/// The water of maps. It stays below the camera. Depending on its quality, it uses the terrain's depth or reflects.
class ReflectiveWater : public Behaviour, public CameraListener {
 public:
  static constexpr std::string_view QualityKey = "Water", BlackReflectionKey = "WaterBlackReflection";
  static inline PerRun<Ref<ReflectiveWater>> Instance;  // the last one that was enabled

  int Quality = 3;  // 0 to 4
  int HighLayers = -1, MediumLayers = -1;
  bool FollowCamera = true;
  bool UseStoredQuality = true;
  FIELDS(Behaviour, Quality, HighLayers, MediumLayers, FollowCamera, UseStoredQuality)
  Color ReflectionColor = Color32(147, 147, 147);
  Vector4 ReflectionPlane;

  static int StoredQuality();
  static void SetQualityForAll(int quality);  // also stores the quality
  int ReflectionLayers() const { return Quality == 2 ? MediumLayers : Quality == 3 || Quality == 4 ? HighLayers : 0; }
  int ReflectionSize() const { return Quality == 2 || Quality == 3 ? 512 : Quality == 4 ? 1024 : 0; }
  bool HasReflection() const { return Quality > 0; }

  void Awake() override;
  void OnEnable() override;
  void Update() override;
  void OnWillRenderObject() override;
  void OnDisable() override;

 private:
  void ShowTerrainDepth(Material& material);
  void RenderReflection(const Ref<Camera>& viewer, Material& material);

  WaterView reflection{"Water reflection"};
  bool depthTexturesSupported = false, blackReflection = false;
  Ref<Texture2D> terrainDepth;
};

}  // namespace game
