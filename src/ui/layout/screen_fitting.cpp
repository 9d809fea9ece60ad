/*
 * Fits display parts to the screen once, at start: a square gets the shorter screen side, up to
 * MaxSize, and targets are rescaled on narrow screens.
 */
#include "ui/layout/screen_fitting.h"

#include "platform/machine/screen.h"

namespace game {

void ScreenFitSquare::Start() {
  rectangle = GetComponent<RectTransform>();
  Apply();
}

void ScreenFitSquare::Apply() const {
  const float side = std::min(MaxSize, static_cast<float>(std::min(Screen::Width(), Screen::Height())));
  rectangle->SetSizeDelta({side, side});
}

void NarrowScreenScaler::Start() {
  // A screen exactly MaxWidth wide still counts as narrow.
  if (Screen::Width() > MaxWidth) return;
  for (const auto& target : Targets) target->GetTransform()->SetLocalScale(Scale);
}

}  // namespace game
