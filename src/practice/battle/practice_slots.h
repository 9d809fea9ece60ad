#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// Manages the slots on the human player's display: repair kits, and the active modules of hull and gun.
class PracticeSlots : public BattleTopic {
 public:
  enum Place { RepairKit = 0, WeaponModule = 1, HullModule = 3 };  // on the keys 1, 3 and 2

  explicit PracticeSlots(PracticeBattle& battle);
  void OnReady() override;
  void OnStart() override { Block(); }
  void OnLoss(PracticeFighter&) override { Block(); }
  void OnReturn(PracticeFighter&) override { Block(); }

  EntityId IdOf(int place) const { return Battle.IdOf(21 + place); }
  const PracticeModule& ModuleAt(int place) const;
  /// Blocks the slots that would have no effect now: all slots while the vehicle cannot drive, and repairs while it is
  /// undamaged.
  void Block();
  void Refill();  // recharges all slots, and adds a repair kit
  void SetLoadRate(float rate);
  void ShowEffect(EntityId module, float seconds);  // shows a countdown while the module works

 private:
  static constexpr int Places[] = {RepairKit, HullModule, WeaponModule};
  struct Load {
    double Left = 0, Since = 0;  // seconds left at the normal rate, and the time when they were calculated
    int Number = 0;
  };
  void Use(int place);
  void AwaitLoad(int place);
  void FinishLoad(int place);

  std::map<int, Load> loads;  // by the place of the slot
  float loadRate = 1;
};

}  // namespace game
