/*
 * Holds the list of lightmaps; the getter returns a copy, and the setter replaces the whole list.
 */
#include "platform/graphics/render_settings.h"

namespace platform {

static PerRun<std::vector<LightmapData>> lightmaps;

std::vector<LightmapData> LightmapSettings::Lightmaps() { return lightmaps; }
void LightmapSettings::SetLightmaps(std::vector<LightmapData> value) { lightmaps = std::move(value); }

}  // namespace platform
