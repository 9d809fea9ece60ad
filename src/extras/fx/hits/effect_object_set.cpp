/*
 * Prepares four inactive objects below a model and hides them again a short time after a hit. Once
 * an entity has its settings and scene object, the prefabs are instantiated into a container and
 * remembered in an EffectObjectSet on that entity. An impact schedules a delayed event, which
 * finds the objects through this set and deactivates them. The set is removed together with the
 * model.
 */
#include "extras/fx/hits/effect_object_set.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/weapons/hits/impact_event.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(EffectObjectSetSettings);

namespace {

struct HideEffectObjectsEvent : EcsEvent {};

class EffectObjectSetSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<EffectObjectSetSettings> Settings;
    Has<SceneObjectComponent> Scene;
    // Keeps an entity that already has a set from getting a second one.
    Lacks<EffectObjectSet> IsNew;
  };
  struct SetNode : Node {
    Has<EffectObjectSet> Objects;
  };
  struct ModelNode : SetNode {
    Has<EffectObjectSetSettings> Settings;
    Has<SceneObjectComponent> Scene;
  };

  /// The vehicle that was hit. The weapon gets the same event, but it has no body.
  struct HitNode : Node {
    Has<RigidbodyComponent> Body;
  };

  EffectObjectSetSystem() {
    On<&EffectObjectSetSystem::BuildEffectObjects>();
    On<&EffectObjectSetSystem::ForgetEffectObjects>();
    On<&EffectObjectSetSystem::HideEffectObjects>();
    On<&EffectObjectSetSystem::ScheduleFollowUp>();
  }

  void BuildEffectObjects(ComponentAddedEvent&, NewNode& node) {
    Ref<Transform> container = GameObject::Create("Effect objects")->GetTransform();
    container->SetParent(node.Scene->GameObject->GetTransform());
    // Puts the container at the origin of the model, whatever place it had before it got its
    // parent.
    container->SetLocalPosition({});
    auto make = [&](const Ref<GameObject>& prefab) {
      Ref<GameObject> object = Object::Instantiate(prefab, container);
      // Each copy starts hidden, even if its prefab is active.
      object->SetActive(false);
      return object;
    };
    node.Entity->AddComponentOf<EffectObjectSet>([&](EffectObjectSet& set) {
      set.First = make(node.Settings->First);
      set.Second = make(node.Settings->Second);
      set.Third = make(node.Settings->Third);
      set.Fourth = make(node.Settings->Fourth);
    });
  }
  void ForgetEffectObjects(ComponentRemovedEvent&, ModelNode& node) {  // the objects are destroyed with the model
    node.Entity->RemoveComponentOf<EffectObjectSet>();
  }
  void HideEffectObjects(HideEffectObjectsEvent&, SetNode& node) {
    const EffectObjectSet& set = *node.Objects;
    for (const Ref<GameObject>& object : {set.First, set.Second, set.Third, set.Fourth}) object->SetActive(false);
  }
  void ScheduleFollowUp(ImpactEvent&, HitNode& node, Self<SetNode>) {
    // Nothing here cancels an earlier event, so hits at 0 and 0.2 seconds hide the objects at 0.3
    // and again at 0.5 seconds.
    NewEventOfType<HideEffectObjectsEvent>().AttachNode(node).ScheduleDelayed(0.3f);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, EffectObjectSetSystem);

}  // namespace game
