#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// What a battle is won by: points of a side, or of each player where there are no sides.
class PracticeScore : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;
  void ShareSides();
  void OnReady() override;
  void OnStart() override;

  int Of(int side) const;
  int ToWin() const;  // 0: only time ends the battle
  void AddPoint(int side);
  int CountLiving() const;  // players who still have their first life
  void UpdateStanding();    // tells each player's place

  std::uint8_t Winner() const;  // a team; 0 for none
  void HonourWinner() const;    // where there are no sides
  IdLookupTables SumUp() const;

 private:
  int PlaceOf(const PracticeFighter& fighter) const;
  void EndWhenTimeIsUp();
  void SumUpSides(IdLookupTables& tables) const;
  void SumUpStanding(IdLookupTables& tables) const;

  bool hasExtraTime = false;
};

}  // namespace game
