#pragma once

#include "render/decals/decal_settings.h"

namespace game {

/// On weapons that leave marks continuously while they fire at a surface.
class IntervalDecalSettings : public DecalSettings {
 public:
  float Interval = 0.2f;  // seconds between two marks
  FIELDS(DecalSettings, Interval)
  float LastTime = 0;
};

}  // namespace game
