/*
 * Shows and hides parts of panels, by switching objects on and off or by fading canvas groups. The
 * system at the end does this for the gate of the login screen, which opens when no user is
 * present and closes once the lobby is ready.
 */
#include "menus/panels/panel_switch.h"

#include "account/current_user.h"
#include "account/sign_in.h"
#include "account/user_components.h"
#include "app/session.h"
#include "framework/system.h"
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
  // Reacts to a release anywhere, also over the object itself, unless it is pinned.
  if (!Pinned && (Input::GetMouseButtonUp(0) || Input::GetMouseButtonUp(1))) GetGameObject()->SetActive(false);
}

// Changes the alpha alone, so a hidden group keeps its place in the layout, unlike an element
// hidden by CanvasFader.
void FadeGroup::SetVisible(bool visible) { Group->Alpha = visible ? 1 : 0; }

void CanvasFader::Show(const Component& element) {
  element.GetComponent<CanvasGroup>()->Alpha = 1;
  // Gives the element its space back; Hide takes it away, so that the neighbours close the gap.
  element.GetComponent<LayoutElement>()->SetIgnoreLayout(false);
}

void CanvasFader::Hide(const Component& element) {
  element.GetComponent<CanvasGroup>()->Alpha = 0;
  element.GetComponent<LayoutElement>()->SetIgnoreLayout(true);
}

void ResettingPopup::Close() {
  // The parts are switched off too, so they don't reappear by themselves when the popup opens
  // again.
  for (const auto& part : {PartA, PartB, PartC, PartD}) part->GetGameObject()->SetActive(false);
  PopupBase::Close();
}

Ref<Component> PrefabSlot::Spawn() { return Instantiate(Prefab, Parent->GetTransform()); }

namespace {

/// The gate of the login screen: shown while nobody is signed in.
class PanelShowHideSystem : public EntityLookup {
 public:
  struct GateNode : Node {
    Has<PanelObjectComponent> Gate;
  };
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
  };

  PanelShowHideSystem() {
    On<&PanelShowHideSystem::ShowUnlessOptional<GateNode>>();
    // Gate and session can appear in either order, so the arrival of each one triggers the check.
    On<&PanelShowHideSystem::ShowUnlessOptional<NodeWith<SessionComponent>>>();
    OnLate<&PanelShowHideSystem::Hide>();  // the screen's own handlers still need it
    On<&PanelShowHideSystem::HideAlt>();
  }

  template <class N>
  void ShowUnlessOptional(ComponentAddedEvent&, N&, All<GateNode> gate, All<Optional<UserNode>> user) {
    if (!user) gate->Gate->PanelObject->SetActive(true);
  }
  void Hide(LobbyReadyEvent&, UserNode&, All<GateNode> gate) { gate->Gate->PanelObject->SetActive(false); }
  void HideAlt(ComponentRemovedEvent&, GateNode& gate) {
    // The object may already be destroyed when the component goes.
    if (gate.Gate->PanelObject) gate.Gate->PanelObject->SetActive(false);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, PanelShowHideSystem);

}  // namespace
}  // namespace game
