/*
 * Connects the object in an EntityObjectHolder with the holder's entity as soon as the holder is
 * added, and keeps that object switched off while the entity is destroyed. The object must have an
 * EntityBehaviour.
 */
#include "fx/vehicle_model/entity_object.h"

#include "battle/vehicle/vehicle_state.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"

namespace game {

REGISTER(EntityObjectHolder);

namespace {

/// Adds objects to the entities that refer to them. These objects do not fade with a wreck.
class EntityObjectSystem : public EntityLookup {
 public:
  struct HolderNode : Node {
    Has<EntityObjectHolder> Holder;
  };
  struct WreckNode : HolderNode {
    Has<DestroyedComponent> IsDestroyed;
  };
  EntityObjectSystem() {
    On<&EntityObjectSystem::AttachEntityToObject>();
    On<&EntityObjectSystem::HideOnWreck>();
    On<&EntityObjectSystem::ShowAgain>();
  }
  void AttachEntityToObject(ComponentAddedEvent&, HolderNode& node) {
    node.Holder->GameObject->GetComponent<EntityBehaviour>()->AttachEntity(*node.Entity);
  }
  void HideOnWreck(ComponentAddedEvent&, WreckNode& node) { node.Holder->GameObject->SetActive(false); }
  void ShowAgain(ComponentRemovedEvent&, WreckNode& node) {
    // When the node ends because the whole model goes away, the object may already be gone. Only
    // an entity that returns from being a wreck still has something to show.
    if (node.Holder->GameObject) node.Holder->GameObject->SetActive(true);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, EntityObjectSystem);

}  // namespace game
