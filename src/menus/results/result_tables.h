#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "model/battle/mode_rules.h"
#include "net/protocol/shared_marker.h"

namespace game {

struct ModeEntry;

/// A module that a player used in a battle.
struct UpgradeEntry {
  EntityId ItemId = 0;
  std::int32_t Level = 0;
  RECORD(ItemId, Level)
};

/// The result of one player in a battle.
struct ResultRecord {
  EntityId RecordId = 0;  // id of the player's entity
  std::string Name;
  std::int32_t Priority = 0;          // score
  EntityId ItemIdA = 0, ItemIdB = 0;  // hull paint, weapon paint
  EntityId ItemIdC = 0, ItemIdD = 0;  // hull, weapon
  std::vector<UpgradeEntry> Items;
  bool IsUnfair = false;  // the sides were uneven
  std::string IconKey;    // sprite of the player's avatar
  std::int32_t Level = 0, League = 0;
  std::int32_t Kills = 0, Assists = 0, Deaths = 0;
  std::int32_t Damage = 0, Repairs = 0, Objectives = 0, Streak = 0, Bonuses = 0;
  RECORD(RecordId, Name, Priority, ItemIdA, ItemIdB, ItemIdC, ItemIdD, Items, IsUnfair, IconKey, Level, League, Kills,
         Assists, Deaths, Damage, Repairs, Objectives, Streak, Bonuses)
};

/// Returns the column texts of a player in a table of results.
struct ScoreColumns {
  static std::string Title(const ResultRecord& record);  // kills and deaths
  static std::string Value(const ResultRecord& record);
};
/// Returns the column texts for the mode in which scores are times.
struct ModeColumns {
  static const ModeEntry& Entry();
  static std::string Title(const ResultRecord& record);
  static std::string Value(const ResultRecord& record);
};
struct ModeColumnSet {
  static constexpr ScoreColumns Scores{};
  static constexpr ModeColumns Times{};
};

/// Progress of a hull or a weapon after a battle.
struct ItemProgressResult {
  std::int32_t Level = 0, Start = 0, End = 0, Points = 0;
  RECORD(Level, Start, End, Points)
};

struct LeagueResult {
  EntityId StepId = 0, PreviousStepId = 0;
  double Value = 0, Gained = 0;
  std::int32_t Place = 0;
  RECORD(StepId, PreviousStepId, Value, Gained, Place)
};

/// The user's earnings from a battle. `Points` are the totals after the battle.
struct PersonalResult {
  std::uint8_t Outcome = 0;  // 0 victory, 1 defeat, 2 draw
  std::int32_t Points = 0, GainedPoints = 0;
  ItemProgressResult Hull, Weapon;
  std::int32_t GainedItemPoints = 0;
  EntityId ContainerId = 0;  // market id; the user gets a container whenever the points reach the limit
  std::int32_t ContainerPoints = 0, GainedContainerPoints = 0, ContainerLimit = 0;
  LeagueResult League;
  RECORD(Outcome, Points, GainedPoints, Hull, Weapon, GainedItemPoints, ContainerId, ContainerPoints,
         GainedContainerPoints, ContainerLimit, League)
};

/// The result of a battle. The first two lists have the players of each side, the third has all players of modes
/// without sides. The best player is first.
struct IdLookupTables {
  bool Done = false;    // true if the battle earned nothing
  bool Closed = false;  // true if the user only watched the battle, and therefore has no `ResultRecord`
  std::uint8_t KindCode = 0;
  std::vector<ResultRecord> ListA, ListB, ListC;
  EntityId MapId = 0;
  BattleModeKind Mode = {};
  std::int32_t Type = 0;  // 0 casual, 1 rated, 2 training
  PersonalResult Personal;
  std::uint8_t OwnSide = 0;  // 2 if `ListA` is the user's side
  // `ScoreA` is the score of the players in `ListB`, and `ScoreB` the score of the players in `ListA`.
  std::int32_t ScoreA = 0, ScoreB = 0;
  RECORD(Done, Closed, KindCode, ListA, ListB, ListC, MapId, Mode, Type, Personal, OwnSide, ScoreA, ScoreB)

  bool HasSides() const { return ModeRules::HasSides(static_cast<BattleModeKind>(KindCode)); }
  const ResultRecord& Find(EntityId id) const;  // returns an empty record for an unknown id
  std::string ToText() const;
};

/// On the user after a battle.
struct ResultComponent : PlainComponent, SharedMarker {
  IdLookupTables Tables;
  FIELDS(PlainComponent, Tables)
};

/// On the user after the server has paid the coins for a battle.
struct BattlePayComponent : PlainComponent, SharedMarker {
  std::int64_t Coins = 0;
  FIELDS(PlainComponent, Coins)
};

}  // namespace game
