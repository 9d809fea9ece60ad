#pragma once

#include "framework/component.h"

namespace game {

/// Sends the name of its object to the user's entity when the view appears.
class NamedViewTag : public Behaviour, public IComponent {};

}  // namespace game
