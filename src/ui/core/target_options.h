#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the user: the players whom the user has blocked.
struct BlockListComponent : PlainComponent, SharedMarker {
  OrderedSet<EntityId> Ids;
  FIELDS(PlainComponent, Ids)
};

/// What the popup of a player who is known here offers.
struct TargetPopupOptions {
  std::shared_ptr<IEntity> Entity;
  bool Option1 = false;                   // about another player
  bool Option2 = false;                   // about the user
  bool Option3 = false, Option5 = false;  // talk, unless the player is silenced
  bool Option4 = false, Option6 = false;  // invite
  bool Option7 = false, Option8 = false;  // block, unblock
};

struct SilencedMarker : PlainComponent, SharedMarker {};  // on a player who may not talk

/// On the row of a player with such a popup.
class TargetOptionsView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};

// What the buttons of that popup send to the player's entity.
struct TargetOptionsInviteEvent : EcsEvent {};

}  // namespace game
