/*
 * Keeps the set of players who invited the user and redraws the menu's badge and notice when it
 * changes, when the user enters or leaves a room, or when the menu appears. The handlers pass
 * through ShowPending, which stores the room state on the user before anything is drawn. The badge
 * adds the invitations to the other notices only outside a room, while the notice counts them
 * everywhere.
 */
#include "menus/rooms/room_invite_badge.h"

#include "account/notices/request_events.h"
#include "framework/system.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/party_events.h"
#include "model/user/current_user.h"
#include "ui/menu/screen_state_manager.h"

namespace game {

namespace {

/// Shows the number of invitations to rooms on the menu's badge and notice.
class RoomInviteBadgeSystem : public EntityLookup {
 public:
  using UserNode = NodeWith<CurrentUserComponent>;
  using RoomNode = NodeWith<RoomSettingsComponent>;
  using InRoom = All<Optional<RoomNode>>;

  RoomInviteBadgeSystem() {
    On<&RoomInviteBadgeSystem::CountInvite>();
    On<&RoomInviteBadgeSystem::ForgetWithdrawn>();
    On<&RoomInviteBadgeSystem::ForgetAnswered>();
    On<&RoomInviteBadgeSystem::EnterRoom>();
    On<&RoomInviteBadgeSystem::LeaveRoom>();
    On<&RoomInviteBadgeSystem::ShowInMenu>();
  }

  void CountInvite(RoomInviteEvent& invite, UserNode& user, InRoom room) {
    if (!invite.Ids.empty()) PendingOf(user).Askers.Add(invite.Ids.front());
    ShowPending(user, static_cast<bool>(room));
  }
  void ForgetWithdrawn(RequestWithdrawnEvent& event, UserNode& user, InRoom room) {
    // Redraws only if the asker was in the set, so an unknown or repeated withdrawal changes
    // nothing.
    if (PendingOf(user).Askers.Remove(event.Asker)) ShowPending(user, static_cast<bool>(room));
  }
  void ForgetAnswered(RequestAnswerEvent& answer, UserNode& user, InRoom room) {
    if (answer.IsFirstKind || answer.Ids.empty()) return;
    if (PendingOf(user).Askers.Remove(answer.Ids.front())) ShowPending(user, static_cast<bool>(room));
  }
  // The event itself tells the state, so no room is looked up. Replaced rules cause a removal and
  // an addition, and the second call restores the state.
  void EnterRoom(ComponentAddedEvent&, RoomNode&, All<UserNode> user) { ShowPending(*user, true); }
  void LeaveRoom(ComponentRemovedEvent&, RoomNode&, All<UserNode> user) { ShowPending(*user, false); }
  void ShowInMenu(ComponentAddedEvent&, NodeWith<ScreenStateManager>&, All<UserNode> user, InRoom room) {
    ShowPending(*user, static_cast<bool>(room));
  }

 private:
  static PendingRoomInvites& PendingOf(UserNode& user) {
    user.Entity->AddComponentIfAbsent<PendingRoomInvites>();
    return user.Entity->GetComponentOf<PendingRoomInvites>();
  }

  // With 2 notices and 3 invitations, the badge shows 5 outside a room and 2 inside, and the
  // notice shows 3 in both cases. Without a menu the state is still stored, and ShowInMenu draws
  // it later.
  static void ShowPending(UserNode& user, bool isInRoom) {
    PendingRoomInvites& pending = PendingOf(user);
    pending.IsInRoom = isInRoom;
    auto menu = ScreenStateManager::Instance();
    if (!menu) return;
    std::size_t notices = 0;
    // Uses the latest list, because the server can share a new list before it removes the old one.
    for (auto& list : NodesOfType<NodeWith<NoticeListComponent>>()) notices = list.Its->Entries.size();
    if (menu->CounterBadge) PendingRoomInvites::ShowOnMenu(*menu, notices);
    const int count = static_cast<int>(pending.Askers.size());
    if (menu->CounterNotice) count > 0 ? menu->ShowCounterNotice(count) : menu->HideCounterNotice();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, RoomInviteBadgeSystem);

}  // namespace

// Finds the user itself, so a caller needs only the number of notices. A missing user or component
// counts as no invitations. The caller checks that the menu has a badge.
void PendingRoomInvites::ShowOnMenu(ScreenStateManager& menu, std::size_t notices) {
  const auto user = CurrentUser::Entity();
  const auto* pending = user ? user->TryGetComponentOf<PendingRoomInvites>() : nullptr;
  const std::size_t invitations = pending && !pending->IsInRoom ? pending->Askers.size() : 0;
  const int count = static_cast<int>(notices + invitations);
  count > 0 ? menu.ShowCounterBadge(count, invitations > 0) : menu.HideCounterBadge();
}

}  // namespace game
