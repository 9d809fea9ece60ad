/*
 * Shows and hides the objects of a panel and, while a target is set, reports the overlay key to
 * it.
 */
#include "extras/menus/navigation/key_action_panel.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "platform/ui/canvas_group.h"
#include "services/boot/engine_access.h"

namespace game {

void KeyActionPanel::Show() {
  Root->SetActive(true);
  FadeObject->GetComponent<CanvasGroup>()->Alpha = 1;
  PartA->SetActive(ShowPartA);
  PartB->SetActive(ShowPartB);
}

void KeyActionPanel::Hide() {
  // Null entries are skipped here, whereas Show needs its objects to be set. Show doesn't activate
  // Extra again.
  for (const auto& object : {Root, PartA, PartB, Extra}) {
    if (object) object->SetActive(false);
  }
}

void KeyActionPanel::OnGUI() {
  const GuiEvent* event = GuiEvent::Current();
  // OnGUI also runs for layout and repaint events, which must not send the key event again.
  if (!Target || !event || event->Type != EventType::KeyDown) return;
  if (Input->IsActionTriggered(InputActionNames::Overlay)) EngineAccess::SendEventToBoundEntity<PanelKeyEvent>(Target);
}

}  // namespace game
