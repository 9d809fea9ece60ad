#pragma once

#include "framework/component.h"

namespace game {

/// On the options: the highest level of detail for shaders. Updated with the quality, at the start and for each map.
struct MaxLodSetting : PlainComponent {
  int Level = 0;
  FIELDS(PlainComponent, Level)
};

/// On the options: whether maps show their decoration, which is all objects with a RenderMarker.
struct MapRenderMarkerSettings : PlainComponent {
  bool MarkedRenderersOn = true, MarkerValue = false;
  FIELDS(PlainComponent, MarkedRenderersOn, MarkerValue)
};

}  // namespace game
