/*
 * Deactivates its object when mouse button 0 or 1 goes up, unless it is pinned.
 */
#include "ui/input/click_away_closer.h"

#include "platform/machine/input.h"

namespace game {

void ClickAwayCloser::Update() {
  if (!Pinned && (Input::GetMouseButtonUp(0) || Input::GetMouseButtonUp(1))) GetGameObject()->SetActive(false);
}

}  // namespace game
