/*
 * Closes the target popup when mouse button 0 or 1 goes down, unless blocked.
 */
#include "extras/ui/popups/close_on_click.h"

#include "platform/machine/input.h"

namespace game {

void CloseOnClick::Update() {
  if (!Blocked && Target && (Input::GetMouseButtonDown(0) || Input::GetMouseButtonDown(1))) Target->Close();
}

}  // namespace game
