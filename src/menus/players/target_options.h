#pragma once

#include "framework/entity.h"
#include "framework/event.h"

namespace game {

/// The buttons that an `EntityActionPopup` shows for a player.
struct TargetPopupOptions {
  std::shared_ptr<IEntity> Entity;
  bool Option1 = false;                   // true opens the player's profile, false the user's own profile
  bool Option2 = false;                   // leave the room
  bool Option3 = false, Option4 = false;  // make the player the leader: shown, enabled
  bool Option5 = false, Option6 = false;  // remove the player from the room: shown, enabled
  bool Option7 = false;                   // befriend the player
  bool Option8 = false;                   // shows a note that the user has blocked the player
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
