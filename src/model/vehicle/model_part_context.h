#pragma once

#include "framework/entity.h"

namespace game {

/// The part of a model that a graphics setting is about.
struct ModelPartContext {
  std::shared_ptr<IEntity> Entity;
  Ref<Object> Extra;  // may be none
  Ref<Transform> Place;
  static constexpr float Weight = 2;

  ModelPartContext(std::shared_ptr<IEntity> entity, Ref<Transform> place, Ref<Object> extra)
      : Entity(std::move(entity)), Extra(std::move(extra)), Place(std::move(place)) {}
};

}  // namespace game
