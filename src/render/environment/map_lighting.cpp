/*
 * Works out the lighting mode and caches it for the run; a text stored in the preferences takes
 * precedence over a name that is applied later.
 */
#include "render/environment/map_lighting.h"

#include "platform/machine/preferences.h"

namespace game {

static PerRun<std::optional<MapLightingMode>> currentMode;

MapLightingMode MapLighting::CurrentMode() {
  if (!*currentMode) *currentMode = ParseMode(PlayerPrefs::GetString(StoredModeKey));
  return **currentMode;
}
bool MapLighting::HasStoredMode() { return !PlayerPrefs::GetString(StoredModeKey).empty(); }
void MapLighting::ApplyStoredMode(std::string_view name) {
  // This also replaces a mode that CurrentMode has cached already. A stored text that ParseMode
  // doesn't know still blocks it.
  if (!HasStoredMode()) *currentMode = ParseMode(name);
}
MapLightingMode MapLighting::ParseMode(std::string_view name) {
  for (auto mode : {MapLightingMode::Night, MapLightingMode::Winter}) {
    if (EqualsIgnoreCase(ToText(mode), name)) return mode;
  }
  return MapLightingMode::Own;
}

}  // namespace game
