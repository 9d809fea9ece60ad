/*
 * Sets up the scene side of a map when its root component arrives and clears the tracking entities
 * when it goes. Decoration visibility and shadow reception are copied from the graphics options
 * once, at that moment, so nothing here reacts to a later change of options. Independently of the
 * options, each tracked root found in the scene gets an entity that holds its renderers.
 */
#include "framework/system.h"
#include "model/options/game_settings.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/model_parts.h"

namespace game {

namespace {

/// Applies the graphics options to a map, and registers its visible objects.
class ModelSceneSystem : public EntityLookup {
 public:
  struct MapNode : Node {
    Has<MapRootComponent> Map;
  };
  struct TrackedNode : Node {
    Has<TrackedObjectsComponent> Objects;
  };
  ModelSceneSystem() {
    On<&ModelSceneSystem::ApplyShadowOptions>();
    On<&ModelSceneSystem::ApplyOptionalObject>();
    On<&ModelSceneSystem::CreateTrackedEntities>();
    On<&ModelSceneSystem::DeleteTrackedEntities>();
  }

  void ApplyShadowOptions(ComponentAddedEvent&, MapNode& map) {
    const auto& options = GameSettings::Instance.Get();
    if (!options) return;
    for (const Ref<ShadowCasterPair>& pair : map.Map->Root->GetComponentsInChildren<ShadowCasterPair>(true)) {
      pair->Renderer->ReceiveShadows = options->DecorationShadows;
      pair->ShadowObject->GetGameObject()->SetActive(options->DecorationObjects);
    }
  }
  void ApplyOptionalObject(ComponentAddedEvent&, MapNode&) {
    const auto& options = GameSettings::Instance.Get();
    Ref<OptionalSceneObject> object = Object::FindObjectOfType<OptionalSceneObject>();
    // Without options, or in a scene without such an object, the state stored in the scene stays.
    if (options && object) object->GetGameObject()->SetActive(options->DecorationExtra);
  }

  void CreateTrackedEntities(ComponentAddedEvent&, MapNode&) {
    for (const Ref<TrackedObjectRoot>& root : Object::FindObjectsOfType<TrackedObjectRoot>()) {
      CreateEntity("Tracked objects").AddComponentOf<TrackedObjectsComponent>([&](auto& tracked) {
        if (!root) return;
        tracked.Objects = root->GetComponentsInChildren<Renderer>(true);
        // The exclusion is tested once, here: of five renderers with two excluded, three stay in
        // the list.
        std::erase_if(tracked.Objects, [](const Ref<Renderer>& look) { return !IsTracked(look); });
      });
    }
  }
  // The list takes in each entity with tracked objects, whichever root it was made from.
  void DeleteTrackedEntities(ComponentRemovedEvent&, MapNode&, All<NodeList<TrackedNode>> tracked) {
    for (TrackedNode& node : tracked) DeleteEntityWithEvent(*node.Entity);
  }

 private:
  static bool IsTracked(const Ref<Renderer>& look) { return !look->GetComponent<TrackingExclusion>(); }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ModelSceneSystem);

}  // namespace game
