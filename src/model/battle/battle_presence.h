#pragma once

#include "framework/component.h"
#include "model/battle/battle_mode.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the battle: the data that friends can see.
struct BattleInfoComponent : PlainComponent, SharedMarker {
  BattleModeKind Mode = BattleModeKind::FreeForAll;
  std::int32_t Size = 0;  // players on a side, or in the whole battle if it has no sides
  std::string MapName;
  bool IsCustom = false;  // created by players
  FIELDS(PlainComponent, Mode, Size, MapName, IsCustom)
};

/// On the user: the current and the largest number of members in the party.
struct PartySizeComponent : PlainComponent, SharedMarker {
  std::int32_t Current = 0, Max = 0;
  FIELDS(PlainComponent, Current, Max)
};

/// Shows the player's friends the current battle.
class IBattlePresence {
 public:
  // Called in every frame. Only the first call of each function in a battle has an effect.
  virtual void ShowEndIn(float seconds) = 0;    // time until the battle ends
  virtual void ShowLateEnd(float seconds) = 0;  // time until the battle starts
  virtual void SetScore(int first, int second) = 0;

  static IBattlePresence* Current();  // null if friends are not informed
  static void SetCurrent(IBattlePresence* presence);

 protected:
  ~IBattlePresence() = default;
};

}  // namespace game
