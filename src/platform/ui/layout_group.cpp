/*
 * Holds what the layout groups share: collecting the children, storing the totals for each axis
 * and turning an alignment into positions. The width calculation fills the child list, which the
 * later passes reuse, so it must run first. Subclasses then report totals, which the size getters
 * return to a group further up, and place the children by their distance from the left or top
 * edge.
 */
#include "platform/ui/layout_group.h"

#include <cmath>

#include "platform/core/game_object.h"
#include "platform/ui/interface_of.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/rect_transform.h"

namespace platform {

void LayoutElement::SetDirty() { LayoutRebuilder::MarkLayoutForRebuild(GetRectTransform()); }

void LayoutGroup::SetDirty() {
  if (IsActive()) LayoutRebuilder::MarkLayoutForRebuild(GetRectTransform());
}

void LayoutGroup::OnDisable() {
  rectChildren.clear();
  // This goes straight to the rebuilder, because SetDirty drops the request when the group is not
  // active.
  LayoutRebuilder::MarkLayoutForRebuild(GetRectTransform());
}

void LayoutGroup::OnRectTransformDimensionsChange() {
  if (!LayoutRebuilder::IsRunning()) SetDirty();
}

namespace {

// A single enabled ignorer that does not ask to be ignored is enough to include the child,
// whatever the others say. Disabled ignorers have no vote, and a child without ignorers takes
// part.
bool TakesPart(const GameObject& child) {
  bool isIgnored = false;
  for (Component* component : child.Components()) {
    auto* ignorer = InterfaceOf<ILayoutIgnorer>(*component);
    if (!ignorer) continue;
    if (auto* behaviour = InterfaceOf<Behaviour>(*component); behaviour && !behaviour->Enabled()) continue;
    if (!ignorer->IgnoreLayout()) return true;
    isIgnored = true;
  }
  return !isIgnored;
}

int CheckedAxis(int axis) {
  if (axis != 0 && axis != 1) throw ArgumentError("there is no axis " + std::to_string(axis));
  return axis;
}

}  // namespace

void LayoutGroup::CalculateLayoutInputHorizontal() {
  rectChildren.clear();
  Ref<Transform> own = GetTransform();
  rectChildren.reserve(static_cast<std::size_t>(own->ChildCount()));
  for (int i = 0; i < own->ChildCount(); ++i) {
    Ref<Transform> child = own->GetChild(i);
    // The class check also makes the cast below valid. Inactive children get no place and take up
    // no room.
    if (!child->Class().Is(ClassOf<RectTransform>()) || !child->GetGameObject()->ActiveSelf()) continue;
    if (TakesPart(*child->GetGameObject())) rectChildren.push_back(static_cast<RectTransform*>(&*child));
  }
}

const LayoutSizes& LayoutGroup::Total(int axis) const { return totals[CheckedAxis(axis)]; }

void LayoutGroup::SetLayoutInputForAxis(float totalMin, float totalPreferred, float totalFlexible, int axis) {
  totals[CheckedAxis(axis)] = {totalMin, totalPreferred, totalFlexible};
}

float LayoutGroup::GetAlignmentOnAxis(int axis) const {
  // This relies on the anchors being numbered row by row, with three in each row. The value 5
  // gives 5 % 3 = 2, so 1.0 on the x axis, and 5 / 3 = 1, so 0.5 on the y axis.
  int place = static_cast<int>(childAlignment);
  return static_cast<float>(CheckedAxis(axis) == 0 ? place % 3 : place / 3) * 0.5f;
}

float LayoutGroup::GetStartOffset(int axis, float requiredSpaceWithoutPadding) const {
  Rect rect = GetRectTransform()->Rect();
  float available = CheckedAxis(axis) == 0 ? rect.Width - static_cast<float>(padding.Horizontal())
                                           : rect.Height - static_cast<float>(padding.Vertical());
  float start = static_cast<float>(axis == 0 ? padding.Left : padding.Top);
  // With a width of 200, a padding of 10 on both sides and a centred block of 100, the start is 10
  // + (180 - 100) * 0.5 = 50. A block larger than the available space makes the difference
  // negative, so a centred one sticks out equally on both sides.
  return start + (available - requiredSpaceWithoutPadding) * GetAlignmentOnAxis(axis);
}

// Children are anchored to the upper left corner.
void LayoutGroup::SetChildAlongAxis(const Ref<RectTransform>& child, int axis, float position) {
  if (!child) return;
  Vector2 size = child->SizeDelta();
  SetChildAlongAxis(child, axis, position, CheckedAxis(axis) == 0 ? size.X : size.Y);
}

void LayoutGroup::SetChildAlongAxis(const Ref<RectTransform>& child, int axis, float position, float size) {
  if (!child) return;
  // The position is an inset from that edge, so larger values on axis 1 lie further down.
  child->SetInsetAndSizeFromParentEdge(CheckedAxis(axis) == 0 ? RectTransform::Edge::Left : RectTransform::Edge::Top,
                                       position, size);
}

}  // namespace platform
