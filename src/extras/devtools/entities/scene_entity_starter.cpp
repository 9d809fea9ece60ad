#include "extras/devtools/entities/scene_entity_starter.h"

#include "framework/engine/engine.h"

namespace game {

void SceneEntityStarter::StartEntities() {
  if (!Engine || !Engine->IsRunning()) throw InvalidOperationError("entities cannot be created before the engine runs");
  for (const Ref<EntityBehaviour>& behaviour : std::vector(Behaviours)) {
    // A behaviour that was enabled twice is in the list twice.
    if (behaviour && behaviour->GetGameObject()->ActiveInHierarchy() && !behaviour->Entity) behaviour->CreateEntity();
  }
  Behaviours.clear();
}

}  // namespace game
