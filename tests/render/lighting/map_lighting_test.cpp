/*
 * Checks how the lighting mode of a map is chosen, laid over a loaded scene and taken back. The
 * fixture registers a scene and a night preset; Load() stores a mode, adds the scene and runs two
 * frames, and Switch() changes the mode afterwards. Tests adjust the preset before loading, since
 * the environment in the scene is made from it, and then compare lightmaps, probes, lights, fog
 * and exposure. The last test stands apart and computes ambient light from a cube map.
 */
#include "render/lighting/map_lighting.h"

#include "audio/surroundings/ambience.h"
#include "content/pictures/sprite_set.h"
#include "extras/render/lighting/cubemap_ambient.h"
#include "platform/graphics/screen_grade.h"
#include "platform/machine/preferences.h"
#include "render/camera/appearance_camera_hook.h"
#include "render/lighting/lighting_preset.h"
#include "render/postfx/stack_scene.h"
#include "services/scene/scene_names.h"

using namespace test;

namespace {

/// A lighting scene whose renderers use the lightmaps 3 to 5 of six, and a preset for the night with three lightmaps.
class Lighting : public StackScene {
 protected:
  Lighting() {
    On<GradingFxModel>();
    MapLighting::Init();
    // The callback runs when the scene is loaded, so sun, probe, birds and snow are not set before
    // Load().
    SceneManager::Define(SceneNames[2],
                         [this] { GameObject::Create("Map", [this](GameObject& map) { BuildMap(map); }); });
    for (LightmapData& lightmap : baked) lightmap = {Picture(1, 1), Picture(1, 1)};
    LightmapSettings::SetLightmaps(baked);
    RenderSettings::Fog = true;
    data->Lightmaps = {Picture(2, 2), nullptr, Picture(2, 2)};
    data->SetAmbientProbe({0.5f});
    Ref<GameObject> prefab = GameObject::Prefab("Dusk", [this](GameObject& preset) {
      night = preset.AddComponent<MapEnvironment>();
      night->LightingData = data;
      preset.Child("Moon")->AddComponent<Light>();
    });
    Resources::Add(MapLighting::PresetPath(MapLightingMode::Night), Ref<Object>(prefab));
  }
  void BuildMap(GameObject& map) {
    // -1 and 0xFFFF mean no lightmap and must not widen the range in use.
    for (int index : {-1, 0xFFFF, 5, 3}) map.Child("Wall")->AddComponent<MeshRenderer>()->LightmapIndex = index;
    // This is the wall with lightmap 3. If inactive renderers were skipped, the range would begin
    // at 5 and the preset's pictures would land in the wrong places.
    map.GetTransform()->GetChild(3)->GetGameObject()->SetActive(false);
    sun = map.Child("Sun")->AddComponent<Light>();
    probe = map.Child("Probe")->AddComponent<ReflectionProbe>();
    birds = map.Child("Birds");
    snow = map.Child(MapLighting::SnowName);
    snow->AddComponent<LightingModeObject>();
  }
  void Load(std::string_view storedMode) {
    PlayerPrefs::SetString(MapLighting::StoredModeKey, std::string(storedMode));
    SceneManager::LoadScene(SceneNames[2], LoadSceneMode::Additive);
    Frame(2);
  }
  void Switch(MapLightingMode mode) {
    MapLighting::SetMode(mode);
    Frame(2);
  }
  static float Exposure() { return Draw("Composite").Values.GetFloat("_ExposureMultiplier"); }
  static LightmapData Lightmap(int index) { return At(LightmapSettings::Lightmaps(), index); }

  std::vector<LightmapData> baked{6};
  Ref<EnvironmentLightingData> data = New<EnvironmentLightingData>();
  Ref<MapEnvironment> night;
  Ref<Light> sun;
  Ref<ReflectionProbe> probe;
  Ref<GameObject> birds, snow;
};
using AmbientBaker = FxScene;

}  // namespace

TEST_F(Lighting, SavedModeChangesTheLightingAndCanBeUndone) {
  night->ExposureOffset = 0.5f;
  night->ReflectionFactor = 0.25f;
  // Sun is listed twice and Nothing matches no object of the map, so a duplicate and a miss are
  // both covered.
  night->ObjectNames = {"Sun", "Birds", "Sun", "Nothing"};
  Load("nIGHT");
  const auto presets = Object::FindObjectsOfType<MapEnvironment>();
  ASSERT_EQ(presets.size(), 1u);
  EXPECT_EQ(presets[0]->Name(), "Dusk");
  EXPECT_EQ(presets[0]->GetGameObject()->Scene().Name(), SceneNames[2]);
  for (int i = 0; i < 6; ++i) {
    // Lightmap i takes picture i - 3 of the preset. Number 4 keeps its own because the preset's
    // middle picture is null, and the directions stay as baked.
    EXPECT_EQ(Lightmap(i).Color, i == 3 || i == 5 ? data->Lightmaps[i - 3] : baked[i].Color) << i;
    EXPECT_EQ(Lightmap(i).Direction, baked[i].Direction);
  }
  // An offset of 0.5 is a factor of 2^0.5 = 1.4142. The shared profile itself must keep its 0, or
  // the change would outlive the mode.
  EXPECT_NEAR(Exposure(), 1.4142f, 1e-4f);
  EXPECT_EQ(profile->Get<GradingFxModel>().Settings().Basic.PostExposure, 0);
  EXPECT_EQ(Vector3(RenderSettings::AmbientProbe->front(), *RenderSettings::ReflectionIntensity, probe->Intensity),
            Vector3(0.5f, 0.25f, 0.25f));
  // The two masks complement each other: the map's light keeps layer 5 and the preset's light gets
  // the others, so no layer is lit by both.
  EXPECT_EQ(sun->CullingMask, 1 << 5);
  EXPECT_EQ(presets[0]->GetComponentInChildren<Light>()->CullingMask, ~(1 << 5));
  EXPECT_FALSE(birds->ActiveSelf());
  EXPECT_EQ(SpriteSetRegistry::Resolve("MapPreview"), "MapPreviewNight");

  Switch(MapLightingMode::Own);
  EXPECT_FALSE(presets[0]);
  EXPECT_EQ(Lightmap(3).Color, baked[3].Color);
  EXPECT_EQ(Exposure(), 1);
  EXPECT_EQ(driver->Profile, profile);
  EXPECT_EQ(Vector3(RenderSettings::AmbientProbe->front(), *RenderSettings::ReflectionIntensity, probe->Intensity),
            Vector3(0, 1, 1));
  EXPECT_EQ(sun->CullingMask, -1);
  EXPECT_TRUE(birds->ActiveSelf());
  EXPECT_EQ(SpriteSetRegistry::Resolve("MapPreview"), "MapPreview");
}

TEST_F(Lighting, InvalidLightmapsAreIgnoredAndACopiedProfileIsChanged) {
  // With five lightmaps left, the wall at 5 points past the end. That costs one warning and the
  // preset's lightmaps, while ambient light and exposure are still applied.
  baked.pop_back();
  LightmapSettings::SetLightmaps(baked);
  // This profile is already a copy, so it is changed in place and the driver keeps it. An offset
  // of -1 halves the exposure.
  const Ref<PostFxProfile> own = driver->Profile = Object::Instantiate(profile);
  night->ExposureOffset = -1;
  Load("Night");
  EXPECT_EQ(Warnings(), 1);
  EXPECT_EQ(Lightmap(3).Color, baked[3].Color);
  EXPECT_EQ(RenderSettings::AmbientProbe->front(), 0.5f);
  EXPECT_FLOAT_EQ(Exposure(), 0.5f);
  EXPECT_EQ(driver->Profile, own);
  Switch(MapLightingMode::Own);
  EXPECT_EQ(Exposure(), 1);
}

TEST_F(Lighting, HeightFogReplacesTheFogOfSceneAndCamera) {
  Ref<Behaviour> hook = view->AddComponent<AppearanceCameraHook>();
  // At 90 degrees half the height of the far plane equals its distance of 9. The rays expected
  // below are its corners, with 16 as half the width.
  camera->FieldOfView = 90;
  camera->FarClipPlane = 9;
  const Ref<ScreenGrade> grade = view->AddComponent<ScreenGrade>();
  Load("Winter");
  EXPECT_FALSE(*RenderSettings::Fog || hook->Enabled());
  EXPECT_TRUE(snow->ActiveSelf());
  EXPECT_EQ(camera->DepthTextures(), DepthTexture::Depth);
  // The fixture registers no preset for Winter, yet there is an environment to change. Its cap of
  // 1.5 is lowered to 0.99 for the fog pass and for the grade alike.
  Object::FindObjectOfType<MapEnvironment>()->Fog.FogCap = 1.5f;
  Frame();
  const PropertyValues values = Draw("HeightFog").Values;
  EXPECT_EQ(values.GetFloat("_FogCap"), 0.99f);
  EXPECT_EQ(Vector3(grade->Fog.Start, grade->Fog.Density, grade->Fog.HighestOpacity), Vector3(10, 0.002f, 0.99f));
  EXPECT_THAT(values.GetVector("_FogSettings"), IsAbout(8, 0.002f, 0, 0.97f));
  EXPECT_THAT(values.GetMatrix("_FrustumRays").GetRow(1), IsAbout(16, -9, 9));
  EXPECT_THAT(values.GetMatrix("_FrustumRays").GetRow(2), IsAbout(-16, 9, 9));

  Switch(MapLightingMode::Night);
  EXPECT_TRUE(*RenderSettings::Fog && hook->Enabled());
  EXPECT_FALSE(snow->ActiveSelf());
  EXPECT_EQ(Story("HeightFog"), "");
  EXPECT_EQ(grade->Fog.Density, 0);
}

TEST_F(Lighting, MapSelectsTheLightingOnlyIfThePlayerHasNot) {
  night->AmbientAudio = std::make_shared<AmbientAudioProfile>();
  night->AmbientAudio->LoopClip = New<AudioClip>();
  Load("");
  MapLighting::ApplyStoredMode("Night");
  const Ref<MapEnvironment> first = Object::FindObjectOfType<MapEnvironment>();
  EXPECT_EQ(AmbientAudioProfiles::Current(), night->AmbientAudio);
  // The same mode in other letters: the environment is kept and not built anew, so first stays
  // alive.
  MapLighting::ApplyStoredMode("night");
  EXPECT_TRUE(first);
  // A stored text that names no mode still keeps the map's Winter from being applied, and Night
  // stays.
  PlayerPrefs::SetString(MapLighting::StoredModeKey, "no such mode");
  MapLighting::ApplyStoredMode("Winter");
  EXPECT_EQ(MapLighting::CurrentMode(), MapLightingMode::Night);
  Switch(MapLightingMode::Own);
  EXPECT_EQ(AmbientAudioProfiles::Current(), nullptr);
}

TEST_F(AmbientBaker, UniformSkyHasNoDirectionAtAnyMipLevel) {
  QualitySettings::ActiveColorSpace = 0;
  Ref<Cubemap> sky = New<Cubemap>(4, TextureFormat::RGBAHalf);
  for (int mip : {0, 2}) {
    for (int face = 0; face < 6; ++face) sky->SetPixels(std::vector(16, Color(1, 0.5f, 0, 0.125f)), face, mip);
    const AmbientProbeValues probe = CubemapAmbientBaker::ComputeAmbientProbe(*sky, mip);
    for (int i = 0; i < 27; ++i)
      EXPECT_NEAR(probe[i], i == 0 ? 16 / 17.0f : i == 9 ? 8 / 17.0f : 0, 1e-5f) << mip << " " << i;
  }
  // Colours are now converted to linear light before they are summed, so a green of 0.5 counts as
  // 0.214.
  QualitySettings::ActiveColorSpace = 1;
  // Leaves light in face 0 alone, the one towards +x.
  for (int face = 1; face < 6; ++face) sky->SetPixels(std::vector(1, Color::Clear), face, 2);
  const AmbientProbeValues probe = CubemapAmbientBaker::ComputeAmbientProbe(*sky, 2);
  EXPECT_NEAR(probe[3], 2 * probe[0], 1e-5f);  // the light from +x is stronger on surfaces that face +x
  EXPECT_NEAR(probe[9] / probe[0], 0.214f, 1e-3f);
}
