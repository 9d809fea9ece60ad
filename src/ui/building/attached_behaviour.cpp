/*
 * Registers a behaviour as an entity's component of its class, replacing one already there.
 */
#include "ui/building/attached_behaviour.h"

namespace game {

void AttachedBehaviour::AttachTo(IEntity& entity) {
  if (entity.HasComponent(Class())) entity.RemoveComponent(Class());
  entity.AddComponent(Ref<AttachedBehaviour>(this));
  Entity = entity.Share();
}

void AttachedBehaviour::Detach() {
  auto entity = std::exchange(Entity, nullptr);
  // Another behaviour of the class may have taken this place since, and has to stay.
  if (entity && entity->IsAlive() && entity->TryGetComponent(Class()) == this) entity->RemoveComponent(Class());
}

}  // namespace game
