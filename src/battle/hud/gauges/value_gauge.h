#pragma once

#include "battle/hud/gauges/hud_gauge.h"
#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

class EntityBehaviour;

/// On the battle display: the parent object of all value gauges.
struct GaugeHolder : Behaviour, IComponent {
  Ref<EntityBehaviour> Prefab;  // has a GaugeViewComponent
  FIELDS(Behaviour, Prefab)
};
/// A gauge that shows a value of an entity. Its object is attached to that entity.
struct GaugeViewComponent : Behaviour, IComponent {
  Ref<HudGauge> Gauge;  // its maximum is 1
  FIELDS(Behaviour, Gauge)
};
struct GaugeValueComponent : PlainComponent, SharedMarker {
  float Value = 0;  // 0 to 1
  FIELDS(PlainComponent, Value)
};
struct GaugeValueChangedEvent : EcsEvent, SharedMarker {};

}  // namespace game
