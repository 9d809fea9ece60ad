/*
 * Polls the mouse in each frame to fire an armed trigger or to deactivate an unpinned object.
 */
#include "ui/input/click_anywhere.h"

#include "platform/machine/input.h"
#include "services/boot/engine_access.h"

namespace game {

void ClickAnywhereTrigger::Fire() {
  EngineAccess::SendEventToBoundEntity<ClickedAnywhereEvent>(Entity);
  // The button counts as pressed in every frame while it is held, so staying enabled would send
  // the event repeatedly.
  SetEnabled(false);
}

void ClickAnywhereTrigger::Poll() {
  if (Armed && Input::GetMouseButton(0)) Fire();
}

void ClickAwayCloser::Update() {
  if (!Pinned && (Input::GetMouseButtonUp(0) || Input::GetMouseButtonUp(1))) GetGameObject()->SetActive(false);
}

}  // namespace game
