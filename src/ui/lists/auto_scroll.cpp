/*
 * Sets scroll positions: one behaviour jumps to the top, the other checks every frame whether its
 * item is selected.
 */
#include "ui/lists/auto_scroll.h"

#include "platform/animation/animator.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_rect.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/toggles.h"

namespace game {

void ScrollToTop::Scroll() { GetComponent<ScrollRect>()->SetVerticalNormalizedPosition(1); }

void ScrollIntoViewOnSelect::Update() {
  auto self = WidgetTree::RectOf(GetGameObject());
  float scrolled = Content->AnchoredPosition().Y, room = Viewport->Rect().Height, length = Content->Rect().Height;
  if (GetComponent<Animator>()->GetBool(SelectableItem::SelectedFlag)) {
    // For height 50, Y -300, scroll 100 and room 200, bottom is 250, so the content moves to 150.
    float bottom = self->Rect().Height - self->AnchoredPosition().Y - scrolled;
    if (bottom > room) WidgetTree::SetY(Content, bottom - room + scrolled);
  } else if (scrolled + room > length) {
    // Pulls content back that is scrolled past its end.
    WidgetTree::SetY(Content, std::max(0.0f, length - room));
  }
}

}  // namespace game
