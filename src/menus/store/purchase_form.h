#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "platform/core/behaviour.h"
#include "platform/ui/control_lock.h"

namespace game {

/// Sells pieces of a market item in the currency whose option is visible. Disables the button on the same object until
/// the server answers.
class PurchaseForm : public Behaviour, public IComponent, public IControlLock {
 public:
  Ref<GameObject> PrimaryOption, SecondaryOption;
  FIELDS(Behaviour, PrimaryOption, SecondaryOption)
  std::shared_ptr<IEntity> Item;
  std::int32_t Price = 0, Quantity = 1;

  /// Buys the item, or shows how much money is missing.
  void Request() const;
  bool CanBePaid() const;
  bool IsLocked() const override;
};
struct PurchaseFormConfirmPurchaseEvent : EcsEvent {};

// Sent to the user.
struct PurchaseRequestEvent : EcsEvent {
  std::int64_t Amount = 0;
  std::shared_ptr<IEntity> Item;
};
struct PurchaseConfirmedEvent : EcsEvent {
  std::int64_t Amount = 0;
  std::shared_ptr<IEntity> Item;
};
struct PurchaseAffordedEvent : EcsEvent {};  // to the item and the user: the player can pay, so the form buys the item

}  // namespace game
