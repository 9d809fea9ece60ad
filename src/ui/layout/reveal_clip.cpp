/*
 * Limits graphics to a part of their object's rectangle. The rectangle is taken in the space of
 * the root canvas, cut by the subclass's Cut, and handed to the object's own renderer and the
 * maskable graphics found below it. Both setters apply the clip at once, and the object is in the
 * clipper registry while it is enabled.
 */
#include "ui/layout/reveal_clip.h"

#include "platform/ui/canvas.h"
#include "platform/ui/canvas_renderer.h"
#include "platform/ui/maskable_graphic.h"
#include "platform/ui/rect_transform.h"
#include "ui/layout/rect_in_space.h"

namespace game {

void RevealClip::OnEnable() {
  UIBehaviour::OnEnable();
  ClipperRegistry::Register(Ref<RevealClip>(this));
}
void RevealClip::OnDisable() {
  ClipperRegistry::Unregister(Ref<RevealClip>(this));
  UIBehaviour::OnDisable();
}

void RevealClip::SetStart(float share) {
  start = share;
  ApplyClip();
}
void RevealClip::SetEnd(float share) {
  end = share;
  ApplyClip();
}

Rect RevealClip::CanvasRect() const {
  auto canvas = Canvas::NearestTo(*GetGameObject());
  // Without a canvas the clip is an empty rectangle.
  if (!canvas) return {};
  return RectInSpace::RectIn(GetRectTransform(), canvas->RootCanvas()->GetTransform());
}

void RevealClip::ApplyClip() {
  Rect clip = Cut(CanvasRect());
  if (auto renderer = GetComponent<CanvasRenderer>()) renderer->EnableRectClipping(clip);
  for (auto& graphic : GetComponentsInChildren<MaskableGraphic>()) graphic->SetClipRect(clip, true);
}

Rect RevealClip::CutHorizontally(Rect rect) const {
  float low = std::fmax(rect.X, rect.X + rect.Width * start), high = rect.X + rect.Width;
  // Width still has its old value on the right side here. With X 10, width 200, start 0.25 and end
  // 0.75, low is 60 and the new width is 210 - 50 - 60 = 100.
  rect.Width = std::fmin(high, high - (1 - end) * rect.Width) - low;
  rect.X = low;
  return rect;
}
Rect RevealClip::CutVertically(Rect rect) const {
  float low = std::fmax(rect.Y, rect.Y + rect.Height * start), high = rect.Y + rect.Height;
  rect.Height = std::fmin(high, high - (1 - end) * rect.Height) - low;
  rect.Y = low;
  return rect;
}

Rect RectRevealClip::Cut(const Rect& whole) const {
  switch (Axis) {
    case RevealAxis::Horizontal:
      return CutHorizontally(whole);
    case RevealAxis::Vertical:
      return CutVertically(whole);
  }
  return whole;
}

}  // namespace game
