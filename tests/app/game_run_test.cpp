#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"

using namespace game;
using test::GameRun;

namespace {

struct OwnUserNode : Node {
  Has<CurrentUserComponent> Own;
  Has<NameTextComponent> Name;
};

bool IsInMenu() {
  return GameRun::IsConnected() && GameRun::Shown("Home/Play") && !IEngine::Select<OwnUserNode>().empty();
}
std::string OwnName() { return IEngine::NodesOfType<OwnUserNode>()[0].Name->Text; }

}  // namespace

TEST(GameRun, TwoGamesRunInOneProcess) {
  test::SharedMachine machine;
  GameRun first(machine), second(machine);
  ASSERT_TRUE(first.Until(IsInMenu));
  ASSERT_TRUE(second.Until(IsInMenu));
  first.Enter();
  EXPECT_EQ(OwnName(), "player");
  second.Enter();
  EXPECT_EQ(OwnName(), "player2");
}
