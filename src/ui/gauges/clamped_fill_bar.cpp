/*
 * Stores a clamped target, shows it at once, and lets each Update raise an image that is behind
 * the target by at most 0.05 per second.
 */
#include "ui/gauges/clamped_fill_bar.h"

namespace game {

REGISTER(ClampedFillBar);

float ClampedFillBar::Clamp(float value, float margin) {
  value = Mathf::Clamp01(value);
  if (value == 0 || value == 1) return value;
  // With a margin of 0.1, 0.03 becomes 0.1 and 0.97 becomes 0.9.
  return value < margin ? margin : std::min(value, 1 - margin);
}

void ClampedFillBar::SetFill(float value) {
  target = Clamp(value, Margin);
  FillImage()->SetFillAmount(target);
}

void ClampedFillBar::Update() {
  const Ref<Image>& bar = FillImage();
  const float shown = bar->FillAmount();
  const bool jumps = shown > target || target > 0.9f;
  bar->SetFillAmount(jumps ? target : std::min(target, shown + 0.05f * Time::DeltaTime()));
}

const Ref<Image>& ClampedFillBar::FillImage() {
  if (!image) image = GetComponent<Image>();
  return image;
}

}  // namespace game
