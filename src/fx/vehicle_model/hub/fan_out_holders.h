#pragma once

#include "framework/component.h"
#include "fx/vehicle_model/hub/value_fan_out.h"
#include "fx/vehicle_model/materials/hue_cycle.h"
#include "net/protocol/shared_marker.h"

namespace game {

// How the entity of a model reaches its value fan-out and its colour cycle.

struct FanOutHolder : Behaviour, IComponent {
  Ref<ValueFanOut> FanOut;
  FIELDS(Behaviour, FanOut)
};
/// The value that the model's curve turns into the one that is shown.
struct FanOutInput : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
struct HueCycleHolder : Behaviour, IComponent {
  Ref<HueCycleMaterials> Cycle;
  FIELDS(Behaviour, Cycle)
};
/// A material that takes part in the cycle.
struct MaterialHolder : Behaviour, IComponent {
  Ref<platform::Material> Material;
  FIELDS(Behaviour, Material)
};

}  // namespace game
