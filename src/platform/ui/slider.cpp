/*
 * Turns presses, drags and arrow keys into a number within a range. These paths and the range
 * setters end in SetValue, which limits the number, updates the fill and then reports a change.
 */
#include "platform/ui/slider.h"

#include "platform/core/mathf.h"
#include "platform/graphics/camera.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"

namespace platform {

void Slider::SetValue(float wanted) {
  wanted = Mathf::Clamp(wanted, minValue, maxValue);
  const bool isNew = std::exchange(value, wanted) != wanted;
  // Runs even if the number is unchanged, because a new limit moves its share: 5 fills 0.5 of the
  // range 0 to 10, but about 0.17 of 4 to 10.
  ShowValue();
  if (isNew) OnValueChanged.Invoke(value);
}

void Slider::SetFill(const Ref<Image>& image) {
  fill = image;
  ShowValue();
}

void Slider::ShowValue() const {
  if (fill) fill->SetFillAmount((value - minValue) / (maxValue - minValue));
}

void Slider::SetMinValue(float low) {
  minValue = low;
  SetValue(value);
}

void Slider::SetMaxValue(float high) {
  maxValue = high;
  SetValue(value);
}

void Slider::OnPointerDown(PointerEventData* data) {
  Selectable::OnPointerDown(data);
  OnDrag(data);
}

void Slider::OnInitializePotentialDrag(PointerEventData* data) {
  if (data) data->UseDragThreshold = false;
}

void Slider::OnDrag(PointerEventData* data) {
  if (!data || data->Button != PointerButton::Left || !IsActive() || !IsInteractable()) return;
  Ref<RectTransform> rect = GetRectTransform();
  Rect bar = rect->Rect();
  Vector2 point;
  if (bar.Width > 0 &&
      RectTransformUtility::ScreenPointToLocalPointInRectangle(rect, data->Position, data->PressEventCamera(), point)) {
    // If the bar starts at -50 and is 200 wide, a point at 0 gives 0.25, which is 2.5 in a range
    // from 0 to 10.
    SetValue(Mathf::Lerp(minValue, maxValue, (point.X - bar.X) / bar.Width));
  }
}

void Slider::OnMove(AxisEventData* data) {
  bool isAcross = data && (data->MoveDir == MoveDirection::Left || data->MoveDir == MoveDirection::Right);
  // Null data also ends here, so the line below can read it.
  if (!isAcross || !IsInteractable()) return Selectable::OnMove(data);
  SetValue(value + (maxValue - minValue) * (data->MoveDir == MoveDirection::Right ? 0.1f : -0.1f));
}

}  // namespace platform
