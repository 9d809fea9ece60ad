/*
 * Empties the optional field once hiding has finished, and can delay opening by one frame.
 */
#include "extras/ui/popups/item_popup_view.h"

#include "platform/ui/input_field.h"

namespace game {

void ItemPopupView::FinishHide() {
  PopupBase::FinishHide();
  if (Field) Field->SetText("");
}

Routine ItemPopupView::OpenInNextFrame() {
  co_await NextFrame();
  Open();
}

}  // namespace game
