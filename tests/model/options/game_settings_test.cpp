/*
 * Checks how the graphics settings are chosen at the start of the game and what is kept for the
 * next start. A start reads the stored preferences, the device name and the display data, fills
 * GameSettings and sets quality and window. A typical test prepares preferences or the fake
 * screen, calls Start, and compares the settings, the stored keys and the resolution calls.
 * Preferences outlast a start, so a second Start in the same test shows what was saved.
 */
#include "menus/settings/content_world.h"
#include "menus/settings/graphics_presets.h"
#include "menus/settings/resolution_confirm.h"
#include "model/options/graphics_flags.h"
#include "platform/graphics/shader.h"
#include "services/scene/scene_flag.h"

using namespace game;
using namespace test;
using testing::ElementsAre;

namespace {

using Keys = SettingsKeys;
using Size = std::pair<int, int>;

class StartUp : public ContentTest {
 protected:
  GameSettings& Start() {
    // The old object must go first, so that the new one begins like a fresh start of the game and
    // takes its values from the preferences.
    if (object) Object::DestroyImmediate(object);
    object = GameObject::Create("Graphics", &GraphicsSettingsBootstrap::Build);
    Run(0.05f);
    return GameSettings::Existing();
  }
  static Size Window() { return {Screen::Width(), Screen::Height()}; }
  static std::vector<Size> SizesOf(const std::vector<Resolution>& list) {
    std::vector<Size> sizes;
    for (const Resolution& size : list) sizes.emplace_back(size.Width, size.Height);
    return sizes;
  }
  Ref<GameObject> object;
};

TEST_F(StartUp, TheFirstStartUsesAWindowUntilThePlayerConfirms) {
  Start();
  for (auto [key, value] : {std::pair(Keys::SettingsVersionKey, 333),
                            {Keys::QualityLevelKey, 4},
                            {Keys::DetailLevelKey, 3},
                            {Keys::ShadowQualityKey, 3},
                            {Keys::ParticleQualityKey, 4},
                            {Keys::EffectLimitLevelKey, 2}}) {
    EXPECT_EQ(PlayerPrefs::GetInt(key), value) << key;
  }
  EXPECT_EQ(QualitySettings::GetQualityLevel(), 4);
  EXPECT_THAT(ResolutionCalls(), ElementsAre(ResolutionCall{1280, 720, FullScreenMode::Windowed, 0}));

  // A pending windowed mode is stored first, to show that confirming discards it: the screen
  // becomes full and the key is gone.
  PlayerPrefs::SetInt(Keys::PendingWindowedKey, 1);
  ResolutionConfirm::Apply();
  Frame();
  ResolutionConfirm::Apply();
  EXPECT_EQ(ResolutionCalls().size(), 2u);
  EXPECT_EQ(Window(), Size(1920, 1080));
  EXPECT_TRUE(Screen::FullScreen());
  EXPECT_FALSE(PlayerPrefs::HasKey(Keys::PendingWindowedKey));

  Start();
  EXPECT_FALSE(Object::FindObjectOfType<ResolutionConfirm>(true));
  EXPECT_EQ(ResolutionCalls().back(), (ResolutionCall{1920, 1080, FullScreenMode::FullScreenWindow, 0}));
}

TEST_F(StartUp, TheFirstWindowIsLargerOnAScaledDisplay) {
  ScreenData().Resolutions = {{1280, 720}, {1920, 1080}, {2560, 1440}, {3840, 2160}};
  ScreenData().Displays = {{"Fine", 3840, 2160}};
  Start();
  EXPECT_EQ(Window(), Size(2560, 1440));
  ScreenData().Scale = 2;
  Start();
  EXPECT_EQ(Window(), Size(3840, 2160));
}

TEST_F(StartUp, BlockedDisplayChangesAreAppliedLater) {
  Start();
  const auto confirm = Object::FindObjectOfType<ResolutionConfirm>(true);
  // While the flag is false, Apply changes nothing yet and the object stays alive; the change is
  // made once the flag is true again.
  SceneFlag::Instance()->Value = false;
  ResolutionConfirm::Apply();
  Run(0.05f);
  ASSERT_TRUE(confirm);
  ResolutionCalls().clear();
  SceneFlag::Instance()->Value = true;
  Run(0.05f);
  EXPECT_THAT(ResolutionCalls(), ElementsAre(ResolutionCall{1920, 1080, FullScreenMode::FullScreenWindow, 0}));
  EXPECT_FALSE(confirm);
}

TEST_F(StartUp, QualityAndResolutionDependOnTheDevice) {
  struct Case {
    const char* Device;
    int Level, Width;
  };
  // The second name is recognised despite its capitals, outer spaces and "(R)"; an unknown name
  // gets level 4.
  for (Case c : {Case{"Unheard of", 4, 1920}, {" VirGL(R) ", 1, 1920}, {"llvmpipe", 0, 1024}}) {
    PlayerPrefs::DeleteAll();
    SystemInfo::GraphicsDeviceName = c.Device;
    const GameSettings& settings = Start();
    EXPECT_EQ(settings.QualityLevelIndex, c.Level) << c.Device;
    EXPECT_EQ(settings.Resolution.Width, c.Width) << c.Device;
    EXPECT_EQ(settings.SimpleLighting, c.Level == 0 ? 1 : 0) << c.Device;
  }
  EXPECT_EQ(Window(), Size(1024, 768)) << "the first window is never larger than the resolution";
  EXPECT_THAT(WrittenLines(), ElementsAre(testing::HasSubstr("unheard of"), testing::HasSubstr("Lowest")));

  auto profile = object->GetComponent<GraphicsDeviceProfile>();
  // MaxLevel caps the detection: the same device gave level 1 above but is held at 0 here. The
  // level name is also found in capitals.
  profile->MaxLevel = QualityLevel::FromName("LOWEST");
  SystemInfo::GraphicsDeviceName = "virgl";
  profile->Detect();
  EXPECT_EQ(profile->DetectedLevel().Value, 0);
}

TEST_F(StartUp, SavedValuesAreUsedUntilTheVersionChanges) {
  Start().Set(&GameSettings::ShadowQuality, 1);
  GameSettings::Existing().Set(&GameSettings::VSyncCount, 0);
  GameSettings::SetTargetFrameRate(30);
  for (std::string_view key : GraphicsFlagsKeys) PlayerPrefs::SetInt(key, 1);
  // Changes the running value alone, so that the 30 expected below must come from the saved
  // setting.
  Application::SetTargetFrameRate(99);
  EXPECT_EQ(Start().ShadowQuality, 1);
  EXPECT_EQ(GameSettings::Existing().Preset.ShadowQuality, 3);
  EXPECT_EQ(Application::TargetFrameRate(), 30);

  // An older version gives up the saved shadow quality for the 3 of the preset, but keeps
  // VSyncCount. Of the flag keys, entry 6 is deleted and entry 7 survives.
  PlayerPrefs::SetInt(Keys::SettingsVersionKey, 332);
  EXPECT_EQ(Start().ShadowQuality, 3);
  EXPECT_EQ(GameSettings::Existing().VSyncCount, 0);
  EXPECT_FALSE(PlayerPrefs::HasKey(GraphicsFlagsKeys[6]));
  EXPECT_TRUE(PlayerPrefs::HasKey(GraphicsFlagsKeys[7]));

  PlayerPrefs::DeleteKey(Keys::QualityLevelMarkerKey);
  EXPECT_EQ(Start().QualityLevelIndex, 1);
  EXPECT_EQ(PlayerPrefs::GetInt(Keys::QualityLevelKey), 4);

  // A stored level of -1 or 6 gives way to the detected quality.
  for (int damaged : {-1, 6}) {
    PlayerPrefs::SetInt(Keys::QualityLevelKey, damaged);
    const GameSettings& settings = Start();
    EXPECT_EQ(settings.QualityLevelIndex, settings.DetectedQuality.Value);
  }
}

TEST_F(StartUp, ASavedResolutionIsReplacedByTheNearestAvailableOne) {
  PlayerPrefs::SetInt(Keys::ResolutionConfirmedKey, 1);
  PlayerPrefs::SetInt(Keys::ResolutionWidthKey, 1366);
  PlayerPrefs::SetInt(Keys::ResolutionHeightKey, 768);
  // The 0 asks for full screen at the next start and is used up by it, so the start after that
  // goes by the screen, which is windowed by then.
  PlayerPrefs::SetInt(Keys::PendingWindowedKey, 0);
  Start();
  EXPECT_EQ(Window(), Size(1280, 720));
  EXPECT_EQ(PlayerPrefs::GetInt(Keys::ResolutionWidthKey), 1280);
  EXPECT_TRUE(Screen::FullScreen());
  Screen::SetFullScreen(false);
  EXPECT_TRUE(Start().Windowed) << "the pending mode counts once";
}

TEST_F(StartUp, AResizedWindowKeepsItsSize) {
  PlayerPrefs::SetInt(Keys::ResolutionConfirmedKey, 1);
  Start();
  Screen::SetResolution(1111, 777, false);
  GameSettings::Existing().KeepWindowMode();
  // Moves the screen away from the kept size, so that the next start has to restore 1111x777 from
  // what KeepWindowMode stored.
  Screen::SetResolution(1920, 1080, true);
  Start();
  EXPECT_EQ(Window(), Size(1111, 777));
  EXPECT_THAT(SizesOf(GameSettings::Existing().AvailableResolutions), testing::Contains(Window()));
  EXPECT_EQ(SizesOf({GameSettings::Existing().Resolution})[0], Window()) << "the settings name it";
  Screen::SetMaximized(true);
  // Stands for the width of the maximised window. It must not be stored, or the window would lose
  // its own size of 1111x777.
  ScreenData().Width = 1900;
  GameSettings::Existing().KeepWindowMode();
  Start();
  EXPECT_TRUE(Screen::IsMaximized());
  EXPECT_EQ(Window(), Size(1111, 777)) << "as it is once restored";
}

TEST_F(StartUp, AMaximisedWindowIsMaximisedAgain) {
  PlayerPrefs::SetInt(Keys::ResolutionConfirmedKey, 1);
  Start();
  Screen::SetResolution(1280, 720, false);
  Screen::SetMaximized(true);
  GameSettings::Existing().KeepWindowMode();
  Screen::SetMaximized(false);
  Start();
  EXPECT_TRUE(Screen::IsMaximized());
}

TEST_F(StartUp, ResolutionsAreUniqueAndIncludeTheDisplays) {
  // 800x600 is dropped, the two entries of 1280x720 become one with the rate of the first, 50, and
  // the display adds 1280x1024. If nothing is left, as with 800x600 alone, the list holds 1024x696
  // instead of being empty.
  ScreenData().Resolutions = {{800, 600}, {1280, 720, 50}, {1280, 720, 60}, {1920, 1080}};
  ScreenData().Displays = {{"Odd", 1280, 1024}};
  EXPECT_THAT(SizesOf(Start().AvailableResolutions), ElementsAre(Size(1280, 720), Size(1280, 1024), Size(1920, 1080)));
  EXPECT_EQ(GameSettings::Existing().AvailableResolutions[0].RefreshNumerator, 50u);
  ScreenData().Resolutions = {{800, 600}};
  ScreenData().Displays = {{"Small", 800, 600}};
  EXPECT_THAT(SizesOf(Start().AvailableResolutions), ElementsAre(Size(1024, 696)));
}

TEST_F(StartUp, SwitchesAreStoredInverted) {
  GameSettings settings;
  settings.Set(&GameSettings::DetailShadows, false);
  settings.EnableDecorationExtraWithPreset(false);
  // The default -1 tells a missing key from a stored 0. DetailShadows is false and stored as 1,
  // DecorationExtra is true and stored as 0.
  EXPECT_EQ(PlayerPrefs::GetInt(Keys::DetailShadowsKey, -1), 1);
  EXPECT_EQ(PlayerPrefs::GetInt(Keys::DecorationExtraKey, -1), 0);
  EXPECT_TRUE(settings.DecorationExtra);
  EXPECT_FALSE(settings.Preset.DecorationExtra);
}

TEST_F(StartUp, QualityLevelsMustMatchTheEngines) {
  EXPECT_THROW(QualityLevel::FromName("Ultra"), ArgumentError);
  // A shorter list passes as long as its names stand at the right indices; with "Medium" inserted,
  // Low is no longer at 1.
  QualitySettings::SetNames({"Lowest", "Low"});
  EXPECT_NO_THROW(QualityLevel::ValidateEngineNames());
  QualitySettings::SetNames({"Lowest", "Medium", "Low"});
  EXPECT_THAT(QualityLevel::ValidateEngineNames, testing::ThrowsMessage<Error>(testing::HasSubstr("Low at 1")));
}

}  // namespace
