/*
 * Puts the client into battles where it lacks a vehicle, a side or the waiting phase, and checks
 * camera, names, feed and outcome. The server hides components through Faults.Conceals, which has
 * to be set before EnterBattle so that what is shared on entering is already filtered. Watch and
 * BeginLate choose what is hidden; tests then press keys or change entities on the server, and run
 * the client before they look.
 */
#include <gmock/gmock.h>

#include "app/battle_run.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/hud/hud_nodes.h"
#include "battle/teams/relation_marker.h"
#include "battle/vehicle/turret/turret_detach.h"
#include "battle/world/battle_progress.h"
#include "framework/make.h"
#include "model/battle/team.h"
#include "platform/machine/cursor.h"
#include "platform/ui/canvas_group.h"

namespace game {
namespace {

using test::GameRun;

/// Enters a battle of the practice server. The server hides some components, as if the player only watched the battle
/// or joined it late.
class SpectatorRoad : public testing::Test {
 protected:
  /// Hides the components of the player's vehicle, so the player never has one.
  void Watch(const PracticeRules& rules, bool hasSide) {
    // Captures hasSide by value, because the server keeps the callback after Watch has returned.
    // True hides the component.
    Begin(rules, [=](const ServerEntity& entity, const ClassInfo& component) {
      // Entity 1201 gives 201 and is hidden whole; ids up to 1000 give 0, which no case below
      // matches.
      const EntityId place = entity.Id() > 1000 ? entity.Id() % 1000 : 0;
      if (place == 201 || place == 301) return true;  // the vehicle and its gun
      return place == 101 && !hasSide &&
             (component.Is(ClassOf<TeamComponent>()) || component.Is(ClassOf<TeamGroupComponent>()));
    });
    AwaitVehicles();
    game.Run(1);
  }
  void Begin(const PracticeRules& rules, const decltype(LineFaults::Conceals)& conceals) {
    ASSERT_TRUE(game.Until([&] { return GameRun::IsConnected() && machine.Server.Player().IsSignedIn(); }));
    Server().Faults.Conceals = conceals;
    machine.Server.Player().EnterBattle(rules);
  }
  // Hides the waiting component on all entities, so for the client the battle is already under way
  // when it arrives.
  void BeginLate() {
    Begin({}, [](const ServerEntity&, const ClassInfo& component) {
      return component.Is(ClassOf<BattleWaitingComponent>());
    });
  }
  void AwaitVehicles() {
    ASSERT_TRUE(
        game.Until([] { return GameRun::IsConnected() && IEngine::Select<HudNodes::OtherVehicle>().size() == 5; }));
  }
  ServerClient& Server() const { return machine.Server.Player().Client; }
  ServerEntity& Battle() const { return Server().Get(1001); }
  void EndBattle(std::uint8_t winner) {
    Server().Add(Battle(), Make<OutcomeRecord>([&](auto& outcome) {
                   outcome.State = 1;
                   outcome.Detail = OutcomeDetail{winner};
                 }));
  }
  // Gives one sign for each marked vehicle in the order of the nodes: + for Kind 2 and - for the
  // rest.
  static std::string KindsOfVehicles() {
    std::string kinds;
    for (auto& vehicle : IEngine::NodesOfType<NodeWith<RelationMarkerComponent>>())
      kinds += vehicle.Its->Kind == 2 ? '+' : '-';
    return kinds;
  }
  static bool Flies() { return !IEngine::Select<NodeWith<FreeModeMarker>>().empty(); }
  static Vector3 ViewPoint() {
    return IEngine::NodesOfType<HudNodes::BattleCamera>()[0].View->Camera->GetTransform()->Position();
  }

  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(SpectatorRoad, SpectatorSeesTheOwnSideInBlue) {
  Watch({}, true);
  EXPECT_EQ(KindsOfVehicles(), "++---");
  EXPECT_FALSE(GameRun::Shown("HealthMirror/Caption")) << "a spectator has no hull";
}

TEST_F(SpectatorRoad, SpectatorWithoutASideSeesSideOneInBlue) {
  Watch({.Team = 2}, false);
  // The player is entered on side 2 but the client does not learn it, so the three vehicles of
  // side 1 get the + and not the two of side 2.
  EXPECT_EQ(KindsOfVehicles(), "--+++");
}

TEST_F(SpectatorRoad, SpectatorBeginsInFreeFlightAndCanAlwaysReturnToAVehicle) {
  Watch({}, true);
  EXPECT_EQ(*Cursor::LockState, CursorLockMode::Locked);
  EXPECT_TRUE(GameRun::Shown("Message/FlyingHint"));
  game.Look("spectator-start");
  const Camera& camera = *IEngine::NodesOfType<HudNodes::BattleCamera>()[0].View->Camera;
  EXPECT_TRUE(std::ranges::any_of(IEngine::NodesOfType<NodeWith<GameObjectComponent>>(), [&](const auto& vehicle) {
    // Viewport places run from 0 to 1, and a positive Z lies in front of the camera. A vehicle
    // counts between 0.2 and 0.8 of each axis and nearer than 40.
    const Vector3 point = camera.WorldToViewportPoint(vehicle.Its->GameObject->GetTransform()->Position());
    return point.Z > 0 && point.Z < 40 && std::abs(point.X - 0.5f) < 0.3f && std::abs(point.Y - 0.5f) < 0.3f;
  })) << "no vehicle is in view";
  const Vector3 start = ViewPoint();
  platform::Press(KeyCode::W);
  game.Run(1);
  platform::Release(KeyCode::W);
  EXPECT_GT(Vector3::Distance(start, ViewPoint()), 5);

  platform::Tap(KeyCode::Tab);
  game.Run(0.5f);
  EXPECT_TRUE(GameRun::Shown("SpectatorLines/hudKeysSpectator"));
  EXPECT_FALSE(GameRun::Shown("Lines/hudKeysDrive"));

  // A function, because the watched vehicle changes with the key presses and has to be selected
  // anew.
  const auto watched = [] { return IEngine::Select<NodeWith<CameraTargetMarker>>(); };
  for (int i = 0; i < 2; ++i) {
    platform::Tap(KeyCode::M);
    game.Run(2);
    ASSERT_EQ(watched().size(), 1u);
    EXPECT_FALSE(Flies());
    const EntityId vehicle = (*watched().begin()).Id();
    // The watched vehicle is taken away together with its gun, whose id is 100 higher, so the next
    // M starts from a target that is gone.
    for (EntityId gone : {vehicle + 100, vehicle}) Server().Unshare(gone);
    game.Run(0.1f);
  }
  for (EntityId player = 2; player <= 6; ++player) Server().Unshare(Battle().Id() + 200 + player);
  game.Run(0.1f);
  platform::Tap(KeyCode::M);
  game.Run(0.5f);
  EXPECT_TRUE(Flies()) << "no vehicle is left";
}

TEST_F(SpectatorRoad, BookmarkOfAVehicleAlsoShowsItsWreck) {
  Watch({}, true);
  const auto tap = [&](KeyCode key) {
    platform::Tap(key);
    game.Run(1.5f);
    return (*IEngine::Select<NodeWith<CameraTargetMarker>>().begin()).Id();
  };
  const EntityId vehicle = tap(KeyCode::Period);
  // Control with Keypad3 stores the watched vehicle; Keypad3 alone goes back to it further down.
  platform::Press(KeyCode::RightControl);
  tap(KeyCode::Keypad3);
  platform::Release(KeyCode::RightControl);
  EXPECT_NE(tap(KeyCode::Period), vehicle);
  Server().Add(Server().Get(vehicle), Make<DestroyedComponent>());
  game.Run(2);
  // Makes sure the turret has come off, so that the bookmark leads to a wreck and not to a whole
  // vehicle.
  ASSERT_TRUE(EntityLookup::GetEntityById(vehicle).HasComponentOf<TurretDetachedComponent>());
  EXPECT_EQ(tap(KeyCode::Keypad3), vehicle);
}

TEST_F(SpectatorRoad, SpectatorWithoutASideReadsNamesOfSidesAndNoWarnings) {
  Watch({}, false);
  platform::Tap(KeyCode::Escape);
  game.Run(1);
  EXPECT_TRUE(GameRun::Shown("LeaveDialog/Window"));
  EXPECT_EQ(GameRun::TextOf("Window/Hint"), "You can join another battle at once") << "a spectator has earned nothing";
  game.Look("spectator-leaves");
  EndBattle(2);
  game.Run(1);
  EXPECT_EQ(GameRun::TextOf("Outcome/Text"), "The red side wins");
}

TEST_F(SpectatorRoad, LatecomerReadsOnlyAboutVehiclesThatAppearLater) {
  BeginLate();
  AwaitVehicles();
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("Column/FeedLineRight (copy)")) << "the others have fought for minutes";
  const EntityId id = Battle().Id() + 204;
  // A copy taken before Unshare, so that the same vehicle can be shared again under its old id.
  const std::vector<ComponentPointer> parts = Server().Get(id).Components();
  Server().Unshare(id);
  game.Run(1);
  Server().Share(id, parts, "vehicle");
  EXPECT_TRUE(game.Until([] { return GameRun::Shown("Column/FeedLineRight (copy)") != nullptr; }, 300));
}

TEST_F(SpectatorRoad, LatecomerSeesOnlyTheOutcomeAfterTheEnd) {
  BeginLate();
  // The outcome is added before the client has all vehicles, so it enters a battle that is already
  // over.
  EndBattle(1);
  AwaitVehicles();
  game.Run(2);
  EXPECT_EQ(GameRun::TextOf("Outcome/Text"), "Your side wins");
  EXPECT_EQ(GameRun::Shown("Hud/Display")->GetComponent<CanvasGroup>()->Alpha, 0);
}

}  // namespace
}  // namespace game
