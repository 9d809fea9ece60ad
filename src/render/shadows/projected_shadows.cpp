/*
 * Feeds ShadowAtlas from two sides: ProjectedShadowRenderer serves a list of objects without
 * entities, and ProjectedShadowSystem serves entities. Both build a new list of casters late in
 * the frame and hand it to ShadowAtlas::Render, together with the scratch buffer Visible.
 * ShadowCasterSetupSystem decides when an entity has a ShadowCasterGroup. That component links the
 * two systems: adding it leads to a projection, and removing it releases the projection.
 */
#include "render/shadows/projected_shadows.h"

#include "battle/camera/camera_component.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "model/vehicle/shown_vehicle.h"

namespace game {

REGISTER(ShadowCaster);
REGISTER(ShadowCasterMount);
REGISTER(ShadowModelComponent);
REGISTER(ShadowAttachment);
REGISTER(ProjectedShadowRenderer);

void ShadowCasterGroup::AddCasterGroup(IEntity& entity, const Ref<Transform>& rootA, const Ref<Transform>& rootB) {
  // AddRecord checks HasRenderers when the group is added, so the group has to be filled in the
  // callback.
  entity.AddComponentOf<ShadowCasterGroup>([&](auto& group) { group.Init({rootA, rootB}); });
}

void ProjectedShadowRenderer::Start() {
  Atlas = GetComponent<ShadowAtlas>();
  for (const Ref<ShadowCasterSettings>& caster : Casters) CreateRecord(*caster);
}

void ProjectedShadowRenderer::CreateRecord(const ShadowCasterSettings& caster) {
  Atlas->CreateProjection(*caster.GetGameObject()->AddComponent<ShadowProjectorComponent>());
  Debug::Log("The shadow of " + caster.Name() + " uses the shader " + Atlas->CasterShader->Name());
}

void ProjectedShadowRenderer::LateUpdate() {
  ShadowAtlas::Casters casters;
  for (const Ref<ShadowCasterSettings>& caster : Casters) {
    // An entry that is empty by now is skipped. The list is rebuilt per frame because it holds
    // plain pointers into the casters' components.
    if (caster)
      casters.push_back(
          {caster, &*caster->GetComponent<ShadowCaster>(), &*caster->GetComponent<ShadowProjectorComponent>()});
  }
  Atlas->Render(Visible, casters, *ViewCamera);
}

namespace {

/// Draws the shadows of entities.
class ProjectedShadowSystem : public EntityLookup {
 public:
  struct AtlasNode : Node {
    Has<ShadowAtlas> Atlas;
  };
  struct NewCasterNode : Node {
    Has<ShadowCasterSettings> Settings;
    Has<ShadowCasterGroup> Group;
    Lacks<ShadowProjectorRecord> IsNew;
  };
  struct CasterNode : Node {
    Has<ShadowCasterSettings> Settings;
    Has<ShadowProjectorRecord> Record;
    Has<ShadowCasterGroup> Group;
  };
  struct FadingNode : Node {
    Has<ShadowCasterSettings> Settings;
    Has<ShadowStrengthComponent> Strength;
  };
  struct CameraNode : Node {
    Has<CameraComponent> View;
  };

  ProjectedShadowSystem() {
    On<&ProjectedShadowSystem::CreateProjector>();
    On<&ProjectedShadowSystem::CreateWaitingProjectors>();
    On<&ProjectedShadowSystem::ReleaseProjector>();
    On<&ProjectedShadowSystem::FadeShadow>();
    OnLate<&ProjectedShadowSystem::RenderShadows>();
  }

  // Handles a caster that comes when the atlas exists; CreateWaitingProjectors handles the casters
  // that came before the atlas.
  void CreateProjector(ComponentAddedEvent&, NewCasterNode& caster, All<AtlasNode> atlas) {
    AddRecord(caster, *atlas->Atlas);
  }
  void CreateWaitingProjectors(ComponentAddedEvent&, AtlasNode& atlas, Each<All<NewCasterNode>> caster) {
    AddRecord(*caster, *atlas.Atlas);
  }
  // Clears the record but leaves it on the entity. When the group returns, RenderShadows finds the
  // record without a projector and fills it again.
  void ReleaseProjector(ComponentRemovedEvent&, CasterNode& caster) { caster.Record->Release(); }
  /// Fades a shadow with the model that casts it.
  void FadeShadow(FrameEvent&, FadingNode& caster, Self<Optional<NodeWith<RendererFadeComponent>>> model,
                  Self<Optional<NodeWith<VanishingComponent>>> vanishing) {
    // A missing component counts as 1. With a strength of 0.5, a model at 0.6 and a vanishing
    // value of 0.5, the alpha is 0.15. Starting from the last alpha instead of Strength would
    // shrink it frame by frame.
    const float seen = (model ? Mathf::Clamp01(model->Its->Value) : 1) * (vanishing ? vanishing->Its->Seen : 1);
    caster.Settings->ShadowColor.A = caster.Strength->Value * seen;
  }

  void RenderShadows(LateFrameEvent&, AtlasNode& atlas, All<NodeList<CasterNode>> nodes, All<CameraNode> camera) {
    ShadowAtlas::Casters casters;
    for (CasterNode& caster : nodes) {
      if (!caster.Record->Projector) atlas.Atlas->CreateProjection(*caster.Record);  // the group or the atlas is new
      casters.push_back({*caster.Settings, &*caster.Group, &*caster.Record});
    }
    atlas.Atlas->Render(Visible, casters, *camera->View->Camera);
  }

 private:
  static void AddRecord(NewCasterNode& caster, ShadowAtlas& atlas) {
    // Without a record the entity is no CasterNode, so RenderShadows passes over it.
    if (!caster.Group->HasRenderers)
      return Debug::LogError(caster.Settings->Name() + " casts no shadow: it has no renderers");
    caster.Entity->AddComponentOf<ShadowProjectorRecord>([&](auto& record) { atlas.CreateProjection(record); });
  }

  ShadowAtlas::Casters Visible;
};

/// Makes entities whose model is created at run time cast shadows.
class ShadowCasterSetupSystem : public EntityLookup {
 public:
  struct OwnerNode : Node {
    Has<ShadowCasterMount> Mount;
    Has<ShadowModelComponent> Model;
  };
  struct ReadyNode : Node {
    Has<ShadowAttachment> Attachment;
    Has<ShadowModelComponent> Model;
    Has<ShadowPivotComponent> Pivot;
    Lacks<ShadowPivotLink> IsNew;
  };
  struct VehicleNode : Node {
    Has<ShadowCasterSettings> Settings;
    Has<SceneObjectComponent> Hull;
    Has<PartsShownMarker> IsShown;
    // Entities with a mount get their group from CreatePivot, which waits for the model.
    Lacks<ShadowCasterMount> IsWhole;
  };
  struct LivingNode : VehicleNode {
    Lacks<DestroyedComponent> IsAlive;
  };
  struct WreckNode : VehicleNode {
    Has<DestroyedComponent> IsDead;
  };

  ShadowCasterSetupSystem() {
    On<&ShadowCasterSetupSystem::CastVehicleShadow>();
    On<&ShadowCasterSetupSystem::EndVehicleShadow>();
    OnLate<&ShadowCasterSetupSystem::CastVehicleShadowAgain>();  // late, because the turret is back by then
    On<&ShadowCasterSetupSystem::CreatePivot>();
    On<&ShadowCasterSetupSystem::AttachToCaster>();
    On<&ShadowCasterSetupSystem::RemoveCasterGroup>();
  }

  void CastVehicleShadow(ComponentAddedEvent&, LivingNode& vehicle) { CastShadow(vehicle); }
  void CastVehicleShadowAgain(ComponentRemovedEvent&, WreckNode& vehicle) { CastShadow(vehicle); }
  /// Wrecks cast no shadow, because they throw off the turret and fade out.
  void EndVehicleShadow(AnyOf<When<ComponentRemovedEvent, VehicleNode>, When<ComponentAddedEvent, WreckNode>> vehicle) {
    vehicle.Entity->RemoveComponentIfPresent<ShadowCasterGroup>();
  }

  static void CastShadow(const VehicleNode& vehicle) {
    IEntity& entity = *vehicle.Entity;
    // Does nothing for a hull without an object or an entity that already has a group, so both
    // handlers can call it.
    if (!vehicle.Hull->GameObject || entity.HasComponentOf<ShadowCasterGroup>()) return;
    // FadeShadow overwrites ShadowColor.A, so the full alpha is stored just once. Read again after
    // a fade from 0.5 to 0.1, it would make 0.1 the new full strength.
    if (!entity.HasComponentOf<ShadowStrengthComponent>())
      entity.AddComponentOf<ShadowStrengthComponent>().Value = vehicle.Settings->ShadowColor.A;
    entity.AddComponentOf<ShadowCasterGroup>([&](auto& group) {
      group.Init({vehicle.Hull->GameObject->GetTransform()});
      // The light around an appearing or a revealed vehicle casts no shadow.
      std::erase_if(group.Renderers, &IsLight);
    });
  }

  // Judges by the queue of the shader, not of the material. A part without a material or shader
  // does not count as light and stays in the shadow.
  static bool IsLight(const Ref<Renderer>& part) {
    constexpr int firstTransparentQueue = 3000;
    const Ref<Material> look = part->SharedMaterial();
    return look && look->Shader() && look->Shader()->Definition().Queue >= firstTransparentQueue;
  }

  // Puts a pivot under the root in the pose of Reference and the model into the pivot, then
  // collects the renderers. The event at the end lets AttachToCaster finish the work after a
  // delay.
  void CreatePivot(ComponentAddedEvent&, OwnerNode& owner) {
    const Ref<Transform> root = owner.Mount->GetTransform(), model = owner.Model->Model;
    const Ref<Transform> pivot = root->GetGameObject()->Child("Shadow pivot")->GetTransform();
    model->SetParent(root);
    pivot->SetLocalPosition(owner.Mount->Reference->LocalPosition());
    pivot->SetLocalRotation(owner.Mount->Reference->LocalRotation());
    owner.Entity->AddComponentOf<ShadowPivotComponent>([&](auto& component) { component.Pivot = pivot; });
    // False keeps the model's local values, so its scale stays as it was under the root; position
    // and rotation are reset next.
    model->SetParent(pivot, false);
    model->SetLocalPosition(Vector3::Zero);
    model->SetLocalRotation(Quaternion::Identity);
    ShadowCasterGroup::AddCasterGroup(*owner.Entity, root, model);
    NewEventOfType<ShadowCasterReadyEvent>().AttachNode(owner).ScheduleDelayed(0.3f);
  }

  void AttachToCaster(ShadowCasterReadyEvent&, ReadyNode& owner) {
    owner.Attachment->GetTransform()->SetParent(owner.Attachment->Parent->GetTransform());
    // The link goes on the model's object and on the entity. On the entity it ends the match with
    // ReadyNode, so a second event does not attach again.
    Ref<ShadowPivotLink> link = owner.Model->Model->GetGameObject()->AddComponent<ShadowPivotLink>();
    link->Pivot = owner.Pivot->Pivot;
    owner.Entity->AddComponent(link);
  }

  void RemoveCasterGroup(ComponentRemovedEvent&, OwnerNode& owner) {
    // Removing the group makes ProjectedShadowSystem release the projector. Without the pivot
    // component, a ready event still on its way finds no ReadyNode.
    owner.Entity->RemoveComponentIfPresent<ShadowCasterGroup>();
    owner.Entity->RemoveComponentIfPresent<ShadowPivotComponent>();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ProjectedShadowSystem);
INSTALL("EffectsInstaller.Install", 500, ShadowCasterSetupSystem);

}  // namespace game
