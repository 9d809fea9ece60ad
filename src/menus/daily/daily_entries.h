#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

// The daily rewards. Each entry is an entity of the server. Its key is the slot in which the entry is shown.

using ItemCounts = OrderedMap<EntityId, std::int32_t>;

struct DailyEntryMarker : PlainComponent, SharedMarker {};
struct EntryRevealedMarker : PlainComponent, SharedMarker {};
struct EntryAlternateMarker : PlainComponent, SharedMarker {};  // the second of two entries with the same key
// An earlier entry with the same key replaces this entry.
struct EntryReplacedMarker : PlainComponent, SharedMarker {};
struct EntryHighlightMarker : PlainComponent, SharedMarker {};
struct EntrySeenMarker : PlainComponent {};  // the player has opened the list since the entry arrived

// Key of the slot. If the entry has an EntryLevelComponent, the key is the level.
struct EntryKeyComponent : PlainComponent, SharedMarker, TolerantComponentMarker {
  std::int32_t Key = 0;
  FIELDS(PlainComponent, Key)
};
struct EntryLevelComponent : PlainComponent, SharedMarker {  // `Level` becomes the entry's key
  std::int32_t Level = 0;
  FIELDS(PlainComponent, Level)
};

struct EntryProgressComponent : PlainComponent, SharedMarker {
  float Previous = 0, Current = 0, Maximum = 0;  // the player has already seen `Previous`
  bool FlagA = false, FlagB = false;
  FIELDS(PlainComponent, Previous, Current, Maximum, FlagA, FlagB)

  bool HasNews() const { return Previous != Current; }
};
/// The value that the view shows before it animates the gain.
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
  // The value of this kind is an EntryRewardPart; other kinds have an item id.
  static constexpr std::uint8_t PartKind = 2;

  OrderedMap<std::uint8_t, std::int64_t> Rewards;
  FIELDS(PlainComponent, Rewards)
};
struct EntryLabelsComponent : PlainComponent, SharedMarker {
  std::string Format;  // arguments: label and name
  OrderedMap<std::uint8_t, std::string> Labels;
  FIELDS(PlainComponent, Format, Labels)
};

struct EntryStateComponent : PlainComponent, SharedMarker {
  std::int32_t State = 0;
  FIELDS(PlainComponent, State)

  bool CountsDays() const { return (State & 3) == 3; }
};
struct EntryTimeComponent : PlainComponent, SharedMarker {
  GameTime Time;  // start of the entry's first day
  FIELDS(PlainComponent, Time)
};
struct ClockComponent : PlainComponent, SharedMarker {
  GameTime Now;
  FIELDS(PlainComponent, Now)
};

struct EntryRangeRow {
  std::string Range;  // range of keys, such as "3-7"
  std::int32_t Amount = 0;
  ItemCounts Items;
  RECORD(Range, Amount, Items)
};
struct EntryRangeTableComponent : PlainComponent, SharedMarker {
  std::vector<EntryRangeRow> Rows;
  FIELDS(PlainComponent, Rows)

  // Returns the first row with this key; logs a warning and returns null if there is none.
  const EntryRangeRow* RowOf(int key) const;
};

struct EntryTextComponent : PlainComponent, SharedMarker {
  std::string Text;  // arguments: `EntryRangeRow::Amount` and, if there is one, `EntryCountComponent::Count`
  FIELDS(PlainComponent, Text)
};
struct EntryCountComponent : PlainComponent, SharedMarker {
  std::int32_t Count = 0;
  FIELDS(PlainComponent, Count)
};
struct EntryPluralComponent : PlainComponent, SharedMarker {
  std::string Format;  // arguments: the maximum, and the plural form of the counted word
  std::vector<std::string> Forms;
  FIELDS(PlainComponent, Format, Forms)

  std::string PluralWord(float count) const;
};

struct EntryProgressChangedEvent : EcsEvent {};
struct EntryFocusEvent : EcsEvent {};

// Sent by a view to its entry.
struct EntryViewRequestEvent : EcsEvent, SharedMarker {};  // the player claims the reward
struct EntryViewBusyEvent : EcsEvent {};
struct EntryViewNoticeEvent : EcsEvent {};
struct EntryRelayEvent : EcsEvent, SharedMarker {};  // to the user and the entry: the player has noticed the entry

// Copy of an entry that shows the entry's progress on the home screen.

struct EntryRevealMarker : PlainComponent {};
struct EntryRevealBeginEvent : EcsEvent {};  // creates the view, right before the EntryRevealStepEvent
struct EntryRevealStepEvent : EcsEvent {
  float Delay = 1;  // seconds until the entry gets the focus
};
struct EntryRevealEndEvent : EcsEvent {};

/// Groups a card, the entity with its data, and the item that the card shows. The group can already exist when the
/// server adds it, because the client creates missing groups.
class EntryGroupComponent : public GroupComponent, public TolerantComponentMarker {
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
struct EntryCardContainerMarker : PlainComponent, SharedMarker {};  // on the item of a card whose `Kind` is 2

}  // namespace game
