/*
 * Turns a press of the screenshot key during GUI handling into a KeyActionEvent for the attached
 * entity.
 */
#include "extras/battle/input/screenshot_key.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "services/boot/engine_access.h"

namespace game {

void KeyActionRelay::OnGUI() {
  const GuiEvent* event = GuiEvent::Current();
  // OnGUI also runs for layout and repaint events, which must not send the event again.
  if (!Entity || !event || event->Type != EventType::KeyDown) return;
  if (Input->IsActionTriggered(CameraActions::Screenshot)) EngineAccess::SendEventToBoundEntity<KeyActionEvent>(Entity);
}

}  // namespace game
