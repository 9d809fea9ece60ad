#pragma once

#include "content/assets/optional_asset.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

// The vehicle on the home screen, and the models of single items.

enum class ShownPart : std::uint8_t { Hull, Turret, HullPaint, TurretPaint };
NAMES(ShownPart, Hull, Turret, HullPaint, TurretPaint)

/// On a mounted item: the part of the vehicle to which its PrefabAssetComponent belongs.
struct ShownPartComponent : PlainComponent {
  ShownPart Part = ShownPart::Hull;
  FIELDS(PlainComponent, Part)

  Ref<GameObject> Instance;  // set for hull and turret
};
/// On an item with a preview: the asset of its model, or of its picture if it has no model.
struct PreviewItemComponent : PlainComponent, SharedMarker {
  std::string Model, Icon;
  FIELDS(PlainComponent, Model, Icon)
};

/// The place of the vehicle.
struct VehicleModelRoot : Behaviour, IComponent {};
/// The renderers that effects on the vehicle change. On the vehicle's object or below it.
class RendererRegistry : public Behaviour {
 public:
  std::vector<Ref<Renderer>> Renderers;
  FIELDS(Behaviour, Renderers)
};
struct RendererRegistryHolder : Behaviour, IComponent {};

/// On the prefab of a hull.
struct HullParts : Behaviour {
  Ref<Transform> TurretMount;
  FIELDS(Behaviour, TurretMount)
};
struct ModelTags {
  static constexpr std::string_view Hull = "VehicleHull", Turret = "VehicleTurret";
};

/// To the VehicleModelRoot: the vehicle is complete.
struct ModelReadySignal : EcsEvent {};

/// The place for previews of single items.
struct PreviewSlot : Behaviour, IComponent {
  std::string ShownKey;
  FIELDS(Behaviour, ShownKey)
};
struct PreviewReadyEvent : EcsEvent {};

/// On the asset of a picture: a material with the texture.
struct IconSource : Behaviour {
  Ref<Material> IconMaterial;
  FIELDS(Behaviour, IconMaterial)
};
struct ItemIconPrefab : LoadedPrefabComponent {};
struct ItemIconSlot : Behaviour, IComponent {};  // next to an IconSlot

/// How the vehicle on the home screen rotates and is lit.
class ModelViewSettings : public Behaviour {
 public:
  Ref<Transform> Pivot;
  float TurnSpeed = 15, ReturnSpeed = 30;  // degrees/s
  float Damping = 0.7f, Zoom = 1.5f;
  float MaximumPitch = 30;  // degrees
  float LightLevel = 1;
  float IdleDelay = 5;  // seconds
  float Scale = 1;
  float FadeTime = 2;  // seconds
  FIELDS(Behaviour, Pivot, TurnSpeed, ReturnSpeed, Damping, Zoom, MaximumPitch, LightLevel, IdleDelay, Scale, FadeTime)

  float GetScale() const { return Scale; }
};

}  // namespace game
