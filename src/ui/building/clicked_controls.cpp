/*
 * Runs the `Built` hook, if one is set, then adds a HoverCursor.
 */
#include "ui/building/clicked_controls.h"

#include "ui/looks/cursor_skin.h"

namespace game {

void ClickedControls::Add(GameObject& control) {
  if (Built) Built(control);
  control.AddComponent<HoverCursor>();
}

}  // namespace game
