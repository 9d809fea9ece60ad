#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

// What the game and its server say to each other on the way into a battle.

// On the user.

struct SourceLevelComponent : PlainComponent, SharedMarker {
  std::int32_t Value = 0;
  FIELDS(PlainComponent, Value)
};
struct SourceBalanceComponent : PlainComponent, SharedMarker {
  static constexpr std::string_view BattlesKey = "battles";  // how many he has played

  OrderedMap<std::string, std::int64_t> Amounts;
  FIELDS(PlainComponent, Amounts)
};
struct SourceModeComponent : PlainComponent, SharedMarker {
  float Weight = 0;  // not 0: the modes for newcomers count
  FIELDS(PlainComponent, Weight)
};
struct OfflineComponent : PlainComponent, SharedMarker {};  // no battle can be searched for

/// The play button: the game chooses the mode.
struct EntrySelectionEvent : EcsEvent {
  std::shared_ptr<IEntity> Selected;  // the answer
};

// On a mode of battle.

/// The levels for which the play button chooses it.
struct EntryRangeComponent : PlainComponent, SharedMarker {
  std::int32_t Min = 0, Max = 0;
  FIELDS(PlainComponent, Min, Max)
};
/// The play button prefers it for somebody with fewer battles.
struct EntryThresholdComponent : PlainComponent, SharedMarker {
  std::int32_t Threshold = 0;
  FIELDS(PlainComponent, Threshold)
};
struct EntryOrderComponent : PlainComponent, SharedMarker {
  std::int32_t Order = 0;
  FIELDS(PlainComponent, Order)
};
/// The second range is that of the levels that may play it.
struct LevelRangesComponent : PlainComponent, SharedMarker {
  std::int32_t FirstMin = 0, FirstMax = std::numeric_limits<std::int32_t>::max();
  std::int32_t SecondMin = 0, SecondMax = std::numeric_limits<std::int32_t>::max();
  FIELDS(PlainComponent, FirstMin, FirstMax, SecondMin, SecondMax)

  bool Admits(int level) const { return SecondMin <= level && level <= SecondMax; }
  static bool Admit(const IEntity& mode, int level) {  // anybody, without this component
    const auto* levels = mode.TryGetComponentOf<LevelRangesComponent>();
    return !levels || levels->Admits(level);
  }
};

struct LockedMarkerComponent : PlainComponent, SharedMarker {};
struct UnlockedMarkerComponent : PlainComponent, SharedMarker {};  // the lock does not count
struct PickBlockedComponent : PlainComponent, SharedMarker {};
struct PickedComponent : PlainComponent, SharedMarker {};  // until the server takes it away

struct EntrySelectedNoticeEvent : EcsEvent {};
struct EntryActivatedEvent : EcsEvent, SharedMarker {};

// On the search.

struct SearchComponent : PlainComponent, SharedMarker {};

/// Joins the search and the players who were found.
class SearchGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
struct SearchSizeComponent : PlainComponent, SharedMarker {
  std::int32_t ModeNumber = 0;  // its name stands in the configuration
  std::int32_t Limit = 0;       // of players
  FIELDS(PlainComponent, ModeNumber, Limit)
};
struct SearchMemberMarker : PlainComponent, SharedMarker {};  // on such a player

/// When the battle begins.
struct ProgressTimerComponent : PlainComponent, SharedMarker {
  GameTime EndTime;
  FIELDS(PlainComponent, EndTime)
};
/// When the next search may begin.
struct CooldownComponent : PlainComponent, SharedMarker {
  GameTime EndTime;
  FIELDS(PlainComponent, EndTime)
};
struct ProgressAltMarker : PlainComponent, SharedMarker {};     // it waits without an end
struct ProgressSecondMarker : PlainComponent, SharedMarker {};  // it has reached its second step
struct ProgressReadyMarker : PlainComponent, SharedMarker {};   // it cools down
/// What has to be done before the player can act.
struct ProgressItemsList : PlainComponent, SharedMarker {
  std::vector<EntityId> Items;
  FIELDS(PlainComponent, Items)
};
struct ProgressItemsDoneMarker : PlainComponent, SharedMarker {};

struct ChoiceValueEvent : EcsEvent, SharedMarker {  // a battle is found
  std::int32_t Value = 0;
  FIELDS(EcsEvent, Value)
};
struct ChoiceMarkEvent : EcsEvent, SharedMarker {};  // the search is blocked
struct ChoiceClearEvent : EcsEvent, SharedMarker {};
struct CancelSearchEvent : EcsEvent, SharedMarker {};  // to the server
struct SearchReadyEvent : EcsEvent, SharedMarker {};   // to the server: the player need not wait for the countdown

// What this machine notes of those events.
struct ChosenValueComponent : PlainComponent {
  std::int32_t Value = 0;
  FIELDS(PlainComponent, Value)
};
struct ChosenMarkerComponent : PlainComponent {};

}  // namespace game
