#pragma once

#include "platform/graphics/light.h"
#include "platform/graphics/render_settings.h"
#include "render/lighting/height_fog.h"
#include "services/math/game_layers.h"

namespace game {

struct AmbientAudioProfile;
class PostFxDriver;
class PostFxProfile;

/// The baked light of a preset.
class EnvironmentLightingData : public DataAsset {
 public:
  std::vector<Ref<Texture2D>> Lightmaps;  // colours, in the order of the map's own
  std::vector<float> AmbientProbe;
  FIELDS(DataAsset, Lightmaps, AmbientProbe)

  bool HasAmbientProbe() const { return AmbientProbe.size() == AmbientProbeValues().size(); }
  AmbientProbeValues GetAmbientProbe() const;
  void SetAmbientProbe(const AmbientProbeValues& probe) { AmbientProbe.assign(probe.begin(), probe.end()); }
};

/// On the root of a lighting preset: lights the loaded map anew while it is enabled, and then puts everything back.
class MapEnvironment : public Behaviour {
 public:
  static constexpr int EnvironmentLightMask = 1 << ObjectLayers::Display;

  bool UseFog = false;
  Ref<Shader> FogShader;
  HeightFogLook Fog;
  float ExposureOffset = 0;              // stops
  std::vector<std::string> ObjectNames;  // are hidden; lights among them shine on EnvironmentLightMask alone
  Ref<EnvironmentLightingData> LightingData;
  float ReflectionFactor = 1;  // counts below 1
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
  OrderedMap<Ref<ReflectionProbe>, float> scaledProbes;  // with what they had before, like the lights
  OrderedMap<Ref<Light>, int> restrictedLights;
  std::vector<Ref<GameObject>> hiddenObjects;
};

}  // namespace game
