#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// On the user: the storage space for items, and how much of the space is used.
struct CountCapComponent : PlainComponent, SharedMarker {
  std::int64_t Limit = 0;
  FIELDS(PlainComponent, Limit)
};
struct CountUsedComponent : PlainComponent, SharedMarker {
  std::int64_t Used = 0;
  FIELDS(PlainComponent, Used)
};
/// On an item: the storage space that the item needs.
struct RequiredCountComponent : PlainComponent, SharedMarker {
  std::int32_t Count = 0;
  FIELDS(PlainComponent, Count)
};

/// To an item that the player wants to take. If the storage space is too small for the item, a dialog asks the player
/// to confirm. If no space is left, a popup says so.
struct RemainingAnswer : EcsEvent {
  std::int64_t Value = 0;  // storage space that is left
  FIELDS(EcsEvent, Value)
};
struct CountProceedEvent : EcsEvent, SharedMarker {};  // to the server, on the item that the player takes

/// On the parent of the popup and the dialog about missing storage space.
class CountCheckScreen : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Item;  // the item that the dialog asks about

  static Ref<CountCheckScreen> Build(GameObject& object);
  static void Check(IEntity& item);
};
struct CountCheckDialog : Behaviour, IComponent {};

}  // namespace game
