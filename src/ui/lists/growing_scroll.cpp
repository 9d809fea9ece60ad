/*
 * Builds scroll views whose content is sized by a fitter, and lets the view follow that size up to
 * a limit. The column and line builders add the behaviour that does this in LateUpdate, so rows
 * may be added or removed at any time. BuildRows alone leaves the view's size to the caller.
 */
#include "ui/lists/growing_scroll.h"

#include "platform/ui/layout_fitters.h"
#include "platform/ui/scroll_rect.h"
#include "ui/building/box_layout.h"
#include "ui/building/widget_tree.h"

namespace game {

GameObject& GrowingScroll::BuildRows(GameObject& object) {
  GameObject& rows = *WidgetTree::BuildScrollView(object)->Content->GetGameObject();
  BoxLayout::Stack(rows, 0);
  rows.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
  return rows;
}

GameObject& GrowingScroll::BuildColumn(GameObject& object, float mostHeight) {
  GameObject& rows = BuildRows(object);
  object.AddComponent<GrowingScroll>()->MostLength = mostHeight;
  // The view starts with no height and gets its real one in the first LateUpdate.
  BoxLayout::KeepHeight(object, 0);
  return rows;
}

GameObject& GrowingScroll::BuildLine(GameObject& object, float mostWidth) {
  const Ref<ScrollRect> view = WidgetTree::BuildScrollView(object);
  object.AddComponent<GrowingScroll>()->MostLength = mostWidth;
  view->Horizontal = true;
  view->Vertical = false;
  // Puts the right anchor on the left edge, so that the width does not stretch with the view and
  // the fitter can set it.
  view->Content->SetAnchorMax({0, 1});
  GameObject& parts = *view->Content->GetGameObject();
  BoxLayout::Line(parts)->SetChildAlignment(TextAnchor::UpperLeft);
  const auto size = parts.AddComponent<ContentSizeFitter>();
  size->SetHorizontalFit(FitMode::PreferredSize);
  size->SetVerticalFit(FitMode::PreferredSize);
  BoxLayout::KeepSize(object, {});
  return parts;
}

void GrowingScroll::LateUpdate() {
  const auto view = GetComponent<ScrollRect>();
  const Rect content = view->Content->Rect();
  if (view->Horizontal) {
    // With MostLength 300, content 180 wide gives a view of 180, and content 450 wide gives 300
    // and scrolls. The height is not limited.
    BoxLayout::KeepSize(*GetGameObject(), {std::min(content.Width, MostLength), content.Height});
  } else {
    BoxLayout::KeepHeight(*GetGameObject(), std::min(content.Height, MostLength));
  }
}

}  // namespace game
