#pragma once

namespace game {

class ScreenStateManager;

/// Two objects of the menu whose entities live as long as the menu's own, whether they are shown or not.
class ScreenParts : public Behaviour {
 public:
  Ref<GameObject> PartsRoot, BoundChild;  // each with an `EntityBehaviour`
  Ref<GameObject> Container;              // of what is shown about a room; may be none
  FIELDS(Behaviour, PartsRoot, BoundChild, Container)
};

/// Adds the parts: the indicator, and a way to the other players that gives way to the one back into the user's room.
Ref<ScreenParts> BuildScreenParts(GameObject& parent, const Ref<ScreenStateManager>& menu);

}  // namespace game
