/*
 * Gives the model of an entity a fresh copy of one of three materials, picked by team number and
 * by whether the entity is a ghost. A RendererHolder is attached first, because both handlers that
 * set a material need it in their node. From then on, a team or a change of the ghost component
 * leads to the same ApplyMaterial.
 */
#include "extras/fx/vehicle_model/materials/side_material.h"

#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "fx/hits/hit_flash.h"
#include "model/battle/team.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(TemporaryMaterialSettings);

namespace {

class TemporaryMaterialSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<TemporaryMaterialSettings> Settings;
    Has<SceneObjectComponent> Scene;
    Lacks<RendererHolder> IsNew;
  };
  struct HolderNode : Node {
    Has<TemporaryMaterialSettings> Settings;
    Has<RendererHolder> Holder;
  };
  struct ModelNode : HolderNode {
    Has<SceneObjectComponent> Scene;
  };
  struct SideNode : HolderNode {
    Has<TeamComponent> Side;
  };
  struct GhostNode : HolderNode {
    Has<GhostComponent> IsGhost;
  };
  struct StateNode : Node {
    Has<TeamComponent> Side;
  };

  TemporaryMaterialSystem() {
    On<&TemporaryMaterialSystem::AttachRendererHolder>();
    On<&TemporaryMaterialSystem::ForgetRenderer>();
    On<&TemporaryMaterialSystem::ApplyMaterialFromState>();
    On<&TemporaryMaterialSystem::ApplyMaterialFromEvent>();
  }

  void AttachRendererHolder(ComponentAddedEvent&, NewNode& node) {
    node.Entity->AddComponentOf<RendererHolder>(
        [&](RendererHolder& holder) { holder.Renderer = node.Scene->GameObject->GetComponentInChildren<Renderer>(); });
  }
  void ForgetRenderer(ComponentRemovedEvent&, ModelNode& node) {  // the renderer is removed with its model
    node.Entity->RemoveComponentOf<RendererHolder>();
  }
  void ApplyMaterialFromState(ComponentAddedEvent&, SideNode& node) {
    ApplyMaterial(node, node.Side->Team, !node.Entity->HasComponentOf<GhostComponent>());
  }
  void ApplyMaterialFromEvent(AnyOf<ComponentAddedEvent, ComponentRemovedEvent> change, GhostNode& node,
                              Self<StateNode> state) {
    // A removed GhostComponent means that the object is solid again, so the kind of event answers
    // the question without a look at the entity.
    ApplyMaterial(node, state->Side->Team, change.Is<ComponentRemovedEvent>());
  }

 private:
  static void ApplyMaterial(HolderNode& node, int state, bool isSolid) {
    const TemporaryMaterialSettings& settings = *node.Settings;
    if (state != 1 && state != 2) return;
    // Team 1 gets MaterialA, ghost or not. Team 2 gets MaterialB when solid and MaterialC as a
    // ghost.
    const Ref<Material>& source = state == 1 ? settings.MaterialA : isSolid ? settings.MaterialB : settings.MaterialC;
    // The renderer gets its own copy, so later changes to it leave the material in the settings as
    // it is.
    node.Holder->Renderer->SetMaterial(New<Material>(source));
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, TemporaryMaterialSystem);

}  // namespace game
