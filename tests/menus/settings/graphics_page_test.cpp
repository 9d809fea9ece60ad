/*
 * Checks how choices on the graphics page travel from a dropdown or toggle to the settings, the
 * engine and the preferences. Quality, window and detail choices wait for Footer/Apply and can be
 * dropped, while saturation, the frame rate limit and the toggles take effect at once. Several
 * tests reopen the page to see whether a value was really kept or only shown. Settings that the
 * page should find when it opens are changed before Open or Reopen.
 */
#include "menus/settings/graphics_page.h"

#include "devtools/performance/frame_rate_meter.h"
#include "menus/settings/graphics_option_state.h"
#include "menus/settings/settings_pages.h"
#include "menus/settings/settings_views.h"
#include "model/options/graphics_flags.h"
#include "platform/graphics/shader.h"

using namespace game;
using namespace test;
using testing::ElementsAre;

namespace {

using GraphicsPage = SettingsPages;

TEST_F(GraphicsPage, PageShowsAppliedGraphicsWithoutFooterButtons) {
  Open(&BuildGraphicsPage);
  for (auto [row, text] : {std::pair("Quality", "Higher"),
                           {"DisplayMode", "Full screen"},
                           {"Resolution", "1920 x 1080"},
                           {"GlobalShaderFloat", "Medium"},
                           {"ShadowQuality", "High"},
                           {"FrameRate", "No limit"}}) {
    EXPECT_EQ(Shown(row), text);
  }
  // ShownTexts skips labels that are hidden, disabled or fully transparent, so an empty list means
  // that no footer button is offered although the footer object exists.
  EXPECT_THAT(ShownTexts(Find("Footer")), testing::IsEmpty());
  EXPECT_FALSE(Find("ShadowQuality/Value")->GetComponent<Button>()->IsInteractable());
  EXPECT_EQ(*QualitySettings::ShadowCascades, 2);
  EXPECT_EQ(Settings().DetailParamC, 0.65f);
  // Hiding the page has to take the entities of its options along, or a reopened page could meet
  // those of the previous opening.
  page->SetActive(false);
  EXPECT_TRUE(IEngine::Select<NodeWith<OptionLabel>>().empty());
}

TEST_F(GraphicsPage, QualityLevelAppliesItsValues) {
  struct Case {
    int Level, Shadows, TextureLimit, ShadowQuality, Particles, Lighting;
    float ShadowDistance, DetailDistance;
  };
  Open(&BuildGraphicsPage);
  // The level is also the index in the dropdown. Level 3, for example, expects shadows of kind 2,
  // a shadow distance of 100 and a detail distance of 80.
  for (Case c : {Case{0, 0, 1, 0, 0, 1, 0, 0},
                 {1, 0, 1, 0, 1, 0, 0, 0},
                 {2, 2, 0, 1, 2, 0, 70, 0},
                 {3, 2, 0, 2, 3, 0, 100, 80},
                 {5, 2, 0, 4, 5, 0, 500, 200}}) {
    SCOPED_TRACE(c.Level);
    Choose("Quality", c.Level);
    EXPECT_EQ(Shows("Footer/AboveDetected"), c.Level == 5);
    ClickOn("Footer/Apply");
    EXPECT_FALSE(Shows("Footer/Apply"));
    // The first pass checks the values right after Apply, the second that opening the page again
    // does not change them.
    for (bool isReopened : {false, true}) {
      if (isReopened) Reopen();
      EXPECT_EQ(QualitySettings::GetQualityLevel(), c.Level);
      EXPECT_EQ(*QualitySettings::Shadows, c.Shadows);
      EXPECT_EQ(*QualitySettings::ShadowDistance, c.ShadowDistance);
      EXPECT_EQ(*QualitySettings::MasterTextureLimit, c.TextureLimit);
      EXPECT_EQ(Settings().DetailDistance, c.DetailDistance);
      EXPECT_EQ(Settings().ParticleQuality, c.Particles);
      EXPECT_EQ(Settings().SimpleLighting, c.Lighting);
      EXPECT_EQ(Settings().ShadowQuality, c.ShadowQuality);
      EXPECT_EQ(PlayerPrefs::GetInt(SettingsKeys::ShadowQualityKey), 3) << "the player's own value stays saved";
    }
  }
  // This relies on the table ending with level 5, the one case that is above the detected level.
  EXPECT_TRUE(Shows("Footer/AboveDetectedActive"));
}

TEST_F(GraphicsPage, ResetSelectsAdvisedLevelThatTakesEffectWhenApplied) {
  Open(&BuildGraphicsPage);
  Choose("Quality", 0);
  ClickOn("Footer/Apply");
  // These texts belong to the applied level 0 and are compared again after the reset has been
  // abandoned.
  const std::string shadows = Shown("ShadowQuality"), filtering = Shown("AnisotropicFiltering");
  ClickOn("Footer/Reset");
  EXPECT_EQ(std::tuple(Settings().ParticleQuality, Settings().EffectLimitLevel), std::tuple(0, 0));
  // Reset alone only selects, so reopening without Apply drops the selection and level 0 stays in
  // force.
  Reopen();
  EXPECT_EQ(Shown("ShadowQuality") + Shown("AnisotropicFiltering"), shadows + filtering);
  EXPECT_EQ(std::tuple(*QualitySettings::Shadows, *QualitySettings::MasterTextureLimit), std::tuple(0, 1));
  EXPECT_EQ(Settings().ParticleQuality, 0);

  ClickOn("Footer/Reset");
  ClickOn("Footer/Apply");
  EXPECT_FALSE(Shows("Footer/Reset"));
  // No case of the level table above has a detail distance of 100, so this value must come from
  // the advised level.
  EXPECT_EQ(Settings().DetailDistance, 100);
}

TEST_F(GraphicsPage, WindowChangesWhenPlayerClicksApply) {
  Open(&BuildGraphicsPage);
  Choose("Resolution", 1);
  ClickOn("Footer/Cancel");
  EXPECT_EQ(Shown("Resolution"), "1920 x 1080");
  Choose("Resolution", 1);
  // Both choices are left pending, so one Apply has to change size and mode together. Until then
  // the screen keeps its width of 1920.
  Choose("DisplayMode", 1);
  EXPECT_FALSE(Shows("Footer/QualityChanged"));
  EXPECT_EQ(Screen::Width(), 1920);
  ClickOn("Footer/Apply");
  EXPECT_EQ(ResolutionCalls().back(), (ResolutionCall{1280, 720, FullScreenMode::Windowed, 0}));
  EXPECT_EQ(Count("MajorSettingChangedEvent"), 0);
  Reopen();
  EXPECT_EQ(Shown("Resolution"), "1280 x 720");
  EXPECT_TRUE(Settings().Windowed);

  // Full screen moves the resolution along while the choice is still pending, and Cancel has to
  // take back both.
  Choose("DisplayMode", 0);
  EXPECT_EQ(Shown("Resolution"), "1920 x 1080") << "another resolution than the desktop's would be blurred";
  ClickOn("Footer/Cancel");
  EXPECT_EQ(Shown("Resolution"), "1280 x 720");

  Resize(1500, 900);  // the player drags the window to a new size
  // Applying a quality level must leave the window alone: the dragged 1500 x 900 must not fall
  // back to the chosen 1280 x 720.
  Choose("Quality", 1);
  ClickOn("Footer/Apply");
  EXPECT_EQ(std::pair(Screen::Width(), Screen::Height()), std::pair(1500, 900));
  Choose("Resolution", 2);
  ClickOn("Footer/Apply");
  EXPECT_EQ(Screen::Width(), 1920);

  // The mode changes outside the page here, so the row has to follow the screen without a choice
  // by the player.
  Screen::SetFullScreen(true);
  Run(0.05f);
  EXPECT_EQ(Shown("DisplayMode"), "Full screen");
}

TEST_F(GraphicsPage, SaturationChangesAtOnceAndCanBeReset) {
  Open(&BuildGraphicsPage);
  // No Apply is needed, which is why Reset is the only text in the footer.
  Choose("GlobalShaderFloat", 2);
  EXPECT_EQ(Shader::GetGlobalFloat(GameSettings::GlobalShaderFloatProperty), 1);
  EXPECT_THAT(ShownTexts(Find("Footer")), ElementsAre("Reset"));
  ClickOn("Footer/Reset");
  EXPECT_EQ(Settings().GlobalShaderFloat, 0.6f);
}

TEST_F(GraphicsPage, CustomGraphicsRestoreChoicesOfPlayer) {
  Open(&BuildGraphicsPage);
  // Without custom graphics the click has no effect. The same click counts once Custom is on.
  ClickOn("Glow/Value");
  EXPECT_FALSE(Settings().CustomEffect2);
  ClickOn("Custom/Value");
  ClickOn("Glow/Value");
  ClickOn("ShowFrameRate/Value");
  EXPECT_TRUE(Settings().CustomEffect2);
  EXPECT_EQ(PlayerPrefs::GetInt(GraphicsFlagsKeys[7]), 1);
  EXPECT_FALSE(PlayerPrefs::HasKey(GraphicsFlagsKeys[6]));
  // The limit is locked until a VSyncCount of 0 has been applied further down.
  EXPECT_FALSE(Find("FrameRate/Value")->GetComponent<Button>()->Interactable());

  Choose("VSyncCount", 0);
  Choose("DetailLevel", 4);
  ClickOn("Footer/Apply");
  EXPECT_EQ(Settings().DetailDistance, 200);
  EXPECT_TRUE(Find("FrameRate/Value")->GetComponent<Button>()->Interactable());
  Choose("FrameRate", 2);
  EXPECT_EQ(Application::TargetFrameRate(), 60);

  // 45 is 15 away from both 30 and 60, and the earlier option wins. The shadow quality of 9 is out
  // of range and comes back as 4 when the page reopens.
  GameSettings::SetTargetFrameRate(45);
  Settings().Set(&GameSettings::ShadowQuality, 9);
  Reopen();
  EXPECT_EQ(Shown("FrameRate"), "30") << "the first of two that are equally near";
  EXPECT_EQ(Settings().ShadowQuality, 4);
  ClickOn("FrameRate/NoLimit");
  EXPECT_EQ(Application::TargetFrameRate(), -1);

  // Switching Custom off brings back the values of the level, and switching it on again restores
  // the player's 4.
  ClickOn("Custom/Value");
  EXPECT_EQ(Shown("DetailLevel"), "High");
  EXPECT_EQ(Settings().ShadowQuality, 3);
  const std::string ofLevel = Shown("ShadowQuality");
  ClickOn("Custom/Value");
  EXPECT_EQ(Settings().ShadowQuality, 4) << "the player's own value returns";
  EXPECT_NE(Shown("ShadowQuality"), ofLevel);
}

TEST_F(GraphicsPage, MenuAppliesGraphicsBeforePageOpens) {
  PlayerPrefs::SetInt(GraphicsFlagsKeys[0], 1);
  Settings().Set(&GameSettings::DetailLevel, 2);
  // The settings entity must exist before the menu is added to the lobby again, because that
  // arrival is what applies the graphics here. No page is opened.
  Install("CreateSettingsEntity");
  Lobby->RemoveComponentOf<ScreenStateManager>();
  Lobby->AddComponent(Menu);
  EXPECT_TRUE(Settings().CustomGraphics);
  EXPECT_EQ(Shader::GetGlobalFloat(GameSettings::GlobalShaderFloatProperty), 0.6f);
  EXPECT_EQ(Settings().DetailDistance, 80);
  EXPECT_TRUE(Settings().DecorationObjects);
}

TEST_F(GraphicsPage, HighestLevelIsOfferedOnlyIfConfigured) {
  Settings().ConfiguredFlag = false;
  Open(&BuildGraphicsPage);
  EXPECT_EQ(Dropdown("Quality")->Model->Options().size(), 5u);
  // Index 5 is the sixth level. With the flag still off it is listed only because it is in use.
  Settings().SetQualityLevelIndex(5);
  Reopen();
  EXPECT_EQ(Dropdown("Quality")->Model->Options().size(), 6u) << "the level in use needs a name";
}

TEST_F(GraphicsPage, FrameRateIsShownAtStartUntilSwitchedOff) {
  PlayerPrefs::SetInt(GraphicsFlagsKeys[7], 1);
  Open(&BuildGraphicsPage);
  // The count is checked before the click, so the sequence is on at the start, off after one click
  // and on again after the second.
  for (std::size_t meters : {1, 0, 1}) {
    EXPECT_EQ(Object::FindObjectsOfType<FrameRateMeter>().size(), meters);
    ClickOn("ShowFrameRate/Value");
  }
}

}  // namespace
