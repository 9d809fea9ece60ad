/*
 * Checks what the game tells a presence service about the battle or lobby, and how serious errors
 * reach the error screen. The presence tests put a recording core in place of the real connection,
 * change entities in the test world and read the last recorded activity. The error tests feed
 * messages to ErrorReporter, let time pass and read the window's texts and buttons. The connection
 * factory and the service slots are global state that has to be set before the code under test
 * uses it.
 */
#include "account/login/sign_in.h"
#include "account/presence/rich_presence.h"
#include "app/scenes/error_screen.h"
#include "battle/world/battle_progress.h"
#include "model/battle/battle.h"
#include "model/battle/battle_presence.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/session.h"
#include "net/connection/server_connector.h"
#include "platform/machine/files.h"
#include "services/config/config_repository.h"
#include "services/config/yaml_service.h"
#include "support/expected_errors.h"
#include "support/screen_test.h"

using namespace game;

namespace {

struct FakePresence : IPresenceCore {
  // Keeps references, because RichPresence owns the fake while the test reads the activities and
  // switches off the connection from outside; the vector and the flag must outlive it.
  explicit FakePresence(std::vector<PresenceActivity>& sent, bool& isAlive) : Sent(sent), IsAlive(isAlive) {}
  void UpdateActivity(const PresenceActivity& activity, std::function<void(bool)> done) override {
    Sent.push_back(activity), done(true);
  }
  bool RunCallbacks() override { return IsAlive; }
  std::vector<PresenceActivity>& Sent;
  bool& IsAlive;
};

class Presence : public test::ScreenTest {
 protected:
  Presence() : ScreenTest({"BattlePresenceSystem"}) {
    // Replaced before Start, so that the connection it makes is the fake.
    RichPresence::Connect() = [this](auto...) { return std::make_unique<FakePresence>(Activities, IsAlive); };
    RichPresence::Instance().Start();
  }
  IEntity& Player(int side) {
    IEntity& player = World.Entity("player");
    Give<NameComponent>(player);
    Give<TeamComponent>(player, side);
    return player;
  }
  std::vector<PresenceActivity> Activities;
  bool IsAlive = true;
};

/// Provides the error texts of the game.
struct ErrorTexts : IConfigProvider {
  // Resolves the folder from the running program through /proc, so the working directory does not
  // matter. Name is read at each call, which lets a test switch the language after UseTexts.
  std::filesystem::path FileOf(std::string_view path) const {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content/config" / path / Name;
  }
  bool HasConfig(std::string_view path) override { return File::Exists(FileOf(path)); }
  std::shared_ptr<IConfigNode> GetConfig(std::string_view path) override { return Yaml.Load(FileOf(path)); }
  std::vector<std::string> ListPaths(std::string_view) override { return {}; }
  std::string Name = "config.yml";
  YamlService Yaml;
};

class Errors : public test::ScreenTest {
 protected:
  Errors() : ScreenTest({"ErrorEventsSystem"}) {}
  // The slots point at the member texts, so they are cleared here, before the member is destroyed.
  ~Errors() override { ServiceSlot<IConfigProvider> = nullptr, ServiceSlot<IYamlService> = nullptr; }
  void UseTexts() {
    ServiceSlot<IConfigProvider> = static_cast<IConfigProvider*>(&texts);
    ServiceSlot<IYamlService> = static_cast<IYamlService*>(&texts.Yaml);
  }
  ErrorTexts texts;
};

}  // namespace

TEST_F(Presence, DescribesTheBattleAndSendsOnlyChanges) {
  IEntity& battle = World.Entity("battle");
  Give<BattleComponent>(battle);
  Give<BattleInfoComponent>(battle, BattleModeKind::Teams, 3, "Dunes");
  // The local player is on side 2, which has no score entity, so the score reads 0:4 with the own
  // side first. Two sides of 3 give a size of 6, and after the deletion 2 players are left; the
  // entity for the side has a team but is not counted as a player.
  Give<LocalPlayerComponent>(Player(2));
  IEntity& side = World.Entity("side");
  Give<TeamComponent>(side, 1);
  Give<TeamScoreComponent>(side, 4);
  Player(1);
  World.Engine().DeleteEntity(Player(1));
  Send<ScoreChangedEvent>(side);
  PresenceActivity told = Activities.back();
  EXPECT_EQ(std::tuple(told.Details, told.State, told.SmallText),
            std::tuple("In a 3 vs 3 battle (0:4), Teams", "Dunes | Matchmaking", "Red side"));
  EXPECT_EQ(std::pair(told.CurrentSize, told.MaxSize), std::pair(2, 6));

  IBattlePresence::Current()->ShowEndIn(60);
  const std::size_t count = Activities.size();
  EXPECT_NEAR(Activities.back().End, WallClock::UnixMilliseconds() / 1000 + 61, 2);
  // Here neither another end time nor a score event without a new score may add an activity.
  IBattlePresence::Current()->ShowEndIn(10);
  Send<ScoreChangedEvent>(side);
  EXPECT_EQ(Activities.size(), count);

  World.Engine().DeleteEntity(battle);
  Give<LobbyComponent>(World.Entity("lobby"));
  told = Activities.back();
  EXPECT_EQ(std::tuple(told.Details, told.State, told.PartyId, told.End), std::tuple("In the garage", "", "", 0));

  IEntity& user = World.Entity("user");
  Give<PartySizeComponent>(user, 1, 4);
  Change<PartySizeComponent>(user, 2, 4);
  World.Frame();
  EXPECT_EQ(std::pair(Activities.back().CurrentSize, Activities.back().MaxSize), std::pair(2, 4));
}

TEST_F(Presence, SendsNothingAfterTheConnectionIsLost) {
  IsAlive = false;
  // RunCallbacks gets false from the fake, and the connection counts as lost. The one recorded
  // activity dates from before SetState; the new state is still kept in Activity(), just not sent.
  RichPresence::Instance().RunCallbacks();
  RichPresence::Instance().SetState("later");
  EXPECT_EQ(Activities.size(), 1u);
  EXPECT_EQ(RichPresence::Instance().Activity().State, "later");
}

TEST_F(Errors, FirstFatalErrorReplacesTheDefaultTexts) {
  UseTexts();
  test::ExpectErrors(1);
  IEntity& session = World.Entity("session");
  Send<ServerMessageEvent>(session, "Have fun");
  EXPECT_FALSE(ErrorReporter::Shown());
  Send<ServerMessageEvent>(session, "maintenance");
  // This second error comes too late: the window keeps the title that belongs to the maintenance
  // message.
  ErrorReporter::ShowFatalDefault();
  World.Run(0.1f);
  EXPECT_EQ(TextOf("Window/Title") + TextOf("Window/Quit"), "MaintenanceQuit");
  EXPECT_FALSE(Shown("Restart"));
  World.Run(60);
  EXPECT_TRUE(Shown("Restart"));
  Click("Quit");
  EXPECT_EQ(QuitRequests(), 1);
}

TEST_F(Errors, LostConnectionIsReportedInThePlayersLanguage) {
  UseTexts();
  texts.Name = "config_de.yml";
  test::ExpectErrors(1);
  ErrorReporter::ShowFatalDefault();
  World.Run(60);
  EXPECT_EQ(TextOf("Window/Title") + "/" + TextOf("Window/Quit"), "Verbindung verloren/Beenden");
  EXPECT_FALSE(Shown("Restart"));
}

TEST_F(Errors, OnlyAnUnexpectedExceptionEndsTheGame) {
  test::ExpectErrors(6);  // one for each of the four errors, the last error itself, and the end
  // None of these opens the error screen: a warning, a plain error, a failed save recognised by
  // its stack trace, and an exception under the switch -survive-errors.
  ErrorReporter::OnLogMessage("careful", "", LogType::Warning);
  ErrorReporter::OnLogMessage("wrong", "", LogType::Error);
  ErrorReporter::OnLogMessage("IoError: disk full", "PlayerPrefs::Save", LogType::Exception);
  ApplicationData().Arguments = {"game", "-survive-errors"};
  ErrorReporter::OnLogMessage("IndexError", "", LogType::Exception);
  EXPECT_FALSE(ErrorReporter::Shown());

  ApplicationData().Arguments = {"game"};
  ServiceSlot<IConfigProvider> = nullptr;  // the configuration may be what has failed
  ErrorReporter::InstallLogHandler();
  // The same kind of exception as above, but not raised from PlayerPrefs::Save and without the
  // switch, so it ends the game. It reaches the reporter through the installed log handler, and
  // the title appears even without a configuration.
  Debug::LogException(IoError("disk full"));
  World.Run(0.1f);
  EXPECT_EQ(TextOf("Window/Title"), "Connection lost");
}
