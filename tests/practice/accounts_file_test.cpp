/*
 * Takes accounts through saving and loading as a server would, with a reset of the per-run state
 * standing in for a restart. The tests open the accounts file, change accounts in memory, save,
 * and open the file again to see what came back. Accounts in memory outlive a single test object,
 * so the fixture resets them when a test ends. Other tests check which names can be taken and how
 * two sign-ins over real sockets compete for one account.
 */
#include "practice/accounts_file.h"

#include <gmock/gmock.h>

#include "model/user/user_components.h"
#include "net/clock/server_clock.h"
#include "net/connection/net_socket.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "platform/runtime/runtime.h"
#include "practice/practice_account.h"
#include "practice/practice_player.h"

namespace game {
namespace {

namespace fs = std::filesystem;

struct StandingClock : IServerClock {
  std::int64_t OffsetMs() override { return 0; }
  void SetOffset(std::int64_t) override {}
  void Start(std::int64_t) override {}
  void Correct(std::int64_t) override {}
};

class PracticeAccounts : public testing::Test {
 protected:
  // This body runs before the members are destroyed, so the reset still finds the runtime alive.
  ~PracticeAccounts() override { ResetPerRun(); }

  // The lambda supplies 7 for an account without stored points, so reading 7 after a restart means
  // that nothing was loaded. The result is a reference, which lets a test write through it.
  static std::int64_t& PointsOf(std::string_view name) {
    return PracticeAccount::Of(name)->Kept<PointsComponent>([](auto& points) { points.Points = 7; }, 0)->Points;
  }
  // Does not save, so a change made after the last Save is lost here.
  void Restart() {
    ResetPerRun();
    AccountsFile::Open(file);
  }

  Runtime runtime;
  const fs::path folder = Application::TemporaryPath() / "accounts", file = folder / "accounts.json";
};

TEST_F(PracticeAccounts, AccountsAreKeptWhenTheServerRestarts) {
  AccountsFile::Open(file);
  AccountsFile::Save();
  EXPECT_FALSE(File::Exists(file)) << "there are no accounts yet";
  PracticeAccount::Of("Fox")->Passwords = {{1, 2, 255}};
  PointsOf("Fox") = 1200;
  PointsOf("Owl");
  AccountsFile::Save();
  EXPECT_EQ(fs::status(file).permissions(), fs::perms::owner_read | fs::perms::owner_write);

  Restart();
  // Only Owl is touched in this run, so the next Save has to carry Fox over from what was loaded.
  PointsOf("Owl") = 8;
  AccountsFile::Save();
  Restart();
  EXPECT_EQ(PracticeAccount::PasswordsOf("fox"), (std::vector<Bytes>{{1, 2, 255}}));
  EXPECT_EQ(PointsOf("Fox"), 1200) << "accounts are kept even if they were not used since the last start";
  EXPECT_EQ(PointsOf("Owl"), 8);
}

TEST_F(PracticeAccounts, DamagedFileIsNeverOverwritten) {
  Directory::Create(folder);
  int damaged = 0;
  for (const char* text : {"", R"({"Accounts":[{"Name":"Fo)", R"({"Accounts":[{"Name":"Fox","Passwords":["?"]}]})",
                           R"({"Accounts":[{"Name":"Fox","Things":{"PointsComponent":"{\"Points\":\"many\"}"}}]})"}) {
    File::WriteAllText(file, text);
    testing::internal::CaptureStderr();
    Restart();
    EXPECT_EQ(PointsOf("Fox"), 7);
    AccountsFile::Save();
    // The number grows with each damaged file, from damaged-1 to damaged-4, so a later copy does
    // not replace an earlier one.
    const fs::path aside = folder / FormatText("accounts.json.damaged-{0}", ++damaged);
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr(aside.string()));
    EXPECT_EQ(File::ReadAllText(aside), text);
    Restart();
    EXPECT_EQ(PointsOf("Fox"), 7);
  }
}

TEST_F(PracticeAccounts, OnlyValidAndFreeNamesAreAccepted) {
  PracticeAccount::Of("Fox")->KnownMail()->Address = "fox@example.com";
  for (const char* name : {"Owl", "owl.of-the_North", "0wl"}) EXPECT_TRUE(PracticeAccount::IsFree(name)) << name;
  // Among the refused names, "fox" differs from the taken "Fox" only in case, "owl-" ends in a
  // separator, "o..l" has two in a row, and the last one is 21 characters long.
  for (const char* name :
       {"", "x", "@Max", "admin", "fox", "Anvil", "player", "owl-", "o..l", "two words", "twenty-one.characters"}) {
    EXPECT_FALSE(PracticeAccount::IsFree(name)) << name;
  }
  EXPECT_EQ(PracticeAccount::Find("Fox@example.com"), PracticeAccount::Find("fox"));
  EXPECT_FALSE(PracticeAccount::Find("fox@example.org"));
}

TEST_F(PracticeAccounts, SecondServerDoesNotSaveAccounts) {
  AccountsFile::Open(file);
  PointsOf("Fox") = 1200;
  AccountsFile::Save();
  const std::string before = File::ReadAllText(file);
  ResetPerRun();
  // Holds the lock file as another running server would. The reset above must come first, so that
  // this process has let go of it, and the stream must live until the last check.
  const FileStream other = File::Open(file.string() + ".lock", FileMode::Open, FileShare::None);
  testing::internal::CaptureStderr();
  AccountsFile::Open(file);
  EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("accounts will not be saved"));
  EXPECT_EQ(PointsOf("Fox"), 1200) << "the account can still be used";
  PointsOf("Fox") = 8;
  AccountsFile::Save();
  EXPECT_EQ(File::ReadAllText(file), before);
}

TEST_F(PracticeAccounts, SecondSignInEndsTheFirst) {
  ServiceRegistry::Instance().Register<IServerClock>(std::make_shared<StandingClock>());
  GameServer server;
  std::vector<std::unique_ptr<PracticePlayer>> players;
  server.OnConnect = [&](ServerClient& client) { players.push_back(std::make_unique<PracticePlayer>(client, 0)); };
  TcpSocket lines[2];
  for (TcpSocket& line : lines) line.Connect("127.0.0.1", server.Port(), [] {});
  // Both ends are polled in the same thread, so neither may block. The loop gives up after 2000
  // rounds of at least 1 ms each, about two seconds.
  for (int i = 0; i < 2000 && players.size() < 2; ++i) {
    for (TcpSocket& line : lines) line.Poll();
    server.Poll();
    usleep(1000);
  }
  ASSERT_EQ(players.size(), 2u);
  players[0]->SignIn("player");
  players[1]->SignIn("player");
  EXPECT_FALSE(players[0]->IsSignedIn());
  players[0]->SignIn("guest");
  EXPECT_TRUE(players[1]->IsSignedIn());
  players[0]->SignIn("guest");
  // Destroys a player who is still signed in, which has to free the account "player" for the
  // sign-in below.
  players.erase(players.begin() + 1);
  players[0]->SignOut();
  players[0]->SignIn("player");
  EXPECT_TRUE(players[0]->IsSignedIn());
}

}  // namespace
}  // namespace game
