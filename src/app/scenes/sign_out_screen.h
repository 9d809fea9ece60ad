#pragma once

#include "framework/component.h"

namespace game {

/// Covers the window from the player's sign-out until the server has taken the account back.
class SignOutScreen : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
};

}  // namespace game
