#pragma once

#include "framework/component.h"

namespace game {

/// On a part of a row, if the part has its own entity. This entity joins the group of the row's member.
class PoolRowPart : public Behaviour, public IComponent {};

}  // namespace game
