#include <algorithm>

#include "battle/vehicle/sync/movement.h"
#include "practice/battle/practice_topic.h"

namespace game {
namespace {

/// Asks for more messages about movement when two vehicles can touch, and while a vehicle flies. Usually vehicles send
/// few messages, and their positions are estimated in between. That is not exact enough for a contact or a jump.
class PracticeNeighbours : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;

  void OnStart() override {
    constexpr double interval = 0.2, flightInterval = 0.1;  // seconds
    Later.Every(interval, [this] {
      for (const PracticeFighter& fighter : Battle.Fighters()) {
        if (fighter.IsAlive() && !IsFlying(fighter) && CanTouchAnother(fighter)) AskForMovement(fighter);
      }
    });
    Later.Every(flightInterval, [this] {
      for (const PracticeFighter& fighter : Battle.Fighters()) {
        if (fighter.IsAlive() && IsFlying(fighter)) AskForMovement(fighter);
      }
    });
  }

 private:
  bool IsFlying(const PracticeFighter& fighter) const {
    constexpr float highest = 1.3f, fastest = 1;  // m, m/s: of a vehicle that stands on the ground
    return Later.Now < fighter.FliesUntil || fighter.Position().Y > highest ||
           std::fabs(fighter.Movement().Velocity.Y) > fastest;
  }
  bool CanTouchAnother(const PracticeFighter& fighter) const {
    constexpr float leastSpeed = 3, reach = 8;  // m/s, m
    if (!fighter.HasMoved() || fighter.Movement().Velocity.Magnitude() < leastSpeed) return false;
    return std::ranges::any_of(Battle.Fighters(), [&](const PracticeFighter& other) {
      return &other != &fighter && other.IsAlive() &&
             Vector3::Distance(other.PresentPosition(), fighter.PresentPosition()) < reach;
    });
  }

  void AskForMovement(const PracticeFighter& fighter) {
    Stage.Change<MovementRevisionComponent>(fighter.VehicleEntity(), [](auto& movement) { ++movement.Revision; });
  }
};
BATTLE_TOPIC(170, PracticeNeighbours);

}  // namespace
}  // namespace game
