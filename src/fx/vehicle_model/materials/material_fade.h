#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/graphics/light.h"
#include "platform/graphics/material.h"

namespace game {

/// The lights of a vehicle part.
class LightGroup : public Behaviour {
 public:
  std::vector<Ref<Light>> Lights;
  float BaseIntensity = 2;
  FIELDS(Behaviour, Lights, BaseIntensity)

  void SetIntensity(float value);
};

/// Fades one material in or out. Its owner calls it in every frame, and is enabled only during a fade.
class MaterialFade {
 public:
  MaterialFade(int durationMs, Ref<platform::Material> material, Ref<Behaviour> owner)
      : Material(std::move(material)), DurationMs(durationMs), Owner(std::move(owner)) {}
  virtual ~MaterialFade() = default;

  Ref<platform::Material> Material;
  int DurationMs;
  bool FadingIn = false, FadingOut = false;
  Ref<Behaviour> Owner;
  float Value = 0;      // progress, 0 to 1
  float StartTime = 0;  // seconds

  virtual void StartFadeIn();
  void StartFadeOut();
  void StopFadeIn();
  virtual void StopFadeOut();
  virtual void StepIn() { Write(Progress()); }
  virtual void StepOut() { Write(1 - Progress()); }
  void Update();

 private:
  void Start(bool in);
  float Progress() const;
  void Write(float value);
};

/// Fades the lights of the vehicle part together with its material.
class MaterialLightFade : public MaterialFade {
 public:
  MaterialLightFade(int durationMs, Ref<platform::Material> material, Ref<Behaviour> owner, Ref<LightGroup> lights)
      : MaterialFade(durationMs, std::move(material), std::move(owner)), Lights(std::move(lights)) {}

  Ref<LightGroup> Lights;

  void StartFadeIn() override;
  void StopFadeOut() override;
  void StepIn() override;
  void StepOut() override;
  void ApplyLights() { Lights->SetIntensity(Lights->BaseIntensity * Value); }
};

}  // namespace game
