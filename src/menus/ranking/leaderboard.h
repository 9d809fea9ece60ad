#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "menus/ranking/leaderboard_data.h"
#include "net/protocol/shared_marker.h"
#include "services/math/int_range.h"
#include "ui/menu/screen_requests.h"

namespace game {

class UiArea;

/// On the entity of the screen: the list as far as it has arrived.
struct OrderedListStateComponent : PlainComponent {
  std::vector<OrderedEntryRecord> Records;
  std::vector<std::string> Payloads;  // one for each record
  std::int32_t Total = 0;
  FIELDS(PlainComponent, Records, Payloads, Total)
  std::vector<std::shared_ptr<IEntity>> Parts;  // each asks for the players of one snapshot
  bool BeginsInside = false;                    // at a player who was looked for: nobody's place is known
};

/// The leaderboard.
class OrderedListScreen : public Behaviour, public IComponent {
 public:
  Ref<GameObject> RequestButton, PreviousArrow, NextArrow;
  Ref<GameObject> Waiting;  // note that is shown until the first player arrives
  FIELDS(Behaviour, RequestButton, PreviousArrow, NextArrow, Waiting)
};

struct EntryPayloadComponent : PlainComponent {
  std::string Payload;
  FIELDS(PlainComponent, Payload)
};

/// On the user: the entry that he has looked at last.
struct SelectedEntryComponent : PlainComponent {
  std::optional<EntityId> SelectedId;
  FIELDS(PlainComponent, SelectedId)
};

/// On the user: how many have played in this season and in the last one. Without any there is no list.
struct RankedCountComponent : PlainComponent, SharedMarker {
  std::int32_t Count = 0;
  FIELDS(PlainComponent, Count)
};
struct FormerRankedCountComponent : RankedCountComponent {};
struct RankedCountsChangedEvent : EcsEvent, SharedMarker {};  // to the user, when one of them has another value

struct OrderedListRequestComponent : PlainComponent {
  std::optional<EntityId> FocusId;
  FIELDS(PlainComponent, FocusId)
};
/// Opens the list; to an entity with that component, which ends with it.
struct OrderedListRequestEvent : EcsEvent {};

/// What links to the list begin with; the second is followed by the number of a player.
struct OrderedListLinks {
  static constexpr std::string_view Whole = "ranking", Entry = "rank:";
};
using OrderedListCommandEvent = TextLinkEvent;

struct EntryFocusRequestEvent : EcsEvent {
  EntityId EntryId = 0;
  FIELDS(EcsEvent, EntryId)
};

// The buttons of the screen.
struct OrderedListRefreshEvent : EcsEvent {};
struct OrderedListScrollBackEvent : EcsEvent {};
struct OrderedListScrollForwardEvent : EcsEvent {};

// To the user, and so to the server.
struct OrderedListResetEvent : EcsEvent, SharedMarker {};  // what was sent is forgotten
struct FocusEntryEvent : EcsEvent, SharedMarker {
  EntityId EntryId = 0;
  FIELDS(EcsEvent, EntryId)
};
struct ListRangeEvent : EcsEvent, SharedMarker {  // these places are in view
  IntRange Range;
  FIELDS(EcsEvent, Range)
};
struct OrderedListOpenedMarker : PlainComponent, SharedMarker {};  // on the user: the server sends the list

// From the server, to the user.
struct OrderedListSnapshotEvent : EcsEvent, SharedMarker {  // follows those that came before
  std::vector<OrderedEntryRecord> Records;
  std::vector<std::string> Payloads;
  std::int32_t Total = 0;
  FIELDS(EcsEvent, Records, Payloads, Total)
};

struct KeyedNoticeEvent : EcsEvent {
  std::uint8_t Kind = 0;
  std::int64_t Value = 0;
  std::string Key;  // of a text
  FIELDS(EcsEvent, Kind, Value, Key)
};

/// Adds the leaderboard to a screen that has an entity. It fills the rest of the place.
Ref<OrderedListScreen> BuildOrderedList(GameObject& screen, GameObject& place, UiArea rest);

}  // namespace game
