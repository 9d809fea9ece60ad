#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "framework/injected.h"
#include "menus/players/friend_relations.h"
#include "menus/players/searchable_entry_list.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace platform {
class Button;
class InputField;
class Text;
}  // namespace platform

namespace game {

class ITimeSource;

enum class EntryType : std::int32_t { Listed = 0, Accepted = 1, Pending = 2, Awaiting = 3 };
enum class EntryPanelMode : std::int32_t { Accepted = 0, AcceptedAndAwaiting = 1, Pending = 2 };

/// The window with the user's friends and requests. Its lists are filled again each time it opens.
class TimedEntryPanel : public PopupBase, public IComponent {
 public:
  static constexpr std::string_view TabFlag = "Selected";
  static inline Injected<ITimeSource> Clock;

  Ref<Text> EmptyLabel;
  LocalizedKey EmptyKeyDefault, EmptyKeyTabOne, EmptyKeyTabTwo;
  Ref<GameObject> AcceptStreakObject, DeclineStreakObject;  // optional; buttons that answer all remaining requests
  Ref<InputField> SearchField;
  float SearchDelay = 0.3f;  // seconds after the last change of the text
  Ref<SearchableEntryList> EntryList;
  EntryPanelMode InitialMode = EntryPanelMode::AcceptedAndAwaiting;
  Ref<Button> TabOneButton, TabTwoButton;
  FIELDS(PopupBase, EmptyLabel, EmptyKeyDefault, EmptyKeyTabOne, EmptyKeyTabTwo, AcceptStreakObject,
         DeclineStreakObject, SearchField, SearchDelay, EntryList, InitialMode, TabOneButton, TabTwoButton)

  void SetMode(EntryPanelMode value);
  void ShowTabOne() { SetMode(EntryPanelMode::AcceptedAndAwaiting); }
  void ShowTabTwo() { SetMode(EntryPanelMode::Pending); }

  void FillList(const EntryNames& names, EntryType type);
  void AddEntry(EntityId id, std::string name, EntryType type);  // visible after the next `SetMode`
  void RemoveEntry(EntityId id, bool animate);
  bool HasEntry(EntityId id, EntryType type) const;
  // Removes the player only from the list for `type`, because the player may already be in another list.
  void EndRelation(EntityId id, EntryType type);
  void ResolveAllPending(bool accept);

  void HideStreakObjects();
  void ShowAcceptStreakOnly() { ShowStreakObjects(true, false); }
  void ShowDeclineStreakOnly() { ShowStreakObjects(false, true); }
  void ShowAcceptStreakObject() { AcceptStreakObject->SetActive(true); }
  void ShowDeclineStreakObject() { DeclineStreakObject->SetActive(true); }

  void ApplySearch();
  void FocusSearch();

  void Awake() override;
  void Open() override;
  void Update() override;
  void OnDisable() override;

 private:
  using Entries = std::vector<SearchableEntry>;

  static int IndexOfId(EntityId id, const Entries& entries);
  const Entries& EntriesOf(EntryType type) const {
    return type == EntryType::Pending ? pending : type == EntryType::Awaiting ? awaiting : accepted;
  }
  Entries& EntriesOf(EntryType type) { return const_cast<Entries&>(std::as_const(*this).EntriesOf(type)); }
  void ShowStreakObjects(bool accept, bool decline);
  void ShowEmptyState();
  void OnSearchTextChanged();

  Entries pending, accepted, awaiting;
  bool loaded = false;
  std::optional<float> searchChangedAt;  // null if the search is up to date
  EntryPanelMode mode = EntryPanelMode::Accepted;
};

/// On the panel's entity: how many requests in a row got the same answer.
struct TimedEntryPanelComponent : PlainComponent {
  static constexpr int LongStreak = 5;

  int AcceptStreak = 0, DeclineStreak = 0;
  Ref<TimedEntryPanel> Panel;
  FIELDS(PlainComponent, AcceptStreak, DeclineStreak, Panel)

  void Show();
  void CountAccept();
  void CountDecline();
};

// Clicks on the buttons of the friends window. To the window's entity.
struct EntryPanelActionCloseEvent : EcsEvent {};
struct EntryPanelActionAcceptAllEvent : EcsEvent {};
struct EntryPanelActionDeclineAllEvent : EcsEvent {};
/// Opens the friends window. Buttons on several screens send this event.
struct EntryPanelActionShowEvent : EcsEvent {};
// Clicks on the buttons of a player's row. To the player's entity.
struct EntryPanelActionAcceptEvent : EcsEvent {};
struct EntryPanelActionDeclineEvent : EcsEvent {};
struct EntryPanelActionAskRemoveEvent : EcsEvent {};  // asks the user to confirm that the friend is removed
struct EntryPanelActionRemoveEvent : EcsEvent {};

// To the user, and forwarded to the server.
struct EntryPanelRelayEvent : EcsEvent, SharedMarker {};  // asks for the names of all players in the window
struct EntryAcceptAllEvent : EcsEvent, SharedMarker {};
struct EntryDeclineAllEvent : EcsEvent, SharedMarker {};

Ref<TimedEntryPanel> BuildEntryPanel(GameObject& parent);

}  // namespace game
