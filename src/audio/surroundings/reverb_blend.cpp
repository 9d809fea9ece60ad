/*
 * Moves a reverb filter between two presets by advancing `blend` at a signed rate and writing the
 * mixed values. BlendWith can turn a running blend round, as it starts from where `blend` stands.
 * A falling blend disables the component at 0, while a finished rising one leaves it enabled and
 * the filter on.
 */
#include "audio/surroundings/reverb_blend.h"

#include "platform/core/mathf.h"
#include "platform/core/time.h"

namespace game {

REGISTER(ReverbBlend);

void ReverbBlend::BlendWith(float changePerSecond, const AnimationCurve& curve) {
  rate = changePerSecond;
  activeCurve = curve;
  // Applied at once because this also clamps `blend`, which counts on past 1 while the reverb is
  // held, so a fade out starts at 1.
  Apply();
  SetEnabled(true);
}

void ReverbBlend::Reset() {
  SetEnabled(false);
  blend = 0;
}
void ReverbBlend::OnDisable() {
  blend = 0;
  if (Filter) Filter->SetEnabled(false);
}

void ReverbBlend::Update() {
  // The old value lets the last step of a rise be written: from 0.95 to 1.05, Apply still runs and
  // clamps to 1.
  float previous = blend;
  blend = previous + Time::DeltaTime() * rate;
  if (blend <= 0 && rate <= 0) {  // after a frame without duration, a rising blend is still 0
    SetEnabled(false);
  } else if (previous < 1 || blend < 1) {
    Apply();
  }
}

void ReverbBlend::Apply() {
  using F = AudioReverbFilter;
  using P = ReverbPreset;
  static constexpr std::pair<float F::*, float P::*> values[] = {
      {&F::DryLevel, &P::DryLevel},
      {&F::Room, &P::Room},
      {&F::RoomHF, &P::RoomHF},
      {&F::RoomLF, &P::RoomLF},
      {&F::DecayTime, &P::DecayTime},
      {&F::DecayHFRatio, &P::DecayHFRatio},
      {&F::ReflectionsLevel, &P::ReflectionsLevel},
      {&F::ReflectionsDelay, &P::ReflectionsDelay},
      {&F::ReverbLevel, &P::ReverbLevel},
      {&F::ReverbDelay, &P::ReverbDelay},
      {&F::HfReference, &P::HfReference},
      {&F::LfReference, &P::LfReference},
      {&F::Diffusion, &P::Diffusion},
      {&F::Density, &P::Density},
  };
  blend = Mathf::Clamp01(blend);
  // The curve may overshoot, so its result is clamped too. With values of -10000 and 0, a share of
  // 0.25 gives -7500.
  float share = Mathf::Clamp01(activeCurve.Evaluate(blend));
  for (auto [target, preset] : values)
    (*Filter).*target = PresetA.*preset + (PresetB.*preset - PresetA.*preset) * share;
}

}  // namespace game
