/*
 * Looks up the companion label once at the start, then positions both labels in every update.
 */
#include "extras/ui/layout/label_pair_layout.h"

#include "platform/ui/text.h"
#include "ui/building/widget_tree.h"

namespace game {

void LabelPairLayout::FindCompanion() {
  // `true` includes inactive objects, so a companion that is shown later is found too.
  auto holder = GetTransform()->Parent()->GetComponentInChildren<CompanionLabel>(true);
  Companion = holder ? holder->GetComponent<Text>() : nullptr;
}

void LabelPairLayout::UpdateLayout() {
  if (!Companion) return;
  bool both = !Label->Content().empty() && Companion->IsActiveAndEnabled() && !Companion->Content().empty();
  auto left = Label->GetRectTransform(), right = Companion->GetRectTransform();
  // Widths of 100 and 60 give a total of 184, so the labels go to x = -42 and x = 62. With central
  // pivots they span -92 to 8 and 32 to 92, which leaves the gap of 24.
  float total = left->Rect().Width + Gap + right->Rect().Width;
  WidgetTree::SetX(left, both ? (left->Rect().Width - total) * 0.5f : 0);
  WidgetTree::SetX(right, both ? (total - right->Rect().Width) * 0.5f : 0);
}

void LabelPairLayout::Clear() { Label->SetContent(""); }

}  // namespace game
