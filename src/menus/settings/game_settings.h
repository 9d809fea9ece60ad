#pragma once

#include "framework/framework.h"

namespace game {

/// What the player chose for graphics and display.
struct GameSettings {
  int QualityLevelIndex = 0;
  int DecorationLevel = 0;
  bool DecorationExtra = false, DecorationObjects = false, DecorationShadows = false;
  float GlobalShaderFloat = 0.6f;
  int SimpleLighting = 0;  // 1: no lights per pixel
  int PostEffectsLevel = 0;
  int EffectLimitLevel = 0;
  int ParticleQuality = 0;
  bool CustomGraphics = false;  // these choices count, not those of the quality level
  bool CustomEffect1 = false, CustomEffect2 = false, CustomEffect3 = false, CustomEffect4 = false,
       CustomEffect5 = false;

  static inline PerRun<std::shared_ptr<GameSettings>> Instance;  // none until start-up has read them
};

}  // namespace game
