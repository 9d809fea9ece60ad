#include "extras/ui/lists/scroll_smoother.h"

#include "platform/ui/scrollbar.h"

namespace game {

void ScrollSmoother::Begin() {
  Target = Scrollbar->Value();
  Reset();
  Animating = true;
}
void ScrollSmoother::Reset() { Scrollbar->SetValue(0); }

void ScrollSmoother::Update() {
  if (!Animating) return;
  const float rest = Target - Scrollbar->Value();
  Animating = std::fabs(rest) >= 0.001f;  // each step covers a tenth of the distance, so it would never arrive
  Scrollbar->SetValue(Animating ? Scrollbar->Value() + rest * 0.1f : Target);
}

}  // namespace game
