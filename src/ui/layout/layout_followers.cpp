/*
 * Derives sizes, positions and spacing from other rectangles, labels, the screen or the canvas.
 * Much of this is polled each frame, while LayoutMirror answers the layout system from sizes it
 * copied earlier. CursorVisibility keeps its place in X and Y: a coroutine changes X and
 * LateUpdate writes both to the transform.
 */
#include "ui/layout/layout_followers.h"

#include "platform/machine/cursor.h"
#include "platform/machine/screen.h"
#include "platform/ui/canvas.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/text.h"
#include "ui/building/widget_tree.h"

namespace game {

LayoutSizes LayoutMirror::Copy(int axis, bool min, bool preferred, bool flexible) const {
  // A negative size tells the layout that this element has no wish, so other elements on the
  // object can decide.
  if (!Source) return {-1, -1, -1};
  LayoutSizes sizes = LayoutUtility::GetSizes(Source, axis);
  return {min ? sizes.Min : -1, preferred ? sizes.Preferred : -1, flexible ? sizes.Flexible : -1};
}

void LayoutMirror::SetSource(const Ref<RectTransform>& rect) {
  Source = rect;
  // The cached sizes are refreshed by hand so that they match the new source at once.
  CalculateLayoutInputHorizontal();
  CalculateLayoutInputVertical();
  LayoutRebuilder::MarkLayoutForRebuild(GetRectTransform());
}

void FitHeightToFirstChild::Fit() {
  if (Container->ChildCount() == 0) return;
  WidgetTree::SetHeight(WidgetTree::RectOf(GetGameObject()), WidgetTree::RectOf(Container->GetChild(0))->Rect().Height);
}

Routine DelayedRectFix::Fix() {
  co_await EndOfFrame();
  if (auto graphic = GetComponentInChildren<Graphic>()) {
    // With horizontally stretched anchors and a centred pivot, this keeps the left edge and moves
    // the right edge in by 10: a width of 200 becomes 190, with its centre 5 further left.
    graphic->GetRectTransform()->SetAnchoredPosition({-5, 0});
    graphic->GetRectTransform()->SetSizeDelta({-10, 0});
  }
}

void LabelPairLayout::FindCompanion() {
  // Passing true includes inactive objects, so a hidden companion is found too.
  auto holder = GetTransform()->Parent()->GetComponentInChildren<CompanionLabel>(true);
  Companion = holder ? holder->GetComponent<Text>() : nullptr;
}

void LabelPairLayout::UpdateLayout() {
  if (!Companion) return;
  // A hidden companion counts as empty, which puts the label back at 0.
  bool both = !Label->Content().empty() && Companion->IsActiveAndEnabled() && !Companion->Content().empty();
  auto left = Label->GetRectTransform(), right = Companion->GetRectTransform();
  // Widths of 100 and 50 with the gap of 24 total 174, so the label goes to -37 and the companion
  // to 62. With centred pivots, the pair then spans -87 to 87.
  float total = left->Rect().Width + Gap + right->Rect().Width;
  WidgetTree::SetX(left, both ? (left->Rect().Width - total) * 0.5f : 0);
  WidgetTree::SetX(right, both ? (total - right->Rect().Width) * 0.5f : 0);
}

void LabelPairLayout::Clear() { Label->SetContent(""); }

std::string TextFieldLink::Text() const { return TextObject->GetComponent<platform::Text>()->Content(); }
void TextFieldLink::SetText(std::string_view text) { TextObject->GetComponent<platform::Text>()->SetContent(text); }
void TextFieldLink::FitBox() { Box->SetSizeDelta({270, TextObject->Rect().Height + 30}); }

void LayoutSpacingBySize::Start() {
  if (Screen::Height() <= 1080) return;
  // The division is between integers: a width of 2560 gives 512. Screens up to 1080 high keep
  // their spacing.
  GetComponent<HorizontalOrVerticalLayoutGroup>()->SetSpacing(static_cast<float>(Screen::Width() / 5));
}

void CanvasPixelsPerUnit::Update() {
  auto canvas = GetComponent<Canvas>();
  // A scale factor of 2 gives 50. The value is written only when it differs from the last one.
  float value = 100 / canvas->ScaleFactor;
  if (!Mathf::Approximately(value, lastValue)) canvas->ReferencePixelsPerUnit = lastValue = value;
}

void CursorVisibility::ShowCursor() { Cursor::Visible = true; }

void CursorVisibility::StartTimer(float target) {
  // Two slides running at once would both write X.
  StopCoroutine(sliding);
  destination = target;
  // Coroutines cannot start on an inactive object, so X jumps to the target instead.
  if (GetGameObject()->ActiveInHierarchy()) {
    sliding = StartCoroutine(Slide(target));
  } else {
    X = target;
  }
}

Routine CursorVisibility::Slide(float target) {
  const float start = X;
  for (float elapsed = 0; elapsed < Duration; elapsed += Time::DeltaTime()) {
    X = Mathf::Lerp(start, target, elapsed / Duration);
    co_await NextFrame();
  }
  // The loop ends without having reached the target exactly. A Duration of 0 skips it, so nothing
  // is divided by zero.
  X = target;
}

void CursorVisibility::LateUpdate() {
  GetTransform()->SetLocalPosition({X, Y, 0});
  GetTransform()->SetLocalRotation(Quaternion::Identity);
}

}  // namespace game
