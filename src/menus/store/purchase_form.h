#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "platform/core/behaviour.h"
#include "platform/ui/control_lock.h"

namespace platform {
class InputField;
}

namespace game {

/// Some pieces of an item of the market, at a price in the currency whose option is shown. Disables the button on its
/// object until the server has answered.
class PurchaseForm : public Behaviour, public IComponent, public IControlLock {
 public:
  Ref<GameObject> PrimaryOption, SecondaryOption;
  FIELDS(Behaviour, PrimaryOption, SecondaryOption)
  std::shared_ptr<IEntity> Item;
  std::int32_t Price = 0, Quantity = 1;

  /// Buys the item, or tells what the player lacks for it.
  void Request() const;
  bool CanBePaid() const;
  bool IsLocked() const override;
};
struct PurchaseFormConfirmPurchaseEvent : EcsEvent {};

// To the user.
struct PurchaseRequestEvent : EcsEvent {
  std::int64_t Amount = 0;
  std::shared_ptr<IEntity> Item;
};
struct PurchaseConfirmedEvent : EcsEvent {
  std::int64_t Amount = 0;
  std::shared_ptr<IEntity> Item;
};
struct PurchaseAffordedEvent : EcsEvent {};  // to the item and the user: the forms that show it buy it

/// Beside an `AnimatedFocusPanel` that waits for the server's word on its text.
class InputRequestForm : public Behaviour, public IComponent {
 public:
  Ref<InputField> Field;
  FIELDS(Behaviour, Field)
};
// To the user, in this order, when the server has agreed.
struct InputRequestAcceptedEvent : EcsEvent {};
struct InputRequestFinishedEvent : EcsEvent {};

}  // namespace game
