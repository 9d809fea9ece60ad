#include "menus/home/menu_navigation.h"

#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/results/result_pages.h"
#include "model/rooms/battle_room_settings.h"
#include "model/user/user_components.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

using RoomNode = NodeWith<RoomSettingsComponent>;

/// Opens the home screen when the menu starts, and when the player closes a battle result.
class MenuNavigationSystem : public EntityLookup {
 public:
  MenuNavigationSystem() {
    On<&MenuNavigationSystem::OpenPlayers>();
    On<&MenuNavigationSystem::GoHome>();
    OnLate<&MenuNavigationSystem::ReturnFromResult>();
    On<&MenuNavigationSystem::ResetAndGoHome>();
  }

  void OpenPlayers(MenuNavigationOpenPlayersEvent&, Node&, TheMenu menu) {
    menu->Manager->ClearHistoryAndGoHome();
    menu->Manager->GoToState(ScreenState::OtherPlayers, true);
  }
  void GoHome(ComponentAddedEvent&, MenuEntity& menu, TheUser) { menu.Manager->ClearHistoryAndGoHome(); }
  void ReturnFromResult(PopupClosedEvent&, NodeWith<StateCardWidget>&, TheMenu menu, All<Optional<RoomNode>> room) {
    menu->Manager->ClearHistoryAndGoHome();
    if (room) menu->Manager->GoToState(ScreenState::RoomList, true);
  }
  void ResetAndGoHome(LobbyReadyEvent&, UserEntity&, TheMenu menu) {
    menu->Manager->ResetHistory();
    menu->Manager->ClearHistoryAndGoHome();
  }
};
INSTALL("MenuFlowInstaller.Install", 500, MenuNavigationSystem);

}  // namespace
}  // namespace game
