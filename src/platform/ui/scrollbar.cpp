/*
 * Turns a left press or drag into a value that centres the handle on the pointer, and raises an
 * event when the clamped value changes.
 */
#include "platform/ui/scrollbar.h"

#include "platform/core/mathf.h"
#include "platform/graphics/camera.h"
#include "platform/ui/rect_transform.h"

namespace platform {

void Scrollbar::SetValue(float wanted) {
  wanted = Mathf::Clamp01(wanted);
  if (std::exchange(value, wanted) != wanted) OnValueChanged.Invoke(value);
}

void Scrollbar::OnPointerDown(PointerEventData* data) {
  Selectable::OnPointerDown(data);
  OnDrag(data);
}

void Scrollbar::OnInitializePotentialDrag(PointerEventData* data) {
  if (data) data->UseDragThreshold = false;
}

void Scrollbar::OnDrag(PointerEventData* data) {
  if (!data || data->Button != PointerButton::Left || !IsActive() || !IsInteractable()) return;
  Ref<RectTransform> rect = GetRectTransform();
  Rect bar = rect->Rect();
  float way = bar.Width * (1 - Size);  // distance that the handle can move
  Vector2 point;
  // A handle as large as the bar cannot move, and would cause a division by zero.
  if (way > 0 &&
      RectTransformUtility::ScreenPointToLocalPointInRectangle(rect, data->Position, data->PressEventCamera(), point)) {
    // For a bar from -50 to 50 and a Size of 0.2, X = 0 gives (50 - 10) / 80 = 0.5.
    SetValue((point.X - bar.X - bar.Width * Size / 2) / way);
  }
}

}  // namespace platform
