/*
 * Sends the user's invitations to a room, tracks them until they are answered, and announces
 * players who join. An invitation is sent directly or after a confirming question, and in both
 * cases `Note` records it, starts its timer and updates the player's rows. The record in
 * `invitations` ends with the player's answer or with the announcement that the player has joined,
 * whichever comes first, so the two don't both report it. Members without a known name wait in
 * `unnamed` until the name arrives.
 */
#include "menus/players/invitations.h"

#include "account/notices/request_notices.h"
#include "framework/engine/system_target.h"
#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friend_relations.h"
#include "menus/players/friend_rows.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/rooms/room_components.h"
#include "model/user/user_components.h"
#include "ui/gauges/countdown_bar.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/menu/menu_scene.h"
#include "ui/popups/popup_window.h"
#include "ui/popups/text_message.h"
#include "ui/text/color_tags.h"
#include "ui/text/state_captions.h"

namespace game {

namespace {

/// Sends the user's invitations, and announces answers and new members of the room.
class InvitationSystem : public EntityLookup {
 public:
  struct MemberNode : Node {
    Has<RoomGroupComponent> Room;
    Has<RoomMemberComponent> Member;
  };
  using PlayerNode = NodeWith<NameTextComponent>;
  struct RowNode : Node {
    Has<InvitationView> View;
  };
  // Adds a marker to the row, so that handlers also run when the player gains or loses that marker
  // while the row exists.
  template <class Marker>
  struct MarkedRowNode : RowNode {
    Has<Marker> Mark;
  };

  InvitationSystem() {
    On<&InvitationSystem::InviteOrAsk>();
    On<&InvitationSystem::Confirm>();
    On<&InvitationSystem::NoteInvitation>();
    On<&InvitationSystem::ShowFallback>();
    On<&InvitationSystem::ShowRow>();
    On<&InvitationSystem::CloseRow>();
    On<&InvitationSystem::TellWhetherWaiting>();
    On<&InvitationSystem::Expire>();
    On<&InvitationSystem::ShowOutcome>();
    On<&InvitationSystem::AnnounceMember>();
    On<&InvitationSystem::AnnounceNamed>();
    On<&InvitationSystem::Forget>();
  }

  void InviteOrAsk(InvitationWantedEvent&, NodeWith<NameTextComponent>& player, TheUser user, TheMenu menu) {
    const auto* level = player.Entity->TryGetComponentOf<LevelComponent>();
    // A player without a level component doesn't count as a beginner, and is invited without a
    // question unless in a battle.
    const bool isBeginner = level && level->Level <= InvitationQuestion::HighestBeginnerLevel;
    if (!isBeginner && !player.Entity->HasComponentOf<EntryInBattleMarker>()) return Invite(*player.Entity, *user);
    const Ref<InvitationQuestion> question = menu->Find<InvitationQuestion>();
    question->Player = player.Entity->Id();
    question->SetTitleAndShow(WithoutMarkup(player.Its->Text), menu->Background());
  }

  void Confirm(InvitationConfirmEvent&, NodeWith<InvitationQuestion>& question, TheUser user) {
    if (!question.Its->IsOpen) return;  // the window is already fading out
    question.Its->Close();
    // The player's entity may have gone while the question was open; then no invitation is sent.
    if (HasEntity(question.Its->Player)) Invite(GetEntityById(question.Its->Player), *user);
  }

  // Covers invitations that other code sends with these events. `Invite` calls `Note` itself and
  // sends a different event.
  void NoteInvitation(AnyOf<EntryInviteEvent, EntryActionRequest>, Node& player, TheUser user) {
    Note(*player.Entity, *user);
  }

  /// Removes the button that asks for a place from the open popup of a former friend.
  void ShowFallback(AcceptedIdRemovedEvent& event, UserEntity&) {
    for (const auto& popup : Object::FindObjectsOfType<EntryActionPopup>()) {
      if (popup->Entity && popup->Entity->Id() == event.Id) popup->ShowFallback();
    }
  }

  void ShowRow(ComponentAddedEvent&,
               AnyOf<RowNode, MarkedRowNode<EntryOnlineMarker>, MarkedRowNode<AcceptedEntryMarker>> changed) {
    RowNode& row = changed;
    Show(*row.View, *row.Entity);
  }
  void CloseRow(ComponentRemovedEvent&,
                AnyOf<MarkedRowNode<EntryOnlineMarker>, MarkedRowNode<AcceptedEntryMarker>> changed) {
    RowNode& row = changed;
    // Losing either marker is enough to hide the button, because `Show` requires both. The button
    // may already be gone when the row is being removed.
    if (row.View->Button) row.View->Button->GetGameObject()->SetActive(false);
  }

  void TellWhetherWaiting(InvitationQuery& query, Node& player) { query.IsWaiting = IsWaiting(*player.Entity); }

  /// Lets the user invite the player again. The player's answer may still arrive, and is reported then.
  void Expire(InvitationExpiredEvent& expired, UserEntity&, All<NodeList<RowNode>> rows) {
    const auto invited = invitations.find(expired.Player);
    // The time identifies the invitation. If a player refuses and is invited again before the
    // first timer ends, the first event carries the older time and is ignored, so the new
    // countdown goes on.
    if (invited == invitations.end() || invited->second.At != expired.At) return;
    // The record stays in the map, so that a late answer can still be reported with the name.
    invited->second.HasExpired = true;
    for (RowNode& row : rows) {
      if (row.Entity->Id() == expired.Player) Show(*row.View, *row.Entity);
    }
  }

  /// Reports the player's answer, unless the player is already in the room and was announced there.
  void ShowOutcome(InvitationAnsweredEvent& event, UserEntity& user, All<NodeList<RowNode>> rows) {
    // Takes the record out while reading it, so an answer is reported once. Without a record there
    // is no message, but the rows below are still updated.
    if (const auto invited = invitations.extract(event.Player))
      Tell(user, event.Accepted ? "request.invitedJoined" : "request.refused", invited.mapped().Name);
    for (RowNode& row : rows) {
      if (row.Entity->Id() != event.Player) continue;
      row.View->Countdown->Finish(event.Accepted);
      // After a refusal the player can be invited again; after an acceptance the button stays
      // disabled.
      Enable(*row.View, !event.Accepted);
    }
  }

  void AnnounceMember(ComponentAddedEvent&, MemberNode& member, TheUser user, All<NodeWith<NoticeTexts>> slot) {
    const EntityId player = member.Member->UserId;
    const bool isNamed = HasEntity(player) && GetEntityById(player).HasComponentOf<NameTextComponent>();
    // A member can arrive before the entity with the name. The id is then kept for
    // `AnnounceNamed`.
    isNamed ? Announce(member, *user->Entity, *slot->Its) : void(unnamed.insert(player));
  }
  void AnnounceNamed(ComponentAddedEvent&, PlayerNode& player, Each<All<MemberNode>> member, TheUser user,
                     All<NodeWith<NoticeTexts>> slot) {
    const EntityId id = player.Entity->Id();
    // The ids are compared first, so `erase` runs only when the matching member is at hand. Its
    // result limits the announcement to members who were waiting for a name.
    if (member->Member->UserId == id && unnamed.erase(id) > 0) Announce(*member, *user->Entity, *slot->Its);
  }

  void Forget(ComponentRemovedEvent&, UserEntity&) {  // the user signs out
    // Timers that are still running find no record afterwards, and `Expire` returns at once.
    invitations.clear();
    unnamed.clear();
  }

 private:
  struct Invitation {
    std::int64_t At = 0;  // local time of the invitation, in ticks of 100 ns
    // Copied when the invitation is made, so that the answer can be reported even if the player's
    // entity is gone by then.
    std::string Name;
    bool HasExpired = false;
  };

  void Announce(MemberNode& member, const IEntity& user, NoticeTexts& texts) {
    const EntityId own = user.Id(), player = member.Member->UserId;
    const auto members = GroupNodesOfType<RoomGroupComponent, MemberNode>(*member.Entity);
    const bool isOwnRoom =
        std::any_of(members.begin(), members.end(), [=](MemberNode& other) { return other.Member->UserId == own; });
    // Returning before `invitations.erase` below leaves the record in place, so `ShowOutcome` can
    // still report the answer.
    if (player == own || !isOwnRoom || !texts.CanShow()) return;
    texts.LastPlayer = player;
    texts.LastRoom = member.Room->Key;
    const auto* lists = user.TryGetComponentOf<EntryListsComponent>();
    // `erase` returns 1 for an invited player, which chooses the text and also keeps `ShowOutcome`
    // from reporting the same player again. An invited friend gets the text for invited players.
    const LocalizedKey& key = invitations.erase(player)                      ? texts.InvitedJoined
                              : lists && lists->AcceptedIds.Contains(player) ? texts.FriendJoined
                                                                             : texts.Joined;
    constexpr int most = 4;  // more messages would cover the screen
    const FloatingTextSpawner& stack = *texts.Spawner;
    // The limit applies while a message is still on the screen. With a step of 40, a new message
    // is dropped once the offset reaches 3 * 40 = 120.
    if (stack.GetComponentInChildren<FadingPopup>() && stack.Offset >= (most - 1) * stack.Step) return;
    texts.Spawn(texts.JoinTemplate)
        ->GetComponent<FadingPopup>()
        ->Show(ReplaceAll(key.Text(), NoticeTexts::NamePlaceholder,
                          WithoutMarkup(EntityLooks::NameOf(GetEntityById(player)))));
  }

  void Invite(const IEntity& player, const Node& user) {
    // The record is made before the event is sent, so that it exists by the time an answer comes.
    Note(player, user);
    InvitePlayersEvent invitation;
    invitation.Ids = {player.Id()};
    ScheduleEventOnNode(invitation, user);
  }

  void Note(const IEntity& player, const Node& user) {
    // Replaces an earlier record for the same player, which also clears `HasExpired`.
    invitations[player.Id()] = {WallClock::Local(), EntityLooks::NameOf(player)};
    auto expired = std::make_shared<InvitationExpiredEvent>();
    expired->Player = player.Id();
    // Read back from the record and not taken from the clock again, because `Expire` requires
    // exactly equal times.
    expired->At = invitations[player.Id()].At;
    NewEvent(expired).AttachNode(user).ScheduleDelayed(CountdownBar::Usual);
    Tell(user, "entryInvitedToRoom");
    for (RowNode& row : NodesOfType<RowNode>()) {
      if (row.Entity == &player) Show(*row.View, player);
    }
    PlayerInvitedEvent invited;
    invited.Id = player.Id();
    ScheduleEvent(invited, *SystemTarget::Create());
  }

  void Tell(const Node& user, std::string_view key, std::string_view name = {}) {
    TextMessage message;
    message.Init(ReplaceAll(Localization::Get(key), NoticeTexts::NamePlaceholder, WithoutMarkup(name)));
    ScheduleEventOnNode(message, user);
  }

  bool IsWaiting(const IEntity& player) const {
    const auto invited = invitations.find(player.Id());
    // An expired invitation is still in the map, but no longer keeps the user from inviting the
    // player again.
    return invited != invitations.end() && !invited->second.HasExpired;
  }

  static void Enable(const InvitationView& view, bool canInvite) {
    view.Button->SetActive(canInvite);  // only changes the look: an enabled button can look disabled
    view.Button->SetSelectableInteractable(canInvite);
  }

  /// Shows the countdown, and offers the button only for friends who are online.
  void Show(const InvitationView& view, const IEntity& player) const {
    const bool isWaiting = IsWaiting(player);
    // `at` finds the record, because `IsWaiting` is true only if there is one. The countdown
    // starts from the time of the invitation, so a row that appears four seconds later doesn't
    // begin anew.
    isWaiting ? view.Countdown->StartFrom(invitations.at(player.Id()).At) : view.Countdown->HideAll();
    Enable(view, !isWaiting);
    // Visibility is separate from `Enable`: while an invitation is waiting, the button of an
    // online friend stays visible but disabled.
    view.Button->GetGameObject()->SetActive(player.HasComponentOf<EntryOnlineMarker>() &&
                                            player.HasComponentOf<AcceptedEntryMarker>());
  }

  std::map<EntityId, Invitation> invitations;  // not answered yet
  std::set<EntityId> unnamed;                  // members whose names the server has not sent yet
};
INSTALL("NoticesInstaller.Install", 500, InvitationSystem);

void BuildInvitationQuestion(MenuScene& scene) { InvitationQuestion::Build(*scene.Popups); }
MENU_PART(510, BuildInvitationQuestion);  // in front of the player picker

}  // namespace

// The title gets the player's name when `InviteOrAsk` shows the window. The first button leads to
// `Confirm`, and the second closes the window without sending anything.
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
