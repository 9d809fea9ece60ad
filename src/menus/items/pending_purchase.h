#pragma once

#include "framework/component.h"
#include "platform/core/behaviour.h"
#include "platform/ui/control_lock.h"

namespace game {

class IEntity;

/// On an item or offer that the player buys, or on a user who exchanges currencies: the server has not answered yet.
struct PendingPurchaseComponent : PlainComponent {
  static constexpr float Patience = 30;  // seconds; the server can refuse a purchase without an answer
  float SentAt = 0;
  bool IsAnswered = false;

  static void Begin(IEntity& subject);
  /// Stays true for a moment after the answer, so that a double click does not buy twice.
  static bool IsOn(const std::shared_ptr<IEntity>& subject);
};

/// Disables the button on the same object while `Subject` is being bought.
class PurchaseLock : public Behaviour, public IControlLock {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Subject;  // may be null

  bool IsLocked() const override { return PendingPurchaseComponent::IsOn(Subject); }
};

}  // namespace game
