#pragma once

#include "framework/entity.h"

namespace game {

/// A part of a model to which a graphics setting applies.
struct ModelPartContext {
  std::shared_ptr<IEntity> Entity;
  Ref<Object> Extra;  // can be null
  Ref<Transform> Place;
  static constexpr float Weight = 2;

  ModelPartContext(std::shared_ptr<IEntity> entity, Ref<Transform> place, Ref<Object> extra)
      : Entity(std::move(entity)), Extra(std::move(extra)), Place(std::move(place)) {}
};

}  // namespace game
