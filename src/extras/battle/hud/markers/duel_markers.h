#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the battle: two players fight against each other. Marks the opponent and the opponent's place on the map.
struct DuelBattleMarker : PlainComponent, SharedMarker {};

struct OpponentLabelComponent : Behaviour, IComponent {};  // marks the opponent's place
struct OpponentArrowComponent : Behaviour, IComponent {};  // marks the opponent's vehicle

}  // namespace game
