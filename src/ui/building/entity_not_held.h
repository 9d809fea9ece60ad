#pragma once

#include "framework/entity.h"

namespace game {

/// Thrown when a view is asked about an entity that it does not show.
struct EntityNotHeldError : ArgumentError {
  explicit EntityNotHeldError(const IEntity& entity) : ArgumentError("the entity " + entity.Name() + " is not shown") {}
};

}  // namespace game
