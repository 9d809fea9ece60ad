#pragma once

#include "framework/component.h"

namespace game {

/// On a part of a row that has its own entity. The entity joins the group of the row's member.
class PoolRowPart : public Behaviour, public IComponent {};

}  // namespace game
