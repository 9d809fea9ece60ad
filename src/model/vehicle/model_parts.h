#pragma once

#include "content/assets/asset_request.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "platform/core/geometry.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/renderer.h"

namespace game {

// Components for the looks of an entity's model.

/// The renderer of the entity's model: the hull of a vehicle, or the turret of a weapon.
struct PartRendererComponent : PlainComponent {
  Ref<platform::Renderer> Renderer;
  FIELDS(PlainComponent, Renderer)
};
using RendererComponent = PartRendererComponent;
struct PartPainted : PlainComponent {};
struct SkinnedPartComponent : PlainComponent {
  Ref<platform::Renderer> Renderer;
  Ref<Mesh> SharedMesh;
  FIELDS(PlainComponent, Renderer, SharedMesh)
};
struct PartBoundsComponent : PlainComponent {
  platform::Bounds Bounds;  // in world space, when the model was created
  FIELDS(PlainComponent, Bounds)
};
/// Changes the effect value of a part's materials gradually from `From` to `To`.
struct RendererFadeComponent : PlainComponent {
  float Duration = 0, To = 0, From = 0;  // `Duration` in seconds
  float Value = 0, Elapsed = 0, Slope = 0;
};
/// On a vehicle that the server fades out: its visibility from 0 to 1, also for its shadow and name.
struct VanishingComponent : PlainComponent {
  float Seen = 1;

  static bool HasVanished(const IEntity& vehicle) {
    const auto* vanishing = vehicle.TryGetComponentOf<VanishingComponent>();
    return vanishing && vanishing->Seen <= 0;
  }
};
/// The renderer of the hull is known.
struct ModelBoundEvent : EcsEvent {};

/// On a model: the prefab of an object that is created below it.
struct AttachedObjectPrefab : Behaviour, IComponent {
  Ref<Component> Prefab;
  FIELDS(Behaviour, Prefab)
};
struct AttachedObjectComponent : PlainComponent {
  Ref<Component> Instance;
  FIELDS(PlainComponent, Instance)
};

/// On a model with a slot for another object. The slot gets its own entity.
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

// Components that graphics options switch in a scene.

struct ShadowCasterPair : Behaviour {
  Ref<platform::Renderer> Renderer;
  Ref<Component> ShadowObject;
  FIELDS(Behaviour, Renderer, ShadowObject)
};
struct OptionalSceneObject : Behaviour {};

/// The game registers all renderers below this behaviour, except those next to a TrackingExclusion.
struct TrackedObjectRoot : Behaviour {};
struct TrackingExclusion : Behaviour {};
struct TrackedObjectsComponent : PlainComponent {
  std::vector<Ref<Renderer>> Objects;
  FIELDS(PlainComponent, Objects)
};

/// How a model is displayed.
struct ModelDisplaySettings : Behaviour {
  Color32 Tint{255, 255, 255, 255};
  int Index = -1;
  float Size = 1, Spacing = 0.3f;
  Color Highlight = Color::HSVToRGB(0.347f, 0.917f, 0.471f);
  float Strength = 1;
  FIELDS(Behaviour, Tint, Index, Size, Spacing, Highlight, Strength)
};

}  // namespace game
