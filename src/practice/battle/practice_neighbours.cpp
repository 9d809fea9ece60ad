#include <algorithm>

#include "battle/vehicle/sync/movement.h"
#include "practice/battle/practice_topic.h"

namespace game {
namespace {

/// Asks for more messages about movement when two vehicles can touch. Usually vehicles send few messages, and their
/// positions are estimated in between. That is not exact enough for a contact.
class PracticeNeighbours : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;

  void OnStart() override {
    constexpr double interval = 0.2;  // seconds
    Later.Every(interval, [this] {
      for (const PracticeFighter& fighter : Battle.Fighters()) {
        if (fighter.IsAlive() && CanTouchAnother(fighter)) AskForMovement(fighter);
      }
    });
  }

 private:
  bool CanTouchAnother(const PracticeFighter& fighter) const {
    constexpr float leastSpeed = 3, reach = 8;  // m/s, m
    if (!fighter.HasMoved() || fighter.Movement().Velocity.Magnitude() < leastSpeed) return false;
    return std::ranges::any_of(Battle.Fighters(), [&](const PracticeFighter& other) {
      return &other != &fighter && other.IsAlive() &&
             Vector3::Distance(other.PresentPosition(), fighter.PresentPosition()) < reach;
    });
  }

  void AskForMovement(const PracticeFighter& fighter) {
    Client.Change<MovementRevisionComponent>(fighter.VehicleEntity(), [](auto& movement) { ++movement.Revision; });
  }
};
BATTLE_TOPIC(170, PracticeNeighbours);

}  // namespace
}  // namespace game
