#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

class InfoPairView;

/// On a row of the user interface: the keys of the two entities that the row shows. The server gets the second key when
/// the row appears, and the first key when the row is removed.
class EntityKeys : public Behaviour, public IComponent {
 public:
  EntityId Key = 0, SecondKey = 0;
  FIELDS(Behaviour, Key, SecondKey)
};

struct KeyEvent : EcsEvent, SharedMarker {
  EntityId Key = 0;
  FIELDS(EcsEvent, Key)
};

/// Holds the text that rows show for an entity.
struct KeyedValueComponent : PlainComponent, SharedMarker {
  std::string Value;
  FIELDS(PlainComponent, Value)
};

/// Rows whose first key is `Key` show `Text`, completed with the value of `Source`.
struct KeyedLabelEvent : EcsEvent, SharedMarker {
  std::shared_ptr<IEntity> Source;
  EntityId Key = 0;
  std::string Text;
  FIELDS(EcsEvent, Source, Key, Text)
};

/// Rows whose second key is `Key` get `Data`, and the value of `Source`.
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

/// On an entity whose widget shows two values.
struct PairViewComponent : Behaviour, IComponent {
  Ref<InfoPairView> View;
  FIELDS(Behaviour, View)
};

/// To two entities, of which one has a PairViewComponent. Its view shows the values of both entities.
struct ShowPairEvent : EcsEvent, SharedMarker {};

}  // namespace game
