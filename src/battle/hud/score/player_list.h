#pragma once

#include "framework/component.h"
#include "platform/ui/text.h"

namespace game {

/// On a list of players: the side that it shows. In battles without sides, the list of side 1 shows all players.
struct PlayerListSide : Behaviour, IComponent {
  std::uint8_t Side = 1;
  FIELDS(Behaviour, Side)
};

/// On the panel with the lists of all players, which is visible while the player holds a key.
class PlayerListPanel : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
};

// Parts of a row.
struct PlayerNameLabel : Behaviour, IComponent {
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)
};
struct PlayerPointsLabel : Behaviour, IComponent {
  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)
};

}  // namespace game
