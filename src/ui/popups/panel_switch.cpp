/*
 * Small switches for showing and hiding parts of the interface, each working on the objects it
 * refers to. Some deactivate objects, while others only change the opacity and so leave the
 * objects active.
 */
#include "ui/popups/panel_switch.h"

#include "platform/machine/input.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"

namespace game {

void ObjectPair::Set(bool showSecond) {
  Second->SetActive(showSecond);
  First->SetActive(!showSecond);
}

void PairHider::HideBoth() {
  First->SetActive(false);
  Second->SetActive(false);
}

void ClickAwayCloser::Update() {
  // Reacts to the release of button 0 or 1 wherever the pointer is. Pinning keeps the object open
  // through such a release.
  if (!Pinned && (Input::GetMouseButtonUp(0) || Input::GetMouseButtonUp(1))) GetGameObject()->SetActive(false);
}

void FadeGroup::SetVisible(bool visible) { Group->Alpha = visible ? 1 : 0; }

void CanvasFader::Show(const Component& element) {
  element.GetComponent<CanvasGroup>()->Alpha = 1;
  element.GetComponent<LayoutElement>()->SetIgnoreLayout(false);
}

// The element stays active, so its components keep running, while the layout closes the gap it
// would leave.
void CanvasFader::Hide(const Component& element) {
  element.GetComponent<CanvasGroup>()->Alpha = 0;
  element.GetComponent<LayoutElement>()->SetIgnoreLayout(true);
}

void ResettingPopup::Close() {
  // Runs before the base method, which returns early for a closed popup, so the parts are switched
  // off in that case too.
  for (const auto& part : {PartA, PartB, PartC, PartD}) part->GetGameObject()->SetActive(false);
  PopupBase::Close();
}

Ref<Component> PrefabSlot::Spawn() { return Instantiate(Prefab, Parent->GetTransform()); }

}  // namespace game
