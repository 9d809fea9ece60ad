/*
 * Moves a shown number towards its target in Update, a share of the remaining gap at a time.
 * SetImmediate makes both equal, which leaves Update nothing to do.
 */
#include "ui/numbers/animated_float_text.h"

#include "platform/ui/text.h"

namespace game {

void AnimatedFloatText::Show(float value) {
  shown = value;
  Text->SetContent(FormatText(Culture::Current(), Format, value));
}

void AnimatedFloatText::SetTarget(float value) {
  target = value;
  elapsed = 0;
}

void AnimatedFloatText::SetImmediate(float value) {
  target = value;
  Show(value);
  skipsIntro = !GetGameObject()->ActiveInHierarchy();
}

void AnimatedFloatText::OnEnable() {
  if (!std::exchange(skipsIntro, false)) Show(0);
}

void AnimatedFloatText::Update() {
  if (shown == target) return;
  // A Duration of 0 gives the full share and avoids a division by zero.
  float share = Duration > 0 ? Mathf::Clamp01(elapsed / Duration) : 1;
  // Starts from the number shown now, not from a fixed start: two frames with a curve value of 0.5
  // take 0 to 50 and then 75 of 100.
  Show(Mathf::Lerp(shown, target, Curve.Evaluate(share)));
  elapsed += Time::DeltaTime();
}

}  // namespace game
