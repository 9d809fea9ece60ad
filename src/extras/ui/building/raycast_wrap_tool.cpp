/*
 * Turns a live screen into a passive one whose controls sit in transparent frames. Run first
 * switches off interaction and pointer targets for the whole tree, then passes the controls to
 * Wrap one by one. Wrap builds a frame with the control's layout and moves the control into it.
 */
#include "extras/ui/building/raycast_wrap_tool.h"

#include <algorithm>

#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"

namespace game {

void UiRaycastWrapTool::Run() {
  Debug::Log("Wrapping " + Name());
  for (auto& control : GetComponentsInChildren<Selectable>(true)) control->SetInteractable(false);
  // This has to precede the wrapping. The frames bring their own images, which would otherwise
  // lose the pointer events as well.
  for (auto& graphic : GetComponentsInChildren<Graphic>(true)) graphic->RaycastTarget = false;
  Debug::Log("All controls are disabled");
  // Unlike the loops above, this one leaves out inactive objects, so hidden controls are disabled
  // but get no frame. A control on the tool's own object is skipped too, since the frames are
  // created below that object.
  for (auto& control : GetComponentsInChildren<Selectable>()) {
    if (control->GetGameObject() != GetGameObject()) Wrap(control);
  }
  Debug::Log("All objects are wrapped");
}

void UiRaycastWrapTool::Wrap(const Ref<Component>& control) {
  Debug::Log(control->Name());
  auto inner = WidgetTree::RectOf(control);
  auto frame = GetGameObject()->Child("Frame", [&](GameObject& object) {
    auto rect = object.AddComponent<RectTransform>();
    object.AddComponent<CanvasGroup>();
    // A fully transparent image draws nothing visible but still counts as a target for the
    // pointer.
    object.AddComponent<Image>()->SetColor(Color::Clear);
    // The frame takes over the control's pivot, anchors and offsets, so the control itself only
    // has to fill the frame afterwards.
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
