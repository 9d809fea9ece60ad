/*
 * Answers moments in the menu, such as a shown home screen, a closed popup or a ready lobby, with
 * follow-up events on the menu's entity. `AddFlag` gives that entity its switch, which `RelayA`
 * and the two handlers that count popups consult. The other handlers send their event whatever the
 * switch says. All of them send through `Relay`.
 */
#include "menus/navigation/deferred_relays.h"

#include "account/notices/notice_cards.h"
#include "framework/system.h"
#include "menus/navigation/menu_flow.h"
#include "menus/navigation/menu_nodes.h"
#include "model/user/user_components.h"
#include "ui/menu/menu_moments.h"
#include "ui/menu/screen_events.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

using NoticeNode = NodeWith<NoticeOrderComponent>;

class DeferredRelaySystem : public EntityLookup {
 public:
  struct FlagNode : MenuEntity {
    Has<RelayFlagComponent> Flag;
  };
  using PopupNode = NodeWith<PopupOpenMarker>;
  using Popups = All<NodeList<PopupNode>>;

  DeferredRelaySystem() {
    On<&DeferredRelaySystem::AddFlag>();
    On<&DeferredRelaySystem::RelayA>();
    On<&DeferredRelaySystem::RelayBWhenNone>();
    On<&DeferredRelaySystem::RelayBWhenOne>();
    On<&DeferredRelaySystem::RelayB>();
    On<&DeferredRelaySystem::RelayC>();
    On<&DeferredRelaySystem::HomeAndRelayC>();
  }

  // A flag that is already there keeps its value; a new one starts enabled.
  void AddFlag(ComponentAddedEvent&, MenuEntity& menu) { menu.Entity->AddComponentIfAbsent<RelayFlagComponent>(); }

  void RelayA(HomeScreenShownEvent&, Node&, All<FlagNode> menu) {
    if (IsEnabled(*menu)) Relay<RelayEventA>(*menu);
  }
  // A new notice leads to the event only if no popup is open; otherwise `RelayBWhenOne` sends it
  // when the last one closes.
  void RelayBWhenNone(ComponentAddedEvent&, NoticeNode&, All<FlagNode> menu, Popups popups) {
    if (IsEnabled(*menu) && popups.empty()) Relay<RelayEventB>(*menu);
  }
  // Sends the event when the last popup closes. The closing popup is still counted.
  void RelayBWhenOne(ComponentRemovedEvent&, PopupNode&, All<FlagNode> menu, Popups popups) {
    // With two popups open, closing the first still counts 2 and sends nothing; closing the second
    // counts 1 and sends.
    if (IsEnabled(*menu) && popups.size() == 1) Relay<RelayEventB>(*menu);
  }
  // Does not look at open popups either, so removing a notice sends the event even while a popup
  // is showing.
  void RelayB(AnyOf<When<ComponentRemovedEvent, NoticeNode>, When<ScreenReopenedEvent, Node>>, TheMenu menu) {
    Relay<RelayEventB>(*menu);
  }
  void RelayC(LobbyReadyEvent&, UserEntity&, TheMenu menu) { Relay<RelayEventC>(*menu); }
  void HomeAndRelayC(HomeButtonClickedEvent&, Node&, TheMenu menu) {
    // Goes home first, so the follow-up event is scheduled after the change of screen was
    // requested.
    menu->Manager->GoHome();
    Relay<RelayEventC>(*menu);
  }

 private:
  static bool IsEnabled(const FlagNode& menu) { return menu.Flag->Enabled; }

  template <class E>
  void Relay(const Node& target) {
    NewEventOfType<E>().AttachNode(target).ScheduleDelayed(0);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, DeferredRelaySystem);

}  // namespace
}  // namespace game
