/*
 * Switches a panel between its busy and its idle look and writes its numbered caption.
 */
#include "ui/gauges/busy_panel.h"

#include "platform/ui/canvas_group.h"
#include "platform/ui/selectable.h"
#include "platform/ui/text.h"
#include "ui/building/ui_ext.h"

namespace game {

void BusyPanel::SetBusy(bool busy) {
  UiExt::SetActive(*Spinner, busy);
  Busy = busy;
  GetComponent<CanvasGroup>()->Alpha = busy ? 0.6f : 1;
  if (auto button = GetComponent<Selectable>()) button->SetInteractable(!busy);
}

void BusyPanel::SetStep(std::uint8_t step) {
  // The sum is an int, so step 255 gives 256 % 256 and shows 0.
  Caption->SetContent(FormatText("{0} {1}", CaptionKey.Text(), (step + 1) % 256));
}

}  // namespace game
