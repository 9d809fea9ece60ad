#pragma once

#include "model/options/game_settings.h"
#include "platform/machine/quality.h"

namespace game {

/// Returns the player's quality level, starting at 0. Before the settings are loaded, returns the platform's level.
inline int GraphicsQuality() {
  const std::shared_ptr<GameSettings>& settings = GameSettings::Instance.Get();
  return settings ? settings->QualityLevelIndex : QualitySettings::GetQualityLevel();
}

}  // namespace game
