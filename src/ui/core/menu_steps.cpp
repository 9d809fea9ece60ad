/*
 * Tutorial steps that work the menu themselves. Those that act in Begin complete in the same call,
 * so the tutorial moves on at once. The store step leaves Begin empty and completes later, when
 * the system below passes a reopened screen to it.
 */
#include "ui/core/menu_steps.h"

#include "framework/system.h"
#include "menus/items/item_screen_navigator.h"
#include "platform/ui/button.h"
#include "ui/core/menu_flow.h"
#include "ui/core/menu_tabs_panel.h"
#include "ui/core/screen_state_manager.h"

namespace game {

void GarageStep::Begin() {
  ScreenStateManager::Instance()->GoHomeOrOpenAlternate();
  Complete();
}

void ClickingStep::Begin() {
  Pressed->OnClick.Invoke();
  Complete();
}

void ActivatingStep::Begin() {
  GetGameObject()->SetActive(true);
  Complete();
}

void SecondListStep::Begin() {
  Navigator->ShowSecondList();
  Complete();
}

void StoreTabStep::OnScreenReopened() {
  // The event reaches each step of this kind that is found, so one that is not waiting must leave
  // the menu alone.
  if (!IsWaiting()) return;
  MenuTabsPanel::SelectTab(1);
  if (auto menu = ScreenStateManager::Instance()) {
    ScreenStateManager::RefreshActiveList();
    menu->OpenStateThreeEntry();
  }
  Complete();
}

bool OutsideStoreCondition::IsSatisfied(std::int64_t) {
  auto menu = ScreenStateManager::Instance();
  // Without a menu the condition is not met either.
  return menu && menu->State() != ScreenState::Store;
}

namespace {

struct StoreTabStepSystem : EntityLookup {
  StoreTabStepSystem() { On<&StoreTabStepSystem::LeadOn>(); }
  void LeadOn(ScreenReopenedEvent&, Node&) {
    for (auto& step : Object::FindObjectsOfType<StoreTabStep>()) step->OnScreenReopened();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, StoreTabStepSystem);

}  // namespace
}  // namespace game
