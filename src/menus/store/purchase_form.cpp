/*
 * Turns a request to buy into a purchase event, by one of two routes that depend on which option
 * is active. With the primary option, Request checks the balance itself and sends a confirm event,
 * which ConfirmPurchase turns into the purchase. With the secondary option, it asks the user's
 * entity: CheckBalance confirms, AnnounceItem passes this on to the item and the user, and
 * BuyAfforded finds the form again and buys. A balance that is too low ends either route in a
 * dialog.
 */
#include "menus/store/purchase_form.h"

#include "framework/system.h"
#include "menus/items/item_purchase_dialog.h"
#include "menus/items/pending_purchase.h"
#include "model/items/item_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/core/game_object.h"
#include "services/boot/engine_access.h"
#include "ui/building/widget_tree.h"

namespace game {
namespace {

using SignedInNode = NodeWith<CurrentUserComponent>;

class PurchaseFormSystem : public EntityLookup {
 public:
  struct GoodsNode : Node {
    // The event is attached to both the item and the user, so this keeps the user's entity from
    // being taken for the item.
    Lacks<CurrentUserComponent> NoPlayer;
  };

  PurchaseFormSystem() {
    On<&PurchaseFormSystem::ConfirmPurchase>();
    On<&PurchaseFormSystem::AnnounceItem>();
    On<&PurchaseFormSystem::BuyAfforded>();
  }

  void ConfirmPurchase(PurchaseFormConfirmPurchaseEvent&, NodeWith<PurchaseForm>& form, All<SignedInNode> user) {
    if (form.Its->SecondaryOption->ActiveSelf()) {
      Send(PurchaseItemSecondaryEvent(), *form.Its, *user);
    } else if (form.Its->PrimaryOption->ActiveSelf()) {
      Send(PurchaseItemEvent(), *form.Its, *user);
    }
  }

  void AnnounceItem(PurchaseConfirmedEvent& event, SignedInNode& user) {
    if (event.Item) NewEventOfType<PurchaseAffordedEvent>().Attach(event.Item).AttachNode(user).Schedule();
  }

  void BuyAfforded(PurchaseAffordedEvent&, GoodsNode& item, SignedInNode& user,
                   All<NodeList<NodeWith<PurchaseForm>>> forms) {
    // Stops at the first match, so two forms with the same item still send one purchase.
    for (auto& form : forms) {
      const bool isSold = form.Its->Item.get() == item.Entity && form.Its->SecondaryOption->ActiveSelf();
      if (isSold) return Send(PurchaseItemSecondaryEvent(), *form.Its, user);
    }
  }

 private:
  template <class Purchase>
  void Send(Purchase purchase, const PurchaseForm& form, const Node& user) {
    purchase.Quantity = form.Quantity;
    purchase.Price = form.Price;
    NewEvent(purchase).AttachNode(user).Attach(form.Item).Schedule();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, PurchaseFormSystem);

class PurchaseCheckSystem : public EntityLookup {
 public:
  PurchaseCheckSystem() { On<&PurchaseCheckSystem::CheckBalance>(); }

  void CheckBalance(PurchaseRequestEvent& request, NodeWith<SecondaryBalanceComponent>& wallet) {
    if (wallet.Its->Amount >= request.Amount) {
      PurchaseConfirmedEvent confirmed;
      confirmed.Amount = request.Amount;
      confirmed.Item = request.Item;
      ScheduleEventOnNode(confirmed, wallet);
    } else {
      // The dialog takes 32 bits, so an amount of 3,000,000,000 is shown as 2,147,483,647 instead
      // of wrapping.
      auto price = std::min<std::int64_t>(request.Amount, std::numeric_limits<std::int32_t>::max());
      ItemPurchaseDialog::Find()->ShowSecondaryShortfall(static_cast<std::int32_t>(price));
    }
  }
};
INSTALL("MenuScreensInstaller.Install", 500, PurchaseCheckSystem);

}  // namespace

// A missing user or balance counts as enough. Only a known balance can refuse: a price of 300
// fails with 299 and passes with 300.
bool PurchaseForm::CanBePaid() const {
  const std::shared_ptr<IEntity> user = CurrentUser::Entity();
  const auto* coins = user ? user->TryGetComponentOf<PrimaryBalanceComponent>() : nullptr;
  const auto* gems = user ? user->TryGetComponentOf<SecondaryBalanceComponent>() : nullptr;
  return SecondaryOption->ActiveSelf() ? !gems || gems->Amount >= Price : !coins || coins->Amount >= Price;
}

bool PurchaseForm::IsLocked() const { return PendingPurchaseComponent::IsOn(Item); }

void PurchaseForm::Request() const {
  if (!SecondaryOption->ActiveSelf()) {
    if (!CanBePaid()) return ItemPurchaseDialog::Find()->ShowShortfall(Price);
    return EngineAccess::SendEventToOwnEntity<PurchaseFormConfirmPurchaseEvent>(WidgetTree::EntityAround(*this));
  }
  PurchaseRequestEvent request;
  request.Amount = Price;
  request.Item = Item;
  EngineAccess::NewEvent(request).Attach(CurrentUser::Entity()).Schedule();
}

}  // namespace game
