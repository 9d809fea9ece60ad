#pragma once

#include "framework/system.h"
#include "menus/store/purchase_events.h"
#include "ui/core/localization.h"

namespace game {

class PurchasePopup;
struct CurrentUserComponent;

/// Base of the panels that sell for money: opens the purchase popup, and tells it how the purchase has ended.
class StorePanelBase : public Behaviour, public IComponent {
 public:
  static constexpr std::int32_t Requested = 1;
  Ref<PurchasePopup> Popup;  // may be none
  LocalizedKey Title;        // a note below the offer in the popup
  std::string DefaultText = "-";
  FIELDS(Behaviour, Popup, Title, DefaultText)
  std::int32_t State = 0;
  std::vector<std::shared_ptr<IEntity>> PaymentMethods;

  void AddPaymentMethod(IEntity& method) { PaymentMethods.push_back(method.Share()); }
  void Reset();  // forgets popup and methods
  void OpenPurchase(IEntity& offer);
  void OpenPurchaseWith(const Ref<PurchasePopup>& popup, IEntity& offer);

  // These do nothing unless the popup is open; a failure is shown in a closed one too.
  void ClosePopup();
  void ShowPhoneRetry();
  void ShowPurchaseDone(std::string_view code);
  void ShowPurchaseFailed();

 protected:
  bool IsPopupOpen() const;
};

/// Sells the one offer that it was given.
class OfferStorePanel : public StorePanelBase {
 public:
  FIELDS(StorePanelBase)
  std::shared_ptr<IEntity> Offer;
};

class PlainStorePanel : public StorePanelBase {
 public:
  FIELDS(StorePanelBase)
};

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
