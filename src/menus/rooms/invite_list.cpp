#include "menus/rooms/invite_list.h"

#include <algorithm>

#include "framework/extras/part_of.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friend_relations.h"
#include "menus/players/shared_players.h"
#include "model/rooms/room_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/text.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/numbers/number_labels.h"
#include "ui/popups/popup_builder.h"
#include "ui/popups/text_message.h"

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
    On<&InviteListSystem::Invite>();
    On<&InviteListSystem::ResetContainer>();
    On<&InviteListSystem::AddFriend>();
    On<&InviteListSystem::DestroyView>();
    On<&InviteListSystem::InsertKey>();
    On<&InviteListSystem::RemoveKey>();
    On<&InviteListSystem::ShowFriend>();
    On<&InviteListSystem::NotifyMembers>();
  }

  void Fill(ComponentAddedEvent&, ListNode& list, All<NodeList<FriendNode>> friends) {
    ShowCount(*list.Its);
    for (FriendNode& player : friends) CreateCardFor(*player.Entity, *list.Its);
  }

  /// The server shares other players only while a view asks for them.
  void RequestFriends(ComponentAddedEvent&, ListNode& list, All<NodeWith<EntryListsComponent>> user) {
    const auto& friends = user->Its->AcceptedIds;
    list.Entity->AddComponentOf<EntityIdsComponent>([&](auto& named) { named.Ids = {friends.begin(), friends.end()}; });
  }

  void ResetContainer(ComponentRemovedEvent&, ListNode& list) {
    list.Its->Keys.clear();
    if (!list.Its->Container) return;
    SceneObjectUtil::DestroyChildren(list.Its->Container);
    ShowCount(*list.Its);
  }

  void AddFriend(ComponentAddedEvent&, FriendNode& player, All<ListNode> list) {
    CreateCardFor(*player.Entity, *list->Its);
  }

  void DestroyView(ComponentRemovedEvent&, FriendNode& player, Each<All<CardNode>> card) {
    if (card->Key->Id == player.Entity->Id()) SceneObjectUtil::Discard(card->Its->GetGameObject());
  }

  void InsertKey(ComponentAddedEvent&, CardNode& card, All<ListNode> list) {
    auto& keys = list->Its->Keys;
    keys.push_back(card.Key->Id);
    SafeSort(keys, [](EntityId a, EntityId b) { return CompareOrdinal(ToLower(NameOf(a)), ToLower(NameOf(b))); });
    card.Its->GetTransform()->SetSiblingIndex(static_cast<int>(std::ranges::find(keys, card.Key->Id) - keys.begin()));
    ShowCount(*list->Its);
  }

  void RemoveKey(ComponentRemovedEvent&, CardNode& card, All<ListNode> list) {
    if (std::erase(list->Its->Keys, card.Key->Id) > 0) ShowCount(*list->Its);
  }

  void ShowFriend(ComponentAddedEvent&, CardNode& card) {
    card.Its->NameText->SetContent(NameOf(card.Key->Id));
    if (!card.Its->PopupAnchor) return;
    auto popup = PopupBuilder::Init(card.Key->Id, PopupBuilder::Create(), "", false).EnsureComponentsB().Show();
    popup->GetTransform()->SetParent(card.Its->PopupAnchor, false);
  }

  void Invite(InviteCardClickedEvent&, CardNode& card, All<NodeWith<CurrentUserComponent>> user) {
    ScheduleEventOfType<EntryInviteEvent>(GetEntityById(card.Key->Id));
    card.Its->GetComponentInChildren<Button>()->SetInteractable(false);
    Confirm(*user);
  }

  void NotifyMembers(InviteListNotifyMembersEvent&, ListNode& list, All<NodeWith<CurrentUserComponent>> user) {
    for (EntityId key : std::vector(list.Its->Keys)) ScheduleEventOfType<EntryInviteEvent>(GetEntityById(key));
    Confirm(*user);
  }

 private:
  void Confirm(const Node& user) {
    TextMessage message;
    message.Init(Localization::Get("entryInvitedToRoom"));
    ScheduleEventOnNode(message, user);
  }
  static const std::string& NameOf(EntityId player) { return PartOf<NameTextComponent>(GetEntityById(player)).Text; }

  static void CreateCardFor(const IEntity& player, InviteList& list) {
    for (auto& member : NodesOfType<NodeWith<RoomMemberComponent>>()) {
      if (member.Its->UserId == player.Id()) return;
    }
    auto card = WidgetTree::EntityAround(*Object::Instantiate(list.CardPrefab, list.Container)->GetTransform());
    if (!card) ThrowNullReference("entity of a card");
    card->AddComponentOf<InviteKeyComponent>([&](InviteKeyComponent& key) { key.Id = player.Id(); });
  }

  static void ShowCount(InviteList& list) {
    if (list.EmptyState) list.EmptyState->SetActive(list.Keys.empty());
    if (list.AllButton) list.AllButton->SetInteractable(!list.Keys.empty());
    if (list.CountLabel) list.CountLabel->SetValue(static_cast<int>(list.Keys.size()));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, InviteListSystem);

}  // namespace

InviteAreas::InviteAreas() {
  constexpr float band = 48, above = 12;
  Friends = UiArea().Inset(Gap::Inside, above);
  UiArea head = Friends.CutTop(band, above);
  Search = head.CutRight(200);
  Title = head.CutLeft(320);
  All = Friends.CutBottom(band, above).CutRight(200);
}

Ref<InviteList> InviteList::Build(GameObject& object) {
  auto list = object.AddComponent<InviteList>();
  const InviteAreas areas;
  const Ref<GameObject> cards = Ui::Column(areas.Friends.Add(object, "Friends"), "Cards");
  cards->GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  list->Container = cards->GetTransform();
  list->EmptyState = Ui::Label(object, "Nobody", "room.nobodyToInvite")->GetGameObject();
  list->CardPrefab = Ui::Prefab("InviteCard", [](GameObject& card) {
    Ui::OwnEntity(card);
    card.AddComponent<LayoutElement>()->SetPreferredHeight(48);
    const auto button = EntityEvents::AddButton<InviteCardClickedEvent>(card, "Friend");
    const auto name = card.AddComponent<InviteCard>()->NameText = button->GetComponentInChildren<Text>(true);
    name->SetRichText(false);  // players choose their own names
  });
  list->AllButton =
      Ui::MakeMain(EntityEvents::AddButton<InviteListNotifyMembersEvent>(object, "InviteAll", "room.inviteAll"));
  areas.All.Place(*list->AllButton->GetGameObject());
  return list;
}

}  // namespace game
