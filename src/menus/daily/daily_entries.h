#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

// The rewards of the day. Each is an entity of the server, and has a key: the slot in which it is shown.

using ItemCounts = OrderedMap<EntityId, std::int32_t>;

struct DailyEntryMarker : PlainComponent, SharedMarker {};
struct EntryRevealedMarker : PlainComponent, SharedMarker {};
struct EntryAlternateMarker : PlainComponent, SharedMarker {};  // the second of two with one key
struct EntryReplacedMarker : PlainComponent, SharedMarker {};   // an earlier one with its key takes its place
struct EntryHighlightMarker : PlainComponent, SharedMarker {};
struct EntrySeenMarker : PlainComponent {};  // the player has opened the list since

struct EntryKeyComponent : PlainComponent, SharedMarker, TolerantComponentMarker {  // of a level, if it has one
  std::int32_t Key = 0;
  FIELDS(PlainComponent, Key)
};
struct EntryLevelComponent : PlainComponent, SharedMarker {  // becomes the key
  std::int32_t Level = 0;
  FIELDS(PlainComponent, Level)
};

struct EntryProgressComponent : PlainComponent, SharedMarker {
  float Previous = 0, Current = 0, Maximum = 0;  // the player has seen the first
  bool FlagA = false, FlagB = false;
  FIELDS(PlainComponent, Previous, Current, Maximum, FlagA, FlagB)

  bool HasNews() const { return Previous != Current; }
};
/// The value from which the view shows the gain.
struct EntryShownValueComponent : PlainComponent {
  float Value = 0;
};

struct EntryRewardComponent : PlainComponent, SharedMarker {
  std::string Title, Description, IconKey;
  FIELDS(PlainComponent, Title, Description, IconKey)
};
struct EntryRewardItemsComponent : PlainComponent, SharedMarker {
  std::optional<ItemCounts> Items;
  FIELDS(PlainComponent, Items)
};

enum class EntryRewardPart : std::uint8_t { Hull, Weapon, Module };
NAMES(EntryRewardPart, Hull, Weapon, Module)
struct EntryRewardKindComponent : PlainComponent, SharedMarker {
  static constexpr std::uint8_t PartKind = 2;  // its value is an EntryRewardPart, that of other kinds an item

  OrderedMap<std::uint8_t, std::int64_t> Rewards;
  FIELDS(PlainComponent, Rewards)
};
struct EntryLabelsComponent : PlainComponent, SharedMarker {
  std::string Format;  // of label and name
  OrderedMap<std::uint8_t, std::string> Labels;
  FIELDS(PlainComponent, Format, Labels)
};

struct EntryStateComponent : PlainComponent, SharedMarker {
  std::int32_t State = 0;
  FIELDS(PlainComponent, State)

  bool CountsDays() const { return (State & 3) == 3; }
};
struct EntryTimeComponent : PlainComponent, SharedMarker {
  GameTime Time;  // when its first day began
  FIELDS(PlainComponent, Time)
};
struct ClockComponent : PlainComponent, SharedMarker {
  GameTime Now;
  FIELDS(PlainComponent, Now)
};

struct EntryRangeRow {
  std::string Range;  // of keys: "3-7"
  std::int32_t Amount = 0;
  ItemCounts Items;
  RECORD(Range, Amount, Items)
};
struct EntryRangeTableComponent : PlainComponent, SharedMarker {
  std::vector<EntryRangeRow> Rows;
  FIELDS(PlainComponent, Rows)

  const EntryRangeRow* RowOf(int key) const;  // the first; none is a line in the log
};

struct EntryTextComponent : PlainComponent, SharedMarker {
  std::string Text;  // of the row's amount, and of the count if there is one
  FIELDS(PlainComponent, Text)
};
struct EntryCountComponent : PlainComponent, SharedMarker {
  std::int32_t Count = 0;
  FIELDS(PlainComponent, Count)
};
struct EntryPluralComponent : PlainComponent, SharedMarker {
  std::string Format;  // of the maximum and its word
  std::vector<std::string> Forms;
  FIELDS(PlainComponent, Format, Forms)

  std::string PluralWord(float count) const;
};

struct EntryProgressChangedEvent : EcsEvent {};
struct EntryFocusEvent : EcsEvent {};

// What a view sends to its entry.
struct EntryViewRequestEvent : EcsEvent, SharedMarker {};  // the player claims it
struct EntryViewBusyEvent : EcsEvent {};
struct EntryViewNoticeEvent : EcsEvent {};
struct EntryRelayEvent : EcsEvent, SharedMarker {};  // to the user and the entry: he has noticed it

// The copy of an entry that shows its progress on the home screen.

struct EntryRevealMarker : PlainComponent {};
struct EntryRevealBeginEvent : EcsEvent {};  // its view comes, right before the step
struct EntryRevealStepEvent : EcsEvent {
  float Delay = 1;  // seconds until it has the focus
};
struct EntryRevealEndEvent : EcsEvent {};

// The order of two rewards.

struct EntryCountsComponent : PlainComponent, SharedMarker {
  std::optional<ItemCounts> Counts;
  FIELDS(PlainComponent, Counts)
};
/// To an entry with counts or a table; an EntryOrderEvent to the entry answers.
struct EntryOrderRequestEvent : EcsEvent {
  EntityId First = 0, Second = 0;
};
struct EntryOrderEvent : EcsEvent {
  std::int32_t First = 0, Second = 0;  // the lower comes first
};

/// Joins a card, the entity that has its data, and the item that it shows.
class EntryGroupComponent : public GroupComponent, public TolerantComponentMarker {  // a card makes one, too
 public:
  using GroupComponent::GroupComponent;
};
struct EntryCardData : PlainComponent, SharedMarker {
  static constexpr std::string_view CountPlaceholder = "{count}";

  std::int32_t Amount = 0, Kind = 0, Value = 0;
  std::string TitleFormat, IconKey;
  FIELDS(PlainComponent, Amount, Kind, Value, TitleFormat, IconKey)
};
struct EntryCardItemMarker : PlainComponent, SharedMarker {};
struct EntryCardContainerMarker : PlainComponent, SharedMarker {};  // the item of a card of kind 2

}  // namespace game
