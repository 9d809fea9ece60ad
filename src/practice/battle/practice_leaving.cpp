#include <algorithm>

#include "battle/hud/confirm_dialog.h"
#include "practice/battle/practice_topic.h"

namespace game {
namespace {

/// Lets leaving count as a defeat while several people fight.
class PracticeLeaving : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;

  void OnJoin(PracticeFighter&) override { Update(); }
  void OnGone(PracticeFighter&) override { Update(); }

 private:
  void Update() {
    const bool counts = std::ranges::count_if(Battle.Fighters(), &PracticeFighter::IsPerson) > 1;
    Stage.Mark<LeavingCountsMarker>(Battle.Entity(), counts);
  }
};
BATTLE_TOPIC(165, PracticeLeaving);

}  // namespace
}  // namespace game
