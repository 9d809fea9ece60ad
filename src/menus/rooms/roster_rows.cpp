/*
 * Keeps the views of a room's members in step with the member entities: pooled rows, a hover list
 * in a tooltip, objects that depend on being in a room, and answers for a player's menu.
 * RosterRows::Build makes a list, and the systems react when lists, members or markers come and
 * go, so a list and its members can appear in either order. A new row carries the member's id in
 * RosterRowTag and the user's id as a group key. The label system finds rows by these ids and
 * writes name and state.
 */
#include "menus/rooms/roster_rows.h"

#include <algorithm>

#include "account/notices/request_events.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/account/user_level_view.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friend_rows.h"
#include "menus/players/pointer_hint.h"
#include "model/battle/team.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/room_components.h"
#include "model/user/user_components.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/scroll_rect.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/entities/icon_views.h"
#include "ui/entities/popup_builder.h"
#include "ui/layout/object_pair.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/pooled_list.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/view_queries.h"
#include "ui/popups/hover_list_panel.h"
#include "ui/text/state_captions.h"
#include "ui/text/text_label_adapter.h"
#include "ui/tooltips/tooltip.h"

namespace game {
namespace {

// Answer tests for a greater level, so level 3 is still refused and level 4 is accepted.
constexpr std::int32_t LastLevelWithoutRooms = 3;
constexpr float RowHeight = 28;

struct RoomNode : NodeWith<RoomSettingsComponent> {
  Has<RoomGroupComponent> Group;
};
struct MemberNode : NodeWith<RoomMemberComponent> {
  Has<RoomGroupComponent> Group;
};
// Members without a team do not match, so they get no row or hover entry, although MemberNode
// already counts them for the title and the room limit.
struct RosterMemberNode : MemberNode {
  Has<TeamComponent> Side;
};
using RosterListNode = NodeWith<RosterRows>;
using Members = All<NodeList<RosterMemberNode>>;
using Lists = All<NodeList<RosterListNode>>;

// Creates the rows. AddRows serves a list that appears after its members, AddToLists a member that
// appears after the lists, and both apply the same side filter.
class RosterRowSpawnSystem : public EntityLookup {
 public:
  RosterRowSpawnSystem() {
    On<&RosterRowSpawnSystem::AddRows>();
    On<&RosterRowSpawnSystem::AddToLists>();
    On<&RosterRowSpawnSystem::Clear>();
  }

  void AddRows(ComponentAddedEvent&, RosterListNode& list, Members members) {
    for (RosterMemberNode& member : members) AddRowOfKind(*list.Its, member);
  }
  void AddToLists(ComponentAddedEvent&, RosterMemberNode& member, Lists lists) {
    for (RosterListNode& list : lists) AddRowOfKind(*list.Its, member);
  }
  void Clear(ComponentRemovedEvent&, RosterListNode& list) {
    if (list.Its->List) list.Its->List->ReleaseAll();
  }

 private:
  // AnySide is 0 and accepts every member. With a Kind of 2, a member whose Team is 2 gets a row
  // and one whose Team is 1 does not.
  static void AddRowOfKind(const RosterRows& rows, RosterMemberNode& member) {
    if (rows.Kind == RosterRows::AnySide || rows.Kind == member.Side->Team) AddRow(rows, member);
  }
  static void AddRow(const RosterRows& rows, RosterMemberNode& member) {
    const Ref<PooledItemView> row = rows.List->Acquire();
    // Must be set before the components are added: PopupSubjectGroupComponent turns the row into a
    // LabelNode, and Fill then looks up the member by this id.
    row->GetComponent<RosterRowTag>()->MemberId = member.Entity->Id();
    IEntity& entity = *row->GetComponent<EntityBehaviour>()->Entity;
    entity.AddComponent(std::make_shared<RosterListLinkComponent>(member.Group->Key));
    // The key is the user's id, not the member's. Fill and ShowName find the player's name by it.
    entity.AddComponent(std::make_shared<PopupSubjectGroupComponent>(member.Its->UserId));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, RosterRowSpawnSystem);

// Removes rows, maintains the hover list, and switches the object pair and the invitation notice.
// Rows and hover entries are both found by the member's id.
class RosterPanelSystem : public EntityLookup {
 public:
  using HoverNode = NodeWith<HoverListPanel>;
  struct ReadyMemberNode : RosterMemberNode {
    Has<MemberReadyMarker> Ready;
  };
  struct WatchingMemberNode : RosterMemberNode {
    Has<MemberWatchesMarker> Watches;
  };
  struct PairNode : NodeWith<ObjectPair> {
    Has<RoomPairMarker> Marker;
  };

  RosterPanelSystem() {
    On<&RosterPanelSystem::RemoveRow>();
    On<&RosterPanelSystem::AddHoverEntries>();
    On<&RosterPanelSystem::RemoveHoverEntry>();
    On<&RosterPanelSystem::SetPairByOptional>();
    On<&RosterPanelSystem::ShowSecond>();
    On<&RosterPanelSystem::ShowFirst>();
    On<&RosterPanelSystem::ShowInvited>();
  }

  // A list that filtered the member out has no row with this id and stays as it is. The return
  // ends the loop once the row is released, so the changed children are not walked further.
  void RemoveRow(ComponentRemovedEvent&, RosterMemberNode& member, Each<All<RosterListNode>> list) {
    const RosterRows& rows = *list->Its;
    for (const auto& tag : rows.List->GetComponentsInChildren<RosterRowTag>()) {
      if (tag->MemberId == member.Entity->Id()) return rows.List->Release(tag->GetComponent<PooledItemView>());
    }
  }

  // Rebuilds the whole panel instead of adding one entry, so a listed member does not appear twice
  // and gets the icon for the new state.
  void AddHoverEntries(ComponentAddedEvent&, AnyOf<HoverNode, RosterMemberNode, ReadyMemberNode, WatchingMemberNode>,
                       Each<All<HoverNode>> panel, Members members) {
    constexpr int most = 20;  // as many as fit on the screen
    panel->Its->Clear();
    // With 25 members, the first 20 are tried. One whose user is not loaded gets no entry but
    // still uses up a place.
    for (int i = 0; i < most && i < std::ssize(members); ++i) AddHoverEntry(*panel->Its, members[i]);
  }
  void RemoveHoverEntry(ComponentRemovedEvent&, RosterMemberNode& member, Each<All<HoverNode>> panel) {
    panel->Its->RemoveEntry(member.Entity->Id());
  }

  // Covers a pair that appears when the user is already in a room. Later changes come through
  // ShowSecond and ShowFirst.
  void SetPairByOptional(ComponentAddedEvent&, PairNode& pair, All<Optional<RoomNode>> room) {
    pair.Its->Set(static_cast<bool>(room));
  }
  void ShowSecond(ComponentAddedEvent&, RoomNode&, Each<All<PairNode>> pair) { pair->Its->Set(true); }
  void ShowFirst(ComponentRemovedEvent&, RoomNode&, Each<All<PairNode>> pair) { pair->Its->Set(false); }

  void ShowInvited(AnyOf<InviteEvent, RoomInviteEvent>, UserEntity&, Each<All<NodeWith<ShowOnEvent>>> notice) {
    notice->Its->Show();
  }

 private:
  // Watching outranks the other states, so a ready watcher gets the eye. The leader counts as
  // ready even without the ready marker. A player without a level is listed with level 0.
  static void AddHoverEntry(HoverListPanel& panel, const RosterMemberNode& member) {
    if (!HasEntity(member.Its->UserId)) return;
    const IEntity& player = GetEntityById(member.Its->UserId);
    const auto* level = player.TryGetComponentOf<LevelComponent>();
    const bool isReady =
        member.Entity->HasComponentOf<MemberReadyMarker>() || member.Entity->HasComponentOf<MemberLeadsMarker>();
    const char* icon = member.Entity->HasComponentOf<MemberWatchesMarker>() ? "eye" : isReady ? "check" : "clock";
    panel.AddEntry(member.Entity->Id(), EntityLooks::NameOf(player), icon, level ? level->Level : 0);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, RosterPanelSystem);

// Decides what a player's menu may offer, and toggles objects that need at least one member in the
// room.
class RosterQuerySystem : public EntityLookup {
 public:
  struct RankedUser : UserEntity {
    Has<LevelComponent> Rank;
  };
  using ToggleNode = NodeWith<ShownWithMembers>;

  RosterQuerySystem() {
    On<&RosterQuerySystem::Answer>();
    On<&RosterQuerySystem::ShowIfNonEmpty>();
    On<&RosterQuerySystem::HideWithLast>();
  }

  /// Answers for a player's menu. First: show the invitation to a room. Second: enable it. Third: offer to ask for a
  /// place in the player's room.
  void Answer(TriFlagQuery& query, NodeWith<EntryPopupView>& entry, All<RankedUser> user,
              All<Optional<RoomNode>> room) {
    const IEntity& player = *entry.Entity;
    // Returning here leaves the flags of the query as they came in.
    if (user->Entity->HasComponentOf<EntryInBattleMarker>() || player.HasComponentOf<EntryInBattleMarker>() ||
        player.HasComponentOf<ProgressStartedMarker>())
      return;
    const bool hasRoom = player.HasComponentOf<RoomGroupComponent>();
    // The limit includes the user's own place, which OtherMemberCount leaves out. With a
    // PrimaryLimit of 8, the room is full at 7 others. Without a room, the result is false.
    const bool isFull = room && OtherMemberCount(*room, *user->Entity) >= room->Its->Settings.PrimaryLimit - 1;
    const bool isRanked = user->Rank->Level > LastLevelWithoutRooms;
    query.First = true;
    // hasRoom is about the player, while room is the user's own. Second needs a player without a
    // room and Third one with a room, so they exclude each other.
    query.Second = !hasRoom && !isFull && player.HasComponentOf<EntryOnlineMarker>() && isRanked;
    query.Third = hasRoom && !room && isRanked;
  }

  void ShowIfNonEmpty(ComponentAddedEvent&, AnyOf<ToggleNode, MemberNode>, Each<All<ToggleNode>> toggle,
                      All<NodeList<MemberNode>> members) {
    toggle->Its->Target->SetActive(!members.empty());
  }
  void HideWithLast(ComponentRemovedEvent&, MemberNode&, Each<All<ToggleNode>> toggle,
                    All<NodeList<MemberNode>> members) {
    // The leaving member is still in the list here. A size of 1 therefore means that nobody
    // remains, while with 2 one member stays and so does the object.
    if (members.size() <= 1) toggle->Its->Target->SetActive(false);
  }

 private:
  static std::ptrdiff_t OtherMemberCount(const RoomNode& room, const IEntity& user) {
    return std::ranges::count_if(GroupNodesOfType<RoomGroupComponent, MemberNode>(*room.Entity),
                                 [&](const MemberNode& member) { return member.Its->UserId != user.Id(); });
  }
};
INSTALL("MenuScreensInstaller.Install", 500, RosterQuerySystem);

// Writes names and states into the rows. Fill sets up a new row, and the handlers for names and
// markers update it later. Those run for each label, so they first check that the row shows the
// right member.
class RosterLabelSystem : public EntityLookup {
 public:
  struct LabelNode : NodeWith<LocalizedStateLabel> {
    Has<RosterRowTag> Tag;
    Has<PopupSubjectGroupComponent> Player;
  };
  template <class Marker>
  struct MarkedMember : MemberNode {
    Has<Marker> Mark;
  };
  using EachLabel = Each<All<LabelNode>>;
  struct OwnLabel : NodeWith<ServiceTextLabel> {
    Lacks<PointerHintAnchor> IsOfUser;  // labels with an anchor invite friends, and stay enabled in a room
  };

  RosterLabelSystem() {
    On<&RosterLabelSystem::Fill>();
    On<&RosterLabelSystem::ShowFighting>();
    On<&RosterLabelSystem::ShowName>();
    On<&RosterLabelSystem::MarkSpecial>();
    On<&RosterLabelSystem::UnmarkSpecial>();
    On<&RosterLabelSystem::SetActive>();
    On<&RosterLabelSystem::ShowWatching>();
    On<&RosterLabelSystem::LockByOptional>();
    On<&RosterLabelSystem::Unlock>();
  }

  // The name stays empty until the user's name is loaded, when ShowName writes it. The state comes
  // from markers the member already has, since their events may have preceded the row.
  void Fill(ComponentAddedEvent&, LabelNode& label) {
    const EntityId player = label.Player->Key;
    const auto* name = HasEntity(player) ? GetEntityById(player).TryGetComponentOf<NameTextComponent>() : nullptr;
    label.Tag->Name->SetContent(name ? name->Text : "");
    const IEntity& member = GetEntityById(label.Tag->MemberId);
    ShowState(*label.Its, member, member.HasComponentOf<ProgressStartedMarker>());
  }
  // Compares ids directly, because Follows rejects fighting members and would miss the start of a
  // fight. The event kind says whether the member fights, so a marker still present during removal
  // does not matter.
  void ShowFighting(AnyOf<ComponentAddedEvent, ComponentRemovedEvent> change,
                    MarkedMember<ProgressStartedMarker>& member, EachLabel label) {
    if (label->Tag->MemberId == member.Entity->Id())
      ShowState(*label->Its, *member.Entity, change.Is<ComponentAddedEvent>());
  }
  void ShowName(ComponentAddedEvent&, NodeWith<NameTextComponent>& player, EachLabel label) {
    if (label->Player->Key == player.Entity->Id()) label->Tag->Name->SetContent(player.Its->Text);
  }
  // ShowSpecial comes after SetActive, as in ShowState, so that the leader's caption is the one
  // that remains.
  void MarkSpecial(ComponentAddedEvent&, MarkedMember<MemberLeadsMarker>& member, EachLabel label) {
    if (!Follows(*label, *member.Entity)) return;
    label->Its->SetActive(true);
    label->Its->ShowSpecial();
  }
  void UnmarkSpecial(ComponentRemovedEvent&, MarkedMember<MemberLeadsMarker>& member, EachLabel label) {
    if (Follows(*label, *member.Entity)) label->Its->SetActive(member.Entity->HasComponentOf<MemberReadyMarker>());
  }
  void SetActive(AnyOf<ComponentAddedEvent, ComponentRemovedEvent> change, MarkedMember<MemberReadyMarker>& member,
                 EachLabel label) {
    if (!member.Entity->HasComponentOf<MemberLeadsMarker>() && Follows(*label, *member.Entity))
      label->Its->SetActive(change.Is<ComponentAddedEvent>());
  }
  void ShowWatching(AnyOf<ComponentAddedEvent, ComponentRemovedEvent> change, MarkedMember<MemberWatchesMarker>& member,
                    EachLabel label) {
    if (member.Entity->HasComponentOf<MemberLeadsMarker>() || !Follows(*label, *member.Entity)) return;
    change.Is<ComponentAddedEvent>() ? SayWatching(*label->Its)
                                     : label->Its->SetActive(member.Entity->HasComponentOf<MemberReadyMarker>());
  }

  /// Disables the user's own label in a room. Elsewhere, a click on the label opens the profile.
  void LockByOptional(ComponentAddedEvent&, AnyOf<OwnLabel, RoomNode>, Each<All<OwnLabel>> label,
                      All<NodeList<NodeWith<PointerHint>>> hints, All<Optional<RoomNode>> room) {
    label->Its->SetInteractable(!room);
    if (!room) return;
    for (auto& hint : hints) hint.Its->Hide();
  }
  void Unlock(ComponentRemovedEvent&, RoomNode&, Each<All<OwnLabel>> label) { label->Its->SetInteractable(true); }

 private:
  // Sets a label from scratch. When isFighting is true, the label is inactive and the other
  // markers are ignored. Otherwise a leader is active even without the ready marker.
  static void ShowState(LocalizedStateLabel& label, const IEntity& member, bool isFighting) {
    const bool leads = !isFighting && member.HasComponentOf<MemberLeadsMarker>();
    label.SetActive(leads || (!isFighting && member.HasComponentOf<MemberReadyMarker>()));
    if (leads) label.ShowSpecial();
    // Last, because SayWatching replaces the caption and the active state set above.
    if (!isFighting && member.HasComponentOf<MemberWatchesMarker>()) SayWatching(label);
  }
  static void SayWatching(LocalizedStateLabel& label) {
    label.SetActive(false);
    // Written straight to the text after SetActive, so that it replaces the caption of the
    // inactive state.
    label.Label->SetContent(Localization::Get("room.member.watching"));
  }
  // Marker changes during a fight are ignored. When the fight ends, ShowFighting reads the markers
  // afresh, so nothing is lost.
  static bool Follows(const LabelNode& label, const IEntity& member) {
    return label.Tag->MemberId == member.Id() && !member.HasComponentOf<ProgressStartedMarker>();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, RosterLabelSystem);

/// Sets the title of the tooltip that lists the room's members.
class MembersTooltip : public Behaviour, public ITooltipContent {
 public:
  FIELDS(Behaviour)
  void SetContent(const Boxed& title) override {
    // Relies on the child that MembersTooltipPrefab names Title, so both names have to change
    // together.
    GetTransform()->Find("Title")->GetComponent<Text>()->SetContent(title.ToText());
  }
};

Ref<GameObject> HoverEntryPrefab() {
  const auto prefab = Ui::Prefab<PopupPanel>("RoomMember", [](PopupPanel&, GameObject& entry) {
    entry.SetActive(false);
    Ui::OwnEntity(entry);
    BoxLayout::Line(entry);
    const auto state = entry.AddComponent<StateIconView>();
    state->Icon = WidgetTree::Sign(entry, "State", "clock", UiSurface::QuietText);
    const Ref<Text> name = Ui::Label(entry, "Name");
    name->SetRichText(false);  // player names can contain markup
    name->GetGameObject()->AddComponent<TextLabelAdapter>()->Primary = name;
    BoxLayout::TakeRest(*name->GetGameObject());
    const auto level = Ui::Add<PopupIconHolder>(
        entry, "Level", [](PopupIconHolder& mark) { mark.Icon = WidgetTree::RankIcon(*mark.GetGameObject()); });
    for (GameObject* icon : {&*state->Icon->GetGameObject(), &*level->GetGameObject()})
      BoxLayout::KeepSize(*icon, {24, 24});
  });
  return prefab->GetGameObject();
}

Ref<GameObject> MembersTooltipPrefab() {
  const auto prefab = Ui::Prefab<HoverListPanel>("RoomMembers", [](HoverListPanel& panel, GameObject& object) {
    constexpr float width = 280;
    // Anchor and pivot are both at the top left and the height follows the content, so the panel
    // grows downwards with its entries.
    Ui::Place(object, {0, 1}, {}, {width, 0})->SetPivot({0, 1});
    Ui::OwnEntity(object);
    BoxLayout::Stack(object, Gap::Inside);
    object.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
    object.AddComponent<MembersTooltip>();
    Ui::Note(object, "Title");
    panel.Container = object.GetTransform();
    panel.EntryPrefab = HoverEntryPrefab();
  });
  return prefab->GetGameObject();
}

// Puts the tooltip on the pair's second object, which is shown while the user is in a room. The
// search includes inactive objects, and the marked pair must be in the panels before this runs.
void AddMembersToWayBack(MenuScene& scene) {
  const auto way = scene.Panels->GetComponentInChildren<RoomPairMarker>(true)->GetComponent<ObjectPair>()->Second;
  const auto members = way->AddComponent<TooltipSource>();
  members->AcceptsData = true;
  members->ContentPrefab = MembersTooltipPrefab();
  members->Key = {"roomMembers"};
}
MENU_PART(510, AddMembersToWayBack);

// The row needs its own entity, because AddRow attaches the group components there. RosterRowTag
// keeps the name label so that Fill and ShowName can reach it.
Ref<PooledItemView> StateRowPrefab() {
  return Ui::Prefab<PooledItemView>("MemberState", [](PooledItemView& view, GameObject& row) {
    view.Container = row.GetTransform();
    const Ref<RectTransform> place = Ui::Fill(row);
    place->SetAnchorMin({0, 1});
    place->SetPivot({0.5f, 0});
    place->SetSizeDelta({0, RowHeight});
    constexpr int inside = static_cast<int>(Gap::Inside);
    const auto line = row.AddComponent<HorizontalLayoutGroup>();
    line->SetPadding({inside, inside, 0, 0});
    line->SetChildForceExpandWidth(false);
    const Ref<Text> name = row.AddComponent<RosterRowTag>()->Name = Ui::Label(row, "Name");
    name->SetRichText(false);  // player names can contain markup
    BoxLayout::TakeRest(*name->GetGameObject());
    auto label = row.AddComponent<LocalizedStateLabel>();
    label->Group = row.AddComponent<CanvasGroup>();
    label->Label = Ui::Label(row, "State");
    label->Graphics = {label->Label};
    label->NormalCaption = {"roomReady"};
    label->InactiveCaption = {"roomNotReady"};
    label->SpecialCaption = {"roomLeader"};
    Ui::OwnEntity(row);
  });
}

}  // namespace

REGISTER(MemberLeadsMarker);
REGISTER(MemberReadyMarker);
REGISTER(MemberWatchesMarker);

Ref<RosterRows> RosterRows::Build(GameObject& object, std::uint8_t side) {
  auto rows = object.AddComponent<RosterRows>();
  rows->Kind = side;
  const Ref<ScrollRect> scroll = WidgetTree::BuildScrollView(Ui::Area(object, "Rows", {0, 0}, {1, 0.85f}));
  rows->List = scroll->Content->GetGameObject()->AddComponent<PooledChildList>();
  rows->List->ItemPrefab = StateRowPrefab();
  // Must match the height set in StateRowPrefab, hence the shared constant.
  rows->List->RowHeight = RowHeight;
  rows->List->Spacing = 0;
  const Ref<GameObject> title = Ui::HiddenLabel(object, "Title", "roomMembers")->GetGameObject();
  Ui::Span(*title, {0, 0.85f}, {1, 1});
  object.AddComponent<ShownWithMembers>()->Target = title;
  // Called after List and Kind are set, because AddRows uses both when the list turns up.
  Ui::OwnEntity(object);
  return rows;
}

}  // namespace game
