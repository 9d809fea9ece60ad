#pragma once

namespace game {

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
