/*
 * Runs console lines and compares the events they send into the engine. The fixture makes a world
 * with the command system, a holder for the console prefab and an entity with a session, and
 * watches the events by the start of their names. Lines go straight to DevConsole::Execute, so
 * errors in arguments reach the test as exceptions.
 */
#include "devtools/console/dev_commands.h"

#include <gmock/gmock.h>

#include "devtools/console/dev_console.h"
#include "devtools/tools_world.h"
#include "model/session.h"

namespace game {
namespace {

class DevCommandsTest : public testing::Test {
 protected:
  DevCommandsTest() {
    GameObject::Create("Holder")->AddComponent<ConsolePrefabHolder>()->ConsolePrefab = DevConsole::Prefab();
    session.AddComponentOf<SessionComponent>();
  }

  // Has to stay the first field, because the two references below are taken from it.
  test::ToolsWorld world{"ExtendedDevCommandSystem"};
  IEntity& session = world.Entity();
  std::vector<std::string>& sent = world.Watch("DevCommand");
};

TEST_F(DevCommandsTest, EachCommandSendsItsEvent) {
  // Some arguments change places on the way: the experience comes second in the line but first in
  // the event. Two spaces in a row enclose an empty argument, here the duration. The item number
  // 5000000000 needs more than 32 bits.
  for (auto [line, event] : std::initializer_list<std::pair<std::string, std::string>>{
           {"points.add -5", "01(Points=-5)"},
           {"money.add Secondary 20", "02(Currency=Secondary, Amount=20)"},
           {"tutorial.reset", "03"},
           {"user.ban bob  rude", "04(User=bob, Duration=, Reason=rude)"},
           {"item.give hull", "05(Item=hull)"},
           {"level.set +3", "06(Level=3)"},
           {"battle.bots 4", "07(Count=4)"},
           {"user.kick bob", "08(User=bob)"},
           {"battle.time 60", "09(Seconds=60)"},
           {"battle.mode Duel", "10(Mode=Duel)"},
           {"battle.side 2", "11(Side=Second)"},
           {"user.rename bob rob", "12(User=bob, NewName=rob)"},
           {"announce we announce a pause", "13(Text=we a pause)"},
           {"item.experience 5000000000 7", "14(Experience=7, ItemId=5000000000)"},
           {"battle.finish", "15"},
           {"money.take Primary 9", "16(Amount=9, Currency=Primary)"}}) {
    // The list keeps growing, and exactly one event per line is expected.
    sent.clear();
    DevConsole::Execute(line);
    EXPECT_THAT(sent, testing::ElementsAre("DevCommandEvent" + event));
  }
}

TEST_F(DevCommandsTest, InvalidLinesSendNothing) {
  // The reason is missing, so there are fewer arguments than the command reads.
  EXPECT_THROW(DevConsole::Execute("user.ban bob day"), IndexError);
  // The second line has an empty first argument, the third exceeds a 32-bit integer, and the last
  // shows that the names of modes depend on case.
  for (const char* line : {"points.add many", "points.add  5", "points.add 3000000000", "battle.mode duel"}) {
    EXPECT_THROW(DevConsole::Execute(line), FormatError) << line;
  }
  DevConsole::Execute("crash");
  EXPECT_EQ(DevConsole::Output().back(), "not available");
  EXPECT_TRUE(sent.empty());
}

TEST_F(DevCommandsTest, TheConsoleWorksInTheNextSession) {
  world.Engine().DeleteEntity(session);
  // Without a session the command is still known but sends nothing, and it does not throw.
  DevConsole::Execute("battle.finish");
  EXPECT_TRUE(sent.empty());
  world.Entity().AddComponentOf<SessionComponent>();
  DevConsole::Execute("battle.finish");
  EXPECT_EQ(sent.size(), 1u);
  // The second session must not bring a second console with it.
  EXPECT_EQ(Object::FindObjectsOfType<DevConsole>().size(), 1u);
}

}  // namespace
}  // namespace game
