#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/nodes/part_of.h"
#include "menus/stages/list_entry_state.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

// A progression is a map of entries that the player collects, stage by stage. These stand on its entity.

struct LayoutNumberComponent : PlainComponent, SharedMarker {
  std::int64_t Value = 0;  // how many maps the player has finished
  FIELDS(PlainComponent, Value)
};
struct CollectedComponent : PlainComponent, SharedMarker {
  std::vector<EntityId> Ids;
  FIELDS(PlainComponent, Ids)
  bool Contains(const ListEntryState& entry) const {
    return std::find(Ids.begin(), Ids.end(), entry.EntryId) != Ids.end();
  }
};
struct StageComponent : PlainComponent, SharedMarker {
  std::int32_t Stage = 0;
  FIELDS(PlainComponent, Stage)
};
struct StageTimerComponent : PlainComponent, SharedMarker {
  GameTime EndTime;
  std::int64_t DurationMs = 0;
  FIELDS(PlainComponent, EndTime, DurationMs)
};
/// When the player may begin.
struct StageAccessComponent : PlainComponent, SharedMarker {
  static constexpr std::string_view CounterKey = "battles";
  GameTime AvailableFrom;
  OrderedMap<std::string, std::int64_t> Counters;
  FIELDS(PlainComponent, AvailableFrom, Counters)
  bool Reaches(std::int64_t required) const {
    return Counters.Contains(CounterKey) && Counters.At(CounterKey) >= required;
  }
};

struct StageLayout {
  std::vector<ListEntryState> Entries;
  std::vector<std::int32_t> LastIndexByStage;
  RECORD(Entries, LastIndexByStage)

  /// Of the entries that are there in this stage; in one that the table lacks, all are. -1: none.
  int LastIndexIn(int stage) const {
    const int last = static_cast<int>(std::ssize(Entries)) - 1;
    if (stage < 0) return -1;
    return stage < std::ssize(LastIndexByStage) ? std::clamp(LastIndexByStage[stage], -1, last) : last;
  }
};
/// The maps, on any entity.
struct StageLayouts : PlainComponent, SharedMarker {
  StageLayout First, Second;  // the second for all but the first time
  std::int64_t Required = 0;  // of the player's counter
  FIELDS(PlainComponent, First, Second, Required)
  const StageLayout& For(const IEntity& progression) const {
    return PartOf<LayoutNumberComponent>(progression).Value == 0 ? First : Second;
  }
};

// To the server, on the progression.
struct ChooseEntryEvent : EcsEvent, SharedMarker {
  EntityId EntryId = 0;
  FIELDS(EcsEvent, EntryId)
};
struct ClaimRewardEvent : EcsEvent, SharedMarker {
  EntityId ItemId = 0;  // the progress item
  FIELDS(EcsEvent, ItemId)
};
struct NextStageEvent : EcsEvent, SharedMarker {};
struct NextLayoutEvent : EcsEvent, SharedMarker {};

/// From the server, on the progression: the player has got the container of this entry, or of this progress item.
struct StageRewardEvent : EcsEvent, SharedMarker {
  EntityId Id = 0;
  FIELDS(EcsEvent, Id)
};

}  // namespace game
