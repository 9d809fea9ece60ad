/*
 * Turns a click on a player's row into a popup of options, worked out from markers on the player
 * and on the user. An invitation chosen there comes back as an event on the player's entity and
 * goes out as a request on the user's.
 */
#include "ui/core/target_options.h"

#include "account/current_user.h"
#include "framework/system.h"
#include "menus/panels/entry_relations.h"
#include "platform/machine/input.h"
#include "ui/core/entry_popup.h"
#include "ui/core/target_popup.h"
#include "ui/core/tooltip.h"
#include "ui/widgets/pointer_events.h"
#include "ui/widgets/room_components.h"

namespace game {

REGISTER(BlockListComponent);
REGISTER(SilencedMarker);

namespace {

/// Shows what can be done about a player without asking the server.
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
    // A row in a room only refers to its player by id; any other row is the player's own entity.
    const auto* member = row.Entity->TryGetComponentOf<RoomMemberComponent>();
    if (member && !HasEntity(member->UserId)) return;  // he is just leaving
    IEntity& player = member ? GetEntityById(member->UserId) : *row.Entity;
    const bool isUser = player.HasComponentOf<CurrentUserComponent>();
    const bool canInvite = user->Entity->HasComponentOf<CanInviteMarker>();
    const bool isFriend = player.HasComponentOf<AcceptedEntryMarker>();
    // Silence and the right to invite are read from the user, not from the player who was clicked.
    const bool isSilenced = user->Entity->HasComponentOf<SilencedMarker>();
    const bool isBlocked = user->Blocked->Ids.Contains(player.Id());
    TargetPopupOptions options{.Entity = player.Share()};
    if (isUser) {
      options.Option2 = !isSilenced;
    } else {
      options.Option1 = true;
      options.Option3 = options.Option5 = !isSilenced;
      options.Option4 = options.Option6 = canInvite;
      // At most one of these two is set, and for a friend neither is: a friend can be neither
      // blocked nor unblocked from here.
      options.Option7 = !isFriend && !isBlocked;
      options.Option8 = !isFriend && isBlocked;
    }
    TooltipPresenter::Instance()->ShowAt(Input::MousePosition(), options, row.View->Prefab, false);
  }

  void Invite(EntityActionFifthEvent&, Node& player, All<UserNode> user) {
    // The request names both sides: the target is the player who received the event, the second id
    // is the user.
    TargetActionRequestB request;
    request.TargetId = player.Entity->Id();
    request.Kind = TargetSource::Options;
    request.SecondId = user->Entity->Id();
    ScheduleEventOnNode(request, *user);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, TargetPopupSystem);

}  // namespace
}  // namespace game
