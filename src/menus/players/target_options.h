#pragma once

#include "framework/entity.h"
#include "framework/event.h"

namespace game {

/// The buttons that an `EntityActionPopup` shows for a player.
struct TargetPopupOptions {
  std::shared_ptr<IEntity> Entity;
  bool Option1 = false;  // true shows the button to the player's profile, false the button to the user's own profile
  bool Option2 = false;  // shows the button to leave the room
  bool Option3 = false;  // shows the button to make the player the leader
  bool Option4 = false;  // enables the button to make the player the leader
  bool Option5 = false;  // shows the button to remove the player from the room
  bool Option6 = false;  // enables the button to remove the player from the room
  bool Option7 = false;  // shows the button to befriend the player
  bool Option8 = false;  // shows a note that the user has blocked the player
};

/// On the row of a player: the popup that a click opens.
class TargetOptionsView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};

/// From an `EntityActionPopup`, to its player: asks the player to be a friend.
struct EntityActionFifthEvent : EcsEvent {};

}  // namespace game
