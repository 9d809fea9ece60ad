#include "fx/vehicle_model/entity_object.h"

#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"

namespace game {

REGISTER(EntityObjectHolder);

namespace {

/// Binds objects to the entities that name them.
class EntityObjectSystem : public EntityLookup {
 public:
  struct HolderNode : Node {
    Has<EntityObjectHolder> Holder;
  };
  EntityObjectSystem() { On<&EntityObjectSystem::AttachEntityToObject>(); }
  void AttachEntityToObject(ComponentAddedEvent&, HolderNode& node) {
    node.Holder->GameObject->GetComponent<EntityBehaviour>()->AttachEntity(*node.Entity);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, EntityObjectSystem);

}  // namespace game
