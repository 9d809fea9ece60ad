#pragma once

#include "framework/system.h"
#include "menus/store/store_panel.h"

namespace game {

struct CurrentUserComponent;

/// Base of the systems that look after store panels of some classes: gives them the payment methods, and the server's
/// word on a purchase. No panel belongs to two of them, or a result would show twice.
class PurchaseResultSystem : public EntityLookup {
 public:
  using PanelList = std::vector<Ref<StorePanelBase>>;
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
  };
  struct MethodNode : Node {
    Has<PaymentMethodInfo> Info;
  };
  template <class P>
  struct PanelNode : Node {
    Has<P> Panel;
  };

  PurchaseResultSystem();
  void AddMethod(ComponentAddedEvent& event, MethodNode& method);
  void RemoveMethod(ComponentRemovedEvent& event, MethodNode& method);
  void MarkRequested(StoreActionEvent& event, UserNode& user);
  void PurchaseDone(PurchaseDoneEvent& event, UserNode& user);
  void PurchaseFailed(PurchaseFailedEvent& event, UserNode& user);
  void PhoneRetry(PhoneRetryEvent& event, UserNode& user);
  void PurchaseClosed(PurchaseClosedEvent& event, UserNode& user);
  void PurchaseCancelled(PurchaseCancelledEvent& event, UserNode& user);

 protected:
  virtual PanelList Panels() const = 0;
  virtual void AfterResult(StorePanelBase& panel) {}
  static void BindPopup(StorePanelBase& panel);  // that of the menu, and all methods

  template <class... P>
  static PanelList ShownPanels() {
    PanelList panels;
    (
        [&] {
          for (PanelNode<P>& node : NodesOfType<PanelNode<P>>()) panels.push_back(Ref<StorePanelBase>(&*node.Panel));
        }(),
        ...);
    return panels;
  }

 private:
  void Report(LogLevel level, std::string_view text, const std::function<void(StorePanelBase&)>& show);
};

}  // namespace game
