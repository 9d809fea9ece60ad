/*
 * Keeps one card for each friend who can be invited to the room, sorted by name. When the list
 * appears, it asks the server for the friends; as their entities arrive, cards are created, and
 * adding the key to a card sorts it in and fills it. A click sends the invitation and disables the
 * card's button, and a refusal or an expiry enables it again. The buttons themselves hold the
 * state "can be invited", and the count and the button for all are derived from them and from
 * `Keys`. Joining the room removes a friend's card, and leaving brings it back.
 */
#include "menus/rooms/invite_list.h"

#include <algorithm>

#include "account/notices/request_events.h"
#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friend_relations.h"
#include "menus/players/friend_rows.h"
#include "menus/players/invitations.h"
#include "menus/players/shared_players.h"
#include "model/rooms/room_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/scroll_rect.h"
#include "platform/ui/text.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/entities/popup_builder.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/numbers/number_labels.h"

namespace game {
namespace {

class InviteListSystem : public EntityLookup {
 public:
  using ListNode = NodeWith<InviteList>;
  struct FriendNode : NodeWith<NameTextComponent> {
    Has<AcceptedEntryMarker> Friend;
  };
  struct CardNode : NodeWith<InviteCard> {
    Has<InviteKeyComponent> Key;
  };

  InviteListSystem() {
    On<&InviteListSystem::Fill>();
    On<&InviteListSystem::RequestFriends>();
    On<&InviteListSystem::RequestNewFriend>();
    On<&InviteListSystem::Invite>();
    On<&InviteListSystem::ResetContainer>();
    On<&InviteListSystem::AddFriend>();
    On<&InviteListSystem::DestroyView>();
    On<&InviteListSystem::InsertKey>();
    On<&InviteListSystem::RemoveKey>();
    On<&InviteListSystem::ShowFriend>();
    On<&InviteListSystem::ShowOnline>();
    On<&InviteListSystem::TakeMember>();
    On<&InviteListSystem::ReturnMember>();
    On<&InviteListSystem::OfferAgain>();
    OnLate<&InviteListSystem::GiveUp>();  // late, so that the invitation has expired
    On<&InviteListSystem::NotifyMembers>();
  }

  // Covers the friends whose entities exist before the list does; those that arrive later come
  // through `AddFriend`.
  void Fill(ComponentAddedEvent&, ListNode& list, All<NodeList<FriendNode>> friends) {
    ShowCount(*list.Its);
    for (FriendNode& player : friends) CreateCardFor(*player.Entity, *list.Its);
  }

  /// Asks the server to share the user's friends, because it shares other players only on request.
  void RequestFriends(ComponentAddedEvent&, ListNode& list, All<NodeWith<EntryListsComponent>> user) {
    const auto& friends = user->Its->AcceptedIds;
    list.Entity->AddComponentOf<EntityIdsComponent>([&](auto& named) { named.Ids = {friends.begin(), friends.end()}; });
  }

  void RequestNewFriend(AcceptedIdAddedEvent& added, Node&, All<ListNode> list) {
    IEntity& request = CreateEntity("NewFriend");  // a separate request, so that the other friends stay shared
    request.AddComponentOf<EntityIdComponent>([&](auto& named) { named.Id = added.Id; });
    // The handle is kept so that `ResetContainer` can delete the request when the list goes away.
    list->Its->NewFriends.push_back(request.Share());
  }

  void ResetContainer(ComponentRemovedEvent&, ListNode& list) {
    // With the keys gone first, `RemoveKey` finds nothing to erase for the cards destroyed below,
    // and so does not recount for each of them.
    list.Its->Keys.clear();
    // The vector is emptied before the first deletion, so code that runs during a deletion does
    // not see requests that are already gone.
    for (const auto& request : std::exchange(list.Its->NewFriends, {})) DeleteEntity(*request);
    if (!list.Its->Container) return;
    SceneObjectUtil::DestroyChildren(list.Its->Container);
    ShowCount(*list.Its);
  }

  void AddFriend(ComponentAddedEvent&, FriendNode& player, All<ListNode> list) {
    CreateCardFor(*player.Entity, *list->Its);
  }

  // Discards just the card. The key leaves `Keys` through `RemoveKey`, once the card's key
  // component is removed.
  void DestroyView(ComponentRemovedEvent&, FriendNode& player, Each<All<CardNode>> card) {
    if (card->Key->Id == player.Entity->Id()) SceneObjectUtil::Discard(card->Its->GetGameObject());
  }

  void InsertKey(ComponentAddedEvent&, CardNode& card, All<ListNode> list) {
    auto& keys = list->Its->Keys;
    // Finds the place after all names that are not greater, ignoring case. With "anna" and "Carl"
    // listed, "Bob" is compared as "bob" and gets place 1; a second "Anna" would go behind the
    // first. This needs `Keys` to be sorted already, and a name on every listed player.
    const auto place = std::ranges::upper_bound(keys, card.Key->Id, [](EntityId a, EntityId b) {
      return CompareOrdinal(ToLower(NameOf(a)), ToLower(NameOf(b))) < 0;
    });
    // The card is already the last child of the container, so it has to be moved. The index of a
    // card among its siblings must equal the index of its id in `Keys`.
    card.Its->GetTransform()->SetSiblingIndex(static_cast<int>(place - keys.begin()));
    keys.insert(place, card.Key->Id);
    const Ref<Selectable> all = list->Its->AllButton;
    // A new card can only add a player to invite, so its own button and the previous state of the
    // button for all give the answer. This avoids a search through all cards for each one that is
    // added.
    ShowCount(*list->Its, card.Its->GetComponentInChildren<Button>()->Interactable() || (all && all->Interactable()));
  }

  void RemoveKey(ComponentRemovedEvent&, CardNode& card, All<ListNode> list) {
    // The key can be gone already, after `ResetContainer`; then the count is left alone.
    if (std::erase(list->Its->Keys, card.Key->Id) > 0) ShowCount(*list->Its);
  }

  void ShowFriend(ComponentAddedEvent&, CardNode& card) {
    card.Its->NameText->SetContent(NameOf(card.Key->Id));
    // The friend may have come online before the card existed, so the state is read once here;
    // later changes arrive through `ShowOnline`.
    card.Its->SetOnline(GetEntityById(card.Key->Id).HasComponentOf<EntryOnlineMarker>());
    if (!card.Its->PopupAnchor) return;
    auto popup = PopupBuilder::Init(card.Key->Id, PopupBuilder::Create(), "", false).EnsureComponentsB().Show();
    popup->GetTransform()->SetParent(card.Its->PopupAnchor, false);
  }

  void ShowOnline(AnyOf<ComponentAddedEvent, ComponentRemovedEvent> change, NodeWith<EntryOnlineMarker>& player,
                  Each<All<CardNode>> card) {
    if (card->Key->Id == player.Entity->Id()) card->Its->SetOnline(change.Is<ComponentAddedEvent>());
  }

  void TakeMember(ComponentAddedEvent&, NodeWith<RoomMemberComponent>& member, Each<All<CardNode>> card) {
    if (card->Key->Id == member.Its->UserId) SceneObjectUtil::Discard(card->Its->GetGameObject());
  }
  // Gives a card back only if the player who left is a friend. The leaving member is passed on,
  // because its entity still counts as a member while this event is handled and would otherwise
  // prevent the new card.
  void ReturnMember(ComponentRemovedEvent&, NodeWith<RoomMemberComponent>& member, All<ListNode> list,
                    All<NodeList<FriendNode>> friends) {
    for (FriendNode& player : friends) {
      if (player.Entity->Id() == member.Its->UserId) CreateCardFor(*player.Entity, *list->Its, member.Entity);
    }
  }

  void Invite(InviteCardClickedEvent&, CardNode& card, All<ListNode> list) {
    // The button is disabled right after sending, without waiting for the server, so a second
    // click cannot repeat the invitation.
    ScheduleEventOfType<EntryInviteEvent>(GetEntityById(card.Key->Id));
    Offer(card, false, *list);
  }
  /// Enables the card again if the server has not answered the invitation.
  void GiveUp(InvitationExpiredEvent& expired, Node&, Each<All<CardNode>> card, All<ListNode> list) {
    // An expired wait does not enable the card while the server still lists the invitation or the
    // query still reports it as waiting.
    if (card->Key->Id == expired.Player && !IsInvited(expired.Player)) Offer(*card, true, *list);
  }
  void OfferAgain(InvitationAnsweredEvent& answer, Node&, Each<All<CardNode>> card, All<ListNode> list) {
    // After a refusal the player can be invited again. After an acceptance the button stays
    // disabled until the player joins and `TakeMember` discards the card.
    if (card->Key->Id == answer.Player) Offer(*card, !answer.Accepted, *list);
  }

  // Sends the same event as a click on each card, so that single and joint invitations take the
  // same path. The cards are collected first, because `Invite` disables buttons while this loop
  // runs.
  void NotifyMembers(InviteListNotifyMembersEvent&, ListNode& list) {
    for (const auto& card : CardsToInvite(*list.Its))
      ScheduleEventOfType<InviteCardClickedEvent>(*WidgetTree::EntityAround(*card->GetTransform()));
  }

 private:
  // The reference points into the player's name component, so it must not be kept longer than that
  // component lives.
  static const std::string& NameOf(EntityId player) { return PartOf<NameTextComponent>(GetEntityById(player)).Text; }

  // Creates no card for a player who is in the room. `leaving` is the one member entity to ignore
  // in that check.
  void CreateCardFor(const IEntity& player, InviteList& list, const IEntity* leaving = nullptr) {
    for (auto& member : NodesOfType<NodeWith<RoomMemberComponent>>()) {
      if (member.Entity != leaving && member.Its->UserId == player.Id()) return;
    }
    auto card = WidgetTree::EntityAround(*Object::Instantiate(list.CardPrefab, list.Container)->GetTransform());
    if (!card) ThrowNullReference("entity of a card");
    // Set before the key is added, because adding the key runs `InsertKey`, which reads this
    // button to decide whether there is someone to invite.
    card->GetComponentOf<InviteCard>().GetComponentInChildren<Button>()->SetInteractable(!IsInvited(player.Id()));
    card->AddComponentOf<InviteKeyComponent>([&](InviteKeyComponent& key) { key.Id = player.Id(); });
  }

  /// Whether the player has not answered an invitation yet. The server lists new invitations after a moment.
  bool IsInvited(EntityId player) {
    const auto user = CurrentUser::Entity();
    const auto* invitations = user ? user->TryGetComponentOf<EntryInvitationsComponent>() : nullptr;
    // The server's list is checked first; the query below covers the moment before a new
    // invitation appears in it.
    if (invitations && invitations->StartTimes.Contains(player)) return true;
    InvitationQuery query;
    ScheduleEvent(query, GetEntityById(player));
    return query.IsWaiting;
  }

  static void Offer(const CardNode& card, bool isOn, const ListNode& list) {
    card.Its->GetComponentInChildren<Button>()->SetInteractable(isOn);
    // Recounted after the button has changed, because the count is taken from the state of the
    // buttons.
    ShowCount(*list.Its);
  }

  /// Returns the cards of all players without an unanswered invitation.
  static std::vector<Ref<InviteCard>> CardsToInvite(const InviteList& list) {
    auto cards = list.Container->GetComponentsInChildren<InviteCard>();
    std::erase_if(cards,
                  [](const Ref<InviteCard>& card) { return !card->GetComponentInChildren<Button>()->Interactable(); });
    return cards;
  }

  // An empty list is not searched for cards. `ResetContainer` relies on this, as it has just
  // discarded the cards.
  static void ShowCount(InviteList& list) { ShowCount(list, !list.Keys.empty() && !CardsToInvite(list).empty()); }
  static void ShowCount(InviteList& list, bool hasCardToInvite) {
    if (list.EmptyState) list.EmptyState->SetActive(list.Keys.empty());
    if (list.AllButton) list.AllButton->SetInteractable(hasCardToInvite);
    // The number includes players with an unanswered invitation; only the button for all depends
    // on who can still be invited.
    if (list.CountLabel) list.CountLabel->SetValue(static_cast<int>(list.Keys.size()));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, InviteListSystem);

}  // namespace

void InviteCard::SetOnline(bool isOnline) const {
  NameText->SetColor(isOnline ? UiSurface::Text : UiSurface::QuietText);
  OnlineMark->SetActive(isOnline);
}

InviteAreas::InviteAreas() {
  // Both bands are cut out of `Friends`, which keeps the space between them for the scrolling
  // list. The cuts change the area they are called on, so their order matters.
  constexpr float band = 48, above = 12;
  Friends = UiArea().Inset(Gap::Inside, above);
  UiArea head = Friends.CutTop(band, above);
  Search = head.CutRight(200);
  Title = head.CutLeft(320);
  All = Friends.CutBottom(band, above).CutRight(200);
}

// Leaves `CountLabel` and the cards' `PopupAnchor` unset, which is why their users check for null.
Ref<InviteList> InviteList::Build(GameObject& object) {
  auto list = object.AddComponent<InviteList>();
  const InviteAreas areas;
  const Ref<Transform> cards = list->Container =
      WidgetTree::BuildScrollView(areas.Friends.Add(object, "Friends"))->Content;
  cards->SetName("Cards");
  const auto column = cards->GetGameObject()->AddComponent<VerticalLayoutGroup>();
  column->SetSpacing(Gap::Small);
  column->SetChildForceExpandHeight(false);
  // Makes the column as tall as its cards, so that the scroll view has the full height to scroll
  // through.
  cards->GetGameObject()->AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
  list->EmptyState = Ui::Label(object, "Nobody", "room.nobodyToInvite")->GetGameObject();
  list->CardPrefab = Ui::Prefab("InviteCard", [](GameObject& card) {
    // The card needs its own entity: the click event goes to it, and `CreateCardFor` puts the
    // player's key on it.
    Ui::OwnEntity(card);
    card.AddComponent<LayoutElement>()->SetPreferredHeight(48);
    const auto button = EntityEvents::AddButton<InviteCardClickedEvent>(card, "Friend");
    const auto invite = card.AddComponent<InviteCard>();
    invite->NameText = button->GetComponentInChildren<Text>(true);
    invite->NameText->SetRichText(false);  // player names can contain markup
    const Ref<Text> online = Ui::Label(card, "Online", "friendsOnline");
    online->SetColor(UiSurface::Own);
    online->SetAlignment(TextAnchor::MiddleRight);
    Ui::Inset(*online->GetGameObject(), Gap::Inside, Gap::Inside);
    invite->OnlineMark = online->GetGameObject();
  });
  list->AllButton =
      Ui::MakeMain(EntityEvents::AddButton<InviteListNotifyMembersEvent>(object, "InviteAll", "room.inviteAll"));
  areas.All.Place(*list->AllButton->GetGameObject());
  return list;
}

}  // namespace game
