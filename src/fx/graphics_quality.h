#pragma once

#include "model/options/game_settings.h"
#include "platform/machine/quality.h"

namespace game {

/// The quality level that the player chose, 0 and up; until start-up has read it, the engine's.
inline int GraphicsQuality() {
  const std::shared_ptr<GameSettings>& settings = GameSettings::Instance.Get();
  return settings ? settings->QualityLevelIndex : QualitySettings::GetQualityLevel();
}

}  // namespace game
