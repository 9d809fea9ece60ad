#include "menus/players/invitations.h"

#include "account/chat/chat_message.h"
#include "account/notices/request_notices.h"
#include "framework/engine/system_target.h"
#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friend_relations.h"
#include "model/items/item_components.h"
#include "model/rooms/room_components.h"
#include "model/user/user_components.h"
#include "ui/gauges/countdown_bar.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/menu/menu_scene.h"
#include "ui/popups/popup_window.h"
#include "ui/text/label_views.h"

namespace game {

namespace {

/// Whom the user has invited, and who has come.
class InvitationSystem : public EntityLookup {
 public:
  struct MemberNode : Node {
    Has<RoomGroupComponent> Room;
    Has<RoomMemberComponent> Member;
    Has<NameTextComponent> Name;
  };
  struct RowNode : Node {
    Has<InvitationView> View;
  };

  InvitationSystem() {
    On<&InvitationSystem::InviteOrAsk>();
    On<&InvitationSystem::Confirm>();
    On<&InvitationSystem::NoteInvitation>();
    On<&InvitationSystem::ShowFallback>();
    On<&InvitationSystem::ShowRow>();
    On<&InvitationSystem::ShowOutcome>();
    On<&InvitationSystem::AnnounceMember>();
  }

  void InviteOrAsk(InvitationWantedEvent&, NodeWith<NameTextComponent>& player, TheUser user, TheMenu menu) {
    const auto* level = player.Entity->TryGetComponentOf<LevelComponent>();
    const bool isBeginner = level && level->Level <= InvitationQuestion::HighestBeginnerLevel;
    if (!isBeginner && !player.Entity->HasComponentOf<EntryInBattleMarker>()) return Invite(player.Entity->Id(), *user);
    const Ref<InvitationQuestion> question = menu->Find<InvitationQuestion>();
    question->Player = player.Entity->Id();
    question->SetTitleAndShow(WithoutMarkup(player.Its->Text), menu->Background());
  }

  void Confirm(InvitationConfirmEvent&, NodeWith<InvitationQuestion>& question, TheUser user) {
    if (!question.Its->IsOpen) return;  // it fades out
    question.Its->Close();
    Invite(question.Its->Player, *user);
  }

  void NoteInvitation(EntryInviteEvent&, Node& player) { Note(player.Entity->Id()); }

  /// The open popup of a friend whom the user has lost no longer offers to ask him for a place.
  void ShowFallback(AcceptedIdRemovedEvent& event, UserEntity&) {
    for (const auto& popup : Object::FindObjectsOfType<EntryActionPopup>()) {
      if (popup->Entity && popup->Entity->Id() == event.Id) popup->ShowFallback();
    }
  }

  void ShowRow(ComponentAddedEvent&, RowNode& row) { Show(*row.View, row.Entity->Id()); }

  void ShowOutcome(InvitationAnsweredEvent& event, UserEntity&, All<NodeList<RowNode>> rows) {
    if (!event.Accepted) invitedAt.erase(event.Player);
    for (RowNode& row : rows) {
      if (row.Entity->Id() != event.Player) continue;
      row.View->Countdown->Finish(event.Accepted);
      row.View->Button->SetSelectableInteractable(!event.Accepted);
    }
  }

  void AnnounceMember(ComponentAddedEvent&, MemberNode& member,
                      Joined<RoomGroupComponent, NodeList<MemberNode>> members, TheUser user,
                      All<NodeWith<NoticeTexts>> slot) {
    const EntityId own = user->Entity->Id(), player = member.Member->UserId;
    const bool isOwnRoom =
        std::any_of(members.begin(), members.end(), [=](MemberNode& other) { return other.Member->UserId == own; });
    NoticeTexts& texts = *slot->Its;
    if (player == own || !isOwnRoom || !texts.CanShow()) return;
    texts.LastPlayer = player;
    texts.LastRoom = member.Room->Key;
    const auto* lists = user->Entity->TryGetComponentOf<EntryListsComponent>();
    const LocalizedKey& key = invitedAt.erase(player)                        ? texts.InvitedJoined
                              : lists && lists->AcceptedIds.Contains(player) ? texts.FriendJoined
                                                                             : texts.Joined;
    texts.Spawner->Spawn(texts.JoinTemplate)
        ->GetComponent<FadingPopup>()
        ->Show(ReplaceAll(key.Text(), NoticeTexts::NamePlaceholder, WithoutMarkup(member.Name->Text)));
  }

 private:
  void Invite(EntityId player, const Node& user) {
    Note(player);
    InvitePlayersEvent invitation;
    invitation.Ids = {player};
    ScheduleEventOnNode(invitation, user);
  }

  void Note(EntityId player) {
    invitedAt[player] = WallClock::Local();
    for (RowNode& row : NodesOfType<RowNode>()) {
      if (row.Entity->Id() == player) Show(*row.View, player);
    }
    PlayerInvitedEvent invited;
    invited.Id = player;
    ScheduleEvent(invited, *SystemTarget::Create());
  }

  void Show(const InvitationView& view, EntityId player) const {
    const auto invited = invitedAt.find(player);
    invited == invitedAt.end() ? view.Countdown->HideAll() : view.Countdown->StartFrom(invited->second);
    view.Button->SetSelectableInteractable(invited == invitedAt.end());
  }

  std::map<EntityId, std::int64_t> invitedAt;  // local time
};
INSTALL("NoticesInstaller.Install", 500, InvitationSystem);

void BuildInvitationQuestion(MenuScene& scene) { InvitationQuestion::Build(*scene.Popups); }
MENU_PART(510, BuildInvitationQuestion);  // in front of the players to choose from

}  // namespace

Ref<InvitationQuestion> InvitationQuestion::Build(GameObject& parent) {
  return AddPopupWindow<InvitationQuestion>(
      parent, "Invitation", {600, 240}, [](InvitationQuestion& question, GameObject& window) {
        question.TitleLabel = Ui::Label(window, "Title");
        question.TitleKey = {"request.inviteAnyway"};
        EntityEvents::AddButton<InvitationConfirmEvent>(window, "Invite", "room.invite");
        Ui::Action(window, "Cancel", "store.cancel", Ref<PopupBase>(&question), &PopupBase::Close);
      });
}

REGISTER(InvitePlayersEvent);

}  // namespace game
