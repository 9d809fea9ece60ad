#pragma once

#include "fx/vehicle_model/hub/effect_hub.h"
#include "platform/audio/audio_source.h"
#include "platform/graphics/light.h"
#include "platform/graphics/material.h"

namespace game {

/// Returns the material that an effect changes: the renderer's material, or else a copy of the projector's material.
/// Returns null if the object has neither.
Ref<Material> EffectMaterialOf(const Component& member);

/// Fades one value of its object in and out. There is a delay before each of the two fades.
///
/// With `FadeOutOnPlay`, the fade-out waits until the hub plays the effect. Looping fades depend on the hub's `IsOn`.
class HubFade : public Behaviour {
 public:
  // Seconds; a millisecond or less counts as 0.
  float FadeInDelay = 0, FadeInTime = 0, FadeOutDelay = 0, FadeOutTime = 0;
  bool FadeOutOnPlay = false;
  bool Loop = false;
  FIELDS(Behaviour, FadeInDelay, FadeInTime, FadeOutDelay, FadeOutTime, FadeOutOnPlay, Loop)

  Ref<EffectFadeHub> Hub;
  float Current = 0;  // the last value that was applied
  bool FadeInStarted = false, FadeOutStarted = false, FadeInDone = false, FadeOutDone = false;
  bool PlayReceived = false, CycleFinished = false, Initialized = false;

  void Start() override;
  void OnEnable() override;
  void Init();  // works once; does nothing if there is nothing to fade
  void Restart();
  void StartFadeIn() { FadeInStarted = true; }
  void StartFadeOut() { FadeOutStarted = true; }
  void OnPlayed();

 protected:
  virtual bool FindTarget() = 0;
  virtual float Maximum() const = 0;
  virtual float Rise() const { return Maximum(); }  // change of the value during one fade
  virtual void Apply(float value) = 0;

  bool HasFadeIn() const { return HasTime(FadeInTime); }
  bool HasFadeOut() const { return HasTime(FadeOutTime); }
  void StepIn();
  void StepOut();

 private:
  static bool HasTime(float seconds) { return seconds > 0.001f; }
};

/// A fade that restarts while it loops and its hub is on.
class HubCycleFade : public HubFade {
 public:
  FIELDS(HubFade)
  void Update() override;

 protected:
  virtual bool FadesOutUnderHub() const { return PlayReceived; }

 private:
  bool MayFadeOut() const;
};

class HubLightFade final : public HubCycleFade {
 public:
  FIELDS(HubCycleFade)
  Ref<platform::Light> Light;
  float BaseIntensity = 0;

 private:
  bool FindTarget() override;
  float Maximum() const override { return BaseIntensity; }
  void Apply(float value) override { Light->Intensity = value; }
  bool FadesOutUnderHub() const override { return PlayReceived && FadeOutOnPlay; }
};

class HubAudioFade final : public HubCycleFade {
 public:
  float MaxVolume = 1;
  FIELDS(HubCycleFade, MaxVolume)
  Ref<AudioSource> Source;

  void Update() override {
    if (Source) HubCycleFade::Update();
  }

 private:
  bool FindTarget() override { return static_cast<bool>(Source = GetComponent<AudioSource>()); }
  float Maximum() const override { return MaxVolume; }
  void Apply(float value) override { Source->SetVolume(value); }
};

/// A looping fade that follows the hub's switch: in while it is on, out while it is off.
class HubFollowFade : public HubFade {
 public:
  FIELDS(HubFade)
  Ref<platform::Material> Material;

  void SetMaterial(const Ref<platform::Material>& material);
  void Update() override;

 protected:
  bool FindTarget() override;
};

class HubColorFade final : public HubFollowFade {
 public:
  std::string PropertyName = "_Color";
  FIELDS(HubFollowFade, PropertyName)
  Color BaseColor;

 private:
  bool FindTarget() override;
  float Maximum() const override { return BaseColor.A; }
  float Rise() const override { return 1; }
  void Apply(float alpha) override;
};

class HubFloatFade final : public HubFollowFade {
 public:
  std::string PropertyName = "_Cutout";
  float MaxValue = 1;
  FIELDS(HubFollowFade, PropertyName, MaxValue)

 private:
  float Maximum() const override { return MaxValue; }
  void Apply(float value) override { Material->SetFloat(PropertyName, value); }
};

}  // namespace game
