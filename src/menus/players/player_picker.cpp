/*
 * Runs the window for inviting friends into the room. The system at the top listens to events
 * about friends, members and invitations and edits three lists in the window, while the window
 * derives from them what its current tab shows. After a change to the lists, setting the current
 * mode again rebuilds the visible entries and keeps the search filter. A click on a row just asks
 * for an invitation; the friend leaves the tab when a later event reports that the invitation was
 * made.
 */
#include "menus/players/player_picker.h"

#include <algorithm>

#include "account/notices/request_events.h"
#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/players/friend_relations.h"
#include "menus/players/friend_rows.h"
#include "menus/players/friends_panel.h"
#include "menus/players/invitations.h"
#include "menus/players/shared_players.h"
#include "model/rooms/room_components.h"
#include "platform/animation/animator.h"
#include "platform/ui/layout_element.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/entities/popup_builder.h"
#include "ui/menu/menu_scene.h"
#include "ui/popups/popup_window.h"
#include "ui/popups/toast_panel.h"
#include "ui/text/text_label_adapter.h"

namespace game {

namespace {

// The content of a list cell. The label stays without a name until FillRow finds the player of the
// row.
struct PickerRow : Behaviour, IComponent {
  Ref<TextLabelAdapter> Label;
  FIELDS(Behaviour, Label)
};

/// Lists the user's friends. A click on a friend invites that player into the room.
class PlayerPickerSystem : public EntityLookup {
 public:
  struct PickerNode : Node {
    Has<PlayerPickerPopup> Picker;
  };
  // A row whose group key is the id of the player it shows.
  struct RowNode : Node {
    Has<PickerRow> Row;
    Has<PopupSubjectGroupComponent> Subject;
  };

  PlayerPickerSystem() {
    On<&PlayerPickerSystem::Open>();
    On<&PlayerPickerSystem::AskForNames>();
    On<&PlayerPickerSystem::LoadLists>();
    On<&PlayerPickerSystem::LoadAccepted>();
    On<&PlayerPickerSystem::FillRow>();
    On<&PlayerPickerSystem::Pick>();
    On<&PlayerPickerSystem::MoveInvited>();
    On<&PlayerPickerSystem::TakeMember>();
    On<&PlayerPickerSystem::ReturnMember>();
    On<&PlayerPickerSystem::ReturnRefusing>();
    On<&PlayerPickerSystem::DropFriend>();
  }

  void Open(PlayerPickerOpenEvent&, TheMenu menu) { menu->Find<PlayerPickerPopup>()->Show(menu->Background()); }

  // The window starts without data. The lists are filled later, when LoadLists or LoadAccepted
  // receives the names.
  void AskForNames(ComponentAddedEvent&, PickerNode&, TheUser user) {
    ScheduleEventOfTypeOnNode<EntryPanelRelayEvent>(*user);
  }

  void LoadLists(EntryListsNamesEvent& event, UserEntity& user, All<PickerNode> popup) {
    Load(*popup->Picker, event.AcceptedNames, *user.Entity);
  }
  void LoadAccepted(EntryAcceptedNamesEvent& event, UserEntity& user, All<PickerNode> popup) {
    Load(*popup->Picker, event.Names, *user.Entity);
  }

  // Looks the player up among the entries now given to the list, as the row itself knows just an
  // id. If the id is not there, the row gets neither a name nor an EntityIdComponent.
  void FillRow(ComponentAddedEvent&, RowNode& row, All<PickerNode> popup) {
    const std::vector<PlayerEntry>& entries = popup->Picker->List->Entries;
    const auto entry = std::ranges::find(entries, row.Subject->Key, &PlayerEntry::Id);
    if (entry == entries.end()) return;
    row.Row->Label->SetText(entry->Name);
    row.Entity->AddComponentOf<EntityIdComponent>([&](auto& wanted) { wanted.Id = row.Subject->Key; });
  }

  void Pick(ToastClickedEvent&, RowNode& row, All<PickerNode> popup) {
    const EntityId player = row.Subject->Key;
    // CanAdd compares ids alone, so the name can stay empty. It stops a second invitation to
    // someone already invited or in the room, and HasEntity makes sure there is an entity to send
    // to.
    if (popup->Picker->CanAdd({player, ""}) && HasEntity(player))
      ScheduleEventOfType<InvitationWantedEvent>(GetEntityById(player));
  }

  void MoveInvited(PlayerInvitedEvent& event, All<PickerNode> popup) {
    // The name is left empty because SecondList is searched by id and not shown. The rebuild then
    // takes the player off the tab of friends to invite.
    popup->Picker->SecondList.push_back({event.Id, ""});
    popup->Picker->SetMode(popup->Picker->Mode);
  }

  // ThirdList supplies the name, so members who are not known friends are ignored. Erasing an
  // older entry first keeps the player from being listed twice.
  void TakeMember(ComponentAddedEvent&, NodeWith<RoomMemberComponent>& member, All<PickerNode> popup) {
    PlayerPickerPopup& picker = *popup->Picker;
    const auto known = std::ranges::find(picker.ThirdList, member.Its->UserId, &PlayerEntry::Id);
    if (known == picker.ThirdList.end()) return;
    std::erase_if(picker.FirstList, [&](const PlayerEntry& entry) { return entry.Id == known->Id; });
    picker.FirstList.push_back(*known);
    picker.SetMode(picker.Mode);
  }
  void ReturnMember(ComponentRemovedEvent&, NodeWith<RoomMemberComponent>& member, All<PickerNode> popup) {
    Return(*popup->Picker, member.Its->UserId);
  }
  // An accepted invitation stays in SecondList, and TakeMember adds the player on joining the
  // room. The entry goes when the player leaves.
  void ReturnRefusing(InvitationAnsweredEvent& answer, UserEntity&, All<PickerNode> popup) {
    if (!answer.Accepted) Return(*popup->Picker, answer.Player);
  }
  void DropFriend(AcceptedIdRemovedEvent& removed, UserEntity&, All<PickerNode> popup) {
    popup->Picker->RemoveEntry(removed.Id);
  }

 private:
  /// Makes a player available for an invitation again.
  static void Return(PlayerPickerPopup& picker, EntityId player) {
    // Both lists are cleaned because CanAdd rejects a player found in either. Someone who accepted
    // an invitation can be in both.
    for (auto* list : {&picker.FirstList, &picker.SecondList})
      std::erase_if(*list, [&](const PlayerEntry& entry) { return entry.Id == player; });
    picker.SetMode(picker.Mode);
  }

  // Sorts the friends into the three lists. Take friends 7, 8 and 9, where 7 is in the room and 8
  // has an open invitation: all go into ThirdList, 7 also into FirstList and 8 into SecondList, so
  // the tab of friends to invite shows 9.
  static void Load(PlayerPickerPopup& picker, const EntryNames& friends, const IEntity& user) {
    // Entries about to be added again are removed first, so names can arrive more than once
    // without duplicates. Friends missing from the new names are kept.
    std::erase_if(picker.ThirdList, [&](const PlayerEntry& known) { return friends.Contains(known.Id); });
    const auto* invitations = user.TryGetComponentOf<EntryInvitationsComponent>();
    for (const auto& [id, name] : friends) {
      picker.ThirdList.push_back({id, name});
      // A player already in FirstList or SecondList is skipped, or a repeated load would add the
      // same entry there again.
      if (!picker.CanAdd({id, name})) continue;
      if (IsMember(id)) picker.FirstList.push_back({id, name});
      if (invitations && invitations->StartTimes.Contains(id)) picker.SecondList.push_back({id, name});
    }
    picker.FirstLoaded = picker.SecondLoaded = picker.ThirdLoaded = true;
    picker.SetMode(picker.Mode);
  }

  static bool IsMember(EntityId player) {
    const auto members = NodesOfType<NodeWith<RoomMemberComponent>>();
    return std::any_of(members.begin(), members.end(), [=](auto& member) { return member.Its->UserId == player; });
  }
};
INSTALL("ChatInstaller.Install", 500, PlayerPickerSystem);

Ref<SearchableEntryCell> PickerCellPrefab() {
  const Ref<SearchableEntryCell> cell = SearchableEntryCell::Prefab();
  Ui::Place(*cell->GetGameObject(), {0, 1}, {0, 0}, {452, 48});
  cell->Content->ContentPrefab = Ui::Prefab<PickerRow>("Candidate", [](PickerRow& row, GameObject& object) {
                                   object.SetActive(false);
                                   Ui::OwnEntity(object);
                                   object.AddComponent<PopupPanel>();
                                   const Ref<GameObject> name = Ui::AddButton(object, "Name")->GetGameObject();
                                   row.Label = name->AddComponent<TextLabelAdapter>();
                                   row.Label->Primary = name->GetComponentInChildren<Text>(true);
                                   // Names are chosen by players, so markup in them must appear as
                                   // plain characters.
                                   row.Label->Primary->SetRichText(false);
                                 })->GetGameObject();
  return cell;
}

void BuildPlayerPicker(MenuScene& scene) { PlayerPickerPopup::Build(*scene.Popups); }
MENU_PART(500, BuildPlayerPicker);

}  // namespace

Ref<PlayerPickerPopup> PlayerPickerPopup::Build(GameObject& parent) {
  return AddPopupWindow<PlayerPickerPopup>(
      parent, "PlayerPicker", {500, 700}, [](PlayerPickerPopup& picker, GameObject& window) {
        const Ref<GameObject> tabs = Ui::Row(window, "Tabs");
        picker.FirstTab = Ui::AddButton(*tabs, "Chosen", "picker.chosen");
        picker.SecondTab = Ui::AddButton(*tabs, "Friends", "picker.friends");
        // SetMode sets SelectedFlag on the animator of both tabs, so each needs one with a fitting
        // controller.
        for (const Ref<Button>& tab : {picker.FirstTab, picker.SecondTab})
          ButtonLook::Tab(tab)->GetGameObject()->AddComponent<Animator>()->Controller =
              ControlLook::ClipsFor(SelectedFlag);
        picker.SearchInput = Ui::Input(window, "Search", "picker.search");
        picker.List = FilteredEntryList::Build(window, "List");
        picker.List->GetGameObject()->AddComponent<LayoutElement>()->SetPreferredHeight(480);
        picker.List->CellPrefab = PickerCellPrefab();
        picker.EmptyLabel = Ui::HiddenLabel(*picker.List->GetGameObject(), "Empty");
        Ui::Action(window, "Close", "store.close", Ref(&picker), &PlayerPickerPopup::Close);
      });
}

void PlayerPickerPopup::Awake() {
  FirstTab->OnClick.AddListener([self = Ref(this)] { self->SetMode(0); });
  SecondTab->OnClick.AddListener([self = Ref(this)] { self->SetMode(1); });
}

// The listener is off while the text is cleared, so this does not start a delayed search; the
// empty filter is applied at once instead. Removing before adding also keeps a single
// registration.
void PlayerPickerPopup::Open() {
  PopupBase::Open();
  SearchInput->OnValueChanged.RemoveListener(this, &PlayerPickerPopup::OnSearchChanged);
  SearchInput->SetText("");
  ApplySearchNow();
  SearchInput->OnValueChanged.AddListener(this, &PlayerPickerPopup::OnSearchChanged);
  SetMode(InitialMode);
}

void PlayerPickerPopup::Close() {
  PopupBase::Close();
  for (auto* list : {&FirstList, &SecondList, &ThirdList}) list->clear();
  // Update tests all three flags, so clearing one is enough to stop it from updating the empty
  // label until Load has run again.
  FirstLoaded = false;
  SearchInput->OnValueChanged.RemoveListener(this, &PlayerPickerPopup::OnSearchChanged);
}

// Also serves as the refresh after a list has changed, when called with the current Mode. The
// entries of mode 1 are not stored but computed: ThirdList without those in FirstList or
// SecondList. Any other mode than 0 and 1 selects no tab and shows no entries.
void PlayerPickerPopup::SetMode(int mode) {
  Mode = mode;
  FirstTab->GetComponent<Animator>()->SetBool(SelectedFlag, mode == 0);
  SecondTab->GetComponent<Animator>()->SetBool(SelectedFlag, mode == 1);
  std::vector<PlayerEntry> entries;
  if (mode == 0) entries = FirstList;
  if (mode == 1)
    std::ranges::copy_if(ThirdList, std::back_inserter(entries), [this](auto& entry) { return CanAdd(entry); });
  SetEntries(std::move(entries));
}

void PlayerPickerPopup::SetEntries(std::vector<PlayerEntry> entries) const {
  List->Entries = std::move(entries);
  // Applies the present filter to the new entries, so a search typed by the user survives a
  // refresh.
  List->ApplyFilter(List->Filter());
}

// The key must not be in ThirdList yet, since unlike Load this does not remove an older entry.
void PlayerPickerPopup::AddEntry(EntityId key, std::string name) {
  ThirdList.push_back({key, std::move(name)});
  SetMode(Mode);
}

// Takes the player out of ThirdList alone. One who is in the room stays in FirstList and on its
// tab.
void PlayerPickerPopup::RemoveEntry(EntityId key) {
  std::erase_if(ThirdList, [=](const PlayerEntry& entry) { return entry.Id == key; });
  SetMode(Mode);
}

bool PlayerPickerPopup::CanAdd(const PlayerEntry& entry) const {
  return std::ranges::count(FirstList, entry.Id, &PlayerEntry::Id) +
             std::ranges::count(SecondList, entry.Id, &PlayerEntry::Id) ==
         0;
}

// Just notes the time, so that fast typing does not filter the list at every letter. Each change
// restarts the wait.
void PlayerPickerPopup::OnSearchChanged() {
  filterPending = true;
  lastChangeTime = Time::RealtimeSinceStartup();
}

void PlayerPickerPopup::Update() {
  if (FirstLoaded && SecondLoaded && ThirdLoaded) {
    // Waits for the lists to be loaded, so that a window still without data does not claim to be
    // empty. The text is set once, the first time it is needed.
    UiExt::SetActive(*EmptyLabel, List->Entries.empty());
    if (List->Entries.empty() && EmptyLabel->Content().empty()) EmptyLabel->SetContent(EmptyText.Text());
  }
  // With a SearchDelay of 0.5 and the last change at 20.0, the filter runs in the first Update
  // later than 20.5.
  if (!filterPending || !(SearchDelay < Time::RealtimeSinceStartup() - lastChangeTime)) return;
  filterPending = false;
  ApplySearchNow();
}

}  // namespace game
