#pragma once

#include "framework/framework.h"

namespace game {

/// Simplifies or disables a light at low quality levels.
class QualityLight : public Behaviour {
 public:
  float Intensity = 1;
  Color Colour = Color::White;
  int OverrideUpToLevel = 1, DisableUpToLevel = -1;
  FIELDS(Behaviour, Intensity, Colour, OverrideUpToLevel, DisableUpToLevel)

  void Start() override;
};

}  // namespace game
