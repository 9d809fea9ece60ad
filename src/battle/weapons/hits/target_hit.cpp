/*
 * Prepares ray hits for reuse and turns hits into text.
 */
#include "battle/weapons/hits/target_hit.h"

namespace game {

// Distance and PierceIndex still hold the values of the previous use afterwards, so whoever reuses
// the hit must set them.
TargetHit& TargetHit::Init(std::shared_ptr<IEntity> entity, std::shared_ptr<IEntity> owner) {
  Set(std::move(entity), std::move(owner));
  Point = LocalPoint = ObjectPosition = Direction = {};
  Weight = 0;
  IsValid = true;
  return *this;
}

// Replaces only the two entities; points, direction and validity stay as they were.
void TargetHit::Set(std::shared_ptr<IEntity> entity, std::shared_ptr<IEntity> owner) {
  Entity = std::move(entity);
  OwnerEntity = std::move(owner);
}

std::string TargetHit::ToText() const {
  return FormatText("{0} at {1} (local {2}, object {3}), direction {4}, distance {5}, weight {6}, valid {7}, place {8}",
                    Entity, Point, LocalPoint, ObjectPosition, Direction, Distance, Weight, IsValid, PierceIndex);
}

std::string StaticHit::ToText() const { return FormatText("surface at {0}, normal {1}", Point, Normal); }

}  // namespace game
