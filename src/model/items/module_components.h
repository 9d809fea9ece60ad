#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// What the player needs to obtain a module.
struct UpgradeThreshold {
  std::int32_t Points = 0;
  std::int32_t Price = 0;
  RECORD(Points, Price)
  std::string ToText() const { return std::to_string(Points); }
};

/// What the player needs to upgrade a module to its next level.
struct UpgradeLevelRecord {
  std::int32_t Requirement = 0;  // points
  std::int32_t PrimaryCost = 0, SecondaryCost = 0;
  RECORD(Requirement, PrimaryCost, SecondaryCost)
};

/// One stat of a module, level by level.
struct StatRecord {
  std::string Label;
  bool Interpolated = false;  // values between the first and the last are interpolated
  std::vector<float> Values{0, 0};
  std::string Unit, Format;
  bool UsesTexts = false;  // shows `Texts` instead of `Values`
  std::vector<std::string> Texts;
  bool ShowNext = false;
  std::string IconKey;
  RECORD(Label, Interpolated, Values, Unit, Format, UsesTexts, Texts, ShowNext, IconKey)

  float ValueAt(std::int32_t level, std::int32_t levelCount) const;  // throws IndexError if the value is missing
  bool HasValue(std::int32_t level) const { return Interpolated ? !Values.empty() : level < std::ssize(Values); }
  bool IsVarying() const { return !Values.empty() && Values.front() != Values.back(); }
};

/// Joins a module on the market, the owned module and their data. The key is the id of the module on the market.
struct ModuleGroupComponent : GroupComponent {
  using GroupComponent::GroupComponent;
};

// On a module on the market. `UpgradeLevelsComponent` and `ItemKindComponent` are also on the owned module.
struct UpgradeLevelsComponent : PlainComponent, SharedMarker {
  UpgradeThreshold FirstThreshold;
  std::vector<UpgradeLevelRecord> Levels;  // record i is the step from level i to level i + 1
  FIELDS(PlainComponent, FirstThreshold, Levels)
};
struct ItemKindComponent : PlainComponent, SharedMarker {
  std::uint8_t Kind = 0;  // 0 for hulls, 1 for weapons; slots have this component too
  FIELDS(PlainComponent, Kind)
};
struct ItemGradeComponent : PlainComponent, SharedMarker {
  std::uint8_t Grade = 0;  // 1 if the module only fits into the third slot
  FIELDS(PlainComponent, Grade)
};
struct ItemSlotComponent : PlainComponent, SharedMarker {
  std::int32_t Slot = 0;  // the module's position in lists, and its row in the `SlotLevelTable`
  FIELDS(PlainComponent, Slot)
};
struct ListExclusionMarker : PlainComponent, SharedMarker {};

// On an owned module.
struct ItemLevelComponent : PlainComponent, SharedMarker {
  std::int64_t Level = 0;  // 0 before the first upgrade
  FIELDS(PlainComponent, Level)
};
struct MountedSlotComponent : PlainComponent, SharedMarker {
  EntityId SlotId = 0;
  FIELDS(PlainComponent, SlotId)
};
struct ItemLevelChangedEvent : EcsEvent, SharedMarker {};

// On an entity with data of a module.
struct ProgressPointsComponent : PlainComponent, SharedMarker {
  std::int64_t Points = 0;
  FIELDS(PlainComponent, Points)
};
struct ItemStatsComponent : PlainComponent, SharedMarker {
  std::vector<StatRecord> Stats;
  FIELDS(PlainComponent, Stats)
};
struct EntityKeyComponent : PlainComponent, SharedMarker {
  std::string Key;  // name of the icon's sprite
  FIELDS(PlainComponent, Key)
};

/// On a vehicle of the player: a hull and a weapon with a common name.
struct OwnerEntryComponent : PlainComponent, SharedMarker {
  std::string Name;
  EntityId FirstId = 0, SecondId = 0;  // ids of the owned items
  FIELDS(PlainComponent, Name, FirstId, SecondId)
};

// To the server.
struct SlotMountEvent : EcsEvent, SharedMarker {};    // on an owned module and a slot
struct SlotUnmountEvent : EcsEvent, SharedMarker {};  // on an owned module and its slot

/// On a slot that the player cannot use yet.
struct SlotLockComponent : PlainComponent, SharedMarker {};

/// How much a module adds to a stat: one row for each slot index, one column for each level. The last value of the last
/// row is the largest.
struct SlotLevelTable : PlainComponent, SharedMarker {
  std::vector<std::vector<std::int32_t>> Rows;
  FIELDS(PlainComponent, Rows)
};

}  // namespace game
