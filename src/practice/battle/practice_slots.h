#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// Manages the slots on the displays of people: repair kits, and the active modules of hull and gun.
class PracticeSlots : public BattleTopic {
 public:
  enum Place { RepairKit = 0, WeaponModule = 1, HullModule = 3 };  // on the keys 1, 3 and 2

  explicit PracticeSlots(PracticeBattle& battle);
  void OnStart() override;
  void OnJoin(PracticeFighter& person) override;
  void OnLoss(PracticeFighter& victim) override { Block(victim); }
  void OnReturn(PracticeFighter& fighter) override { Block(fighter); }

  static bool IsAt(int place, const IEntity& slot);
  /// Blocks the slots that would have no effect now: all slots while the vehicle cannot drive, and repairs while it is
  /// undamaged. Does nothing for a bot, which has no slots.
  void Block(const PracticeFighter& person);
  void Refill(const PracticeFighter& person);  // recharges all slots, and adds a repair kit
  void SetLoadRate(const PracticeFighter& person, float rate);
  /// Shows a countdown while the module works.
  void ShowEffect(const PracticeFighter& person, EntityId module, float seconds);

 private:
  static constexpr int Places[] = {RepairKit, HullModule, WeaponModule};
  struct Load {
    double Left = 0, Since = 0;  // seconds left at the normal rate, and the time when they were calculated
    int Number = 0;
  };
  struct Panel {
    std::map<int, EntityId> Slots;  // by place
    std::map<int, Load> Loads;      // by place
    float LoadRate = 1;
  };
  static const PracticeModule& ModuleAt(const PracticeFighter& person, int place);
  ServerEntity* Find(const PracticeFighter& person, int place) const;  // null without such a slot
  void Use(PracticeFighter& person, int place);
  void AwaitLoad(const PracticeFighter& person, int place);
  void FinishLoad(const PracticeFighter& person, int place);

  std::map<int, Panel> panels;  // by the number of the person
};

}  // namespace game
