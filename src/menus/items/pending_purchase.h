#pragma once

#include "framework/component.h"
#include "platform/core/behaviour.h"
#include "platform/ui/control_lock.h"

namespace game {

class IEntity;

/// On an item, an offer or the user: the player has paid for it, and the server has not answered yet.
struct PendingPurchaseComponent : PlainComponent {
  static constexpr float Patience = 30;  // seconds; the server can refuse a purchase without an answer
  float SentAt = 0;
  bool IsAnswered = false;

  static void Begin(IEntity& subject);
  /// Returns true also just after the answer: the second half of a double click buys nothing.
  static bool IsOn(const std::shared_ptr<IEntity>& subject);
};

/// Disables the button on its object during a purchase of its subject.
class PurchaseLock : public Behaviour, public IControlLock {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Subject;  // may be null

  bool IsLocked() const override { return PendingPurchaseComponent::IsOn(Subject); }
};

}  // namespace game
