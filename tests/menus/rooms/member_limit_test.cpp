#include "menus/rooms/member_limit.h"

#include "menus/rooms/battle_room_settings.h"
#include "model/rooms/room_components.h"
#include "ui/menu_views.h"

namespace game {
namespace {

struct MemberLimits : MenuViews {};

TEST_F(MemberLimits, ASlotIsOfferedWhileThereIsRoom) {
  auto slot = Make<LimitSlotView>(
      [](GameObject& object) { object.GetComponent<LimitSlotView>()->Slot = object.Child("Slot"); });
  With(slot);
  world.Entity("Room").AddComponentOf<RoomSettingsComponent>([](auto& room) { room.Settings.PrimaryLimit = 5; });
  std::vector<bool> offered;
  std::vector<IEntity*> members;
  for (int i = 0; i < 4; ++i) {
    members.push_back(&world.Entity("Member"));
    members.back()->AddComponentOf<RoomMemberComponent>();
    offered.push_back(slot->Slot->ActiveSelf());
  }
  EXPECT_THAT(offered, ElementsAre(true, true, true, false)) << "the user is the fifth";
  members.back()->RemoveComponentOf<RoomMemberComponent>();
  EXPECT_TRUE(slot->Slot->ActiveSelf());
}

}  // namespace
}  // namespace game
