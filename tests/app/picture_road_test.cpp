/*
 * Runs a battle under the stored lighting "Night" and reads from the log of draws which effects
 * took part and with which values. It then switches to other modes during the battle, and at last
 * lets the battle end and checks that no lighting, sky or temporary texture is left in the menu.
 */
#include <gmock/gmock.h>

#include "app/autopilot/self_drive.h"
#include "app/game_run.h"
#include "model/options/game_settings.h"
#include "platform/graphics/screen_grade.h"
#include "platform/graphics/testing.h"
#include "platform/machine/preferences.h"
#include "platform/machine/quality.h"
#include "practice/practice_rules.h"
#include "render/lighting/lighting_preset.h"
#include "render/lighting/map_lighting.h"
#include "render/postfx/post_fx_quality.h"

using namespace game;

namespace {

// Returns the first draw with this shader, or null if the log has none. The pointer goes into the
// log itself, so it should be used before the game draws again.
const DrawRecord* DrawnWith(std::string_view effect) {
  auto found = std::ranges::find(DrawLog::Records(), FxShader(effect), &DrawRecord::Shader);
  return found == DrawLog::Records().end() ? nullptr : &*found;
}

}  // namespace

TEST(PictureRoad, NightEffectsEndWithTheBattle) {
  test::PracticeMachine machine;
  test::GameRun run(machine);
  // The mode has to be stored before the battle is entered, since the lighting of the map is set
  // up from it.
  PlayerPrefs::SetString(MapLighting::StoredModeKey, "Night");
  ASSERT_TRUE(run.Until(&test::GameRun::IsConnected));
  QualitySettings::SetQualityLevel(GameSettings::Existing().QualityLevelIndex = 4);
  SelfDrive::PressesPlay() = true;
  ASSERT_TRUE(run.Until([] { return DrawnWith("HeightFog") && *RenderSettings::Skybox; }));

  EXPECT_EQ((*RenderSettings::Skybox)->Name(), "Skies/Clear");
  EXPECT_EQ(Object::FindObjectsOfType<MapEnvironment>().size(), 1u);
  EXPECT_EQ(GameObject::Find(MapLighting::SunName)->GetComponent<Light>()->CullingMask,
            MapEnvironment::EnvironmentLightMask);
  EXPECT_FALSE(GameObject::Find(MapLighting::SnowName));
  EXPECT_TRUE(DrawnWith("Occlusion") && DrawnWith("TemporalAa") && DrawnWith("Glow"));
  // Both pointers go into the same log, so the greater one belongs to the later draw: the shafts
  // are drawn after the composite.
  EXPECT_GT(DrawnWith("LightShafts"), DrawnWith("Composite"));
  EXPECT_NE(Vector2(DrawnWith("LightShafts")->Values.GetVector("_Light")), Vector2(0.5f, 0.5f))
      << "the shafts start at the moon, not at the centre";
  EXPECT_EQ(*Shader::GlobalMaximumLod, 500);
  // An exposure of -0.5 stops gives a factor of 2 to the power of -0.5, which is 0.7071.
  EXPECT_NEAR(DrawnWith("Composite")->Values.GetFloat("_ExposureMultiplier"), 0.7071f, 1e-4f);
  EXPECT_EQ(Camera::Main()->GetComponent<ScreenGrade>()->Exposure, -0.5f);
  EXPECT_EQ(Camera::Main()->GetComponent<PostFxQualityApplier>()->AppliedSaturation,
            GameSettings::Existing().GlobalShaderFloat);

  run.Run(2);
  // Effects that use earlier frames keep some textures open, so the number need not be 0 here. It
  // must stay the same, because one texture lost per frame would add up over the next five
  // seconds.
  const int histories = OpenTemporaries();
  run.Run(5);
  EXPECT_EQ(OpenTemporaries(), histories);

  MapLighting::SetMode(MapLightingMode::Own);
  run.Run(0.1f);
  EXPECT_FALSE(DrawnWith("HeightFog"));
  EXPECT_EQ(DrawnWith("Composite")->Values.GetFloat("_ExposureMultiplier"), 1);

  MapLighting::SetMode(MapLightingMode::Winter);
  EXPECT_TRUE(GameObject::Find(MapLighting::SnowName));
  // Must be off before the battle ends, or the self drive would press the play button again in the
  // menu.
  SelfDrive::PressesPlay() = false;
  machine.Now += PracticeRules().Length + 20;
  ASSERT_TRUE(run.Until([] { return SceneManager::GetSceneByName(SceneNames[2]).IsLoaded(); }));
  run.Run(0.1f);
  EXPECT_EQ(OpenTemporaries(), 0);
  EXPECT_FALSE(*RenderSettings::Skybox);
  EXPECT_EQ(Object::FindObjectOfType<MapEnvironment>()->GetGameObject()->Scene().Name(), SceneNames[2]);
}
