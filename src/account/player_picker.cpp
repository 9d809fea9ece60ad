/*
 * Names that arrive in events are merged into ThirdList, and the popup shows a selection of its
 * lists under two tabs. SetMode builds that selection: tab 0 takes FirstList, tab 1 takes the
 * entries of ThirdList that are in neither of the other lists. The visible list holds a copy, so
 * code that changes the lists has to call SetMode afterwards. Typing in the search field merely
 * starts a delay, and Update applies the search when it has passed.
 */
#include "account/player_picker.h"

#include <algorithm>

#include "account/current_user.h"
#include "framework/system.h"
#include "menus/panels/entry_relations.h"
#include "platform/animation/animator.h"
#include "ui/core/clips.h"
#include "ui/core/ui_ext.h"
#include "ui/core/ui_tree.h"

namespace game {

namespace {

class PlayerPickerSystem : public EntityLookup {
 public:
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
  };
  struct PickerNode : Node {
    Has<PlayerPickerPopup> Picker;
  };

  PlayerPickerSystem() {
    On<&PlayerPickerSystem::LoadLists>();
    On<&PlayerPickerSystem::LoadAccepted>();
  }
  void LoadLists(EntryListsNamesEvent& event, UserNode&, All<PickerNode> popup) {
    Load(*popup->Picker, event.AcceptedNames);
  }
  void LoadAccepted(EntryAcceptedNamesEvent& event, UserNode&, All<PickerNode> popup) {
    Load(*popup->Picker, event.Names);
  }

 private:
  // Known entries are erased before the new ones are appended, so an id from the event is not
  // doubled and its name is refreshed. If 5 is known as "Old" and arrives as "New", one entry 5
  // named "New" remains, at the end. Entries that the event does not mention are kept.
  static void Load(PlayerPickerPopup& picker, const EntryNames& names) {
    std::erase_if(picker.ThirdList, [&](const PlayerEntry& known) { return names.Contains(known.Id); });
    for (const auto& [id, name] : names) picker.ThirdList.push_back({id, name});
    picker.FirstLoaded = true;
    picker.SetMode(picker.Mode);
  }
};
INSTALL("ChatInstaller.Install", 500, PlayerPickerSystem);

}  // namespace

Ref<PlayerPickerPopup> PlayerPickerPopup::Build(GameObject& parent) {
  const Ref<GameObject> window = Ui::Column(parent, "PlayerPicker", [](GameObject& object) {
    object.SetActive(false);
    Ui::Place(object, {0.5f, 0.5f}, {}, {500, 700});
    Ui::OwnEntity(object);
    object.AddComponent<CanvasGroup>();
    object.AddComponent<Animator>()->Controller = PopupClips(&PopupBase::FinishHide);
    const Ref<PlayerPickerPopup> picker = object.AddComponent<PlayerPickerPopup>();
    const Ref<GameObject> tabs = Ui::Row(object, "Tabs");
    picker->FirstTab = Ui::AddButton(*tabs, "Chosen", "picker.chosen");
    picker->SecondTab = Ui::AddButton(*tabs, "Friends", "picker.friends");
    // SetMode sets the selected flag on these animators, so both tabs need one.
    for (const Ref<Button>& tab : {picker->FirstTab, picker->SecondTab}) tab->GetGameObject()->AddComponent<Animator>();
    picker->SearchInput = Ui::Input(object, "Search", "picker.search");
    picker->List = FilteredEntryList::Build(object, "List");
    picker->EmptyLabel = Ui::HiddenLabel(object, "Empty");
  });
  return window->GetComponent<PlayerPickerPopup>();
}

void PlayerPickerPopup::Awake() {
  FirstTab->OnClick.AddListener([self = Ref(this)] { self->SetMode(0); });
  SecondTab->OnClick.AddListener([self = Ref(this)] { self->SetMode(1); });
}

void PlayerPickerPopup::Open() {
  PopupBase::Open();
  // Detached while the field is cleared, so that the change does not start the search delay. This
  // also prevents a second registration if Open is called twice.
  SearchInput->OnValueChanged.RemoveListener(this, &PlayerPickerPopup::OnSearchChanged);
  SearchInput->SetText("");
  ApplySearchNow();
  SearchInput->OnValueChanged.AddListener(this, &PlayerPickerPopup::OnSearchChanged);
  SetMode(InitialMode);
}

// The chosen players in FirstList are cleared too, so they have to be read before this call.
void PlayerPickerPopup::Close() {
  PopupBase::Close();
  for (auto* list : {&FirstList, &SecondList, &ThirdList}) list->clear();
  FirstLoaded = false;
  SearchInput->OnValueChanged.RemoveListener(this, &PlayerPickerPopup::OnSearchChanged);
}

// A value other than 0 or 1 selects no tab and shows an empty list.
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
  // Applies the current filter again, so a search stays in effect when the tab or the lists
  // change.
  List->ApplyFilter(List->Filter());
}

void PlayerPickerPopup::AddEntry(EntityId key, std::string name) {
  ThirdList.push_back({key, std::move(name)});
  SetMode(Mode);
}

// Affects ThirdList alone; a player who is already in FirstList stays there.
void PlayerPickerPopup::RemoveEntry(EntityId key) {
  std::erase_if(ThirdList, [=](const PlayerEntry& entry) { return entry.Id == key; });
  SetMode(Mode);
}

// With 3 in FirstList and 8 in SecondList, both are refused because their count is 1, while 5 has
// the count 0 and can be added.
bool PlayerPickerPopup::CanAdd(const PlayerEntry& entry) const {
  return std::ranges::count(FirstList, entry.Id, &PlayerEntry::Id) +
             std::ranges::count(SecondList, entry.Id, &PlayerEntry::Id) ==
         0;
}

// Each change restarts the wait. With a delay of 0.5 seconds and changes at 1.0 and 1.3, the
// search runs once, shortly after 1.8.
void PlayerPickerPopup::OnSearchChanged() {
  filterPending = true;
  lastChangeTime = Time::RealtimeSinceStartup();
}

void PlayerPickerPopup::Update() {
  // Until all three parts are loaded, an empty list may just be waiting for data, so the label is
  // left alone.
  if (FirstLoaded && SecondLoaded && ThirdLoaded) {
    UiExt::SetActive(*EmptyLabel, List->Entries.empty());
    if (List->Entries.empty() && EmptyLabel->Content().empty()) EmptyLabel->SetContent(EmptyText.Text());
  }
  if (!filterPending || !(SearchDelay < Time::RealtimeSinceStartup() - lastChangeTime)) return;
  filterPending = false;
  ApplySearchNow();
}

}  // namespace game
