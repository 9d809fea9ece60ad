/*
 * Keeps the anchors and the pivot of a text at one vertical edge, chosen anew in each Update from
 * the state of the scrollbar. Setting a text also moves the scrollbar to 1 and rebuilds the layout
 * within the same call, so the new size is there when it returns.
 */
#include "ui/text/scrolled_text.h"

#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scrollbar.h"
#include "platform/ui/text.h"

namespace game {

std::string AutoSizedLabel::Text() const { return GetComponent<platform::Text>()->Content(); }

void AutoSizedLabel::SetTextAndRebuild(std::string_view text) {
  GetComponent<platform::Text>()->SetContent(text);
  if (Scrollbar) Scrollbar->SetValue(1);
  LayoutRebuilder::ForceRebuildLayoutImmediate(GetRectTransform());
}

void AutoSizedLabel::PinToScrollbar() {
  auto rectangle = GetRectTransform();
  // 1 is the top edge and 0 the bottom; no scrollbar counts as an inactive one. The horizontal
  // values are kept.
  float y = Scrollbar && Scrollbar->GetGameObject()->ActiveSelf() ? 1 : 0;
  rectangle->SetAnchorMin({rectangle->AnchorMin().X, y});
  rectangle->SetAnchorMax({rectangle->AnchorMax().X, y});
  rectangle->SetPivot({rectangle->Pivot().X, y});
}

}  // namespace game
