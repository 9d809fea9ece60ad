/*
 * Adapts rectangles, scales and spacing to the screen or canvas. `ScreenFitSquare`,
 * `NarrowScreenScaler` and `LayoutSpacingBySize` read the screen once at the start, whereas
 * `CanvasFitRect` and `CanvasPixelsPerUnit` compare in every update and write again only after a
 * change.
 */
#include "extras/ui/layout/screen_fitting.h"

#include "platform/machine/screen.h"
#include "platform/ui/canvas.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/rect_transform.h"

namespace game {

void ScreenFitSquare::Start() {
  rectangle = GetComponent<RectTransform>();
  Apply();
}

// Needs the rectangle that `Start` looks up. With the default limit, an 800 x 480 screen gives a
// side of 480, a 1920 x 1080 screen 512.
void ScreenFitSquare::Apply() const {
  const float side = std::min(MaxSize, static_cast<float>(std::min(Screen::Width(), Screen::Height())));
  rectangle->SetSizeDelta({side, side});
}

void NarrowScreenScaler::Start() {
  if (Screen::Width() > MaxWidth) return;
  for (const auto& target : Targets) target->GetTransform()->SetLocalScale(Scale);
}

Ref<RectTransform> CanvasFitRect::CanvasRectangle() {
  // The search is repeated until a canvas is found. After that the result is kept until
  // `ResetCache`, even if the object moves to another canvas.
  if (!canvas) {
    if (auto found = GetComponentInParent<Canvas>()) canvas = found->GetRectTransform();
  }
  return canvas;
}

void CanvasFitRect::Refresh() {
  auto whole = CanvasRectangle();
  if (!whole) return;
  Rect size = whole->Rect();
  float width = KeepWidth ? GetRectTransform()->Rect().Width : size.Width - MarginX;
  GetRectTransform()->SetSizeDelta({width, size.Height - MarginY});
}

void CanvasFitRect::Update() {
  auto whole = CanvasRectangle();
  if (!whole) return;
  Rect now = whole->Rect();
  if (now == lastSeen) return;
  lastSeen = now;
  Refresh();
}

void LayoutSpacingBySize::Start() {
  if (Screen::Height() <= 1080) return;
  // A 2560 x 1440 screen gives a spacing of 512; the division drops any fraction.
  GetComponent<HorizontalOrVerticalLayoutGroup>()->SetSpacing(static_cast<float>(Screen::Width() / 5));
}

void CanvasPixelsPerUnit::Update() {
  auto canvas = GetComponent<Canvas>();
  // At a scale factor of 2 this is 50: a sprite of 64 pixels with 100 pixels per unit then takes
  // 32 canvas units, which are 64 pixels on the screen.
  float value = 100 / canvas->ScaleFactor;
  if (!Mathf::Approximately(value, lastValue)) canvas->ReferencePixelsPerUnit = lastValue = value;
}

}  // namespace game
