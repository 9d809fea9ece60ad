#include "menus/home/menu_navigation.h"

#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/play/play_panel.h"
#include "menus/results/result_pages.h"
#include "model/user/user_components.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

using PartyNode = NodeWith<PartyMarker>;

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
  /// After the battle of a party, the player returns to the other members.
  void ReturnFromResult(PopupClosedEvent&, NodeWith<StateCardWidget>&, TheMenu menu, All<Optional<PartyNode>> party) {
    menu->Manager->ClearHistoryAndGoHome();
    if (party) menu->Manager->GoToState(ScreenState::OtherPlayers, true);
  }
  void ResetAndGoHome(LobbyReadyEvent&, UserEntity&, TheMenu menu) {
    menu->Manager->ResetHistory();
    menu->Manager->ClearHistoryAndGoHome();
  }
};
INSTALL("MenuFlowInstaller.Install", 500, MenuNavigationSystem);

}  // namespace
}  // namespace game
