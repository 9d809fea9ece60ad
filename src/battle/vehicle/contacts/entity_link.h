#pragma once

#include "framework/entity.h"

namespace game {

/// On the object with the rigid body: links rays, explosions and contacts to the entity that they hit.
class EntityLink : public Behaviour {
 public:
  std::uint8_t Team = 0;  // 1 or 2 for a side
  FIELDS(Behaviour, Team)

  std::shared_ptr<IEntity> Entity, OwnerEntity;

  void Bind(IEntity& entity, IEntity* owner = nullptr);  // without an owner, the entity owns itself
  virtual bool IgnoresRaysFrom(const IEntity* owner) const { return false; }
  virtual bool IsTargetFor(const IEntity* owner) const { return true; }
};

}  // namespace game
