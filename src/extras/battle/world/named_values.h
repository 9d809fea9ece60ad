#pragma once

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Numbers that the server lists by name. For each number, an entity with a FloatValueComponent is created, so that
/// displays can show it like any other value.
struct NamedValuesComponent : PlainComponent, SharedMarker {
  OrderedMap<std::string, float> Values;
  FIELDS(PlainComponent, Values)

  std::vector<std::shared_ptr<IEntity>> Entities;
};
struct ValueNameComponent : PlainComponent {
  std::string Name;
  FIELDS(PlainComponent, Name)
};

}  // namespace game
