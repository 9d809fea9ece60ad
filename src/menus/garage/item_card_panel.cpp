/*
 * Opens the panel's popup on an `ItemCardPanelEvent` and closes it on a `PurchaseClosedEvent`.
 * Both handlers look the panel up below the menu each time, so no reference is kept between
 * events.
 */
#include "menus/garage/item_card_panel.h"

#include "framework/system.h"
#include "model/items/purchase_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/popup_base.h"

namespace game {
namespace {

class ItemCardPanelSystem : public EntityLookup {
 public:
  using MenuNode = NodeWith<ScreenStateManager>;
  struct UserNode : NodeWith<CurrentUserComponent> {
    Has<SecondaryBalanceComponent> Balance;
  };

  ItemCardPanelSystem() {
    On<&ItemCardPanelSystem::Open>();
    On<&ItemCardPanelSystem::Close>();
  }

  // Sets the parts first and shows the popup last, so that it appears with the offer and without
  // the thanks. The panel is stored in the event for its sender.
  void Open(ItemCardPanelEvent& request, Node&, All<MenuNode> menu, All<UserNode> user) {
    request.Panel = menu->Its->GetComponentInChildren<ItemCardPanel>(true);
    request.Panel->Offer->SetActive(true);
    request.Panel->Thanks->SetActive(false);
    if (user->Balance->Amount <= ItemCardPanel::LowBalance) request.Panel->SpendMore->SetActive(false);
    request.Panel->GetComponent<PopupBase>()->Show();
  }
  // Does nothing if the menu has no panel.
  void Close(PurchaseClosedEvent&, Node&, All<MenuNode> menu) {
    if (auto panel = menu->Its->GetComponentInChildren<ItemCardPanel>(true)) panel->GetComponent<PopupBase>()->Close();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ItemCardPanelSystem);

}  // namespace
}  // namespace game
