#pragma once

#include "framework/component.h"

namespace game {

/// Its name is told to the user's entity when it is shown.
class NamedViewTag : public Behaviour, public IComponent {};

}  // namespace game
