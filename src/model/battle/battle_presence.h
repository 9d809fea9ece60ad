#pragma once

#include "framework/component.h"
#include "model/battle/battle_mode.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the battle: what friends are told of it.
struct BattleInfoComponent : PlainComponent, SharedMarker {
  BattleModeKind Mode = BattleModeKind::FreeForAll;
  std::int32_t Size = 0;  // of a side; of the whole battle when it has none
  std::string MapName;
  bool IsCustom = false;  // players have set it up
  FIELDS(PlainComponent, Mode, Size, MapName, IsCustom)
};

/// On the user: how many play together with him, and how many could.
struct PartySizeComponent : PlainComponent, SharedMarker {
  std::int32_t Current = 0, Max = 0;
  FIELDS(PlainComponent, Current, Max)
};

/// What the player's friends see of his battle.
class IBattlePresence {
 public:
  virtual void ShowEndIn(float seconds) = 0;    // both count once in a battle
  virtual void ShowLateEnd(float seconds) = 0;  // it has not begun
  virtual void SetScore(int first, int second) = 0;

  static IBattlePresence* Current();  // none while nobody tells them
  static void SetCurrent(IBattlePresence* presence);

 protected:
  ~IBattlePresence() = default;
};

}  // namespace game
