#include "ui/layout/visibility.h"

#include <algorithm>

#include "platform/ui/button.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"

namespace game {

void UiVisibility::SetShown(const Component& component, bool shown) {
  component.GetTransform()->SetLocalScale(shown ? Vector3::One : Vector3::Zero);
}

void UiVisibility::SetParentShown(const Component& component, bool shown) {
  SetShown(*component.GetTransform()->Parent(), shown);
}

void UiVisibility::SetInteractable(const Component& component, bool value) {
  component.GetComponent<Selectable>()->SetInteractable(value);
}

void UiVisibility::SetPairInteractable(const Component& component, bool value) {
  auto pair = component.GetComponent<PairedButtons>();
  pair->First->GetComponent<Button>()->SetInteractable(value);
  pair->Second->GetComponent<Button>()->SetInteractable(value);
}

void ChildSwitcher::HideAllExcept(std::string_view name) {
  for (auto& child : GetTransform()->Children()) {
    if (child->Name() != name && std::ranges::count(Keep, child) == 0) UiExt::SetActive(child, false);
  }
}

void CollapsibleGroup::Toggle() {
  Collapsed = !Collapsed;
  Arrow->SetLocalScale({0.25f, Collapsed ? 0.25f : -0.25f, 0.25f});
  for (auto& child : GetTransform()->Children()) {
    if (child != Header) UiExt::SetActive(child, !Collapsed);
  }
}

void DualMarkerView::SetFirstVisible(bool visible) { UiExt::SetActive(FirstMarker, visible); }
void DualMarkerView::SetSecondVisible(bool visible) { UiExt::SetActive(SecondMarker, visible); }

void DualMarkerView::SetBothVisible(bool visible) {
  SetFirstVisible(visible);
  SetSecondVisible(visible);
}

void RowList::HideAll() {
  for (auto& row : std::vector(Rows)) UiExt::SetActive(row, false);
}

void UiRaycastWrapTool::Run() {
  Debug::Log("wrapping " + Name());
  for (auto& control : GetComponentsInChildren<Selectable>(true)) control->SetInteractable(false);
  for (auto& graphic : GetComponentsInChildren<Graphic>(true)) graphic->RaycastTarget = false;
  Debug::Log("everything is locked");
  for (auto& control : GetComponentsInChildren<Selectable>()) {
    if (control->GetGameObject() != GetGameObject()) Wrap(control);
  }
  Debug::Log("everything is wrapped");
}

void UiRaycastWrapTool::Wrap(const Ref<Component>& control) {
  Debug::Log(control->Name());
  auto inner = WidgetTree::RectOf(control);
  auto frame = GetGameObject()->Child("Frame", [&](GameObject& object) {
    auto rect = object.AddComponent<RectTransform>();
    object.AddComponent<CanvasGroup>();
    object.AddComponent<Image>()->SetColor(Color::Clear);
    rect->SetPivot(inner->Pivot());
    rect->SetAnchorMax(inner->AnchorMax());
    rect->SetAnchorMin(inner->AnchorMin());
    rect->SetOffsetMin(inner->OffsetMin());
    rect->SetOffsetMax(inner->OffsetMax());
  });
  inner->SetParent(frame->GetTransform(), false);
  Ui::Fill(*control->GetGameObject())->SetAnchoredPosition({});
}

}  // namespace game
