/*
 * Remembers which goods have a purchase under way, so that their buttons can stay locked. A
 * purchase event with a price puts a fresh mark on the goods, and the player's next balance change
 * flags all marks as answered, whichever purchase caused it. End leaves the marks in place; IsOn
 * lets them expire by time.
 */
#include "menus/items/pending_purchase.h"

#include "framework/system.h"
#include "model/items/item_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "ui/input/first_click.h"

namespace game {

void PendingPurchaseComponent::Begin(IEntity& subject) {
  subject.RemoveComponentIfPresent<PendingPurchaseComponent>();
  subject.AddComponentOf<PendingPurchaseComponent>().SentAt = Time::UnscaledTime();
}

bool PendingPurchaseComponent::IsOn(const std::shared_ptr<IEntity>& subject) {
  const auto* purchase =
      subject && subject->IsAlive() ? subject->TryGetComponentOf<PendingPurchaseComponent>() : nullptr;
  // Both limits count from SentAt: a purchase sent at second 10 and not answered holds until
  // second 40.
  return purchase &&
         Time::UnscaledTime() < purchase->SentAt + (purchase->IsAnswered ? FirstClick::DoubleClick : Patience);
}

namespace {

/// Marks an item as being bought until the player's balance changes.
class PendingPurchaseSystem : public EntityLookup {
 public:
  struct GoodsNode : Node {
    Lacks<CurrentUserComponent> NoPlayer;
  };

  PendingPurchaseSystem() {
    On<&PendingPurchaseSystem::Begin>();
    On<&PendingPurchaseSystem::End>();
  }

  void Begin(AnyOf<PurchaseItemEvent, PurchaseItemSecondaryEvent> purchase, GoodsNode& goods) {
    purchase.Visit([&](auto& request) {
      // Free goods change no balance, so no answer would follow.
      if (request.Price > 0) PendingPurchaseComponent::Begin(*goods.Entity);
    });
  }
  void End(BalanceChangedEvent&, NodeWith<CurrentUserComponent>&,
           All<NodeList<NodeWith<PendingPurchaseComponent>>> purchases) {
    for (auto& purchase : purchases) purchase.Its->IsAnswered = true;
  }
};
INSTALL("MenuScreensInstaller.Install", 500, PendingPurchaseSystem);

}  // namespace

}  // namespace game
