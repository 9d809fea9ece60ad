#pragma once

#include "battle/hud/gauges/hud_gauge.h"
#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

class EntityBehaviour;

/// On the display: where the gauges stand.
struct GaugeHolder : Behaviour, IComponent {
  Ref<EntityBehaviour> Prefab;  // with a GaugeViewComponent
  FIELDS(Behaviour, Prefab)
};
/// A gauge for something of the battle: the display's object joins that entity.
struct GaugeViewComponent : Behaviour, IComponent {
  Ref<HudGauge> Gauge;  // of maximum 1
  FIELDS(Behaviour, Gauge)
};
struct GaugeValueComponent : PlainComponent, SharedMarker {
  float Value = 0;  // 0 to 1
  FIELDS(PlainComponent, Value)
};
struct GaugeValueChangedEvent : EcsEvent, SharedMarker {};

}  // namespace game
