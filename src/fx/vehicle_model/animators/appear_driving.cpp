/*
 * Creates an effect around a new object once and then steers its visibility and progress. Spawning
 * ends with the AppearEffectReady marker, which the nodes of the other handlers require, so none
 * of them touches an effect before Init. GhostComponent shows and hides it. Changes of control and
 * destruction set the progress to full or empty at once, and values from the server set it in each
 * frame while they are present.
 */
#include "fx/vehicle_model/animators/appear_driving.h"

#include "battle/teams/hostility.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/contacts/entity_link.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/effects/appear_effect.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/skinned_mesh_renderer.h"
#include "platform/physics/rigidbody.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(AppearEffect);
REGISTER(ProgressValueComponent);
REGISTER(RemainingTotalComponent);
REGISTER(ElapsedTotalComponent);

namespace {

/// Plays the effect around new vehicles. Other vehicles can drive through a new vehicle until its effect ends.
class AppearEffectSystem : public EntityLookup {
 public:
  struct EffectNode : Node {
    Has<AppearEffect> Effect;
  };
  struct NewNode : EffectNode {
    Has<SceneObjectComponent> Model;
    Has<RendererComponent> Part;
    Has<PartsShownMarker> IsShown;
    // Keeps the effect from being created twice, as spawning adds this marker.
    Lacks<AppearEffectReady> IsNew;
  };
  struct TargetNode : Node {
    Has<TargetMarkerComponent> IsTarget;
  };
  struct ReadyNode : EffectNode {
    Has<AppearEffectReady> IsReady;
  };
  struct GhostNode : ReadyNode {
    Has<GhostComponent> IsGhost;
  };
  struct DrivingNode : ReadyNode {
    Has<ControlEnabledComponent> Drives;
  };
  struct WreckNode : ReadyNode {
    Has<DestroyedComponent> IsDestroyed;
  };
  // The type of the total decides the direction: this one counts down, ElapsedNode counts up.
  struct RemainingNode : ReadyNode {
    Has<ProgressValueComponent> Progress;
    Has<RemainingTotalComponent> Whole;
  };
  struct ElapsedNode : ReadyNode {
    Has<ProgressValueComponent> Progress;
    Has<ElapsedTotalComponent> Whole;
  };

  AppearEffectSystem() {
    On<&AppearEffectSystem::SpawnAppearEffect>();
    On<&AppearEffectSystem::Show>();
    On<&AppearEffectSystem::Hide>();
    On<&AppearEffectSystem::SetFull>();
    On<&AppearEffectSystem::SetFullForGhost>();
    On<&AppearEffectSystem::SetFullWhenBack>();
    On<&AppearEffectSystem::SetEmpty>();
    On<&AppearEffectSystem::SetEmptyForWreck>();
    On<&AppearEffectSystem::FollowRemaining>();
    On<&AppearEffectSystem::FollowElapsed>();
  }

  void SpawnAppearEffect(ComponentAddedEvent&, NewNode& node, Self<Optional<TargetNode>> target) {
    // Gives null for any other kind of renderer; Init is then called with an empty reference.
    auto* skinned = dynamic_cast<SkinnedMeshRenderer*>(node.Part->Renderer.Pointer());
    Ref<GameObject> effect =
        node.Effect->Init(node.Model->GameObject->GetTransform(), Ref<Renderer>(skinned), ObjectLayers::Surfaces);
    // Kinematic, so that forces and collisions do not push the effect away from its vehicle.
    effect->AddComponent<Rigidbody>()->IsKinematic = true;
    if (target) effect->AddComponent<EntityLink>()->Bind(*target->Entity);
    // Comes last because it brings in the handlers for ready effects, such as SetFull, and they
    // need the finished effect.
    node.Entity->AddComponentOf<AppearEffectReady>();
  }
  void Show(ComponentAddedEvent&, GhostNode& node) { node.Effect->Show(); }
  void Hide(ComponentRemovedEvent&, GhostNode& node) { node.Effect->PlayHide(); }

  void SetFull(ComponentAddedEvent&, ReadyNode& node) { node.Effect->SetProgress(1); }
  // Needed besides SetFull: an entity that turns into a ghost later can still have the 0 from
  // SetEmpty.
  void SetFullForGhost(ComponentAddedEvent&, GhostNode& node) { node.Effect->SetProgress(1); }
  void SetFullWhenBack(ComponentRemovedEvent&, WreckNode& node) { node.Effect->SetProgress(1); }
  void SetEmpty(ComponentRemovedEvent&, DrivingNode& node) { node.Effect->SetProgress(0); }
  void SetEmptyForWreck(ComponentAddedEvent&, WreckNode& node) { node.Effect->SetProgress(0); }

  void FollowRemaining(FrameEvent&, RemainingNode& node) {
    // With a value of 1 and a total of 4 this gives 0.75, where FollowElapsed gives 0.25. While
    // the total is unknown, the effect is full here and empty there.
    node.Effect->SetProgress(1 - Share(*node.Progress, *node.Whole));
  }
  void FollowElapsed(FrameEvent&, ElapsedNode& node) { node.Effect->SetProgress(Share(*node.Progress, *node.Whole)); }

 private:
  // Takes the base type of both totals. A value beyond the total counts as 1.
  static float Share(const ProgressValueComponent& value, const ProgressTotalComponent& whole) {
    return whole.Total > 0 ? Mathf::Clamp01(value.Value / whole.Total) : 0;  // the total can be unknown at first
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, AppearEffectSystem);

}  // namespace game
