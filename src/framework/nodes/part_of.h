#pragma once

#include "framework/entity.h"

namespace game {

/// A component of an entity, or an empty one: what the server shares can come in parts, and go before its entity.
template <class T>
const T& PartOf(const IEntity& entity) {
  static const T none;
  const T* part = entity.IsAlive() ? entity.TryGetComponentOf<T>() : nullptr;
  return part ? *part : none;
}

}  // namespace game
