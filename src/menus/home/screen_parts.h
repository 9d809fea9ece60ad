#pragma once

#include "framework/framework.h"

namespace game {

class ScreenStateManager;

/// Gives two objects of the menu their own entities, which exist as long as the menu, even while the objects are
/// hidden.
class ScreenParts : public Behaviour {
 public:
  Ref<GameObject> PartsRoot, BoundChild;  // each with an `EntityBehaviour`
  Ref<GameObject> Container;              // optional; its children show a room and are destroyed with the room
  FIELDS(Behaviour, PartsRoot, BoundChild, Container)
};

/// Adds the reward indicator, and a button to find other players. In a room, a button back to the room replaces it.
Ref<ScreenParts> BuildScreenParts(GameObject& parent, const Ref<ScreenStateManager>& menu);

}  // namespace game
