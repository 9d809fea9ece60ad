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

/// On the entity of the screen: the part of the list that has arrived.
struct OrderedListStateComponent : PlainComponent {
  std::vector<OrderedEntryRecord> Records;
  std::vector<std::string> Payloads;  // one for each record
  std::int32_t Total = 0;
  FIELDS(PlainComponent, Records, Payloads, Total)
  std::vector<std::shared_ptr<IEntity>> Parts;  // each entity requests the players of one snapshot
  bool BeginsInside = false;                    // the list starts at a selected player, so no places are known
};

/// Shows the leaderboard.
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

/// On the user: the player at whom the list starts. Empty if the list starts at the first place.
struct SelectedEntryComponent : PlainComponent {
  std::optional<EntityId> SelectedId;
  FIELDS(PlainComponent, SelectedId)
};

/// On the user: number of ranked players in this season and in the last one. If both are 0, the list stays empty.
struct RankedCountComponent : PlainComponent, SharedMarker {
  std::int32_t Count = 0;
  FIELDS(PlainComponent, Count)
};
struct FormerRankedCountComponent : RankedCountComponent {};
struct RankedCountsChangedEvent : EcsEvent, SharedMarker {};  // to the user, when the number of ranked players changes

struct OrderedListRequestComponent : PlainComponent {
  std::optional<EntityId> FocusId;
  FIELDS(PlainComponent, FocusId)
};
/// Opens the leaderboard. Sent to an entity with an OrderedListRequestComponent, which the handler deletes.
struct OrderedListRequestEvent : EcsEvent {};

/// Prefixes of text links to the leaderboard. The id of a player follows the second prefix.
struct OrderedListLinks {
  static constexpr std::string_view Whole = "ranking", Entry = "rank:";
};
using OrderedListCommandEvent = TextLinkEvent;

// Sent by the buttons of the screen.
struct OrderedListRefreshEvent : EcsEvent {};
struct OrderedListScrollBackEvent : EcsEvent {};
struct OrderedListScrollForwardEvent : EcsEvent {};

// To the user, and forwarded to the server.
struct OrderedListResetEvent : EcsEvent, SharedMarker {};  // the server forgets which parts it has sent
struct FocusEntryEvent : EcsEvent, SharedMarker {
  EntityId EntryId = 0;
  FIELDS(EcsEvent, EntryId)
};
struct ListRangeEvent : EcsEvent, SharedMarker {  // places that are visible
  IntRange Range;
  FIELDS(EcsEvent, Range)
};
struct OrderedListOpenedMarker : PlainComponent, SharedMarker {};  // on the user: asks the server to send the list

// From the server, to the user.
struct OrderedListSnapshotEvent : EcsEvent, SharedMarker {  // next part of the list
  std::vector<OrderedEntryRecord> Records;
  std::vector<std::string> Payloads;
  std::int32_t Total = 0;
  FIELDS(EcsEvent, Records, Payloads, Total)
};

struct KeyedNoticeEvent : EcsEvent {
  std::uint8_t Kind = 0;
  std::int64_t Value = 0;
  std::string Key;  // key of a localized text
  FIELDS(EcsEvent, Kind, Value, Key)
};

/// Adds the leaderboard to `place`, where the list fills the area `rest`. `screen` must have an entity.
Ref<OrderedListScreen> BuildOrderedList(GameObject& screen, GameObject& place, UiArea rest);

}  // namespace game
