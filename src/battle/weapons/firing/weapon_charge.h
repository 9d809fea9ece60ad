#pragma once

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

// The server shares all components of this file, except the markers.

/// The charge of a weapon or a module, 0 to 1.
struct WeaponCharge : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
/// On the same entity as the WeaponCharge: the vehicle that gets the markers of the charge.
struct ChargeOwnerComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IEntity> Owner;
  FIELDS(PlainComponent, Owner)
};

// Markers of the charge. `ChargeOwnerComponent::Owner` has at most one of them.
struct ChargeFullMarker : PlainComponent {};
struct ChargeNotFullMarker : PlainComponent {};
struct ChargeCycleMarker : PlainComponent {};  // a weapon has just started to use its charge

struct ChargeMarks {
  static void MarkChargeFull(const ChargeOwnerComponent& charge);
  static void MarkChargeNotFull(const ChargeOwnerComponent& charge);
  static void MarkChargeCycle(const ChargeOwnerComponent& charge);
};

// Modules: the charge grows all the time, and each use costs a part of it.

struct ModuleChargeRate : PlainComponent, SharedMarker {
  float Delay = 0, Rate = 0;  // Delay in seconds, Rate per second
  FIELDS(PlainComponent, Delay, Rate)
};
struct ModuleChargeCost : PlainComponent, SharedMarker {
  float Cost = 0;
  FIELDS(PlainComponent, Cost)
};

// Weapons: the charge grows while the trigger is released, and decreases while it is held. All rates are per second.

struct ChargeFillRate : PlainComponent, SharedMarker {
  float Rate = 0;
  FIELDS(PlainComponent, Rate)
};
struct ChargeDrainRate : PlainComponent, SharedMarker {
  float Rate = 0;
  FIELDS(PlainComponent, Rate)
};
struct ChargeShotCost : PlainComponent, SharedMarker {
  float Cost = 0;
  FIELDS(PlainComponent, Cost)
};
/// Limits the charge to `1 - Share` at the moment when this component is added.
struct ChargeReserve : PlainComponent, SharedMarker {
  float Share = 0;
  FIELDS(PlainComponent, Share)
};
/// For weapons that fire a continuous stream: how fast the charge grows and decreases.
struct StreamChargeRates : PlainComponent, SharedMarker {
  float FillRate = 0, DrainRate = 0;
  FIELDS(PlainComponent, FillRate, DrainRate)
};

/// An amount between 0 and a maximum. Grows by PoolRegeneration.
struct ChargePool : PlainComponent, SharedMarker {
  float Max = 0, Current = 0;
  FIELDS(PlainComponent, Max, Current)
};
struct PoolRegeneration : PlainComponent, SharedMarker {
  float Rate = 0;
  FIELDS(PlainComponent, Rate)
};

}  // namespace game
