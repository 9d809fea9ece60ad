#pragma once

#include "framework/entity.h"

namespace game {

/// Returns a component of an entity, or a default one if it is missing. The server may share components late, or remove
/// them before the entity.
template <class T>
const T& PartOf(const IEntity& entity) {
  static const T none;
  const T* part = entity.IsAlive() ? entity.TryGetComponentOf<T>() : nullptr;
  return part ? *part : none;
}

}  // namespace game
