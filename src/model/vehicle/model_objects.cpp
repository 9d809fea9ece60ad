/*
 * Makes the root object of an entity survive scene changes.
 */
#include "model/vehicle/model_objects.h"

namespace game {

SpawnedRootComponent::SpawnedRootComponent(Ref<GameObject> root) : Root(std::move(root)) {
  // Uses the member, because the parameter has been moved from.
  Object::DontDestroyOnLoad(Root);
}

}  // namespace game
