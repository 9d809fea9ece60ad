/*
 * Sends a check to a room and expects it to fail as soon as one member is below the required
 * level.
 */
#include "menus/rooms/member_level_check.h"

#include "menus/rooms/room_fixture.h"

namespace game {
namespace {

struct MemberLevels : RoomFixture {
  MemberLevels() : RoomFixture({"MemberCheckSystem"}) {}
};

TEST_F(MemberLevels, LevelOfEveryMemberIsChecked) {
  Give(Open(BattleModeKind::Teams), Of<RequiredLevelComponent>(3));
  const auto check = [&] {
    MemberCheckEvent event;
    Send(event, *room);
    return event.Answer;
  };
  EXPECT_TRUE(check());
  Member(1, 3);
  EXPECT_TRUE(check());
  Member(1, 2), Member(2, 9);
  Events.clear();
  EXPECT_FALSE(check());
  // One event goes to the room and one to each of its three members.
  EXPECT_EQ(Count("MemberCheckEvent"), 4);
}

}  // namespace
}  // namespace game
