#pragma once

#include "platform/graphics/light.h"
#include "platform/graphics/render_settings.h"
#include "render/lighting/height_fog.h"
#include "services/math/game_layers.h"

namespace game {

struct AmbientAudioProfile;
class PostFxDriver;
class PostFxProfile;

/// The baked lightmaps of a preset.
class EnvironmentLightingData : public DataAsset {
 public:
  std::vector<Ref<Texture2D>> Lightmaps;  // colour textures, in the order of the map's own lightmaps
  std::vector<float> AmbientProbe;
  FIELDS(DataAsset, Lightmaps, AmbientProbe)

  bool HasAmbientProbe() const { return AmbientProbe.size() == AmbientProbeValues().size(); }
  AmbientProbeValues GetAmbientProbe() const;
  void SetAmbientProbe(const AmbientProbeValues& probe) { AmbientProbe.assign(probe.begin(), probe.end()); }
};

/// On the root of a lighting preset: changes the lighting of the loaded map while enabled, then restores it.
class MapEnvironment : public Behaviour {
 public:
  static constexpr int EnvironmentLightMask = 1 << ObjectLayers::Display;

  bool UseFog = false;
  Ref<Shader> FogShader;
  HeightFogLook Fog;
  float ExposureOffset = 0;              // in stops
  std::vector<std::string> ObjectNames;  // objects to hide; lights stay on, but only for EnvironmentLightMask
  Ref<EnvironmentLightingData> LightingData;
  float ReflectionFactor = 1;  // only values below 1 have an effect
  std::shared_ptr<AmbientAudioProfile> AmbientAudio;
  FIELDS(Behaviour, UseFog, FogShader, Fog, ExposureOffset, ObjectNames, LightingData, ReflectionFactor, AmbientAudio)

  void OnEnable() override { Apply(); }
  void LateUpdate() override;
  void OnDisable() override { Restore(); }

  void Apply();
  void Restore();

 private:
  void ApplyFog();
  void PushFogSettings() const { fogEffect->Look = Fog; }
  void RestoreFog();
  void ApplyExposure();
  void RestoreExposure();
  void ApplyLighting();
  void ReplaceLightmaps();
  void RestoreLighting();
  void HideOrRestrict(const Ref<GameObject>& object);
  void RestoreObjects();

  bool isApplied = false;
  bool savedFog = false;
  Ref<HeightFog> fogEffect;
  Ref<Behaviour> replacedEffect;
  bool replacedEffectWasOn = false;

  Ref<PostFxDriver> driver;
  Ref<PostFxProfile> sharedProfile, profileClone;
  float appliedExposure = 0;

  std::optional<std::vector<LightmapData>> savedLightmaps;
  std::optional<AmbientProbeValues> savedAmbient;
  float savedReflectionIntensity = 1;
  OrderedMap<Ref<ReflectionProbe>, float> scaledProbes;  // with their original intensities
  OrderedMap<Ref<Light>, int> restrictedLights;          // with their original layers
  std::vector<Ref<GameObject>> hiddenObjects;
};

}  // namespace game
