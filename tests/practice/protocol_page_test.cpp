// Checks that docs/protocol.md lists everything that a server must send. The practice server sends only the listed
// components.

#include <gmock/gmock.h>

#include "app/battle_run.h"
#include "battle/vehicle/driving/chassis.h"
#include "platform/audio/testing.h"
#include "platform/core/pattern.h"
#include "platform/machine/files.h"
#include "practice/class_list.h"
#include "practice/practice_player.h"

using namespace game;
using test::GameRun;

namespace {

using Names = std::set<std::string>;

std::vector<std::string> LinesOfPage() {
  // The real path of the content folder is needed, because its parent is where the docs folder
  // lies. A link would lead to another parent.
  return File::ReadAllLines(std::filesystem::canonical(test::PracticeMachine::Content()).parent_path() /
                            "docs/protocol.md");
}

/// Reads the table "What an entity needs": component names by the name of the entity.
std::map<std::string, Names> NeededComponents() {
  std::map<std::string, Names> needed;
  bool isInTable = false;
  for (const std::string& line : LinesOfPage()) {
    // Any heading ends the table, since this turns the flag off again unless the heading is the
    // wanted one.
    if (line.starts_with("#")) isInTable = line == "### What an entity needs";
    // A row needs a first cell of small letters and spaces and a backquote after it, so the line
    // that divides the head from the table is not taken for an entity.
    const auto row = TextPattern("^\\| ([a-z ]+) \\| .*`").Find(line);
    if (!isInTable || !row) continue;
    // Each word in backquotes is a component. A row for "tank" that names `A` and `B` gives
    // needed["tank"] = {A, B}, and a second row for it would add to the same set.
    for (const PatternMatch& name : TextPattern("`(\\w+)`").FindAll(line))
      needed[row->Groups[1]].insert(name.Groups[1]);
  }
  return needed;
}

struct ProtocolPage : testing::Test {
  ProtocolPage() {
    // The game has to drive by itself, because these tests press no keys.
    SelfDrive::IsOn() = true;
    EXPECT_TRUE(run.Until(&GameRun::IsConnected));
  }
  LineFaults& Faults() { return machine.Server.Player().Client.Faults; }
  bool UntilDriving() {
    return run.Until([] { return IEngine::Select<test::DrivingNode>().size() == 1; });
  }

  const std::map<std::string, Names> needed = NeededComponents();
  std::map<std::string, Names> missing = needed;  // used until the end of the server, so declared before it
  test::PracticeMachine machine;
  GameRun run{machine};
};

}  // namespace

TEST_F(ProtocolPage, PageListsEveryComponentThatABattleNeeds) {
  // The callback decides for each component whether it is kept from the game. Entities that the
  // page does not name are sent whole. For the others, a component that the page lists is struck
  // from missing and sent, and one that it does not list is concealed. The battle thus shows that
  // the page is enough, and missing shows that it lists nothing too much.
  Faults().Conceals = [this](const ServerEntity& entity, const ClassInfo& component) {
    const auto known = needed.find(entity.Name());
    if (known == needed.end()) return false;
    missing[entity.Name()].erase(std::string(component.Name));
    return !known->second.contains(std::string(component.Name));
  };
  ASSERT_TRUE(UntilDriving());
  EXPECT_TRUE(run.Until([] { return ShotRecord::Current().HasFought() && ShotRecord::Current().Hits > 0; }, 60 * 60));
  run.Run(0.5f);
  EXPECT_TRUE(std::ranges::any_of(platform::SoundCalls(), [](const platform::SoundCall& call) {
    return call.What == platform::SoundCall::Play && call.Source && call.Source->Clip->Name() == "ArmourHit";
  })) << "a hit on the armour is heard";
  for (auto& [entity, components] : missing) EXPECT_THAT(components, testing::IsEmpty()) << entity;
  // Without this count the test would also pass if no row of the table could be read.
  EXPECT_THAT(needed, testing::SizeIs(11));
}

TEST_F(ProtocolPage, VehicleCannotDriveWithoutItsChassis) {
  Faults().Conceals = [](const ServerEntity&, const ClassInfo& component) {
    return component.Is(ClassOf<ChassisConfigComponent>());
  };
  const auto hasControl = [] { return IEngine::Select<test::DrivingNode>().size() == 1; };
  ASSERT_TRUE(run.Until(hasControl));
  // The vehicle has a driver by now, so a distance of 0 means that it cannot move, not that it had
  // no time to begin.
  run.Run(2);
  EXPECT_EQ(ShotRecord::Current().Distance, 0);

  // This ends the hiding for what is sent from now on. The chassis was held back earlier, so it is
  // removed and added again below to be sent once more.
  Faults().Conceals = nullptr;
  ServerClient& client = machine.Server.Player().Client;
  for (EntityId id = 0; id < 100'000; ++id) {
    ServerEntity* vehicle = client.Find(id);
    if (!vehicle || !vehicle->HasComponentOf<ChassisConfigComponent>()) continue;
    // The shared pointer keeps the component alive between its removal and its return.
    const auto chassis = vehicle->ShareComponentOf<ChassisConfigComponent>();
    vehicle->RemoveComponent(ClassOf<ChassisConfigComponent>());
    client.Add(*vehicle, chassis);
  }
  EXPECT_TRUE(run.Until([] { return ShotRecord::Current().HasFought(); }, 60 * 60));
}

TEST(ClassList, ListContainsTheExamplesOfThePage) {
  const std::string all = ClassList::Text();
  int shown = 0;
  for (const std::string& line : LinesOfPage()) {
    if (!TextPattern("^(component|group|event|record) \\w+( |:)").Find(line)) continue;
    // The line break makes the whole rest of the line count, so an example that is shortened on
    // the page fails.
    EXPECT_THAT(all, testing::HasSubstr(line + "\n"));
    ++shown;
  }
  // The fixed count notices when the examples change their form and the pattern no longer finds
  // them.
  EXPECT_EQ(shown, 5);
  EXPECT_THAT(all, testing::HasSubstr("\nenumeration BattleModeKind: 0 FreeForAll, 1 Teams"));
  // The numbers have a gap between 2 and 4, so the list must print them and cannot leave the
  // reader to count.
  EXPECT_THAT(all, testing::HasSubstr("\nenumeration TargetSource: 0 Label, 1 Member, 2 Name, 4 Options\n"));
}
