/*
 * Gives an entity that has both an owner and a model a ModelRootComponent, and puts a
 * ModelEntityRef with the owner's entity on the model's root object. The root component comes
 * first, since both link handlers ask for it in their nodes. When the owner or the model goes,
 * root and link are taken off the entity again.
 */
#include "extras/fx/vehicle_model/owner_links.h"

#include "audio/vehicle/part_sounds.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "ui/building/component_util.h"

namespace game {

REGISTER(ModelEntityRef);
REGISTER(OwnerRefComponent);

namespace {

/// Connects models with the entities of their owners.
class OwnerLinkSystem : public EntityLookup {
 public:
  struct RootNode : Node {
    Has<ModelRootComponent> Root;
  };
  struct OwnerNode : Node {
    Has<OwnerRefComponent> Owner;
  };
  struct OwnedNode : OwnerNode {
    Has<SceneObjectComponent> Model;
  };
  struct SoundNode : RootNode {
    Has<SoundPlayerComponent> Sound;
  };
  OwnerLinkSystem() {
    On<&OwnerLinkSystem::AddRoot>();
    On<&OwnerLinkSystem::RemoveRoot>();
    On<&OwnerLinkSystem::LinkOwner>();
    On<&OwnerLinkSystem::LinkEntityRef>();
  }

  void AddRoot(ComponentAddedEvent&, OwnedNode& node) {
    node.Entity->AddComponentOf<ModelRootComponent>(
        [&](auto& root) { root.Root = node.Model->GameObject->GetTransform(); });
  }
  void RemoveRoot(ComponentRemovedEvent&, OwnedNode& node) {
    node.Entity->RemoveComponentIfPresent<ModelRootComponent>();
    node.Entity->RemoveComponentIfPresent<ModelEntityRef>();
  }
  void LinkOwner(ComponentAddedEvent&, RootNode& root, Self<OwnerNode> owner) {
    // The entity can already have a link, for example from LinkEntityRef. Then only its owner is
    // set, and no second link is added.
    if (auto* link = root.Entity->TryGetComponentOf<ModelEntityRef>()) {
      link->Entity = owner->Owner->Owner;
      return;
    }
    Ref<ModelEntityRef> link = ComponentUtil::GetOrAddOn<ModelEntityRef>(root.Root->Root);
    // The first Owner is the component in the node, the second the entity which that component
    // holds.
    link->Entity = owner->Owner->Owner;
    root.Entity->AddComponent(link);
  }
  void LinkEntityRef(ComponentAddedEvent&, SoundNode& node, Self<OwnerNode> owner) {
    Ref<ModelEntityRef> link = node.Root->Root->GetGameObject()->AddComponent<ModelEntityRef>();
    link->Entity = owner->Owner->Owner;
    if (!node.Entity->HasComponentOf<ModelEntityRef>()) node.Entity->AddComponent(link);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, OwnerLinkSystem);

}  // namespace game
