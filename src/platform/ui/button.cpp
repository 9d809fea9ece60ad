/*
 * Raises `OnClick` for submits and left clicks; a click without event data counts as left.
 */
#include "platform/ui/button.h"

namespace platform {

void Button::OnPointerClick(PointerEventData* data) {
  if (data && data->Button != PointerButton::Left) return;
  OnSubmit(data);
}

void Button::OnSubmit(BaseEventData* data) {
  if (IsActive() && IsInteractable()) OnClick.Invoke();
}

}  // namespace platform
