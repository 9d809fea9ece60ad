// Whole games play together on one practice server.

#include <gtest/gtest.h>

#include <array>
#include <chrono>

#include "app/autopilot/self_drive.h"
#include "app/game_process.h"
#include "battle/hud/hud_nodes.h"
#include "battle/teams/team_relations.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/sync/movement.h"
#include "framework/make.h"
#include "framework/system.h"
#include "menus/upgrades/upgrade_events.h"
#include "model/items/item_components.h"
#include "model/vehicle/model_objects.h"
#include "practice/battle/practice_battle.h"
#include "practice/practice_items.h"
#include "practice/practice_player.h"
#include "practice/practice_stock.h"

namespace game {
namespace {

using test::GameProcess;
using test::GameRun;

/// The server's program has no game, and a clock of its own.
struct ServerState {
  ServerState() { ServiceRegistry::Instance().Register<IServerClock>(std::make_shared<OwnClock>()); }
  ~ServerState() {
    ServiceRegistry::Reset();
    ResetPerRun();
  }
};

// Questions to a game.

bool IsInMenu() { return GameRun::IsConnected() && GameRun::Shown("Home/Play"); }
bool Drives() { return GameRun::IsConnected() && !IEngine::Select<HudNodes::DrivingVehicle>().empty(); }
bool SeesMine() { return !IEngine::Select<NodeWith<ContactLinkComponent>>().empty(); }
bool ShowsResult() { return GameRun::Shown("Result/BestPlayer") != nullptr; }
std::string ResultTitle() { return GameRun::TextOf("Words/Header"); }
std::string LastMessage() { return GameRun::TextOf("Rows/BattleChatRow (copy)/Message"); }

// Counts the game's own vehicle with the others: five others and an own one give "6", as do six
// others for a watcher, who drives none.
std::string VehicleCount() {
  const std::size_t others = GameRun::IsConnected() ? IEngine::Select<HudNodes::OtherVehicle>().size() : 0;
  return FormatText("{0}", others + (Drives() ? 1 : 0));
}

/// Lists the players of the battle with the health of their vehicles, as the game sees them: "Anvil 1000,player 950,".
std::string Players() {
  // A vehicle is found by its number, the id of the player's entity plus 100. A player without one
  // is listed with -1.
  constexpr EntityId vehicleAfterPlayer = 100;
  std::string list;
  for (auto& player : IEngine::NodesOfType<NodeWith<NameComponent>>()) {
    const EntityId vehicle = player.Entity->Id() + vehicleAfterPlayer;
    const bool drives = EntityLookup::HasEntity(vehicle);
    list += FormatText("{0} {1},", player.Its->Name,
                       drives ? EntityLookup::GetEntityById(vehicle).GetComponentOf<HealthComponent>().Value : -1);
  }
  return list;
}

// Holds up to four games and the server they share. Tests give orders with Do, ask with Is or
// Read, and change the server's own objects through static helpers such as Place. Effects reach
// the games only as frames run, so checks that depend on them wait in Until.
class TwoPlayers : public testing::Test {
 protected:
  ~TwoPlayers() override {
    for (GameProcess& game : games) game.End();  // before the server, which would tell them that it stops
  }

  /// Runs a frame of all games at the same time, and then the server.
  void Frame() {
    constexpr float step = 1 / 60.0f;
    bool areConnected = true;
    for (GameProcess& game : games) {
      if (game.IsRunning()) game.BeginFrame(step);
    }
    // No frame is ended before all have begun, and the server is polled last, its clock moving by
    // the same step as the games.
    for (GameProcess& game : games) {
      // The &= does not stop at a false, so EndFrame is called for each running game.
      if (game.IsRunning()) areConnected &= game.EndFrame();
    }
    machine.Server.Poll(machine.Now += step);
    if (!areConnected) usleep(500);  // connections take real time
  }
  /// Gives up after a minute. Connections and downloads take real time, so frames cannot be counted.
  bool Until(const std::function<bool()>& condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!condition() && std::chrono::steady_clock::now() < end) Frame();
    // Asks once more after the loop, so a condition must bear being repeated.
    return condition();
  }
  // Counts frames, not real time: 0.1 seconds give 6 frames, and a part of a frame is cut off.
  void Run(float seconds) {
    for (int frames = static_cast<int>(seconds * 60); frames > 0; --frames) Frame();
  }

  /// The first game signs in as "player", the others as "player2", "player3" ...
  void SignIn(GameProcess& game, std::string_view name) {
    game.Start(machine.Web.Port());
    // An account can exist before it has a user, so both are checked on the server; the wait below
    // asks the game as well.
    const auto isSignedIn = [&] {
      const auto account = PracticeAccount::Find(name);
      return account && account->User;
    };
    ASSERT_TRUE(Until([&] { return isSignedIn() && game.Is(&IsInMenu); })) << name;
  }
  void Play(GameProcess& game) {
    game.Do([] { SelfDrive::PressesPlay() = true; });
    ASSERT_TRUE(Until([&] { return game.Is(&Drives); }));
    game.Do([] { SelfDrive::PressesPlay() = false; });
  }
  // Return opens the chat and the carriage return sends the text; the short runs let the game
  // handle each step before the next. The text comes as a plain function pointer, so the lambdas
  // given here cannot capture.
  void Write(GameProcess& game, void (*type)()) {
    game.Do([] { Tap(KeyCode::Return); });
    Run(0.1f);
    game.Do(type);
    Run(0.1f);
    game.Do([] { Type("\r"); });
  }

  // Needs a player who has signed in, since nothing is checked before the pointers are followed.
  // BattleOf also needs that player to be in a battle.
  static PracticePlayer& Player(std::string_view name) { return *PracticeAccount::Find(name)->User; }
  static PracticeBattle& BattleOf(std::string_view name) {
    return const_cast<PracticeBattle&>(*Player(name).Battle());  // the test interferes
  }
  static void Place(std::string_view name, const Vector3& position) {
    MovementState state;
    state.Position = position;
    state.Orientation = Quaternion::Identity;
    PracticeFighter& fighter = *BattleOf(name).FighterOf(Player(name).Client);
    fighter.Appear(state);
    PracticeStage& stage = BattleOf(name).Stage;
    ServerEntity& vehicle = fighter.VehicleEntity();
    // A vehicle that was placed before can still carry this component, so the old one is removed
    // and a new one added.
    if (vehicle.HasComponentOf<SpawnMovementComponent>()) stage.Remove<SpawnMovementComponent>(vehicle);
    stage.Add(vehicle, Make<SpawnMovementComponent>([&](auto& spawn) { spawn.State = state; }));
  }
  // Differs from -1, which stands for a listed player without a vehicle.
  static constexpr float Absent = -2;  // no such player
  static float HealthIn(GameProcess& game, std::string_view name) {
    // The commas and the space make whole names match: in ",player 950,player2 1000," a search for
    // ",player " cannot hit player2. The number begins after the comma, the name and the space,
    // hence the size plus 2, and strtof stops at the next comma.
    const std::string list = "," + game.Read(&Players);
    const std::size_t at = list.find(FormatText(",{0} ", name));
    return at == list.npos ? Absent : std::strtof(list.c_str() + at + name.size() + 2, nullptr);
  }
  // Works on the server without any clicks. The mine is given before Owned looks for it, and the
  // lock is taken off before the mount event is sent.
  static void MountMine(std::string_view name) {
    constexpr EntityId slot = 302;  // the last one of the weapon; locked before level 2
    PracticePlayer& player = Player(name);
    PracticeStock& stock = PracticeStock::Of(player);
    stock.Give(PracticeItem::Mine, 1);
    player.Client.Remove<SlotLockComponent>(player.Client.Get(slot));
    SlotMountEvent mount;
    player.Client.OnEvent(mount, {stock.Owned(PracticeItem::Mine)->Share(), player.Client.Get(slot).Share()});
  }
  /// Stops all bots, so that only people fight.
  static void StopBots(std::string_view name) {
    PracticeBattle& battle = BattleOf(name);
    for (PracticeFighter& fighter : battle.Fighters()) {
      if (!fighter.IsPerson() && fighter.IsAlive())
        battle.Stage.Remove<ControlEnabledComponent>(fighter.VehicleEntity());
    }
  }

  std::array<GameProcess, 4> games;  // created before the server
  // Stands before the machine, so that the clock is registered before the server is built and
  // stays until the server is destroyed.
  ServerState state;
  test::PracticeMachine machine;
  GameProcess &first = games[0], &second = games[1], &lost = games[2], &watcher = games[3];
};

// Goes through one battle: chat, hits, a repair, a mine, a kill and the result. Checks look at the
// game that did not act, or at both, so a change has to pass through the server to count.
TEST_F(TwoPlayers, PlayersMeetFightAndGetTheirResults) {
  SignIn(first, "player");
  MountMine("player");
  Play(first);
  SignIn(second, "player2");
  Play(second);  // comes late
  StopBots("player");
  for (GameProcess* game : {&first, &second}) {
    EXPECT_GT(HealthIn(*game, "player"), 0) << game->Read(&Players);
    EXPECT_GT(HealthIn(*game, "player2"), 0) << game->Read(&Players);
  }

  Write(second, [] { Type("hello"); });
  EXPECT_TRUE(Until([&] { return first.Read(&LastMessage) == "hello"; })) << first.Read(&LastMessage);

  const Vector3 place(-6, 1, -30);
  Place("player", place);
  Place("player2", place + Vector3(0, 0, 14));
  first.Do([] { SelfDrive::IsOn() = true; });  // shoots at the nearest enemy
  const auto isHurtIn = [&](GameProcess& game) { return HealthIn(game, "player2") < 1000; };
  EXPECT_TRUE(Until([&] { return isHurtIn(first) && isHurtIn(second); })) << first.Read(&Players);
  first.Do([] { SelfDrive::IsOn() = false; });
  // Lets a second pass with self-drive off, so that the health read next is a steady base for the
  // repair.
  Run(1);
  const float before = HealthIn(first, "player2");
  second.Do([] { Tap(KeyCode::Alpha1); });
  EXPECT_TRUE(Until([&] { return HealthIn(first, "player2") > before; })) << "the other game sees the repair";

  Place("player", place);
  Run(0.5f);
  first.Do([] { Tap(KeyCode::Alpha3); });
  EXPECT_TRUE(Until([&] { return second.Is(&SeesMine); }));
  // Read before the move: player2 is then put 6 units from where the mine was laid, while its
  // owner goes 20 units aside.
  const float healthy = HealthIn(second, "player2");
  Place("player", place + Vector3(20, 0, 0));
  Place("player2", place + Vector3(0, 0, -6));
  EXPECT_TRUE(Until([&] { return HealthIn(second, "player2") < healthy; }));
  EXPECT_TRUE(Until([&] { return !first.Is(&SeesMine) && !second.Is(&SeesMine); }));

  Place("player", place);
  Place("player2", place + Vector3(0, 0, 14));
  first.Do([] { SelfDrive::IsOn() = true; });
  // Zero or less also accepts the -1 of a vehicle that is already gone.
  EXPECT_TRUE(Until([&] { return HealthIn(second, "player2") <= 0; })) << second.Read(&Players);
  first.Do([] { SelfDrive::IsOn() = false; });
  BattleOf("player").End();  // as if the time were up
  EXPECT_TRUE(Until([&] { return first.Is(&ShowsResult) && second.Is(&ShowsResult); }));
  EXPECT_EQ(first.Read(&ResultTitle), "Victory");
  EXPECT_EQ(second.Read(&ResultTitle), "Defeat");
}

// The lost player must vanish from the list, not just lose the vehicle, before a bot brings the
// count back to six. A new game then signs in under the same name.
TEST_F(TwoPlayers, BotReplacesALostPlayerWhoThenWatches) {
  SignIn(first, "player");
  Play(first);
  SignIn(lost, "player2");
  Play(lost);
  EXPECT_GT(HealthIn(first, "player2"), 0);
  lost.Kill();
  EXPECT_TRUE(Until([&] { return HealthIn(first, "player2") == Absent; })) << first.Read(&Players);
  EXPECT_TRUE(Until([&] { return first.Read(&VehicleCount) == "6"; })) << "a bot takes over";

  SignIn(watcher, "player2");
  ASSERT_TRUE(Player("player2").Watch(Player("player")));
  // All six are others here, while the first game counts five others and itself.
  EXPECT_TRUE(Until([&] { return watcher.Read(&VehicleCount) == "6"; })) << watcher.Read(&Players);
  EXPECT_FALSE(watcher.Is(&Drives));
  Run(1);
  Write(watcher, [] { Type("well done"); });
  EXPECT_TRUE(Until([&] { return first.Read(&LastMessage) == "well done"; }));
  EXPECT_EQ(first.Read(&VehicleCount), "6");
}

}  // namespace
}  // namespace game
