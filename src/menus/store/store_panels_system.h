#pragma once

#include "framework/system.h"
#include "menus/store/store_panel.h"

namespace game {

struct CurrentUserComponent;

/// Base of the systems for store panels. Gives the panels the purchase popup and the payment methods.
class StorePanelsSystem : public EntityLookup {
 public:
  using PanelList = std::vector<Ref<StorePanelBase>>;
  using UserNode = NodeWith<CurrentUserComponent>;
  using MethodNode = NodeWith<PaymentMethodInfo>;

  StorePanelsSystem();
  void AddMethod(ComponentAddedEvent& event, MethodNode& method);
  void RemoveMethod(ComponentRemovedEvent& event, MethodNode& method);
  void MarkRequested(StoreActionEvent& event, UserNode& user);

 protected:
  virtual PanelList Panels() const = 0;
  static void BindPopup(StorePanelBase& panel);  // sets the menu's popup and all payment methods

  template <class... P>
  static PanelList ShownPanels() {
    PanelList panels;
    (
        [&] {
          for (NodeWith<P>& node : NodesOfType<NodeWith<P>>()) panels.push_back(Ref<StorePanelBase>(&*node.Its));
        }(),
        ...);
    return panels;
  }
};

}  // namespace game
