#pragma once

#include "framework/component.h"

namespace game {

/// Covers the window after a sign-out until the server has confirmed it and the new menu is loaded.
class SignOutScreen : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
};

}  // namespace game
