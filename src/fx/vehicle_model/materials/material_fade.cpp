/*
 * Runs a timed fade of a material's progress value, and optionally scales lights by the same
 * value. Starting a fade records the time and enables the owner, which must then call Update in
 * each frame; reaching the end value disables the owner again.
 */
#include "fx/vehicle_model/materials/material_fade.h"

#include "render/materials/paint_shader.h"

namespace game {

void LightGroup::SetIntensity(float value) {
  for (const Ref<Light>& light : Lights) light->Intensity = value;
}

void MaterialFade::Start(bool in) {
  FadingIn = in;
  FadingOut = !in;
  StartTime = Time::Now();
  Owner->SetEnabled(true);
}
void MaterialFade::StartFadeIn() { Start(true); }
void MaterialFade::StartFadeOut() { Start(false); }
void MaterialFade::StopFadeIn() {
  FadingIn = false;
  Owner->SetEnabled(false);
}
void MaterialFade::StopFadeOut() {
  FadingOut = false;
  Owner->SetEnabled(false);
}

float MaterialFade::Progress() const {
  // With a DurationMs of 500, 0.25 s gives 250 / 500 = 0.5. The clamp yields exactly 1 at the end,
  // which the equality tests in Update rely on.
  return Mathf::Clamp01((Time::Now() - StartTime) * 1000 / static_cast<float>(DurationMs));
}
void MaterialFade::Write(float value) {
  if (!Material) return;
  Value = value;
  Material->SetFloat(PaintShaderIds::FadeProgress, value);
}

void MaterialFade::Update() {
  if (FadingIn) {
    StepIn();
    if (Value == 1) StopFadeIn();
  }
  if (FadingOut) {
    StepOut();
    if (Value == 0) StopFadeOut();
  }
}

void MaterialLightFade::StartFadeIn() {
  // Darkens the lights before they become active, so that they don't flash at an old intensity.
  Lights->SetIntensity(0);
  Lights->GetGameObject()->SetActive(true);
  MaterialFade::StartFadeIn();
}
void MaterialLightFade::StopFadeOut() {
  MaterialFade::StopFadeOut();
  Lights->GetGameObject()->SetActive(false);
}
void MaterialLightFade::StepIn() {
  MaterialFade::StepIn();
  ApplyLights();
}
void MaterialLightFade::StepOut() {
  MaterialFade::StepOut();
  ApplyLights();
}

}  // namespace game
