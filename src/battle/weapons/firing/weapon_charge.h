#pragma once

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

// The server shares all of this, but for the markers.

/// How full a weapon or a module is, 0 to 1.
struct WeaponCharge : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
/// Beside it: who is told when it is full.
struct ChargeOwnerComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IEntity> Owner;
  FIELDS(PlainComponent, Owner)
};

// The owner has one of these.
struct ChargeFullMarker : PlainComponent {};
struct ChargeNotFullMarker : PlainComponent {};
struct ChargeCycleMarker : PlainComponent {};  // a shot has just begun to use it up

struct ChargeMarks {
  static void MarkChargeFull(const ChargeOwnerComponent& charge);
  static void MarkChargeNotFull(const ChargeOwnerComponent& charge);
  static void MarkChargeCycle(const ChargeOwnerComponent& charge);
};

// Modules: fill all the time, and each use costs a share.

struct ModuleChargeRate : PlainComponent, SharedMarker {
  float Delay = 0, Rate = 0;  // seconds; per second
  FIELDS(PlainComponent, Delay, Rate)
};
struct ModuleChargeCost : PlainComponent, SharedMarker {
  float Cost = 0;
  FIELDS(PlainComponent, Cost)
};

// Weapons: fill while the trigger is free, empty while it is held. All rates per second.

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
/// This share is kept back.
struct ChargeReserve : PlainComponent, SharedMarker {
  float Share = 0;
  FIELDS(PlainComponent, Share)
};
/// A second kind of weapon has both rates in one.
struct StreamChargeRates : PlainComponent, SharedMarker {
  float FillRate = 0, DrainRate = 0;
  FIELDS(PlainComponent, FillRate, DrainRate)
};

/// A store between 0 and its maximum.
struct ChargePool : PlainComponent, SharedMarker {
  float Max = 0, Current = 0;
  FIELDS(PlainComponent, Max, Current)
};
struct PoolRegeneration : PlainComponent, SharedMarker {
  float Rate = 0;
  FIELDS(PlainComponent, Rate)
};

}  // namespace game
