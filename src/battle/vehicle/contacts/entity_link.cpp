/*
 * Stores shared pointers, so a link keeps its entity and owner alive.
 */
#include "battle/vehicle/contacts/entity_link.h"

namespace game {

void EntityLink::Bind(IEntity& entity, IEntity* owner) {
  Entity = entity.Share();
  OwnerEntity = (owner ? *owner : entity).Share();
}

}  // namespace game
