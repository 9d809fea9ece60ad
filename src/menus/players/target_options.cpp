/*
 * Opens a popup for a clicked player row, choosing its buttons from components that are already
 * present, and sends a friend request when the popup asks for one. `ShowOptions` works out which
 * player the row stands for and passes the options to the tooltip presenter. `Invite` handles the
 * event that comes back on the player's entity.
 */
#include "menus/players/target_options.h"

#include "framework/system.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friend_relations.h"
#include "menus/players/target_popup.h"
#include "model/rooms/room_components.h"
#include "model/user/block_list.h"
#include "model/user/current_user.h"
#include "platform/machine/input.h"
#include "ui/input/pointer_events.h"
#include "ui/tooltips/tooltip.h"

namespace game {

namespace {

/// Shows the popup of a player whom the server shares, without asking the server.
class TargetPopupSystem : public EntityLookup {
 public:
  struct PlayerNode : Node {
    Has<TargetOptionsView> View;
  };
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
    Has<BlockListComponent> Blocked;
  };
  TargetPopupSystem() {
    On<&TargetPopupSystem::ShowOptions>();
    On<&TargetPopupSystem::Invite>();
  }

  void ShowOptions(PointerClickEvent&, PlayerNode& row, All<UserNode> user) {
    // A row belongs either to a room member, which names its player by id, or directly to the
    // player's entity.
    const auto* member = row.Entity->TryGetComponentOf<RoomMemberComponent>();
    if (member && !HasEntity(member->UserId)) return;  // the player is just leaving the room
    IEntity& player = member ? GetEntityById(member->UserId) : *row.Entity;
    const bool isUser = player.HasComponentOf<CurrentUserComponent>();
    // False for a row outside a room, so the leader and remove buttons can then be visible but
    // disabled.
    const bool isInOwnRoom = member && user->Entity->HasComponentOf<CanInviteMarker>();
    const bool isFriend = player.HasComponentOf<AcceptedEntryMarker>();
    const bool isSilenced = user->Entity->HasComponentOf<SilencedMarker>();
    const bool isBlocked = user->Blocked->Ids.Contains(player.Id());
    TargetPopupOptions options{.Entity = player.Share()};
    // The other options stay false for the user's own row, and a false `Option1` selects the
    // user's own profile.
    if (isUser) {
      options.Option2 = !isSilenced;
    } else {
      options.Option1 = true;
      options.Option3 = options.Option5 = !isSilenced;
      options.Option4 = options.Option6 = isInOwnRoom;
      // At most one of these two is true, and neither is for a friend.
      options.Option7 = !isFriend && !isBlocked;
      options.Option8 = !isFriend && isBlocked;
    }
    TooltipPresenter::Instance()->ShowAt(Input::MousePosition(), options, row.View->Prefab, false);
  }

  void Invite(EntityActionFifthEvent&, Node& player, All<UserNode> user) {
    TargetActionRequestB request;
    request.TargetId = player.Entity->Id();
    request.Kind = TargetSource::Options;
    // Here the second id is the user's own, unlike requests from member rows and labels, where it
    // is the room's id or 0.
    request.SecondId = user->Entity->Id();
    ScheduleEventOnNode(request, *user);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, TargetPopupSystem);

}  // namespace
}  // namespace game
