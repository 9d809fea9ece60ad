#pragma once

#include "framework/entity.h"
#include "framework/event.h"

namespace game {

/// What the popup of a player who is known here offers.
struct TargetPopupOptions {
  std::shared_ptr<IEntity> Entity;
  bool Option1 = false;                   // about another player
  bool Option2 = false;                   // about the user
  bool Option3 = false, Option4 = false;  // the third button shows, and can be pressed
  bool Option5 = false, Option6 = false;  // likewise the fourth
  bool Option7 = false, Option8 = false;  // he can be befriended, or that is barred
};

/// On the row of a player with such a popup.
class TargetOptionsView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};

/// From that popup, to the player's entity: the user wants to be his friend.
struct EntityActionFifthEvent : EcsEvent {};

}  // namespace game
