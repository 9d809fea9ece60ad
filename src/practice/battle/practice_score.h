#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// Counts the points that win a battle: for each side, or for each player in battles without sides.
class PracticeScore : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;
  void ShareSides();
  void ShareSide(int side);
  void OnReady() override;
  void OnStart() override;

  int Of(int side) const;
  int ToWin() const;  // 0: the battle only ends with its time
  void AddPoint(int side);
  int CountLiving() const;  // players who have not been destroyed yet
  void UpdateStanding();    // sends each player's place
  /// Returns the place of a player, from 1. If scores are equal, the points for deeds decide. If each player has one
  /// life, living players are ahead of the others.
  int PlaceOf(const PracticeFighter& fighter) const;

  std::uint8_t Winner() const;                                // team; 0 without a winner
  void HonourWinner() const;                                  // only in battles without sides
  IdLookupTables SumUp(const PracticeFighter& person) const;  // the result as this person sees it

 private:
  void EndWhenTimeIsUp();
  void SumUpSides(const PracticeFighter& person, IdLookupTables& tables) const;
  void SumUpStanding(const PracticeFighter& person, IdLookupTables& tables) const;

  bool hasExtraTime = false;
};

}  // namespace game
