#pragma once

#include "framework/component.h"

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

}  // namespace game
