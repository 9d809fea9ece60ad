#pragma once

#include "render/decals/decal_settings.h"

namespace game {

/// On weapons that leave marks all the time while they aim at something.
class IntervalDecalSettings : public DecalSettings {
 public:
  float Interval = 0.2f;  // seconds between two marks
  FIELDS(DecalSettings, Interval)
  float LastTime = 0;
};

}  // namespace game
