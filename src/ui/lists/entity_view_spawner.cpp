/*
 * Creates a view from the prefab, attaches its entity before parenting it, and announces it once
 * it is the first sibling.
 */
#include "ui/lists/entity_view_spawner.h"

#include "framework/scene/entity_behaviour.h"

namespace game {

void EntityViewSpawner::AddTo(const Ref<Transform>& parent, IEntity& entity) {
  const Ref<EntityBehaviour> view = Object::Instantiate(View);
  view->AttachEntity(entity);
  view->GetTransform()->SetParent(parent, false);
  view->GetTransform()->SetAsFirstSibling();
  Send(EntityViewAdded());
}

}  // namespace game
