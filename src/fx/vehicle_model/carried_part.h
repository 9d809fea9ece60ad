#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/core/behaviour.h"
#include "platform/graphics/material.h"

namespace game {

// A part that a vehicle can carry, such as a flag. It is attached to the vehicle while it belongs to the vehicle's
// group. Otherwise it lies on the map. The server decides who carries it and where it lies.

/// The name of the part's prefab.
struct CarriedPartModel : PlainComponent, SharedMarker {
  std::string Name;
  FIELDS(PlainComponent, Name)
};
/// The position of the part when it is dropped.
struct DropPointComponent : PlainComponent, SharedMarker {
  Vector3 Position;
  FIELDS(PlainComponent, Position)
};
struct CarriedPartSettings : Behaviour, IComponent {
  float DroppedScale = 1, CarriedScale = 1;
  float CarriedHeight = 0;  // metres
  float FlipValue = 0;
  float MoveThreshold = 0.01f;  // metres per frame
  float FlipDelay = 1;          // seconds
  float CompanionRate = 1;
  FIELDS(Behaviour, DroppedScale, CarriedScale, CarriedHeight, FlipValue, MoveThreshold, FlipDelay, CompanionRate)
};
/// On the part and on vehicles: vehicles cannot carry a part with the same owner.
struct PartOwnerLink : PlainComponent, SharedMarker {
  std::shared_ptr<IEntity> Owner;
  FIELDS(PlainComponent, Owner)
};

// Components on the part's object.

class PartMaterialHolder : public Behaviour {
 public:
  Ref<platform::Material> Material;
  FIELDS(Behaviour, Material)

  /// Returns a material that only this part uses. The prefab's material is shared by the parts of all sides.
  const Ref<platform::Material>& Own();

 private:
  bool isOwn = false;
};
/// An object that swings together with the part.
struct SwingCompanion : Behaviour {
  FIELDS(Behaviour)
  float Value = 0, Rate = 0;
};

/// Rotates the part's first child so that it trails behind the moving vehicle.
class TrailingPartSwing : public Behaviour {
 public:
  Ref<GameObject> PartObject;
  FIELDS(Behaviour, PartObject)

  Ref<Transform> Reference;
  float FlipDelay = 0, FlipValue = 0, CompanionRate = 0, MoveThreshold = 0;
  Ref<Transform> SwingChild;
  Ref<SwingCompanion> Companion;
  float TargetYaw = 0, Yaw = 0;  // degrees
  float UpsideDownTime = 0;      // seconds
  Vector3 LastPosition;

  void SetReference(const Ref<Transform>& carrier);
  void Start() override;
  void Update() override;

 private:
  void WatchUpsideDown();
};

}  // namespace game
