#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class FillBar;

/// Shows the user's points, and the points needed for the next level.
class ProgressTextView : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
};

/// Shows the level of the user.
class LevelTextView : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
};

/// Shows the user's progress within the current level.
class ProgressFillView : public Behaviour, public IComponent {
 public:
  Ref<FillBar> Bar;
  FIELDS(Behaviour, Bar)

  void SetFill(float value);
};

struct EntryEventSendEntityIdEvent : EcsEvent {};  // sent by a button to its entity

/// To the user, and forwarded to the server: the id of the entity whose button the player has clicked.
struct EntityIdEvent : EcsEvent, SharedMarker {
  game::EntityId EntityId = 0;
  FIELDS(EcsEvent, EntityId)
};

}  // namespace game
