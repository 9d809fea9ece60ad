#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// What obtaining a module takes.
struct UpgradeThreshold {
  std::int32_t Points = 0;
  std::int32_t Price = 0;
  RECORD(Points, Price)
  std::string ToText() const { return std::to_string(Points); }
};

/// The step from one level to the next.
struct UpgradeLevelRecord {
  std::int32_t Requirement = 0;  // points
  std::int32_t PrimaryCost = 0, SecondaryCost = 0;
  RECORD(Requirement, PrimaryCost, SecondaryCost)
};

/// One stat of a module, level by level.
struct StatRecord {
  std::string Label;
  bool Interpolated = false;  // only the first and the last value count
  std::vector<float> Values{0, 0};
  std::string Unit, Format;
  bool UsesTexts = false;  // in place of the numbers
  std::vector<std::string> Texts;
  bool ShowNext = false;
  std::string IconKey;
  RECORD(Label, Interpolated, Values, Unit, Format, UsesTexts, Texts, ShowNext, IconKey)

  float ValueAt(std::int32_t level, std::int32_t levelCount) const;  // IndexError
  bool HasValue(std::int32_t level) const { return Interpolated ? !Values.empty() : level < std::ssize(Values); }
  bool IsVarying() const { return !Values.empty() && Values.front() != Values.back(); }
};

/// Joins a module on the market, the owned one and their data; the key is the id of the one on the market.
struct ModuleGroupComponent : GroupComponent {
  using GroupComponent::GroupComponent;
};

// On the module of the market; levels and kind on the owned one too.
struct UpgradeLevelsComponent : PlainComponent, SharedMarker {
  UpgradeThreshold FirstThreshold;
  std::vector<UpgradeLevelRecord> Levels;  // record i leads from level i to the next
  FIELDS(PlainComponent, FirstThreshold, Levels)
};
struct ItemKindComponent : PlainComponent, SharedMarker {
  std::uint8_t Kind = 0;  // 0: for hulls, 1: for weapons; slots have it as well
  FIELDS(PlainComponent, Kind)
};
struct ItemGradeComponent : PlainComponent, SharedMarker {
  std::uint8_t Grade = 0;  // 1: fits the third slot only
  FIELDS(PlainComponent, Grade)
};
struct ItemSlotComponent : PlainComponent, SharedMarker {
  std::int32_t Slot = 0;  // its place in lists, and its row of the level table
  FIELDS(PlainComponent, Slot)
};
struct ListExclusionMarker : PlainComponent, SharedMarker {};

// On the owned module.
struct ItemLevelComponent : PlainComponent, SharedMarker {
  std::int64_t Level = 0;  // steps done
  FIELDS(PlainComponent, Level)
};
struct MountedSlotComponent : PlainComponent, SharedMarker {
  EntityId SlotId = 0;
  FIELDS(PlainComponent, SlotId)
};
struct ItemLevelChangedEvent : EcsEvent, SharedMarker {};

// On the module's data.
struct ProgressPointsComponent : PlainComponent, SharedMarker {
  std::int64_t Points = 0;
  FIELDS(PlainComponent, Points)
};
struct ItemStatsComponent : PlainComponent, SharedMarker {
  std::vector<StatRecord> Stats;
  FIELDS(PlainComponent, Stats)
};
struct EntityKeyComponent : PlainComponent, SharedMarker {
  std::string Key;  // of a sprite
  FIELDS(PlainComponent, Key)
};

/// A hull and a weapon that the player keeps together under a name.
struct OwnerEntryComponent : PlainComponent, SharedMarker {
  std::string Name;
  EntityId FirstId = 0, SecondId = 0;  // of the owned items
  FIELDS(PlainComponent, Name, FirstId, SecondId)
};

// To the server.
struct SlotMountEvent : EcsEvent, SharedMarker {};    // on an owned module and a slot
struct SlotUnmountEvent : EcsEvent, SharedMarker {};  // on an owned module and its slot

/// On a slot that the player cannot use yet.
struct SlotLockComponent : PlainComponent, SharedMarker {};

/// What a module is worth: a row for each slot index, a column for each level. The very last value is the largest.
struct SlotLevelTable : PlainComponent, SharedMarker {
  std::vector<std::vector<std::int32_t>> Rows;
  FIELDS(PlainComponent, Rows)
};

}  // namespace game
