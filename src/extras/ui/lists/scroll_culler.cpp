/*
 * Deactivates the children of a scroll view's content that lie outside the viewport, and lets
 * spacers at both ends take up their height. Each scroll event runs Refresh, which rebuilds the
 * layout and then walks the children once in order: those above the viewport, those inside and
 * those below. Awake creates the spacers, or OrderSpacers does if it comes first; ResetSpacers and
 * RebuildContent rely on that having happened.
 */
#include "extras/ui/lists/scroll_culler.h"

#include "platform/ui/ui.h"
#include "ui/building/ui_ext.h"
#include "ui/building/widget_tree.h"

namespace game {
namespace {

void SetSpacerHeight(const Ref<LayoutElement>& spacer, float height) {
  spacer->SetMinHeight(height);
  spacer->SetFlexibleHeight(0);
  // The layout skips an inactive spacer, so an empty one does not add a spacing of its own.
  UiExt::SetActive(spacer, height > 0);
}

/// Places `child` if it is inactive, because the layout skips inactive children.
void PlaceInactiveChild(const Ref<RectTransform>& child, float y) {
  if (child->GetGameObject()->ActiveSelf()) return;
  child->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Top, y, child->Rect().Height);
}

}  // namespace

bool ScrollContentCuller::Overlaps(const Ref<RectTransform>& a, const Ref<RectTransform>& b) {
  auto first = a->GetWorldCorners(), second = b->GetWorldCorners();
  // Corner 0 is the lower left one and corner 2 the upper right one.
  return second[2].X > first[0].X && second[0].X < first[2].X && first[0].Y < second[2].Y && second[0].Y < first[2].Y;
}

void ScrollContentCuller::Start() { ScrollRect->OnValueChanged.AddListener(this, &ScrollContentCuller::OnScrolled); }

bool ScrollContentCuller::EnsureSpacers() {
  if (ScrollRect) return false;
  // Must be set before CreateSpacers, which comes back here through OrderSpacers; the check above
  // then ends the recursion.
  ScrollRect = GetComponent<platform::ScrollRect>();
  CreateSpacers();
  return true;
}

Ref<LayoutElement> ScrollContentCuller::CreateSpacer(std::string name) {
  auto spacer = ScrollRect->Content->GetGameObject()->Child(std::move(name))->AddComponent<LayoutElement>();
  // With the pivot at the upper left, the anchored position is that of the top edge, which Refresh
  // reads from the bottom spacer.
  spacer->GetRectTransform()->SetPivot({0, 1});
  SetSpacerHeight(spacer, 0);
  return spacer;
}

void ScrollContentCuller::CreateSpacers() {
  TopSpacer = CreateSpacer("TopSpacer");
  BottomSpacer = CreateSpacer("BottomSpacer");
  OrderSpacers();
}

void ScrollContentCuller::OrderSpacers() {
  EnsureSpacers();
  TopSpacer->GetTransform()->SetAsFirstSibling();
  BottomSpacer->GetTransform()->SetAsLastSibling();
}

void ScrollContentCuller::ResetSpacers() {
  SetSpacerHeight(TopSpacer, 0);
  SetSpacerHeight(BottomSpacer, 0);
}

void ScrollContentCuller::RebuildContent() { LayoutRebuilder::ForceRebuildLayoutImmediate(ScrollRect->Content); }

void ScrollContentCuller::Refresh() {
  OrderSpacers();
  RebuildContent();
  const float spacing = ScrollRect->Content->GetComponent<HorizontalOrVerticalLayoutGroup>()->Spacing();
  auto viewport = ScrollRect->Viewport ? ScrollRect->Viewport : ScrollRect->GetRectTransform();
  auto children = ScrollRect->Content->Children();
  // Leaves out the two spacers, which OrderSpacers has just put first and last.
  auto next = children.begin() + 1, end = children.end() - 1;

  // Places the next children, up to the first one that enters or leaves the viewport. Returns their total length.
  auto takeRun = [&](float top, bool isInside) {
    float length = 0;
    for (; next != end; ++next) {
      auto child = WidgetTree::RectOf(*next);
      // Must come before the overlap test, which would otherwise use an outdated position.
      PlaceInactiveChild(child, top + length);
      if (Overlaps(child, viewport) != isInside) break;
      length += child->Rect().Height + spacing;
      UiExt::SetActive(child, isInside);
    }
    return length;
  };
  // If no child overlaps the viewport, this run takes them all and the later steps find none left.
  float above = takeRun(0, false);
  // The length includes a spacing after each child, but the layout adds the one after the spacer
  // itself. Two children of height 100 with spacing 10 give 220, so the spacer gets 210.
  SetSpacerHeight(TopSpacer, above > 0 ? above - spacing : 0);
  takeRun(above, true);

  float below = 0, top = -BottomSpacer->GetRectTransform()->AnchoredPosition().Y;
  for (; next != end; ++next) {
    auto child = WidgetTree::RectOf(*next);
    PlaceInactiveChild(child, top + below);
    below += child->Rect().Height + spacing;
    UiExt::SetActive(child, false);
  }
  SetSpacerHeight(BottomSpacer, below > 0 ? below - spacing : 0);
}

}  // namespace game
