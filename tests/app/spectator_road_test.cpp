#include <gmock/gmock.h>

#include "app/battle_run.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/hud/hud_nodes.h"
#include "battle/teams/relation_marker.h"
#include "battle/world/battle_progress.h"
#include "model/battle/team.h"
#include "platform/machine/cursor.h"

namespace game {
namespace {

using test::GameRun;

/// Watches a battle of the practice server. The server shares the player's own vehicle without its components, so the
/// player never has one.
class SpectatorRoad : public testing::Test {
 protected:
  void Watch(const PracticeRules& rules, bool hasSide) {
    ASSERT_TRUE(game.Until([&] { return GameRun::IsConnected() && machine.Server.Player().IsSignedIn(); }));
    Server().Faults.Conceals = [=](const ServerEntity& entity, const ClassInfo& component) {
      const EntityId place = entity.Id() > 1000 ? entity.Id() % 1000 : 0;
      if (place == 201 || place == 301) return true;  // the vehicle and its gun
      return place == 101 && !hasSide &&
             (component.Is(ClassOf<TeamComponent>()) || component.Is(ClassOf<TeamGroupComponent>()));
    };
    machine.Server.Player().EnterBattle(rules);
    ASSERT_TRUE(
        game.Until([] { return GameRun::IsConnected() && IEngine::Select<HudNodes::OtherVehicle>().size() == 5; }));
    game.Run(1);
  }
  ServerClient& Server() const { return machine.Server.Player().Client; }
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

TEST_F(SpectatorRoad, SpectatorSeesHisSideInBlue) {
  Watch({.Team = 2}, true);
  EXPECT_EQ(KindsOfVehicles(), "++---");
  EXPECT_FALSE(GameRun::Shown("HealthMirror/Caption")) << "a spectator has no hull";
}

TEST_F(SpectatorRoad, SpectatorWithoutASideSeesSideOneInBlue) {
  Watch({.Team = 2}, false);
  EXPECT_EQ(KindsOfVehicles(), "--+++");
}

TEST_F(SpectatorRoad, SpectatorBeginsInFreeFlightAndCanAlwaysReturnToAVehicle) {
  Watch({}, true);
  EXPECT_EQ(*Cursor::LockState, CursorLockMode::Locked);
  EXPECT_TRUE(GameRun::Shown("Message/FlyingHint"));
  const Vector3 start = ViewPoint();
  platform::Press(KeyCode::W);
  game.Run(1);
  platform::Release(KeyCode::W);
  EXPECT_GT(Vector3::Distance(start, ViewPoint()), 5);

  platform::Tap(KeyCode::Tab);
  game.Run(0.5f);
  EXPECT_TRUE(GameRun::Shown("SpectatorLines/hudKeysSpectator"));
  EXPECT_FALSE(GameRun::Shown("Lines/hudKeysDrive"));

  const auto watched = [] { return IEngine::Select<NodeWith<CameraTargetMarker>>(); };
  for (int i = 0; i < 2; ++i) {
    platform::Tap(KeyCode::M);
    game.Run(2);
    ASSERT_EQ(watched().size(), 1u);
    EXPECT_FALSE(Flies());
    const EntityId vehicle = (*watched().begin()).Id();
    for (EntityId gone : {vehicle + 100, vehicle}) Server().Unshare(gone);
    game.Run(0.1f);
  }
}

}  // namespace
}  // namespace game
