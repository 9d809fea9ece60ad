#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

// Components and events of the search for a battle.

// On the user.

struct SourceLevelComponent : PlainComponent, SharedMarker {
  std::int32_t Value = 0;
  FIELDS(PlainComponent, Value)
};
struct SourceBalanceComponent : PlainComponent, SharedMarker {
  static constexpr std::string_view BattlesKey = "battles";  // number of battles that the user has played

  OrderedMap<std::string, std::int64_t> Amounts;
  FIELDS(PlainComponent, Amounts)
};
struct SourceModeComponent : PlainComponent, SharedMarker {
  float Weight = 0;  // if not 0, the play button also considers EntryThresholdComponent
  FIELDS(PlainComponent, Weight)
};
struct OfflineComponent : PlainComponent, SharedMarker {};  // the user cannot search for a battle

/// Asks which mode the play button starts.
struct EntrySelectionEvent : EcsEvent {
  std::shared_ptr<IEntity> Selected;  // the answer; null if no mode fits
};

// On a battle mode.

/// The play button can choose this mode for users from level `Min` to level `Max`.
struct EntryRangeComponent : PlainComponent, SharedMarker {
  std::int32_t Min = 0, Max = 0;
  FIELDS(PlainComponent, Min, Max)
};
/// The play button prefers this mode for users with fewer battles than `Threshold`.
struct EntryThresholdComponent : PlainComponent, SharedMarker {
  std::int32_t Threshold = 0;
  FIELDS(PlainComponent, Threshold)
};
struct EntryOrderComponent : PlainComponent, SharedMarker {
  std::int32_t Order = 0;
  FIELDS(PlainComponent, Order)
};
/// Users from level `SecondMin` to level `SecondMax` can play this mode. The game does not use the first range.
struct LevelRangesComponent : PlainComponent, SharedMarker {
  std::int32_t FirstMin = 0, FirstMax = std::numeric_limits<std::int32_t>::max();
  std::int32_t SecondMin = 0, SecondMax = std::numeric_limits<std::int32_t>::max();
  FIELDS(PlainComponent, FirstMin, FirstMax, SecondMin, SecondMax)

  bool Admits(int level) const { return SecondMin <= level && level <= SecondMax; }
  static bool Admit(const IEntity& mode, int level) {  // every level can play a mode without this component
    const auto* levels = mode.TryGetComponentOf<LevelRangesComponent>();
    return !levels || levels->Admits(level);
  }
};

struct LockedMarkerComponent : PlainComponent, SharedMarker {};
struct UnlockedMarkerComponent : PlainComponent, SharedMarker {};  // overrides the `LockedMarkerComponent`
struct PickBlockedComponent : PlainComponent, SharedMarker {};
struct PickedComponent : PlainComponent, SharedMarker {};  // removed by server and client when the search ends

struct EntrySelectedNoticeEvent : EcsEvent {};
struct EntryActivatedEvent : EcsEvent, SharedMarker {};

// On the search.

struct SearchComponent : PlainComponent, SharedMarker {};

/// Groups a search and the players found for it.
class SearchGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
struct SearchSizeComponent : PlainComponent, SharedMarker {
  std::int32_t ModeNumber = 0;  // key of the mode's name in the configuration
  std::int32_t Limit = 0;       // number of players
  FIELDS(PlainComponent, ModeNumber, Limit)
};
struct SearchMemberMarker : PlainComponent, SharedMarker {};  // on a player who was found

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
struct ProgressAltMarker : PlainComponent, SharedMarker {};     // the search has no time limit
struct ProgressSecondMarker : PlainComponent, SharedMarker {};  // the search has reached its second step
struct ProgressReadyMarker : PlainComponent, SharedMarker {};   // the search is blocked until its cooldown ends
/// The tasks that must be done before the player can click "Ready".
struct ProgressItemsList : PlainComponent, SharedMarker {
  std::vector<EntityId> Items;
  FIELDS(PlainComponent, Items)
};
struct ProgressItemsDoneMarker : PlainComponent, SharedMarker {};

struct ChoiceValueEvent : EcsEvent, SharedMarker {  // a battle was found
  std::int32_t Value = 0;
  FIELDS(EcsEvent, Value)
};
struct ChoiceMarkEvent : EcsEvent, SharedMarker {};  // the search is blocked
struct ChoiceClearEvent : EcsEvent, SharedMarker {};
struct CancelSearchEvent : EcsEvent, SharedMarker {};  // to the server
struct SearchReadyEvent : EcsEvent, SharedMarker {};   // to the server: the player is ready before the countdown ends

// On the search: the result of the latest `ChoiceValueEvent` or `ChoiceMarkEvent`.
struct ChosenValueComponent : PlainComponent {
  std::int32_t Value = 0;
  FIELDS(PlainComponent, Value)
};
struct ChosenMarkerComponent : PlainComponent {};

}  // namespace game
