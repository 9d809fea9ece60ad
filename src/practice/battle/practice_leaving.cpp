#include <algorithm>

#include "battle/hud/confirm_dialog.h"
#include "practice/battle/practice_topic.h"

namespace game {
namespace {

/// Lets leaving count as a defeat while several people fight. People who have lost their only life do not fight.
class PracticeLeaving : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;

  void OnJoin(PracticeFighter&) override { Update(); }
  void OnLoss(PracticeFighter&) override { Update(); }
  void OnGone(PracticeFighter&) override { Update(); }

 private:
  void Update() {
    const auto fights = [this](const PracticeFighter& each) {
      return each.IsPerson() && !(Rules.HasOneLife() && each.Result.Deaths > 0);
    };
    Stage.Mark<LeavingCountsMarker>(Battle.Entity(), std::ranges::count_if(Battle.Fighters(), fights) > 1);
  }
};
BATTLE_TOPIC(165, PracticeLeaving);

}  // namespace
}  // namespace game
