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

/// Checks whether a row's list of ids contains an entity.
struct RowFilters {
  static bool Accepts(const IEntity& row, const IEntity& other);
  static bool AcceptsLogged(const IEntity& row, const IEntity& other);
};

}  // namespace game
