#pragma once

#include "framework/framework.h"

namespace game {

enum class MapLightingMode : std::int32_t { Own, Night, Winter };  // of the map itself; the others change it
NAMES(MapLightingMode, Own, Night, Winter)

/// On objects of a map that exist in one mode only; their name says in which.
class LightingModeObject : public Behaviour {};

/// On the root of a map: how it is lit unless the player has chosen otherwise.
struct MapOwnLight : Behaviour {
  MapLightingMode Mode = MapLightingMode::Own;
  FIELDS(Behaviour, Mode)
};

/// How maps are lit: by themselves, or by the preset of a mode, a prefab with a MapEnvironment.
struct MapLighting {
  static constexpr std::string_view StoredModeKey = "MapLightingMode";
  static constexpr const char *SnowName = "Snow", *SunName = "Sun";  // objects of maps that modes act on

  static void Init();

  static MapLightingMode CurrentMode();
  static void SetMode(MapLightingMode mode);
  static bool HasStoredMode();                              // the player has chosen one
  static void ApplyStoredMode(std::string_view name);       // unless he has
  static MapLightingMode ParseMode(std::string_view name);  // none of these names: the map's own

  /// The scene that is lit: that of the battle's map while there is one, else that of the menu.
  static Scene EnvironmentScene();
  static void LightMap(const Scene& map);

  static std::string PresetPath(MapLightingMode mode) { return "Lighting/" + ToText(mode); }
  static Ref<GameObject> LoadPresetPrefab(MapLightingMode mode);  // may be none
  static void LoadPreset();

 private:
  static void OnSceneLoaded(Scene scene);
  static void ApplyModeObjects();
  static void ApplySpriteSet();
  static void ApplyAmbientFrom(const Ref<GameObject>& preset);
};

}  // namespace game
