/*
 * Chooses one lighting mode for the current map and puts the matching preset into the map's scene.
 * When a map appears, the system first settles the mode, from the map itself or from the sound
 * settings unless the player has stored a choice, and then hands over the scene. Mode changes, new
 * maps and the loading of the menu scene meet in LoadPreset, which switches mode objects, sprites
 * and ambience and replaces the preset instance. The shared state holds the mode, that instance
 * and the scene between these calls.
 */
#include "render/lighting/map_lighting.h"

#include "audio/mixing/game_mixers.h"
#include "audio/surroundings/ambience.h"
#include "content/pictures/sprite_set.h"
#include "framework/system.h"
#include "model/scenes/scene_request.h"
#include "platform/machine/preferences.h"
#include "render/lighting/lighting_preset.h"
#include "render/postfx/standalone/light_shafts.h"
#include "services/scene/scene_names.h"

namespace game {
namespace {

// ModeLoaded tells whether CurrentModeValue is settled or must still be read from the preferences.
// Map may refer to a scene that has been unloaded since, so EnvironmentScene checks it before use.
struct LightingState {
  MapLightingMode CurrentModeValue = MapLightingMode::Own;
  bool ModeLoaded = false;
  bool IsListening = false;
  Ref<GameObject> PresetInstance;
  Scene Map;
};
PerRun<LightingState> state;

// "Snow" is active in Winter and inactive in both Own and Night. A LightingModeObject with a name
// that is not listed here stays as it is.
constexpr std::pair<MapLightingMode, std::string_view> ModeObjects[] = {
    {MapLightingMode::Winter, MapLighting::SnowName}};

// Null for the other modes, so that ApplySpriteSet also drops the night pictures when the mode
// changes.
std::shared_ptr<const SpriteSetRegistry::Map> SpriteSetOf(MapLightingMode mode) {
  if (mode != MapLightingMode::Night) return nullptr;
  return std::make_shared<SpriteSetRegistry::Map>(SpriteSetRegistry::Map{{"MapPreview", "MapPreviewNight"}});
}

/// Replaces the sun with a weak blue moon.
void BuildNight(GameObject& preset, MapEnvironment& environment) {
  environment.Fog.FogColor = {0.04f, 0.06f, 0.12f};
  // Half a stop darker: brightness is multiplied by 2^-0.5, about 0.71.
  environment.ExposureOffset = -0.5f;
  environment.ReflectionFactor = 0.3f;
  environment.ObjectNames = {MapLighting::SunName};
  Ref<Light> moon = preset.Child("Moon")->AddComponent<Light>();
  moon->Color = {0.6f, 0.7f, 1};
  moon->Intensity = 0.6f;
  moon->Shadows = LightShadows::Soft;  // soft shadows from the direction of the sun
  moon->GetTransform()->SetLocalEulerAngles({50, -30, 0});
}

// Names no objects to hide, so the map's sun stays, and leaves ReflectionFactor at 1, which has no
// effect.
void BuildWinter(GameObject&, MapEnvironment& environment) {
  environment.Fog.FogColor = {0.8f, 0.85f, 0.9f};
  environment.ExposureOffset = 0.25f;
}

// Registers a factory under the path that LoadPresetPrefab uses later. The fog is switched on
// before `build` runs, so a builder only sets what differs between modes.
bool DefinePreset(MapLightingMode mode, void (*build)(GameObject&, MapEnvironment&)) {
  Resources::Add(MapLighting::PresetPath(mode), [=] {
    return Ref<Object>(GameObject::Prefab(ToText(mode) + " lighting", [=](GameObject& preset) {
      MapEnvironment& environment = *preset.AddComponent<MapEnvironment>();
      environment.UseFog = true;
      environment.FogShader = HeightFog::StandardShader();
      build(preset, environment);
    }));
  });
  return true;
}
// DefinePreset must return true, because `&&` would otherwise skip the registration of Winter.
const bool hasPresets =
    DefinePreset(MapLightingMode::Night, BuildNight) && DefinePreset(MapLightingMode::Winter, BuildWinter);

/// Changes the lighting of a battle's map.
class MapLightingSystem : public EntityLookup {
 public:
  struct MapNode : Node {
    Has<MapRootComponent> Map;
  };
  struct SoundNode : Node {
    Has<AmbientSoundSettings> Settings;
    Has<SceneMixerSettings> Mix;
  };

  MapLightingSystem() {
    MapLighting::Init();
    On<&MapLightingSystem::ApplyStoredMode>();
    On<&MapLightingSystem::LeaveMap>();
    OnLate<&MapLightingSystem::LightMap>();  // late, because the map then has its camera
  }
  // A mode on the map's root wins over the one from the sound settings; it travels as text, which
  // ParseMode turns back into the mode.
  void ApplyStoredMode(ComponentAddedEvent&, MapNode& map, All<SoundNode> sound) {
    const Ref<MapOwnLight> own = map.Map->Root->GetComponent<MapOwnLight>();
    const bool isLit = own && own->Mode != MapLightingMode::Own;
    MapLighting::ApplyStoredMode(isLit ? ToText(own->Mode) : sound->Settings->LightingMode);
  }
  /// Restores the stored mode, so that the menu is not dark after a battle at night.
  void LeaveMap(ComponentRemovedEvent&, MapNode&, All<SoundNode> sound) {
    MapLighting::ApplyStoredMode(sound->Settings->LightingMode);
  }
  // Runs after ApplyStoredMode for the same map, so the preset is loaded for the mode that this
  // map needs.
  void LightMap(ComponentAddedEvent&, MapNode& map) {
    MapLighting::LightMap(map.Map->Root->Scene());
    AimLightShafts();
  }

 private:
  /// Lets the visible light shafts start at the sun, which is far away in the opposite direction of its light.
  static void AimLightShafts() {
    const Ref<Camera> camera = Camera::Main();
    const Ref<LightShaftsFx> shafts = camera ? camera->GetComponent<LightShaftsFx>() : nullptr;
    if (!shafts) return;
    const Ref<GameObject> sun = GameObject::Find(MapLighting::SunName);
    if (!sun) return shafts->SetEnabled(false);
    shafts->LightTransform = sun->Child("Disc")->GetTransform();
    shafts->LightTransform->SetLocalPosition(Vector3::Back * 10'000);
  }
};
INSTALL("EffectsInstaller.Install", 500, MapLightingSystem);

}  // namespace

// Makes CurrentMode read the preferences again and forgets the old instance without destroying it.
// IsListening survives repeated calls, so the scene listener is added once and LoadPreset does not
// run twice for a scene.
void MapLighting::Init() {
  state->ModeLoaded = false;
  state->PresetInstance = nullptr;
  SpriteSetRegistry::SetCurrent(nullptr);
  AmbientAudioProfiles::SetCurrent(nullptr);
  if (!std::exchange(state->IsListening, true)) SceneManager::SceneLoaded().AddListener(&OnSceneLoaded);
}

MapLightingMode MapLighting::CurrentMode() {
  if (!std::exchange(state->ModeLoaded, true))
    state->CurrentModeValue = ParseMode(PlayerPrefs::GetString(StoredModeKey));
  return state->CurrentModeValue;
}

// Setting ModeLoaded keeps a later CurrentMode from overwriting this mode with the stored one. The
// preset is reloaded only if the mode differs from the previous value. Nothing is written to the
// preferences, so HasStoredMode keeps its answer.
void MapLighting::SetMode(MapLightingMode mode) {
  state->ModeLoaded = true;
  if (std::exchange(state->CurrentModeValue, mode) != mode) LoadPreset();
}

bool MapLighting::HasStoredMode() { return !PlayerPrefs::GetString(StoredModeKey).empty(); }

void MapLighting::ApplyStoredMode(std::string_view name) {
  if (!HasStoredMode()) SetMode(ParseMode(name));
}

MapLightingMode MapLighting::ParseMode(std::string_view name) {
  for (auto mode : {MapLightingMode::Night, MapLightingMode::Winter}) {
    if (EqualsIgnoreCase(ToText(mode), name)) return mode;
  }
  return MapLightingMode::Own;
}

Scene MapLighting::EnvironmentScene() {
  return state->Map.IsLoaded() ? state->Map : SceneManager::GetSceneByName(SceneNames[2]);
}

// Loads the preset even if the mode is unchanged, because SetMode does nothing in that case and
// the new map would stay without its preset.
void MapLighting::LightMap(const Scene& map) {
  state->Map = map;
  LoadPreset();
}

Ref<GameObject> MapLighting::LoadPresetPrefab(MapLightingMode mode) {
  return mode == MapLightingMode::Own ? nullptr : Resources::Load<GameObject>(PresetPath(mode));
}

// The old instance must go before the new one is created: a MapEnvironment applies its changes as
// soon as it is enabled, and would otherwise start from the lighting of the previous preset. For
// Own there is no prefab, so the method ends after the cleanup and the map keeps its own lighting.
void MapLighting::LoadPreset() {
  const Ref<GameObject> prefab = LoadPresetPrefab(CurrentMode());
  ApplyModeObjects();
  ApplySpriteSet();
  ApplyAmbientFrom(prefab);
  FxGraphicsUtil::DestroyNow(state->PresetInstance);  // its destruction restores the lighting
  const Scene scene = EnvironmentScene();
  if (!scene.IsValid() || !scene.IsLoaded() || !prefab) return;
  state->PresetInstance = Object::Instantiate(prefab);
  state->PresetInstance->SetName(prefab->Name());
  SceneManager::MoveGameObjectToScene(state->PresetInstance, scene);
}

void MapLighting::OnSceneLoaded(Scene scene) {
  if (scene.Name() == SceneNames[2]) LoadPreset();
  if (scene.Name() == SceneNames[0] && CurrentMode() != MapLightingMode::Own) ApplyModeObjects();
}

void MapLighting::ApplyModeObjects() {
  // The search includes inactive objects; without them, snow that was once switched off could not
  // be switched on again.
  for (const auto& object : Object::FindObjectsOfType<LightingModeObject>(true)) {
    for (const auto& [mode, name] : ModeObjects) {
      if (object->Name() == name) object->GetGameObject()->SetActive(mode == CurrentMode());
    }
  }
}

void MapLighting::ApplySpriteSet() { SpriteSetRegistry::SetCurrent(SpriteSetOf(CurrentMode())); }

// Reads the prefab and not the instance, so the ambience is also chosen while no scene is ready
// for the preset. Without an assigned profile it is reset to null.
void MapLighting::ApplyAmbientFrom(const Ref<GameObject>& preset) {
  const Ref<MapEnvironment> environment = preset ? preset->GetComponent<MapEnvironment>() : nullptr;
  const bool hasOne = environment && environment->AmbientAudio && environment->AmbientAudio->IsAssigned();
  AmbientAudioProfiles::SetCurrent(hasOne ? environment->AmbientAudio : nullptr);
}

}  // namespace game
