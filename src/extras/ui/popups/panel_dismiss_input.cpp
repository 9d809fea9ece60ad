/*
 * Hides a dismissable panel on a mouse release or a key press, then informs the bound entity.
 */
#include "extras/ui/popups/panel_dismiss_input.h"

#include "extras/ui/animation/animated_focus_panel.h"
#include "platform/machine/input.h"
#include "services/application/input_names.h"
#include "services/boot/engine_access.h"

namespace game {

void PanelDismissInput::OnGUI() {
  if (!Panel || !Panel->Dismissable) return;
  const GuiEvent* event = GuiEvent::Current();
  if (event->Type == EventType::MouseUp && !IgnoreMouse) return Dismiss();
  // The key itself is not checked: a key press counts if the axis is away from zero at that
  // moment.
  if (event->Type == EventType::KeyDown && !Mathf::Approximately(Input::GetAxis(InputNames::Names[2]), 0)) Dismiss();
}

void PanelDismissInput::Dismiss() {
  // Needs a Panel; OnGUI checks this before calling.
  Panel->Hide();
  EngineAccess::SendEventToBoundEntity<PanelDismissedEvent>(Payload);
}

}  // namespace game
