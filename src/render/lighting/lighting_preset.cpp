/*
 * Lays a preset's fog, exposure, lightmaps, reflections and object changes over the current map
 * and takes them back later. The Apply steps keep the values they replace in members, and the
 * Restore steps write these back, so the two have to alternate; a flag sees to that. Fog and
 * exposure work on the main camera, while renderers and reflection probes are searched for in the
 * environment scene. In between, LateUpdate keeps the fog up to date and the effect it replaces
 * switched off.
 */
#include "render/lighting/lighting_preset.h"

#include "platform/graphics/renderer.h"
#include "render/camera/appearance_camera_hook.h"
#include "render/lighting/map_lighting.h"
#include "render/postfx/post_fx_driver.h"

namespace game {
namespace {

constexpr std::string_view CopySuffix = " (copy)";
// So large that the size check in ReplaceLightmaps refuses the swap when no renderer uses a
// lightmap.
constexpr int NoLightmap = std::numeric_limits<int>::max();

template <class T>
std::vector<Ref<T>> AllInEnvironment() {
  std::vector<Ref<T>> found;
  const Scene scene = MapLighting::EnvironmentScene();
  if (!scene.IsValid() || !scene.IsLoaded()) return found;
  for (const Ref<GameObject>& root : scene.GetRootGameObjects()) {
    // Inactive objects are included, so that those shown later are taken into account too.
    std::ranges::copy(root->GetComponentsInChildren<T>(true), std::back_inserter(found));
  }
  return found;
}

int LowestLightmap() {
  constexpr int firstReserved = 0xFFFE;
  int lowest = NoLightmap;
  for (const Ref<Renderer>& renderer : AllInEnvironment<Renderer>()) {
    // Negative and reserved indexes refer to no entry of the list and must not count as the
    // lowest.
    if (int index = renderer->LightmapIndex; index >= 0 && index < firstReserved) lowest = std::min(lowest, index);
  }
  return lowest;
}

void ShiftExposure(PostFxProfile& profile, float stops) {
  auto& grading = profile.Get<GradingFxModel>();
  GradingSettings settings = grading.Settings();
  // The shift is added, so a second call with the opposite sign takes it back.
  settings.Basic.PostExposure += stops;
  grading.SetSettingsAndValidate(settings);
}

}  // namespace

AmbientProbeValues EnvironmentLightingData::GetAmbientProbe() const {
  AmbientProbeValues probe;
  for (int i = 0; float& value : probe) value = At(AmbientProbe, i++);
  return probe;
}

void MapEnvironment::Apply() {
  Restore();  // otherwise it would save its own changes as the original values
  isApplied = true;
  ApplyFog();
  ApplyExposure();
  ApplyLighting();
  // The preset's own lights lose the layers of this mask, while the map's named lights are cut
  // down to them in HideOrRestrict, so the two groups share no layer.
  for (const Ref<Light>& light : GetComponentsInChildren<Light>(true)) light->CullingMask &= ~EnvironmentLightMask;
  for (const std::string& name : ObjectNames) {
    if (Ref<GameObject> object = GameObject::Find(name)) HideOrRestrict(object);
  }
}

void MapEnvironment::Restore() {
  // Without a preceding Apply the saved members hold nothing of the map, and writing them back
  // would damage its settings. Clearing the flag at once makes a second call do nothing.
  if (!std::exchange(isApplied, false)) return;
  RestoreFog();
  RestoreExposure();
  RestoreLighting();
  RestoreObjects();
}

void MapEnvironment::LateUpdate() {
  if (fogEffect) PushFogSettings();
  if (replacedEffect && replacedEffect->Enabled()) {
    // The effect may be switched on again at any time, hence the check in each frame. The flag
    // makes RestoreFog enable it only if it was once found running.
    replacedEffectWasOn = true;
    replacedEffect->SetEnabled(false);
  }
}

void MapEnvironment::ApplyFog() {
  // Saved before the early return, because RestoreFog writes it back even if no fog was added.
  savedFog = *RenderSettings::Fog;
  Ref<Camera> camera = Camera::Main();
  if (!UseFog || !FogShader || !camera) return;
  RenderSettings::Fog = false;
  replacedEffect = camera->GetComponent<AppearanceCameraHook>();
  fogEffect = camera->GetGameObject()->AddComponent<HeightFog>();
  fogEffect->Shader = FogShader;
  PushFogSettings();
}

void MapEnvironment::RestoreFog() {
  RenderSettings::Fog = savedFog;
  FxGraphicsUtil::DestroyLater(fogEffect);
  if (replacedEffect && replacedEffectWasOn) replacedEffect->SetEnabled(true);
  replacedEffect = nullptr;
  replacedEffectWasOn = false;
}

void MapEnvironment::ApplyExposure() {
  Ref<Camera> camera = Camera::Main();
  Ref<PostFxDriver> found = camera ? camera->GetComponent<PostFxDriver>() : nullptr;
  if (ExposureOffset == 0 || !found || !found->Profile) return;
  driver = found;
  if (!driver->Profile->Name().ends_with(CopySuffix)) {
    sharedProfile = driver->Profile;
    // The shift goes into a copy, so other users of the shared profile don't see it. A profile
    // whose name ends in the suffix counts as a copy already and is changed directly.
    driver->Profile = profileClone = Instantiate(sharedProfile);
  }
  ShiftExposure(*driver->Profile, appliedExposure = ExposureOffset);
}

void MapEnvironment::RestoreExposure() {
  if (driver && driver->Profile) {
    // Without a clone of its own, the shift is subtracted from the profile. With one, the shared
    // profile returns only if the clone is still in place; a profile that was set in the meantime
    // stays.
    if (!profileClone) {
      ShiftExposure(*driver->Profile, -appliedExposure);
    } else if (driver->Profile == profileClone) {
      driver->Profile = sharedProfile;
    }
  }
  FxGraphicsUtil::DestroyLater(profileClone);
  sharedProfile = nullptr;
  driver = nullptr;
}

void MapEnvironment::ApplyLighting() {
  if (LightingData && !LightingData->Lightmaps.empty()) {
    ReplaceLightmaps();
    if (LightingData->HasAmbientProbe())
      savedAmbient = std::exchange(*RenderSettings::AmbientProbe, LightingData->GetAmbientProbe());
  }
  // Saved even if nothing gets scaled, since RestoreLighting always writes it back.
  savedReflectionIntensity = *RenderSettings::ReflectionIntensity;
  // Reflections are only ever weakened: a factor of 1 or more ends here, and so does NaN, for
  // which the comparison is false.
  if (!(ReflectionFactor < 1)) return;
  *RenderSettings::ReflectionIntensity *= ReflectionFactor;
  for (const Ref<ReflectionProbe>& probe : AllInEnvironment<ReflectionProbe>()) {
    scaledProbes.Add(probe, probe->Intensity);
    probe->Intensity *= ReflectionFactor;
  }
}

/// Renderers keep their indexes in the list of lightmaps; only the textures at these indexes change.
void MapEnvironment::ReplaceLightmaps() {
  const std::vector<Ref<Texture2D>>& own = LightingData->Lightmaps;
  std::vector<LightmapData> lightmaps = LightmapSettings::Lightmaps();
  const int lowest = LowestLightmap();
  // The preset's lightmaps replace a run that starts at the lowest index in use: with index 3 and
  // two lightmaps, the map needs at least five.
  if (std::ssize(lightmaps) < lowest + std::ssize(own)) {
    return Debug::LogWarning(
        FormatText("The preset's {0} lightmaps, starting at index {2}, do not fit into the map's {1}", own.size(),
                   lightmaps.size(), lowest),
        this);
  }
  savedLightmaps = lightmaps;
  for (std::size_t i = 0; i < own.size(); ++i) {
    // An empty entry keeps the map's own texture at that index.
    if (own[i]) lightmaps[lowest + i].Color = own[i];
  }
  LightmapSettings::SetLightmaps(std::move(lightmaps));
}

void MapEnvironment::RestoreLighting() {
  if (savedLightmaps) LightmapSettings::SetLightmaps(*std::exchange(savedLightmaps, {}));
  if (savedAmbient) RenderSettings::AmbientProbe = *std::exchange(savedAmbient, {});
  RenderSettings::ReflectionIntensity = savedReflectionIntensity;
  for (const auto& [probe, intensity] : std::exchange(scaledProbes, {})) {
    // A probe may have been destroyed since its intensity was saved.
    if (probe) probe->Intensity = intensity;
  }
}

void MapEnvironment::HideOrRestrict(const Ref<GameObject>& object) {
  Ref<Light> light = object->GetComponent<Light>();
  if (!light) {
    object->SetActive(false);
    hiddenObjects.push_back(object);
  } else if (!restrictedLights.Contains(light)) {
    // Reached once for each light, even if its name is listed twice; a second save would store the
    // restricted mask as the original.
    restrictedLights.Add(light, light->CullingMask);
    light->CullingMask &= EnvironmentLightMask;
  }
}

void MapEnvironment::RestoreObjects() {
  for (const Ref<GameObject>& object : std::exchange(hiddenObjects, {})) {
    if (object) object->SetActive(true);
  }
  for (const auto& [light, mask] : std::exchange(restrictedLights, {})) {
    if (light) light->CullingMask = mask;
  }
}

}  // namespace game
