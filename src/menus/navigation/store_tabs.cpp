/*
 * Opens the store on a requested tab, whether or not its panel exists yet. SelectTab hands the
 * request to the live panel or leaves it in pendingTab, which Start reads. ShowOnly writes
 * pendingTab too, so a tab chosen between Awake and Start isn't lost, and it then reports the page
 * to the menu.
 */
#include "menus/navigation/store_tabs.h"

#include "ui/menu/screen_events.h"
#include "ui/menu/screen_state_manager.h"

namespace game {

static PerRun<Ref<MenuTabsPanel>> instance;
static PerRun<int> pendingTab;

void MenuTabsPanel::Awake() { instance = Ref<MenuTabsPanel>(this); }
Ref<MenuTabsPanel> MenuTabsPanel::Instance() { return *instance; }
int MenuTabsPanel::PendingTab() { return *pendingTab; }

void MenuTabsPanel::SelectTab(int tab) {
  if (*instance) {
    (*instance)->SetTab(tab);
  } else {
    pendingTab = tab;
  }
}

void MenuTabsPanel::OnEnable() {
  // On the first activation this runs before Start, which reports through SetTab itself.
  if (hasStarted) Report();  // the store opens again with the page that was visible last
}

void MenuTabsPanel::Start() {
  hasStarted = true;
  SetTab(PendingTab());
}

void MenuTabsPanel::ShowOnly(int tab) {
  pendingTab = tab;
  AnimatedPanelGroup::ShowOnly(tab);
  Report();
}

void MenuTabsPanel::Report() const {
  using enum ScreenCode;
  static constexpr std::array ScreenCodes{StoreFeatured, StoreVariants, StoreContainers, StoreMoney,
                                          StoreExchange, StoreSixthTab, StoreSeventhTab};
  // Index 4 is reported as StoreExchange; an index of 7 or more falls back to StoreFeatured.
  ScreenStateManager::SendScreenEvent(CurrentIndex < static_cast<int>(ScreenCodes.size()) ? ScreenCodes[CurrentIndex]
                                                                                          : ScreenCodes[0]);
}

void StoreTabs::Open(StoreTab tab) {
  ScreenStateManager::Instance()->OpenStateThreeEntry();
  MenuTabsPanel::SelectTab(static_cast<int>(tab));
}

}  // namespace game
