#include "menus/rooms/room_invite_badge.h"

#include "account/notices/request_events.h"
#include "menus/rooms/room_fixture.h"
#include "ui/tooltips/tooltip.h"

namespace game {
namespace {

struct RoomInviteBadge : RoomFixture {
  RoomInviteBadge() : RoomFixture({"RoomInviteBadgeSystem"}) {}
};

TEST_F(RoomInviteBadge, InvitationsAreCountedUntilTheyAreWithdrawn) {
  SetText("waiting", "{count}");
  const auto notice = Make<TooltipSource>([](auto& made, auto&) { made.Key = {"waiting"}; });
  Menu->CounterNotice = notice->GetGameObject();
  for (EntityId asker : {1, 2, 1}) {
    RoomInviteEvent invite;
    invite.Ids = {asker, 99};
    Send(invite, User);
  }
  EXPECT_EQ(notice->Text, "2");
  for (EntityId asker : {1, 2}) Send(Of<RequestWithdrawnEvent>(asker), User);
  EXPECT_FALSE(IsShown(notice));
}

}  // namespace
}  // namespace game
