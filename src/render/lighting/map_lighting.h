#pragma once

#include "framework/framework.h"

namespace game {

// Own is the map's own lighting; the others replace it.
enum class MapLightingMode : std::int32_t { Own, Night, Winter };
NAMES(MapLightingMode, Own, Night, Winter)

/// On objects that a map shows in one mode only. The name of the object selects the mode: "Snow" is for winter.
class LightingModeObject : public Behaviour {};

/// On the root of a map: its lighting, unless the player has chosen another one.
struct MapOwnLight : Behaviour {
  MapLightingMode Mode = MapLightingMode::Own;
  FIELDS(Behaviour, Mode)
};

/// Chooses the lighting of maps: their own, or the preset of a mode, which is a prefab with a MapEnvironment.
struct MapLighting {
  static constexpr std::string_view StoredModeKey = "MapLightingMode";
  static constexpr const char *SnowName = "Snow", *SunName = "Sun";  // names of objects in maps that modes change

  static void Init();

  static MapLightingMode CurrentMode();
  static void SetMode(MapLightingMode mode);
  static bool HasStoredMode();                              // whether the player has chosen a mode
  static void ApplyStoredMode(std::string_view name);       // ignored if the player has chosen a mode
  static MapLightingMode ParseMode(std::string_view name);  // returns `Own` for an unknown name

  /// Returns the scene whose lighting is changed: the battle's map, or the menu if there is no map.
  static Scene EnvironmentScene();
  static void LightMap(const Scene& map);

  static std::string PresetPath(MapLightingMode mode) { return "Lighting/" + ToText(mode); }
  static Ref<GameObject> LoadPresetPrefab(MapLightingMode mode);  // can be null
  static void LoadPreset();

 private:
  static void OnSceneLoaded(Scene scene);
  static void ApplyModeObjects();
  static void ApplySpriteSet();
  static void ApplyAmbientFrom(const Ref<GameObject>& preset);
};

}  // namespace game
