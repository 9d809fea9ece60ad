/*
 * Starts two whole games against one shared practice server in a single process, and checks that
 * the server gives each connection a user of its own.
 */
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
  std::set<std::string> names;
  for (GameRun* game : {&first, &second}) {
    // OwnName reads static state, so without this call both names would come from the second game,
    // which Until entered last.
    game->Enter();
    names.insert(OwnName());
  }
  EXPECT_EQ(names, (std::set<std::string>{"player", "player2"}));  // in the order of their connections
}
