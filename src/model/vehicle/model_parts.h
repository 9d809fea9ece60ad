#pragma once

#include "content/assets/asset_request.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "platform/core/geometry.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/renderer.h"

namespace game {

// The looks of an entity's model.

/// What its entity is seen by: the hull on vehicles, the turret on weapons.
struct PartRendererComponent : PlainComponent {
  Ref<platform::Renderer> Renderer;
  FIELDS(PlainComponent, Renderer)
};
using RendererComponent = PartRendererComponent;
struct SkinnedPartComponent : PlainComponent {
  Ref<platform::Renderer> Renderer;
  Ref<Mesh> SharedMesh;
  FIELDS(PlainComponent, Renderer, SharedMesh)
};
struct PartBoundsComponent : PlainComponent {
  platform::Bounds Bounds;  // in the world, when it was made
  FIELDS(PlainComponent, Bounds)
};
/// The effect of a part's materials runs from one value to another.
struct RendererFadeComponent : PlainComponent {
  float Duration = 0, To = 0, From = 0;  // seconds
  float Value = 0, Elapsed = 0, Slope = 0;
};
/// On a vehicle that the server lets vanish: how much of it is seen, to 1. Its shadow and its name go with it.
struct VanishingComponent : PlainComponent {
  float Seen = 1;

  static bool HasVanished(const IEntity& vehicle) {
    const auto* vanishing = vehicle.TryGetComponentOf<VanishingComponent>();
    return vanishing && vanishing->Seen <= 0;
  }
};
/// The hull's look is known.
struct ModelBoundEvent : EcsEvent {};

/// On a model: something that is made below it.
struct AttachedObjectPrefab : Behaviour, IComponent {
  Ref<Component> Prefab;
  FIELDS(Behaviour, Prefab)
};
struct AttachedObjectComponent : PlainComponent {
  Ref<Component> Instance;
  FIELDS(PlainComponent, Instance)
};

// Who a model belongs to.

/// Added with the model of an entity that has an owner.
struct ModelRootComponent : PlainComponent {
  Ref<Component> Root;
  FIELDS(PlainComponent, Root)
};
struct OwnerRefComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IEntity> Owner;
  FIELDS(PlainComponent, Owner)
};
/// On the model's root: its owner's entity.
struct ModelEntityRef : Behaviour, IComponent {
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Entity;
};

/// On a model that has a place for something. The place gets an entity of its own.
struct ModelSlotSource : Behaviour, IComponent {
  Ref<Transform> Slot;
  FIELDS(Behaviour, Slot)
};
struct ModelSlotComponent : PlainComponent {
  Ref<Transform> Slot;
  FIELDS(PlainComponent, Slot)
};
struct NameListComponent : PlainComponent {
  std::vector<std::string> Names;
  FIELDS(PlainComponent, Names)
};

// What options of the graphics switch in a scene.

struct ShadowCasterPair : Behaviour {
  Ref<platform::Renderer> Renderer;
  Ref<Component> ShadowObject;
  FIELDS(Behaviour, Renderer, ShadowObject)
};
struct OptionalSceneObject : Behaviour {};

/// What is seen below it is known to the game, but for objects with a TrackingExclusion.
struct TrackedObjectRoot : Behaviour {};
struct TrackingExclusion : Behaviour {};
struct TrackedObjectsComponent : PlainComponent {
  std::vector<Ref<Renderer>> Objects;
  FIELDS(PlainComponent, Objects)
};

/// How a model is shown among others.
struct ModelDisplaySettings : Behaviour {
  Color32 Tint{255, 255, 255, 255};
  int Index = -1;
  float Size = 1, Spacing = 0.3f;
  Color Highlight = Color::HSVToRGB(0.347f, 0.917f, 0.471f);
  float Strength = 1;
  FIELDS(Behaviour, Tint, Index, Size, Spacing, Highlight, Strength)
};

}  // namespace game
