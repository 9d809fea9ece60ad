/*
 * Changes settings through the menu and checks that they take effect and survive a restart. Start
 * is the centre of it: it ends the running game, writes a file of preferences, loads it and waits
 * for the home screen. A test saves by quitting, running one frame and calling Save, and then
 * passes the file's text back to Start. The machine stays the same throughout; only the GameRun is
 * replaced.
 */
#include <gmock/gmock.h>
#include <sys/wait.h>

#include "app/game_run.h"
#include "devtools/performance/frame_rate_meter.h"
#include "menus/rewards/level_reward_rows.h"
#include "menus/settings/language_page.h"
#include "model/items/menu_tables.h"
#include "platform/machine/files.h"
#include "platform/machine/frame_steps.h"
#include "platform/machine/quality.h"
#include "platform/machine/testing.h"
#include "services/application/app_platform.h"
#include "services/application/process_control.h"
#include "services/config/language_setting.h"
#include "ui/cards/card_strip.h"
#include "ui/dropdowns/dropdown.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"

using namespace game;
using namespace test;

namespace {

class SettingsRoad : public testing::Test {
 protected:
  SettingsRoad() { Start(""); }

  /// Restarts the game with these lines as its file of preferences.
  void Start(const std::string& preferences, bool isInSmallWindow = false) {
    game.reset();
    game.emplace(machine);
    File::WriteAllText(PreferencesFile(), preferences);
    MachineParts::LoadPreferences(PreferencesFile());
    // Marks the window question as answered, so that it does not cover the menu in tests about
    // other things. The small window takes the mark away again, even if the given text contained
    // it.
    PlayerPrefs::SetInt(SettingsKeys::ResolutionConfirmedKey, 1);
    if (isInSmallWindow) PlayerPrefs::DeleteKey(SettingsKeys::ResolutionConfirmedKey);
    ASSERT_TRUE(game->Until([] { return GameRun::Shown("Home/Play") != nullptr; }));
    game->Run(1);
  }
  static std::filesystem::path PreferencesFile() { return AppPlatform::InstallDirectory() / "preferences"; }

  // Opens the list of a row and clicks an option by its index from 0, which has to be within the
  // rows.
  void Pick(const std::string& row, int option) {
    game->Click(row + "/Value");
    Click(GameRun::Shown(row + "/Value")->GetComponentInChildren<OptionListView>()->Rows()[option]);
    game->Run(0.1f);
  }

  PracticeMachine machine;
  std::optional<GameRun> game;
};

TEST_F(SettingsRoad, ChosenQualityLevelIsApplied) {
  EXPECT_EQ(GameSettings::Existing().DetailDistance, 100) << "the quality level is applied from the start";
  game->Click("Bar/Settings");
  game->Click("Quality/Value");
  Tap(KeyCode::Escape);  // closes the list, but not the page
  game->Run(0.5f);
  Pick("Quality", 2);
  game->Click("Footer/Apply");
  EXPECT_EQ(*QualitySettings::ShadowDistance, 70);
  EXPECT_EQ(GameRun::TextOf("ShadowQuality/Value"), "Low");
  game->Click("Tabs/Game");
  EXPECT_TRUE(GameRun::Shown("InvertMouse"));
}

TEST_F(SettingsRoad, ConfirmedWindowModeEndsTheQuestionAtTheStart) {
  Start("", true);
  Tap(KeyCode::Escape);
  game->Run(0.5f);
  // Makes sure that Escape did not count as an answer; otherwise the last line would prove
  // nothing.
  ASSERT_FALSE(PlayerPrefs::HasKey(SettingsKeys::ResolutionConfirmedKey));
  game->Click("Bar/Settings");
  Pick("DisplayMode", 0);
  game->Click("Footer/Apply");
  EXPECT_TRUE(Screen::FullScreen());
  EXPECT_EQ(Screen::Width(), Display::SystemWidth());
  EXPECT_TRUE(PlayerPrefs::HasKey(SettingsKeys::ResolutionConfirmedKey));
}

TEST_F(SettingsRoad, FirstStartAsksForTheWindowMode) {
  Start("", true);
  game->Click("FirstStartDialog/Answers/No");
  const std::pair size(Screen::Width(), Screen::Height());
  EXPECT_FALSE(Screen::FullScreen());
  Application::Quit();
  game->Frame();
  PlayerPrefs::Save();
  // Has to be checked before the restart, because Start sets this key itself and would hide that
  // it had not been saved.
  ASSERT_TRUE(PlayerPrefs::HasKey(SettingsKeys::ResolutionConfirmedKey))
      << "otherwise the game would ask at each start";

  // The argument is read before Start begins, so the file's text is in hand when Start writes the
  // file anew.
  Start(File::ReadAllText(PreferencesFile()));
  EXPECT_FALSE(Screen::FullScreen());
  EXPECT_EQ(std::pair(Screen::Width(), Screen::Height()), size);

  Start("", true);
  game->Run(1);
  // After this the question waits on the settings page, where confirming it sets the key and
  // removes the row.
  Tap(KeyCode::Escape);  // closes the question without an answer
  game->Run(0.5f);
  game->Click("Bar/Settings");
  game->Click("FirstStart/Value/Confirm");
  game->Run(0.5f);
  EXPECT_TRUE(PlayerPrefs::HasKey(SettingsKeys::ResolutionConfirmedKey));
  EXPECT_TRUE(Screen::FullScreen());
  EXPECT_FALSE(GameRun::Shown("FirstStart/Value"));
}

TEST_F(SettingsRoad, WindowModeAndFrameRateDisplayAreSaved) {
  game->Click("Bar/Settings");
  game->Click("ShowFrameRate/Value");
  Application::Quit();
  game->Frame();
  PlayerPrefs::Save();
  ASSERT_TRUE(Screen::FullScreen());

  Start(File::ReadAllText(PreferencesFile()));
  EXPECT_TRUE(Screen::FullScreen());
  ASSERT_EQ(Object::FindObjectsOfType<FrameRateMeter>().size(), 1u);
  EXPECT_EQ(Object::FindObjectsOfType<FrameRateMeter>()[0]->Text, "60.0 FPS");
}

TEST_F(SettingsRoad, ChangingTheLanguageRestartsTheGame) {
  const auto program = AppPlatform::InstallDirectory() / ProcessControl::ExecutableFileName();
  const std::string found = program.string() + ".found";
  // Puts a script in the place of the game's program. When the game starts itself again, the
  // script copies the preferences to a second file, which shows what a new process would have
  // found at that moment.
  File::WriteAllText(program, FormatText("#!/bin/sh\ncp '{0}' '{1}'\n", PreferencesFile().string(), found));
  File::MakeExecutable(program);
  game->Click("Bar/Settings");
  game->Click("Tabs/Language");
  game->Run(0.5f);
  auto& page = *IEngine::NodesOfType<NodeWith<LanguagePage>>().First();
  Click(page.Its->Strip->CardObject(*page.Its->Strip->Entities()[1]));
  game->Run(0.5f);
  ASSERT_TRUE(GameRun::Shown("Confirmation/Confirm"));

  LanguageSelectionConfirmEvent confirm;
  page.Entity->ScheduleEvent(confirm);
  // Without this wait the copy might be missing or incomplete when it is read below.
  wait(nullptr);  // waits for the new process before this frame ends
  EXPECT_EQ(QuitRequests(), 1);

  // Uses the copy and not the current file, so the test fails if the language was saved only after
  // the new process had started.
  Start(File::ReadAllText(found));
  EXPECT_EQ(LanguageSetting::Current(), "de");
  EXPECT_EQ(IEngine::NodesOfType<NodeWith<RankNamesComponent>>().First()->Its->Names[0], "Rekrut");
  EXPECT_EQ(IEngine::NodesOfType<NodeWith<LevelRewardTextsComponent>>().First()->Its->Texts[1], "Eine Kiste");
  EXPECT_TRUE(Screen::FullScreen());
}

TEST_F(SettingsRoad, OwnerCanChangeTheSettingsOfAnOpenRoom) {
  ScreenStateManager::Instance()->GoToStateMinus21();
  Pick("Mode", 0);  // the only option
  EXPECT_EQ(GameRun::TextOf("Map/Value"), "Practice ground");
  game->Click("Value/Create");
  ASSERT_TRUE(game->Until([] { return GameRun::TextOf("Settings/Time/Value") == "10 min"; }, 300));

  ScreenStateManager::Instance()->GoToStateMinus21();
  // The room was created with 10 minutes, so the 5 below can only come from this edit.
  Pick("Time", 0);
  game->Click("Value/Edit");
  EXPECT_TRUE(game->Until([] { return GameRun::TextOf("Settings/Time/Value") == "5 min"; }, 300));

  ScreenStateManager::Instance()->GoToStateMinus21();
  game->Click("Room/Cancel");
  EXPECT_EQ(ScreenStateManager::Instance()->State(), ScreenState::RoomList);
}

}  // namespace
