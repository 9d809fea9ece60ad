#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// On the user: how much he may have of something, and how much of that is used.
struct CountCapComponent : PlainComponent, SharedMarker {
  std::int64_t Limit = 0;
  FIELDS(PlainComponent, Limit)
};
struct CountUsedComponent : PlainComponent, SharedMarker {
  std::int64_t Used = 0;
  FIELDS(PlainComponent, Used)
};
/// On an item: how much of it taking the item uses.
struct RequiredCountComponent : PlainComponent, SharedMarker {
  std::int32_t Count = 0;
  FIELDS(PlainComponent, Count)
};

/// To such an item, which the player wants: it is taken if there is room, otherwise the player is told or asked.
struct RemainingAnswer : EcsEvent {
  std::int64_t Value = 0;  // the room that is left
  FIELDS(EcsEvent, Value)
};
struct CountProceedEvent : EcsEvent, SharedMarker {};  // to the server, on the item

/// Above the text popup and the dialog of that check.
class CountCheckScreen : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Item;  // that the dialog asks about

  static Ref<CountCheckScreen> Build(GameObject& object);
  static void Check(IEntity& item);
};
struct CountCheckDialog : Behaviour, IComponent {};

}  // namespace game
