#include "menus/rooms/room_invite_badge.h"

#include "account/notices/request_events.h"
#include "framework/system.h"
#include "menus/play/battle_search.h"
#include "menus/rooms/battle_room_settings.h"
#include "model/user/current_user.h"
#include "ui/menu/screen_state_manager.h"

namespace game {

REGISTER(MenuIdleFlag);

namespace {

/// Counts the invitations to rooms on the menu's badge and notice.
class RoomInviteBadgeSystem : public EntityLookup {
 public:
  using UserNode = NodeWith<CurrentUserComponent>;
  using InRoom = All<Optional<NodeWith<RoomSettingsComponent>>>;

  RoomInviteBadgeSystem() {
    On<&RoomInviteBadgeSystem::CountInvite>();
    On<&RoomInviteBadgeSystem::ForgetWithdrawn>();
    On<&RoomInviteBadgeSystem::ForgetAnswered>();
    On<&RoomInviteBadgeSystem::SyncIdleFlag>();
  }

  void CountInvite(RoomInviteEvent& invite, UserNode& user, InRoom room) {
    if (!invite.Ids.empty()) AskersOf(user).Add(invite.Ids.front());
    ShowPending(user, static_cast<bool>(room));
  }
  void ForgetWithdrawn(RequestWithdrawnEvent& event, UserNode& user, InRoom room) {
    if (AskersOf(user).Remove(event.Asker)) ShowPending(user, static_cast<bool>(room));
  }
  void ForgetAnswered(RequestAnswerEvent& answer, UserNode& user, InRoom room) {
    if (answer.IsFirstKind || answer.Ids.empty()) return;
    if (AskersOf(user).Remove(answer.Ids.front())) ShowPending(user, static_cast<bool>(room));
  }

  void SyncIdleFlag(FrameEvent&, NodeWith<MenuIdleFlag>& flag, InRoom room,
                    All<NodeList<NodeWith<SearchComponent>>> searches) {
    flag.Its->IsIdle = !room && searches.empty();
  }

 private:
  static OrderedSet<EntityId>& AskersOf(UserNode& user) {
    user.Entity->AddComponentIfAbsent<PendingRoomInvites>();
    return user.Entity->GetComponentOf<PendingRoomInvites>().Askers;
  }

  static void ShowPending(UserNode& user, bool isBlocked) {
    auto menu = ScreenStateManager::Instance();
    if (!menu) return;
    const int count = static_cast<int>(AskersOf(user).size());
    if (menu->CounterBadge) count > 0 && !isBlocked ? menu->ShowCounterBadge(count, true) : menu->HideCounterBadge();
    if (menu->CounterNotice) count > 0 ? menu->ShowCounterNotice(count) : menu->HideCounterNotice();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, RoomInviteBadgeSystem);

}  // namespace
}  // namespace game
