/*
 * Connects the entities of vehicles with the objects of their models. When a hull or turret model
 * appears, its renderer is found and recorded on an entity, together with an empty SavedMaterials
 * that the material systems fill; when the model goes, these components are removed, so a new
 * model can be bound in the same way. The turret's renderer goes to the weapon's entity, not to
 * the vehicle's. Further systems create entities for model slots and additional objects below
 * models.
 */
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/shader_overrides.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "fx/vehicle_model/materials/vehicle_renderers.h"
#include "fx/vehicle_model/materials/wreck_colours.h"
#include "fx/vehicle_model/part_effects.h"
#include "fx/vehicle_model/world/revealed_vehicles.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/material.h"
#include "platform/graphics/skinned_mesh_renderer.h"
#include "services/scene/entity_extensions.h"

namespace game {

REGISTER(ModelSlotSource);
REGISTER(AttachedObjectPrefab);

static void RecordPart(IEntity& entity, const Ref<Renderer>& renderer) {
  // A null renderer also fails this cast, so either case throws before the entity has received a
  // component here.
  auto* skinned = dynamic_cast<SkinnedMeshRenderer*>(renderer.Pointer());
  if (!skinned) throw InvalidCastError("the renderer of a vehicle part is not a SkinnedMeshRenderer");
  // HullNode and WeaponNode require that this component is absent, so adding it keeps the same
  // entity from being recorded twice.
  entity.AddComponentOf<SkinnedPartComponent>([&](auto& part) {
    part.Renderer = renderer;
    part.SharedMesh = skinned->SharedMesh;
  });
  entity.AddComponentOf<PartRendererComponent>([&](auto& part) { part.Renderer = renderer; });
  // Added after the renderer, and empty: it completes SavedPartNode, whose handler reads the
  // renderer's materials into it.
  entity.AddComponentOf<SavedMaterials>();
}
/// Removes everything that belongs to the entity's old renderer.
static void ForgetLook(IEntity& entity) {
  // Without PartPainted the next renderer is painted even on a wreck, and without
  // SkinnedPartComponent the entity counts as new and can be recorded again.
  EntityExtensions::RemoveComponents<PartPainted, RendererSaved, FadingOutMarker, RendererFadeComponent, SavedMaterials,
                                     PartRendererComponent, SkinnedPartComponent>(entity);
}

namespace {

/// Finds the renderer of a vehicle's hull.
class ModelBindSystem : public EntityLookup {
 public:
  struct HullNode : Node {
    Has<SceneObjectComponent> Model;
    Has<VehiclePartsComponent> Parts;
    Has<VehicleGroupComponent> IsVehicle;  // other armed objects have no hull
    Lacks<SkinnedPartComponent> IsNew;
  };
  struct SeenHullNode : Node {
    Has<SceneObjectComponent> Model;
    Has<VehiclePartsComponent> IsVehicle;
    Has<SkinnedPartComponent> Look;
  };
  ModelBindSystem() {
    On<&ModelBindSystem::BindModel>();
    On<&ModelBindSystem::ForgetModel>();
  }

  void BindModel(ComponentAddedEvent&, HullNode& node) {
    const Ref<GameObject>& model = node.Model->GameObject;
    // Tested first because FindInPartA goes through this marker to reach the renderer. `true`
    // includes inactive objects.
    if (!model->GetComponentInChildren<HullPartMarker>(true)) {
      return Logger->Warn(FormatText("The model of {0} is not a hull", *node.Entity));
    }
    Ref<EntityBehaviour> binding = model->GetComponent<EntityBehaviour>();
    // An entity that is already attached to the model's object is left in place.
    if (!binding->Entity) binding->AttachEntity(*node.Entity);
    Ref<Renderer> look = VehiclePartRenderers::FindInPartA(model);
    RecordPart(*node.Entity, look);
    // Records the shader that the model came with. It is added before ShaderOverrideSet, so code
    // that reacts to the set can already read it.
    node.Entity->AddComponentOf<BaseShader>([&](auto& base) { base.Shader = look->SharedMaterial()->Shader(); });
    node.Entity->AddComponentOf<ShaderOverrideSet>();
    // Comes last, so that the entity already has its renderer and shader components.
    ScheduleEventOfType<ModelBoundEvent>(*node.Entity);
  }
  /// Forgets the renderer with its model, which can be created again.
  void ForgetModel(ComponentRemovedEvent&, SeenHullNode& node) {
    EntityExtensions::RemoveComponents<ShaderOverrideSet, BaseShader>(*node.Entity);
    ForgetLook(*node.Entity);
  }
};

/// Finds the renderer of a vehicle's turret.
class PartRendererSystem : public EntityLookup {
 public:
  struct TurretNode : Node {
    Has<AttachedPartComponent> Turret;
  };
  struct WeaponNode : Node {
    Has<WeaponPartsComponent> Weapon;
    Lacks<SkinnedPartComponent> IsNew;
  };
  struct MountedWeaponNode : Node {
    Has<WeaponPartsComponent> Weapon;
  };
  struct SeenWeaponNode : Node {
    Has<WeaponPartsComponent> Weapon;
    Has<SkinnedPartComponent> Look;
  };
  PartRendererSystem() {
    On<&PartRendererSystem::RecordPartB>();
    On<&PartRendererSystem::RecordPartOfLateWeapon>();
    On<&PartRendererSystem::ForgetPart>();
    On<&PartRendererSystem::ForgetPartOfWeapon>();
  }

  // The renderer of the turret belongs to the weapon's entity. Turret and weapon can be created in any order.
  void RecordPartB(ComponentAddedEvent&, TurretNode& vehicle, Each<Joined<VehicleGroupComponent, WeaponNode>> weapon) {
    Record(vehicle, *weapon);
  }
  // Whichever of the two arrives last starts the recording. After it the weapon has a
  // SkinnedPartComponent and no longer matches WeaponNode.
  void RecordPartOfLateWeapon(ComponentAddedEvent&, WeaponNode& weapon,
                              Joined<VehicleGroupComponent, TurretNode> vehicle) {
    Record(*vehicle, weapon);
  }

  /// Forgets the weapon's renderer with the vehicle, which can be created again.
  void ForgetPart(ComponentRemovedEvent&, TurretNode&, Each<Joined<VehicleGroupComponent, SeenWeaponNode>> weapon) {
    Forget(*weapon->Entity);
  }
  void ForgetPartOfWeapon(ComponentRemovedEvent&, MountedWeaponNode& weapon,
                          Joined<VehicleGroupComponent, TurretNode>) {
    Forget(*weapon.Entity);
  }

 private:
  static void Forget(IEntity& weapon) {
    // These belong to the turret in addition to what ForgetLook removes. The effect and the
    // override come from the old turret's object; if the weapon kept them, Record would find them
    // present and not take those of the next turret.
    EntityExtensions::RemoveComponents<PartFadeReady, MaterialFadeEffect, OverridePairReady, SingleMaterialOverride,
                                       PartBoundsComponent>(weapon);
    ForgetLook(weapon);
  }
  static void Record(TurretNode& vehicle, WeaponNode& weapon) {
    Ref<Renderer> renderer = VehiclePartRenderers::FindInPartB(vehicle.Turret->Part->GetGameObject());
    RecordPart(*weapon.Entity, renderer);
    weapon.Entity->AddComponentOf<PartBoundsComponent>([&](auto& part) { part.Bounds = renderer->Bounds(); });
    // The effects are on the turret's object, but the weapon's entity switches them.
    Ref<MaterialFadeEffect> effect = vehicle.Turret->Part->GetComponentInChildren<MaterialFadeEffect>(true);
    // The object's own component is added, not a new one, unless the weapon already has one.
    // PaintParts finds it on this entity to update its saved colour.
    if (effect && !weapon.Entity->HasComponentOf<MaterialFadeEffect>()) weapon.Entity->AddComponent(effect);
    Ref<SingleMaterialOverride> cover = vehicle.Turret->Part->GetComponentInChildren<SingleMaterialOverride>(true);
    if (cover && !weapon.Entity->HasComponentOf<SingleMaterialOverride>()) weapon.Entity->AddComponent(cover);
  }
};

/// Creates an entity for the slot of a model.
class ModelSlotSystem : public EntityLookup {
 public:
  struct SlotNode : Node {
    Has<SceneObjectComponent> Model;
    Has<ModelSlotSource> Source;
  };
  struct PlaceNode : Node {
    Has<ModelSlotSource> Source;
    Has<ModelSlotComponent> Place;
  };
  ModelSlotSystem() {
    On<&ModelSlotSystem::CreateModelEntity>();
    On<&ModelSlotSystem::DeleteModelEntity>();
  }

  void CreateModelEntity(ComponentAddedEvent&, SlotNode& node) {
    IEntity& entity = CreateEntity("Model slot");
    // The new entity shares this very component with the model's entity; DeleteModelEntity relies
    // on that to recognise it.
    EntityExtensions::AddTo(node.Entity->ShareComponentOf<ModelSlotSource>(), entity);
    entity.AddComponentOf<ModelSlotComponent>([&](auto& place) { place.Slot = node.Source->Slot; });
  }
  void DeleteModelEntity(ComponentRemovedEvent&, SlotNode& node, All<NodeList<PlaceNode>> places) {
    for (PlaceNode& place : places) {
      // Compares addresses, not contents: two models with equal slots have different sources, and
      // only the entities of the removed one may go.
      if (&*place.Source == &*node.Source) DeleteEntityWithEvent(*place.Entity);
    }
  }
};

/// Creates an additional object below a model.
class AttachedObjectSystem : public EntityLookup {
 public:
  struct ModelNode : Node {
    Has<SceneObjectComponent> Model;
    Has<AttachedObjectPrefab> Prefab;
  };
  // Needs both components, so an object that is attached to a vehicle already destroyed is hidden
  // as well.
  struct WreckNode : Node {
    Has<AttachedObjectComponent> Attached;
    Has<DestroyedComponent> IsDestroyed;
  };
  AttachedObjectSystem() {
    On<&AttachedObjectSystem::AttachObject>();
    On<&AttachedObjectSystem::HideOnWreck>();
    On<&AttachedObjectSystem::ShowAgain>();
  }

  void AttachObject(ComponentAddedEvent&, ModelNode& node) {
    // A second model would otherwise leave the first object behind and meet an existing
    // AttachedObjectComponent.
    RemoveFormer(*node.Entity);
    Ref<Component> part = Object::Instantiate(node.Prefab->Prefab, node.Model->GameObject->GetTransform());
    node.Entity->AddComponentOf<AttachedObjectComponent>([&](auto& attached) { attached.Instance = part; });
  }

  /// Hides the object immediately, because it cannot fade with the wreck.
  void HideOnWreck(ComponentAddedEvent&, WreckNode& node) { SetShown(node, false); }
  void ShowAgain(ComponentRemovedEvent&, WreckNode& node) { SetShown(node, true); }

 private:
  static void SetShown(WreckNode& node, bool on) {
    // The instance is a child of the model and can be destroyed with it while the component
    // remains.
    if (node.Attached->Instance) node.Attached->Instance->GetGameObject()->SetActive(on);
  }
  static void RemoveFormer(IEntity& entity) {
    const auto* former = entity.TryGetComponentOf<AttachedObjectComponent>();
    if (!former) return;
    if (former->Instance) Object::Destroy(former->Instance->GetGameObject());
    entity.RemoveComponentOf<AttachedObjectComponent>();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ModelBindSystem);
INSTALL("EffectsInstaller.Install", 500, PartRendererSystem);
INSTALL("EffectsInstaller.Install", 500, ModelSlotSystem);
INSTALL("EffectsInstaller.Install", 500, AttachedObjectSystem);

}  // namespace game
