#pragma once

#include "framework/entity.h"

namespace game {

/// On the object with the rigid body: tells rays, blasts and contacts whose it is.
class EntityLink : public Behaviour {
 public:
  std::uint8_t Team = 0;  // 1 and 2 are the sides
  FIELDS(Behaviour, Team)

  std::shared_ptr<IEntity> Entity, OwnerEntity;

  void Bind(IEntity& entity, IEntity* owner = nullptr);  // without an owner it is its own
  virtual bool IgnoresRaysFrom(const IEntity* owner) const { return false; }
  virtual bool IsTargetFor(const IEntity* owner) const { return true; }
};

}  // namespace game
