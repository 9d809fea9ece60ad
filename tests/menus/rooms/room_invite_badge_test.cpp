/*
 * Checks how room invitations are counted in two places of the menu: a notice of their own and a
 * badge that adds them to the other notices. Invitations and withdrawals are sent as events to the
 * user, and the shown text is read afterwards. The text is set to a bare {count}, so the expected
 * strings are plain numbers.
 */
#include "menus/rooms/room_invite_badge.h"

#include "account/notices/request_events.h"
#include "menus/rooms/room_fixture.h"
#include "model/rooms/party_events.h"
#include "ui/menu/info_line_view.h"
#include "ui/tooltips/tooltip.h"

namespace game {
namespace {

struct RoomInviteBadge : RoomFixture {
  RoomInviteBadge() : RoomFixture({"RoomInviteBadgeSystem", "MenuBadgeFlowSystem"}) {}
};

TEST_F(RoomInviteBadge, InvitationsCountUntilTheyAreWithdrawn) {
  SetText("waiting", "{count}");
  const auto notice = Make<TooltipSource>([](auto& made, auto&) { made.Key = {"waiting"}; });
  Menu->CounterNotice = notice->GetGameObject();
  // Asker 1 invites twice but counts once, so three events give 2.
  for (EntityId asker : {1, 2, 1}) {
    RoomInviteEvent invite;
    invite.Ids = {asker, 99};
    Send(invite, User);
  }
  EXPECT_EQ(notice->Text, "2");
  for (EntityId asker : {1, 2}) Send(Of<RequestWithdrawnEvent>(asker), User);
  EXPECT_FALSE(IsShown(notice));
}

TEST_F(RoomInviteBadge, BadgeAddsInvitationsToNoticesUnlessTheUserIsInARoom) {
  SetText("waiting", "{count}");
  Menu->CounterBadge = Make<InfoLineView>([](auto&, GameObject& object) { Ui::Label(object, "Waiting"); });
  Menu->CounterBadgeKey = {"waiting"};
  Give(User, Of<NoticeListComponent>(std::vector<EntityId>{1, 2, 3}));
  RoomInviteEvent invite;
  invite.Ids = {4, 99};
  Send(invite, User);
  // Three notices and one invitation make 4. While the user is in a room the invitation is left
  // out, which gives 3.
  EXPECT_EQ(TextOf("Waiting"), "4");
  IEntity& entered = Open(BattleModeKind::Teams);
  EXPECT_EQ(TextOf("Waiting"), "3");
  Engine().DeleteEntity(entered);
  EXPECT_EQ(TextOf("Waiting"), "4");
  Menu->GetGameObject()->SetActive(false);  // as during a battle
  Menu->GetGameObject()->SetActive(true);
  EXPECT_EQ(TextOf("Waiting"), "4");
  // The withdrawal names the asker, which is the first of the two ids in the invitation.
  Send(Of<RequestWithdrawnEvent>(4), User);
  EXPECT_EQ(TextOf("Waiting"), "3");
}

}  // namespace
}  // namespace game
