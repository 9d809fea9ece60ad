#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// On the user: the room for items, and how much of the room is used.
struct CountCapComponent : PlainComponent, SharedMarker {
  std::int64_t Limit = 0;
  FIELDS(PlainComponent, Limit)
};
struct CountUsedComponent : PlainComponent, SharedMarker {
  std::int64_t Used = 0;
  FIELDS(PlainComponent, Used)
};
/// On an item: the room that the item needs.
struct RequiredCountComponent : PlainComponent, SharedMarker {
  std::int32_t Count = 0;
  FIELDS(PlainComponent, Count)
};

/// To an item that the player wants to take. The item is taken if there is room; otherwise a popup says so or asks.
struct RemainingAnswer : EcsEvent {
  std::int64_t Value = 0;  // room that the player has left
  FIELDS(EcsEvent, Value)
};
struct CountProceedEvent : EcsEvent, SharedMarker {};  // to the server, on the item that the player takes

/// On the parent of the popups that say or ask whether there is room.
class CountCheckScreen : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Item;  // the item that the dialog asks about

  static Ref<CountCheckScreen> Build(GameObject& object);
  static void Check(IEntity& item);
};
struct CountCheckDialog : Behaviour, IComponent {};

}  // namespace game
