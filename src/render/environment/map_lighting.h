#pragma once

#include "framework/framework.h"

namespace game {

enum class MapLightingMode : std::int32_t { Own, Night, Winter };  // of the map itself; the others change it
NAMES(MapLightingMode, Own, Night, Winter)

/// How maps are lit.
struct MapLighting {
  static constexpr std::string_view StoredModeKey = "MapLightingMode";

  static MapLightingMode CurrentMode();
  static bool HasStoredMode();                              // the player has chosen one
  static void ApplyStoredMode(std::string_view name);       // unless he has
  static MapLightingMode ParseMode(std::string_view name);  // none of these names: the map's own
};

}  // namespace game
