#pragma once

#include "battle/hud/hud_gauge.h"
#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// A gauge for something of the battle: the display's object joins that entity.
struct GaugeViewComponent : Behaviour, IComponent {
  Ref<HudGauge> Gauge;
  FIELDS(Behaviour, Gauge)
};
struct GaugeValueComponent : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
struct GaugeValueChangedEvent : EcsEvent, SharedMarker {};

}  // namespace game
