#pragma once

#include "framework/component.h"

namespace game {

/// On the options: the most detail that shaders may use. It follows the quality, from the start and with each map.
struct MaxLodSetting : PlainComponent {
  int Level = 0;
  FIELDS(PlainComponent, Level)
};

/// On any entity: what becomes of the marked objects of each map.
struct MapRenderMarkerSettings : PlainComponent {
  bool MarkedRenderersOn = true, MarkerValue = false;
  FIELDS(PlainComponent, MarkedRenderersOn, MarkerValue)
};

}  // namespace game
