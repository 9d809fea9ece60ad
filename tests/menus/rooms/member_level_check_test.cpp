#include "menus/rooms/member_level_check.h"

#include <gtest/gtest.h>

#include "framework/entity.h"
#include "framework/node.h"
#include "menus/navigation/navigation_world.h"
#include "menus/rooms/battle_room_settings.h"
#include "menus/rooms/room_choice.h"
#include "model/battle/team.h"
#include "model/items/item_components.h"
#include "model/rooms/room_components.h"

namespace game {
namespace {

struct MemberLevels : testing::Test, NavigationWorld {
  MemberLevels() : NavigationWorld({"MemberCheckSystem"}) {
    SetText("roomReady", "ready"), SetText("roomNotReady", "waits"), SetText("roomLeader", "leads");
  }

  IEntity& InRoom() {
    IEntity& entity = With();
    entity.JoinGroup<RoomGroupComponent>(RoomKey);
    return entity;
  }
  IEntity& Open(BattleModeKind mode, bool isAllowed = true) {
    room = &InRoom();
    room->AddComponentOf<RoomSettingsComponent>(
        [&](auto& made) { made.Settings.Mode = mode, made.Settings.PrimaryLimit = 3; });
    Give(*room, Of<JoinPermissionComponent>(isAllowed));
    return *room;
  }
  template <class... Components>
  IEntity& OnSide(std::uint8_t side, const Components&... components) {
    IEntity& entity = InRoom();
    Give(entity, Of<TeamComponent>(side), components...);
    return entity;
  }
  IEntity& Member(std::uint8_t side, int level = 1) {
    return OnSide(side, Of<RoomMemberComponent>(With(Of<LevelComponent>(level)).Id()));
  }

  static constexpr EntityId RoomKey = 77;
  IEntity* room = nullptr;
};

TEST_F(MemberLevels, EveryMemberIsAskedForHisLevel) {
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
  EXPECT_EQ(Count("MemberCheckEvent"), 4);
}

}  // namespace
}  // namespace game
