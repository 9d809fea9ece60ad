#pragma once

#include "menus/players/searchable_entry_list.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"
#include "platform/ui/text.h"
#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace game {

using PlayerEntry = SearchableEntry;
using FilteredEntryList = SearchableEntryList;

/// A window to invite friends into the room, with a search field. One tab lists the friends in the room, the other tab
/// lists the friends who can be invited.
class PlayerPickerPopup : public PopupBase, public IComponent {
 public:
  static constexpr std::string_view SelectedFlag = "Selected";  // parameter of the tabs' animators
  Ref<Text> EmptyLabel;
  LocalizedKey EmptyText{"picker.empty"};
  Ref<InputField> SearchInput;
  float SearchDelay = 0.5f;  // seconds after the last change of the text
  Ref<FilteredEntryList> List;
  int InitialMode = 1;  // 0 shows the friends in the room, 1 the friends who can be invited
  Ref<Button> FirstTab, SecondTab;
  FIELDS(PopupBase, EmptyLabel, EmptyText, SearchInput, SearchDelay, List, InitialMode, FirstTab, SecondTab)
  std::vector<PlayerEntry> FirstList;   // friends in the room
  std::vector<PlayerEntry> SecondList;  // friends who have not answered an invitation yet
  std::vector<PlayerEntry> ThirdList;   // all friends
  bool FirstLoaded = false, SecondLoaded = false, ThirdLoaded = false;
  int Mode = 0;

  static Ref<PlayerPickerPopup> Build(GameObject& parent);  // returns a closed window with its own entity
  void SetMode(int mode);
  void AddEntry(EntityId key, std::string name);
  void RemoveEntry(EntityId key);
  void SetEntries(std::vector<PlayerEntry> entries) const;
  bool CanAdd(const PlayerEntry& entry) const;
  void OnSearchChanged();
  void ApplySearchNow() const { List->ApplyFilter(SearchInput->Text()); }

  void Open() override;
  void Close() override;
  void Awake() override;
  void Update() override;

 private:
  bool filterPending = false;
  float lastChangeTime = 0;
};

}  // namespace game
