#pragma once

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

struct FilterIdSetComponent : PlainComponent, SharedMarker {
  OrderedSet<std::int32_t> Ids;
  FIELDS(PlainComponent, Ids)
};
struct FilterIdComponent : PlainComponent, SharedMarker {
  std::int32_t Id = 0;
  FIELDS(PlainComponent, Id)
};
struct FilterPassComponent : PlainComponent, SharedMarker {};
struct FilterAltComponent : PlainComponent, SharedMarker {};

/// Checks whether the ids of `row` contain the id of `other`. `Accepts` also requires a FilterPassComponent on the row.
/// `AcceptsLogged` accepts every entity if the row has a FilterAltComponent.
struct RowFilters {
  static bool Accepts(const IEntity& row, const IEntity& other);
  static bool AcceptsLogged(const IEntity& row, const IEntity& other);
};

}  // namespace game
