#pragma once

#include "content/optional_asset.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

// The vehicle on the menu's home screen, and the models of single items.

enum class ShownPart : std::uint8_t { Hull, Turret, HullPaint, TurretPaint };
NAMES(ShownPart, Hull, Turret, HullPaint, TurretPaint)

/// Whether a prefab has what this part needs. The server chooses prefabs by name; a warning tells of the wrong ones.
bool CanBe(ShownPart part, const Ref<Object>& prefab);

/// On a mounted item: its PrefabAssetComponent is this part of the vehicle.
struct ShownPartComponent : PlainComponent {
  ShownPart Part = ShownPart::Hull;
  FIELDS(PlainComponent, Part)

  Ref<GameObject> Instance;  // of hull and turret
};
/// On an item that can be looked at by itself: the asset of its model, or of its picture if it has only that.
struct PreviewItemComponent : PlainComponent, SharedMarker {
  std::string Model, Icon;
  FIELDS(PlainComponent, Model, Icon)
};

/// Where the vehicle stands.
struct VehicleModelRoot : Behaviour, IComponent {};
/// What effects on the vehicle work with. Found at or below its holder.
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

/// To the root: the vehicle stands there.
struct ModelReadySignal : EcsEvent {};

/// Where single items are shown.
struct PreviewSlot : Behaviour, IComponent {
  std::string ShownKey;
  FIELDS(Behaviour, ShownKey)
};
struct PreviewReadyEvent : EcsEvent {};

/// On the asset of a picture: the texture of a material.
struct IconSource : Behaviour {
  Ref<Material> IconMaterial;
  FIELDS(Behaviour, IconMaterial)
};
struct ItemIconPrefab : LoadedPrefabComponent {};
struct ItemIconSlot : Behaviour, IComponent {};  // beside an IconSlot

/// How the vehicle on the home screen turns and is lit.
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
