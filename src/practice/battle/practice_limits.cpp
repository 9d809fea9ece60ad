#include <algorithm>

#include "app/maps/practice_map.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/vehicle/sync/movement.h"
#include "practice/battle/practice_topic.h"

namespace game {
namespace {

/// Destroys vehicles that cannot go on: they lie on their back, or have left the map.
class PracticeLimits : public BattleTopic {
 public:
  explicit PracticeLimits(PracticeBattle& battle) : BattleTopic(battle) {
    if (!Rules.DestroysAtBorder) return;
    AnswerFighter<MovementSendEvent>([this](auto&, PracticeFighter& fighter) { DestroyAtBorder(fighter); });
  }

  void OnStart() override {
    Later.Every(1, [this] {
      for (PracticeFighter& fighter : Battle.Fighters()) Check(fighter);
    });
  }

 private:
  static float DistanceFromMiddle(const Vector3& place) { return std::max(std::abs(place.X), std::abs(place.Z)); }

  void DestroyAtBorder(PracticeFighter& fighter) {
    constexpr float border = 96;  // metres; the longest hull touches the wall here
    if (fighter.IsAlive() && DistanceFromMiddle(fighter.Position()) >= border)
      Battle.Lose(fighter, Make<CollisionLossEvent>());
  }

  void Check(PracticeFighter& fighter) {
    constexpr double patience = 5;  // seconds
    constexpr float lowest = -5;    // metres; the ground is at 0
    const bool isAlive = fighter.IsAlive();
    const bool isUpright = (fighter.Movement().Orientation * Vector3::Up).Y > 0.3f;
    if (!isAlive || isUpright) uprightAt[fighter.Number] = Later.Now;
    if (!isAlive) return;
    if (fighter.Position().Y < lowest)
      return Battle.Lose(fighter, Make<FallLossEvent>([](auto& fall) { fall.IsDeep = true; }));
    if (DistanceFromMiddle(fighter.Position()) > PracticeWalls::Border)
      return Battle.Lose(fighter, Make<LeftLossEvent>());
    if (Later.Now - uprightAt[fighter.Number] >= patience) Battle.Lose(fighter, Make<FallLossEvent>());
  }

  std::map<int, double> uprightAt;  // seconds, by the fighter's number
};
BATTLE_TOPIC(60, PracticeLimits);

}  // namespace
}  // namespace game
