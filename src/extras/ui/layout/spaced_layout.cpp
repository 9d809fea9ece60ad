/*
 * Arranges children in a row or column, within a minimum, a maximum and a flexible weight for
 * each. The layout system first asks for the totals, which `CalcAlongAxis` adds up, and then for
 * the placement by `SetChildrenAlongAxis`. Both read the limits of a child through `LayoutLimits`.
 * Along the main axis, `LineUp` lets `LayoutSizeSolver` share the length; across it, `FillAcross`
 * sizes each child on its own.
 */
#include "extras/ui/layout/spaced_layout.h"

#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/rect_transform.h"

namespace game {

void SizeLimitElement::SetDirty() {
  if (IsActive()) LayoutRebuilder::MarkLayoutForRebuild(GetRectTransform());
}

// Does not use `SetDirty`, because `IsActive` is already false here and the group would keep its
// old layout.
void SizeLimitElement::OnDisable() { LayoutRebuilder::MarkLayoutForRebuild(GetRectTransform()); }

float LayoutLimits::GetLayoutProperty(const Ref<RectTransform>& rect, Getter getter, float fallback,
                                      Ref<ILayoutLimits>* source) {
  if (source) *source = nullptr;
  if (!rect) return 0;
  std::optional<std::pair<int, float>> best;  // priority and value
  for (auto& limits : rect->GetComponents<ILayoutLimits>()) {
    if (auto* behaviour = dynamic_cast<Behaviour*>(&*limits); behaviour && !behaviour->IsActiveAndEnabled()) continue;
    std::pair said(limits->LayoutPriority(), (*limits.*getter)());
    // Pairs compare by priority first: (2, 10) beats (1, 50), which beats (1, 20). Negative values
    // are skipped at any priority, so a lower priority can still supply the limit.
    if (said.second < 0 || (best && said <= *best)) continue;
    best = said;
    if (source) *source = limits;
  }
  return best ? best->second : fallback;
}

float LayoutLimits::GetFlexible(const Ref<RectTransform>& rect, int axis) {
  return GetLayoutProperty(rect, axis == 0 ? &ILayoutLimits::FlexibleWidth : &ILayoutLimits::FlexibleHeight, 0);
}

float LayoutLimits::GetMin(const Ref<RectTransform>& rect, int axis) {
  return GetLayoutProperty(rect, axis == 0 ? &ILayoutLimits::MinWidth : &ILayoutLimits::MinHeight, 0);
}

float LayoutLimits::GetMax(const Ref<RectTransform>& rect, int axis) {
  return GetLayoutProperty(rect, axis == 0 ? &ILayoutLimits::MaxWidth : &ILayoutLimits::MaxHeight, 0);
}

void LayoutSizeSolver::Reset(int count) {
  Entries.clear();
  Entries.reserve(count);
  active.clear();
  sumMin = sumWeight = sumMax = 0;
  anyUnbounded = false;
  operationCount = 0;
}

void LayoutSizeSolver::Add(float weight, float min, float max) {
  // Entries without weight stay at their minimum and never take part in the sharing.
  if (weight != 0) active.push_back(static_cast<int>(Entries.size()));
  Entries.push_back({weight, min, max});
  sumMin += min;
  sumWeight += weight;
  sumMax += max;
  // A single growing entry without a maximum can take up any length, so `sumMax` is then no upper
  // bound.
  anyUnbounded |= weight > 0 && max == 0;
}

void LayoutSizeSolver::Solve(float length) {
  // Length beyond the sum of the maxima could not be placed, so it is cut off unless an entry is
  // unbounded.
  remaining = anyUnbounded ? std::max(length, sumMin) : std::min(length, sumMax);
  for (Entry& entry : Entries) {
    entry.Size = entry.Min;  // minimum size, until the available length is shared
    if (entry.Weight != 0) continue;
    remaining -= entry.Min;
    ++operationCount;
  }
  // Each round shares the length, fixes the entries that hit a limit and shares the rest again.
  // Example: length 200, two entries of weight 1 without minimum, the first with maximum 50. Round
  // one gives 50 and 100 with 50 left over; the first is dropped, 150 is shared again, and the
  // second gets 150.
  while (!active.empty() && !IsConverged()) {
    Distribute();
    if (IsConverged()) return;
    DropSettled();
    operationCount += static_cast<int>(active.size());
    if (operationCount >= MaxOperations) return;  // stops early, but all sizes are within their limits
    // Returns the sizes of the unsettled entries to the pool. This must follow the check above,
    // since the sizes stay zero until the next `Distribute`.
    for (int index : active) remaining += std::exchange(Entries[index].Size, 0.0f);
  }
}

void LayoutSizeSolver::Distribute() {
  // Shares are taken from the length at the start of the round, because `remaining` shrinks inside
  // the loop and later entries would get too little.
  const float whole = remaining;
  for (int index : active) {
    Entry& entry = Entries[index];
    float share = whole * entry.Weight / sumWeight;
    entry.Size = entry.Min > share ? entry.Min : entry.Max > 0 && share > entry.Max ? entry.Max : share;
    remaining -= entry.Size;
    operationCount += 2;
  }
}

/// Removes entries whose size is final: those at their maximum if there is room left, or those at their minimum if
/// there is not enough.
void LayoutSizeSolver::DropSettled() {
  operationCount += static_cast<int>(active.size());
  std::erase_if(active, [&](int index) {
    const Entry& entry = Entries[index];
    // Comparing floats exactly works here, because `Distribute` assigns the limit itself when it
    // clamps.
    bool isSettled = remaining > 0 ? entry.Max > 0 && entry.Size == entry.Max : entry.Size == entry.Min;
    if (isSettled) sumWeight -= entry.Weight;
    return isSettled;
  });
}

void SpacedLayoutGroup::CalculateLayoutInputHorizontal() {
  LayoutGroup::CalculateLayoutInputHorizontal();
  CalcAlongAxis(0);
}

float SpacedLayoutGroup::PaddingOn(int axis) const {
  return static_cast<float>(axis == 0 ? Padding().Horizontal() : Padding().Vertical());
}

void SpacedLayoutGroup::CalcAlongAxis(int axis) {
  const bool isMain = axis == MainAxis();
  float total = PaddingOn(axis), flexible = 0;
  for (auto& child : RectChildren()) {
    float min = LayoutLimits::GetMin(child, axis), weight = LayoutLimits::GetFlexible(child, axis);
    // Along the main axis sizes add up, across it the largest child counts. Minimums of 100 and 50
    // with spacing 10 and padding 20 give 190, less the surplus last spacing 180.
    total = isMain ? total + (min + spacing) : std::max(total, min + PaddingOn(axis));
    flexible = isMain ? flexible + weight : std::max(flexible, weight);
  }
  if (isMain && !RectChildren().empty()) total -= spacing;
  SetLayoutInputForAxis(total, total, flexible, axis);
}

void SpacedLayoutGroup::SetChildrenAlongAxis(int axis) {
  const Rect own = GetRectTransform()->Rect();
  float inner = (axis == 0 ? own.Width : own.Height) - PaddingOn(axis);
  axis == MainAxis() ? LineUp(axis, inner) : FillAcross(axis, inner);
}

void SpacedLayoutGroup::LineUp(int axis, float inner) {
  auto position = static_cast<float>(axis == 0 ? Padding().Left : Padding().Top);
  float block = GetTotalPreferredSize(axis) - PaddingOn(axis);
  // Alignment matters only if no child can grow and there is room to spare; otherwise the children
  // start at the padding. `block` is without padding, as `GetStartOffset` adds it.
  if (GetTotalFlexibleSize(axis) == 0 && inner > block) position = GetStartOffset(axis, block);

  const auto& children = RectChildren();
  const int count = static_cast<int>(children.size());
  solver.Reset(count);
  for (auto& child : children) {
    solver.Add(LayoutLimits::GetFlexible(child, axis), LayoutLimits::GetMin(child, axis),
               LayoutLimits::GetMax(child, axis));
  }
  // There is one gap fewer than children; the maximum with 0 keeps an empty group from gaining
  // length.
  solver.Solve(inner - std::max(count - 1, 0) * spacing);
  for (int i = 0; i < count; ++i) {
    SetChildAlongAxis(children[i], axis, position, solver.Entries[i].Size);
    position += solver.Entries[i].Size + spacing;
  }
}

void SpacedLayoutGroup::FillAcross(int axis, float inner) {
  for (auto& child : RectChildren()) {
    float size = LayoutLimits::GetMin(child, axis);
    // A flexible child fills the inner size but does not shrink below its minimum, and the maximum
    // has the last word: inner 300, minimum 100 and maximum 200 give 200.
    if (inner >= size && LayoutLimits::GetFlexible(child, axis) > 0) size = inner;
    if (float max = LayoutLimits::GetMax(child, axis); max > 0) size = std::min(size, max);
    SetChildAlongAxis(child, axis, GetStartOffset(axis, size), size);
  }
}

}  // namespace game
