/*
 * Changes the rectangle once, after waiting for the end of the frame, so that this frame's layout
 * pass does not overwrite it.
 */
#include "extras/ui/layout/layout_refresh.h"

#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"

namespace game {

Routine DelayedRectFix::Fix() {
  co_await EndOfFrame();
  if (auto graphic = GetComponentInChildren<Graphic>()) {
    // With horizontally stretched anchors and a central pivot, these two values leave 10 units
    // free on the right.
    graphic->GetRectTransform()->SetAnchoredPosition({-5, 0});
    graphic->GetRectTransform()->SetSizeDelta({-10, 0});
  }
}

}  // namespace game
