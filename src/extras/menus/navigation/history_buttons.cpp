/*
 * Turns the navigation events that buttons send to their panel into calls on the screen state
 * manager, into new events on the same panel, or both.
 */
#include "extras/menus/navigation/history_buttons.h"

#include "framework/system.h"
#include "menus/navigation/menu_flow.h"
#include "ui/menu/screen_state_manager.h"

namespace game {

namespace {

class HistoryButtonSystem : public EntityLookup {
 public:
  HistoryButtonSystem() {
    On<&HistoryButtonSystem::OnResetHistory>();
    On<&HistoryButtonSystem::ReopenScreen>();
    On<&HistoryButtonSystem::OnForward>();
  }

  void OnResetHistory(ScreenHotkeyResetHistoryEvent&, Node& panel) {
    ScreenStateManager::Instance()->ResetHistory();
    ScheduleEventOfTypeOnNode<HistoryClearedEvent>(panel);
  }
  void ReopenScreen(ReopenRequestEvent&, Node&) { ScreenStateManager::Instance()->Reopen(); }
  // Leaves the screen state manager alone: the request is only passed on to the panel under
  // another event type.
  void OnForward(ScreenHotkeyForwardEvent&, Node& panel) { ScheduleEventOfTypeOnNode<MenuFollowUpEvent>(panel); }
};
INSTALL("MenuScreensInstaller.Install", 500, HistoryButtonSystem);

}  // namespace

}  // namespace game
