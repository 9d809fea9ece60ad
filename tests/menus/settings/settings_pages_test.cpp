/*
 * Drives the graphics, game and language pages and a pair of counters, and compares what a player
 * sees with settings, preferences and engine state. The fixture installs the systems it needs by
 * name. A page test then calls Open, acts through Choose or ClickOn, and reads the outcome through
 * Shown, The or Settings. Quality, window and detail choices wait for Footer/Apply, while toggles,
 * saturation and the frame rate limit take effect at once. State that should count from the start
 * is written before Open.
 */
#include "battle/camera/modes/spectator_camera.h"
#include "battle/camera/shake/shake_triggers.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/turret/turret.h"
#include "devtools/performance/frame_rate_meter.h"
#include "menus/settings/content_world.h"
#include "menus/settings/counter_pair.h"
#include "menus/settings/game_page.h"
#include "menus/settings/graphics_option_state.h"
#include "menus/settings/graphics_page.h"
#include "menus/settings/language_page.h"
#include "menus/settings/option_preferences.h"
#include "menus/settings/settings_views.h"
#include "model/options/graphics_flags.h"
#include "model/user/current_user.h"
#include "platform/graphics/shader.h"
#include "services/application/language_setting.h"
#include "ui/cards/card_strip.h"
#include "ui/dropdowns/entity_dropdown.h"
#include "ui/numbers/animated_counter_text.h"

using namespace game;
using namespace test;
using testing::ElementsAre;

namespace {

class SettingsPages : public ContentTest {
 protected:
  // The names are installed in the order given, and one that matches neither a list nor an entry
  // throws KeyNotFoundError. The confirmed flag is saved before the graphics object is built, so
  // it is already there for anything that this starts.
  SettingsPages()
      : ContentTest({"RegisterOptionTemplate",  "RegisterCardTemplate",    "EntityDropdownSystem",
                     "OptionPathsSystem",       "GraphicsQualitySystem",   "GraphicsFlagsStoreSystem",
                     "SettingsScreenSystem",    "ResolutionOptionsSystem", "FrameRateLimitSystem",
                     "LanguageSelectionSystem", "OptionBindingSystem",     "ToggleOptionViewSystem",
                     "ToggleOptionSystemA",     "ToggleOptionSystemB",     "ToggleOptionSystemC",
                     "ToggleGroupSystem",       "ToggleSliderSystem",      "BattleOptionsSystem",
                     "DerivedSettingsSystem",   "CounterPairSystem",       "FrameRateOptionSystem"}) {
    PlayerPrefs::SetInt(SettingsKeys::ResolutionConfirmedKey, 1);
    GameObject::Create("Graphics", &GraphicsSettingsBootstrap::Build);
    Run(0.05f);
  }

  void Open(void (*build)(GameObject&)) {
    Install("CreateSettingsEntity");
    // The builder returns nothing, while Make stores and returns a result, so the comma expression
    // supplies the page object.
    page = Make([&](GameObject& object) { return build(object), Ref<GameObject>(&object); });
  }
  // Hides and shows the same page object instead of building a second one, as when a player leaves
  // the page and comes back. Choices that were not applied are lost on the way.
  void Reopen() {
    page->SetActive(false);
    page->SetActive(true);
    Run(0.05f);
  }
  // The dropdown sits on the Value child of its row. Find throws if the row does not exist, so a
  // misspelt name fails at once.
  Ref<EntityDropdown> Dropdown(const std::string& row) { return Find(row + "/Value")->GetComponent<EntityDropdown>(); }
  std::string Shown(const std::string& row) { return Dropdown(row)->Label->Content(); }
  void Choose(const std::string& row, int index) {
    // Sends the selection straight to the dropdown's entity without opening the list. The index
    // counts from zero, so 1 in the resolution row picks 1280 x 720.
    Engine().ScheduleEvent(SelectOptionEvent(index), *Dropdown(row)->GetComponent<EntityBehaviour>()->Entity);
    Run(0.05f);
  }
  bool IsOn(const std::string& row) { return Find(row + "/Value")->GetComponent<Toggle>()->IsOn(); }
  template <class T>
  static T& The() {
    // Takes the first entity that carries the component, so there must be one. The result refers
    // to the live component, and a test that replaces the component has to call this again.
    return *IEngine::NodesOfType<NodeWith<T>>()[0].Its;
  }
  static GameSettings& Settings() { return GameSettings::Existing(); }

  Ref<GameObject> page;
};

TEST_F(SettingsPages, GraphicsShowWhatIsAppliedAndOfferNothingElse) {
  Open(&BuildGraphicsPage);
  for (auto [row, text] : {std::pair("Quality", "Higher"),
                           {"DisplayMode", "Full screen"},
                           {"Resolution", "1920 x 1080"},
                           {"GlobalShaderFloat", "Medium"},
                           {"ShadowQuality", "High"},
                           {"FrameRate", "No limit"}}) {
    EXPECT_EQ(Shown(row), text);
  }
  // Only labels that can be seen count here. With nothing changed, the footer has no button to
  // show.
  EXPECT_THAT(ShownTexts(Find("Footer")), testing::IsEmpty());
  EXPECT_FALSE(Find("ShadowQuality/Value")->GetComponent<Button>()->IsInteractable());
  EXPECT_EQ(*QualitySettings::ShadowCascades, 2);
  EXPECT_EQ(Settings().DetailParamC, 0.65f);
  // The option entities must go when the page is hidden, not only when it is destroyed.
  page->SetActive(false);
  EXPECT_TRUE(IEngine::Select<NodeWith<OptionLabel>>().empty());
}

TEST_F(SettingsPages, EachQualityLevelBringsItsValues) {
  struct Case {
    int Level, Shadows, TextureLimit, ShadowQuality, Particles, Lighting;
    float ShadowDistance, DetailDistance;
  };
  Open(&BuildGraphicsPage);
  // Each row starts with the level, which doubles as the dropdown index. Level 2, for example,
  // expects a shadow distance of 70 but still a detail distance of 0.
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
    // Every value is compared twice, right after Apply and after reopening, because opening the
    // page must not alter what was applied.
    for (bool isReopened : {false, true}) {
      if (isReopened) Reopen();
      EXPECT_EQ(QualitySettings::GetQualityLevel(), c.Level);
      EXPECT_EQ(*QualitySettings::Shadows, c.Shadows);
      EXPECT_EQ(*QualitySettings::ShadowDistance, c.ShadowDistance);
      EXPECT_EQ(*QualitySettings::MasterTextureLimit, c.TextureLimit);
      EXPECT_EQ(Settings().DetailDistance, c.DetailDistance);
      EXPECT_EQ(Settings().ParticleQuality, c.Particles);
      EXPECT_EQ(Settings().SimpleLighting, c.Lighting);
      // The preference has to carry the number of the level as well: after level 5 it reads 4.
      EXPECT_EQ(PlayerPrefs::GetInt(SettingsKeys::ShadowQualityKey), c.ShadowQuality);
    }
  }
  // Level 5 is the last case and still applied here, so the footer speaks of the active level
  // instead of the selected one.
  EXPECT_TRUE(Shows("Footer/AboveDetectedActive"));
}

TEST_F(SettingsPages, ResetStandsForTheAdvisedLevelAndCountsOnceApplied) {
  Open(&BuildGraphicsPage);
  Choose("Quality", 0);
  ClickOn("Footer/Apply");
  const std::string shadows = Shown("ShadowQuality"), filtering = Shown("AnisotropicFiltering");
  // Reset only selects the advised level. Both settings stay at the 0 that level 0 gave them until
  // Apply is clicked.
  ClickOn("Footer/Reset");
  EXPECT_EQ(std::tuple(Settings().ParticleQuality, Settings().EffectLimitLevel), std::tuple(0, 0));
  // Reopening drops the pending reset, so the texts and the engine values must again be those of
  // level 0.
  Reopen();
  EXPECT_EQ(Shown("ShadowQuality") + Shown("AnisotropicFiltering"), shadows + filtering);
  EXPECT_EQ(std::tuple(*QualitySettings::Shadows, *QualitySettings::MasterTextureLimit), std::tuple(0, 1));
  EXPECT_EQ(Settings().ParticleQuality, 0);

  ClickOn("Footer/Reset");
  ClickOn("Footer/Apply");
  EXPECT_FALSE(Shows("Footer/Reset"));
  // The detail distance goes from 0 to 100, which shows that the advised level is now in force and
  // not just selected.
  EXPECT_EQ(Settings().DetailDistance, 100);
}

TEST_F(SettingsPages, TheWindowChangesWithTheButtonAndStaysSo) {
  Open(&BuildGraphicsPage);
  // The first choice is cancelled to show that the row returns to the applied size. The second one
  // is kept and applied.
  Choose("Resolution", 1);
  ClickOn("Footer/Cancel");
  EXPECT_EQ(Shown("Resolution"), "1920 x 1080");
  Choose("Resolution", 1);
  Choose("DisplayMode", 1);
  // A pending change of the window must not be announced as a change of quality.
  EXPECT_FALSE(Shows("Footer/QualityChanged"));
  EXPECT_EQ(Screen::Width(), 1920);
  ClickOn("Footer/Apply");
  // Only the last call counts, because building the graphics object may have set a resolution
  // before.
  EXPECT_EQ(ResolutionCalls().back(), (ResolutionCall{1280, 720, FullScreenMode::Windowed, 0}));
  EXPECT_EQ(Count("MajorSettingChangedEvent"), 0);
  Reopen();
  EXPECT_EQ(Shown("Resolution"), "1280 x 720");
  EXPECT_TRUE(Settings().Windowed);

  // Full screen is switched on behind the page's back. The short run gives the row time to follow.
  Screen::SetFullScreen(true);
  Run(0.05f);
  EXPECT_EQ(Shown("DisplayMode"), "Full screen");
}

TEST_F(SettingsPages, SaturationCountsAtOnceAndCanBeReset) {
  Open(&BuildGraphicsPage);
  // Option 2 sets the shader value to 1 without Apply, so the footer offers nothing but Reset, and
  // that works at once too.
  Choose("GlobalShaderFloat", 2);
  EXPECT_EQ(Shader::GetGlobalFloat(GameSettings::GlobalShaderFloatProperty), 1);
  EXPECT_THAT(ShownTexts(Find("Footer")), ElementsAre("Reset"));
  ClickOn("Footer/Reset");
  EXPECT_EQ(Settings().GlobalShaderFloat, 0.6f);
}

TEST_F(SettingsPages, CustomGraphicsKeepThePlayersChoices) {
  Open(&BuildGraphicsPage);
  // This click comes too early: the effect stays off until Custom has been switched on.
  ClickOn("Glow/Value");
  EXPECT_FALSE(Settings().CustomEffect2);
  ClickOn("Custom/Value");
  ClickOn("Glow/Value");
  ClickOn("ShowFrameRate/Value");
  EXPECT_TRUE(Settings().CustomEffect2);
  EXPECT_EQ(PlayerPrefs::GetInt(GraphicsFlagsKeys[7]), 1);
  // A flag that was not touched gets no saved key.
  EXPECT_FALSE(PlayerPrefs::HasKey(GraphicsFlagsKeys[6]));
  // The frame rate limit can be chosen only after a VSyncCount of 0 has been applied, which
  // happens below.
  EXPECT_FALSE(Find("FrameRate/Value")->GetComponent<Button>()->Interactable());

  Choose("VSyncCount", 0);
  Choose("DetailLevel", 4);
  ClickOn("Footer/Apply");
  EXPECT_EQ(Settings().DetailDistance, 200);
  EXPECT_TRUE(Find("FrameRate/Value")->GetComponent<Button>()->Interactable());
  Choose("FrameRate", 2);
  EXPECT_EQ(Application::TargetFrameRate(), 60);

  // 45 lies 15 from both 30 and 60, so the row shows the first of them. The 9 is beyond the
  // highest shadow quality and becomes 4 on reopening.
  GameSettings::SetTargetFrameRate(45);
  Settings().Set(&GameSettings::ShadowQuality, 9);
  Reopen();
  EXPECT_EQ(Shown("FrameRate"), "30") << "the first of two that are equally near";
  EXPECT_EQ(Settings().ShadowQuality, 4);
  ClickOn("FrameRate/NoLimit");
  EXPECT_EQ(Application::TargetFrameRate(), -1);

  // Leaving custom graphics returns to the values of the level: the shadow quality drops from 4 to
  // 3.
  ClickOn("Custom/Value");
  EXPECT_EQ(Shown("DetailLevel"), "High");
  EXPECT_EQ(Settings().ShadowQuality, 3);
}

TEST_F(SettingsPages, TheMenuAppliesTheGraphicsWithoutThePage) {
  // Custom graphics and detail level 2 are stored before the settings entity exists, as if they
  // were left from an earlier session.
  PlayerPrefs::SetInt(GraphicsFlagsKeys[0], 1);
  Settings().Set(&GameSettings::DetailLevel, 2);
  Install("CreateSettingsEntity");
  // Taking the screen state off the lobby and adding the menu makes the menu arrive once more, now
  // with the settings entity in place. Detail level 2 then has to give a distance of 80 without
  // any page.
  Lobby->RemoveComponentOf<ScreenStateManager>();
  Lobby->AddComponent(Menu);
  EXPECT_TRUE(Settings().CustomGraphics);
  EXPECT_EQ(Shader::GetGlobalFloat(GameSettings::GlobalShaderFloatProperty), 0.6f);
  EXPECT_EQ(Settings().DetailDistance, 80);
  EXPECT_TRUE(Settings().DecorationObjects);
}

TEST_F(SettingsPages, TheHighestLevelIsOfferedOnlyWhenConfigured) {
  // The flag is cleared before the page opens, so the list is built without the sixth level.
  Settings().ConfiguredFlag = false;
  Open(&BuildGraphicsPage);
  EXPECT_EQ(Dropdown("Quality")->Model->Options().size(), 5u);
}

TEST_F(SettingsPages, OptionsOfTheGameReachBattleAndPreferences) {
  Open(&BuildGamePage);
  EXPECT_EQ(PlayerPrefs::GetInt(ToggleOptionC::Option.Key), 1);
  EXPECT_TRUE(IsOn("CameraShake") && The<CameraShakeSetting>().Enabled);
  EXPECT_FALSE(Shows("HitMarksHint"));

  // The order counts: MouseAim hides the InvertMouse row when it is switched off, so InvertMouse
  // has to be clicked first.
  for (const char* toggle :
       {"CameraShake/Value", "InvertReverse/Value", "InvertMouse/Value", "MouseAim/Value", "HitMarks/Value"})
    ClickOn(toggle);
  // Position 1 of the slider means a sensitivity of 1.5.
  Find("Sensitivity/Value")->GetComponent<Slider>()->SetValue(1);
  EXPECT_FALSE(The<CameraShakeSetting>().Enabled);
  EXPECT_EQ(PlayerPrefs::GetInt(ToggleOptionC::Option.Key), 0);
  EXPECT_TRUE(The<SteeringOptionComponent>().InvertTurnInReverse);
  EXPECT_TRUE(The<MouseAimSettingsComponent>().Invert);
  EXPECT_EQ(The<MouseAimSettingsComponent>().Sensitivity, 1.5f);
  EXPECT_FALSE(Shows("InvertMouse"));
  EXPECT_TRUE(Shows("HitMarksHint"));

  // Each group has its own reset. The mouse reset also brings back the InvertMouse row, because it
  // switches MouseAim on again.
  ClickOn("Mouse/Mouse/Value/Reset");
  ClickOn("Steering/Value/Reset");
  EXPECT_TRUE(IsOn("MouseAim") && Shows("InvertMouse"));
  EXPECT_FALSE(IsOn("InvertMouse") || IsOn("InvertReverse"));
  EXPECT_EQ(PlayerPrefs::GetFloat(ToggleSliderComponent::LevelKey.Key), 0.5f);
}

TEST_F(SettingsPages, TheHintStandsWhileHitMarksAreOff) {
  // The option is saved as off before the page exists, so the hint must be there without a click.
  PlayerPrefs::SetInt(ToggleOptionA::Option.Key, 0);
  Open(&BuildGamePage);
  EXPECT_TRUE(Shows("HitMarksHint"));
  ClickOn("HitMarks/Value");
  EXPECT_FALSE(Shows("HitMarksHint"));
}

TEST_F(SettingsPages, WheelAndAimKeyCountOnlyWhileTheyAreAllowed) {
  // Aiming by key is expressed by the presence of a component, so the check looks for an entity
  // that carries it.
  auto aimsByKey = [] { return !IEngine::Select<NodeWith<MouseAimByKeyComponent>>().empty(); };
  Open(&BuildGamePage);
  EXPECT_FALSE(The<CameraControlSettings>().InvertWheel || aimsByKey());
  ClickOn("UsualZoom/Value");
  EXPECT_TRUE(The<CameraControlSettings>().InvertWheel && !aimsByKey());
  ClickOn("AimWithoutKey/Value");
  ClickOn("UsualZoom/Value");
  EXPECT_TRUE(!The<CameraControlSettings>().InvertWheel && aimsByKey());

  // The entity is looked up through ToggleGroupComponent and would not be found this way once that
  // is removed. Adding a fresh component after the flags have changed makes the options start
  // under the new limits.
  IEntity& options = *IEngine::NodesOfType<NodeWith<ToggleGroupComponent>>()[0].Entity;
  The<ToggleAvailabilityComponent>().AllowC = The<ToggleAvailabilityComponent>().AllowD = false;
  options.RemoveComponentOf<ToggleGroupComponent>();
  options.AddComponentOf<ToggleGroupComponent>();
  Reopen();
  // This option is still allowed. Changing it must leave the saved 1 in place although OptionC is
  // now held at false.
  ClickOn("InvertReverse/Value");
  EXPECT_FALSE(Shows("UsualZoom") || The<ToggleGroupComponent>().OptionC);
  EXPECT_FALSE(The<CameraControlSettings>().InvertWheel || aimsByKey());
  EXPECT_EQ(PlayerPrefs::GetInt(ToggleGroupComponent::OptionCKey.Key), 1) << "what is not allowed is not saved";
}

TEST_F(SettingsPages, TheFrameRateShowsFromTheStartUntilItIsSwitchedOff) {
  PlayerPrefs::SetInt(GraphicsFlagsKeys[7], 1);
  Open(&BuildGraphicsPage);
  // Each round checks first and clicks afterwards: one meter at the start, none after the first
  // click, one again after the second.
  for (std::size_t meters : {1, 0, 1}) {
    EXPECT_EQ(Object::FindObjectsOfType<FrameRateMeter>().size(), meters);
    ClickOn("ShowFrameRate/Value");
  }
}

TEST_F(SettingsPages, AnotherLanguageNeedsAConfirmation) {
  LanguageSetting::Set("de");
  Open(&BuildLanguagePage);
  const auto strip = page->GetComponent<LanguagePage>()->Strip;
  // The test stops here if the order differs, since the cards are picked by position below.
  ASSERT_THAT(ShownTexts(strip), ElementsAre("English", "Deutsch"));
  EXPECT_TRUE(strip->IsSelected(*strip->Entities()[1]));
  // Card 1 is the current language, so selecting it takes the question back. The last click leaves
  // it open for the confirmation below.
  for (int card : {0, 1, 0}) {
    ClickOn(strip->CardObject(*strip->Entities()[card]));
    EXPECT_EQ(Shows("Confirmation"), card == 0);
  }
  EXPECT_EQ(LanguageSetting::Current(), "de");
  ClickOn("Confirmation/Confirm");
  EXPECT_EQ(LanguageSetting::Current(), "en");
  EXPECT_EQ(Count("MajorSettingChangedEvent"), 1);

  Lobby->AddComponentOf<LanguageModeComponent>().Mode = 1;
  // The added mode takes effect when the page opens again, with three cards and no question left
  // over.
  Reopen();
  EXPECT_EQ(IEngine::Select<NodeWith<LanguageCard>>().size(), 3u);
  EXPECT_FALSE(Shows("Confirmation"));
}

TEST_F(SettingsPages, CountersAddUpAndShow) {
  // View, counter and text share one object that has its own entity. ShowsSecond makes the view
  // display the second number of the pair.
  auto view = Make([](GameObject& object) {
    Ui::OwnEntity(object);
    auto view = object.AddComponent<CounterPairView>();
    view->ShowsSecond = true;
    view->Counter = object.AddComponent<AnimatedCounterText>();
    view->Counter->Text = object.AddComponent<Text>();
    return view;
  });
  view->SetImmediate(0);
  auto& pair = Lobby->AddComponentOf<CounterPairComponent>();
  CounterPairAddEvent add;
  add.First = 2;
  add.Second = 5;
  // Two events of 2 and 5 bring the pair to 4 and 10. No frame has to run in between, because the
  // events are handled at once.
  for (int i = 0; i < 2; ++i) Lobby->ScheduleEvent(add);
  EXPECT_EQ(pair.First, 4);
  EXPECT_EQ(view->Value(), 0) << "they are somebody else's";
  // From here on the lobby counts as the current user. The third event raises the second number to
  // 15, and the view shows that whole sum, including what was added before.
  Lobby->AddComponentOf<CurrentUserComponent>();
  Lobby->ScheduleEvent(add);
  EXPECT_EQ(view->Value(), 15);
  Engine().ScheduleEventOfType<CounterPairClearEvent>(*Lobby);
  EXPECT_EQ(pair.Second, 0);
}

}  // namespace
