#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

class InfoPairView;

/// On a row of the interface: the two entities that it stands for. The server hears of the second when the row
/// appears, and of the first when it goes.
class EntityKeys : public Behaviour, public IComponent {
 public:
  EntityId Key = 0, SecondKey = 0;
  FIELDS(Behaviour, Key, SecondKey)
};

struct KeyEvent : EcsEvent, SharedMarker {
  EntityId Key = 0;
  FIELDS(EcsEvent, Key)
};

/// What an entity has to say in such rows.
struct KeyedValueComponent : PlainComponent, SharedMarker {
  std::string Value;
  FIELDS(PlainComponent, Value)
};

/// The rows with this first key show the text with the source's value.
struct KeyedLabelEvent : EcsEvent, SharedMarker {
  std::shared_ptr<IEntity> Source;
  EntityId Key = 0;
  std::string Text;
  FIELDS(EcsEvent, Source, Key, Text)
};

/// The rows with this second key get the data, and the source's value.
struct KeyedAttachEvent : EcsEvent, SharedMarker {
  std::shared_ptr<IEntity> Source;
  EntityId Key = 0;
  std::string Data;
  FIELDS(EcsEvent, Source, Key, Data)
};
struct KeyedDataComponent : PlainComponent {
  std::string Data;
  FIELDS(PlainComponent, Data)
};

/// Brings a pair view to the entity of the widget that it stands on.
struct PairViewComponent : Behaviour, IComponent {
  Ref<InfoPairView> View;
  FIELDS(Behaviour, View)
};

/// To an entity with a pair view and to one without: the view shows the values of both.
struct ShowPairEvent : EcsEvent, SharedMarker {};

}  // namespace game
