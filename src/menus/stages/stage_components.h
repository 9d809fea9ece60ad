#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/nodes/part_of.h"
#include "menus/stages/list_entry_state.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

// A progression is a map of entries that the player collects stage by stage. The components below are on the
// progression's entity.

struct LayoutNumberComponent : PlainComponent, SharedMarker {
  std::int64_t Value = 0;  // number of maps that the player has finished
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
/// When the player can start the progression.
struct StageAccessComponent : PlainComponent, SharedMarker {
  static constexpr std::string_view CounterKey = "battles";
  GameTime AvailableFrom;
  OrderedMap<std::string, std::int64_t> Counters;
  FIELDS(PlainComponent, AvailableFrom, Counters)
  bool Reaches(std::int64_t required) const { return Counters.Contains(CounterKey) && Missing(required) == 0; }
  std::int64_t Missing(std::int64_t required) const {
    const std::int64_t* reached = Counters.Find(CounterKey);
    return std::max<std::int64_t>(required - (reached ? *reached : 0), 0);
  }
};

struct StageLayout {
  std::vector<ListEntryState> Entries;
  std::vector<std::int32_t> LastIndexByStage;
  RECORD(Entries, LastIndexByStage)

  /// Returns the index of the stage's last entry, or -1 if there is none. Stages without a value in the table have all
  /// entries.
  int LastIndexIn(int stage) const {
    const int last = static_cast<int>(std::ssize(Entries)) - 1;
    if (stage < 0) return -1;
    return stage < std::ssize(LastIndexByStage) ? std::clamp(LastIndexByStage[stage], -1, last) : last;
  }
};
/// The maps. Any entity can have this component.
struct StageLayouts : PlainComponent, SharedMarker {
  StageLayout First, Second;  // the player's first map, and all further maps
  std::int64_t Required = 0;  // number of battles that the player needs
  FIELDS(PlainComponent, First, Second, Required)
  const StageLayout& For(const IEntity& progression) const {
    return PartOf<LayoutNumberComponent>(progression).Value == 0 ? First : Second;
  }
};

// To the progression, and forwarded to the server.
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

/// From the server to the progression: the player has received a container. `Id` names the entry or progress item that
/// gave the container.
struct StageRewardEvent : EcsEvent, SharedMarker {
  EntityId Id = 0;
  FIELDS(EcsEvent, Id)
};

}  // namespace game
