#include "practice/battle/practice_places.h"

#include <algorithm>

#include "battle/vehicle/contacts/zone_exit.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/spawn_area.h"

namespace game {

BATTLE_TOPIC(50, PracticePlaces);

PracticePlaces::PracticePlaces(PracticeBattle& battle) : BattleTopic(battle) {
  AnswerFighter<MovementSendEvent>([](auto& event, PracticeFighter& fighter) { fighter.Hear(event.Packet); });
  AnswerFighter<ZoneExitEvent>([this](auto&, PracticeFighter& fighter) { EndGhost(fighter); });
}

void PracticePlaces::OnCommand(INetCommand& command) {
  auto* add = dynamic_cast<ComponentAddCommand*>(&command);
  if (!add || !dynamic_cast<SpawnAreaBlocked*>(add->Component.get())) return;
  PracticeFighter* fighter = Battle.FighterOf(add->Entity);
  if (fighter && tries[fighter->Number] < std::ssize(SafePlaces(*fighter))) Appear(*fighter);
}

MovementState PracticePlaces::FirstPlaceOf(const PracticeFighter& fighter) const {
  const int number = fighter.Number;
  const float back = Battle.SignOfBase(fighter.Side);
  MovementState state;
  if (number <= 6) {
    state.Position = {-30.0f + 30 * ((number - 1 + Battle.Number) % 3), 1, back * 60};
  } else {
    const int place = (number - 7) / 2 % 18;
    state.Position = {-80.0f + 20 * (place % 9), 1, back * (place < 9 ? 75 : 90)};
  }
  state.Orientation = Quaternion::Euler(0, back < 0 ? 0 : 180, 0);
  return state;
}

/// Returns places for a new vehicle. The farthest from all enemies come first, and occupied places last.
std::vector<Vector3> PracticePlaces::SafePlaces(const PracticeFighter& fighter) const {
  constexpr float room = 8;  // m
  std::vector<std::pair<float, Vector3>> places;
  for (const float x : {-80, -40, 0, 40, 80}) {
    for (const float z : {-80, 80}) {
      if (Rules.HasFlags() && z * Battle.SignOfBase(fighter.Side) < 0) continue;  // too close to the enemy's flag
      const Vector3 place(x, 1, z);
      float distance = 1000;
      for (const PracticeFighter& other : Battle.Fighters()) {
        if (&other == &fighter || !other.IsHere()) continue;
        const float toOther = Vector3::Distance(place, other.Position());
        if (toOther < room) distance = 0;
        if (other.Side != fighter.Side && other.IsAlive()) distance = std::min(distance, toOther);
      }
      places.emplace_back(distance, place);
    }
  }
  std::ranges::stable_sort(places, std::greater(), &std::pair<float, Vector3>::first);
  std::vector<Vector3> best;
  for (const auto& [distance, place] : places) best.push_back(place);
  return best;
}

bool PracticePlaces::IsFree(const Vector3& place, float room) const {
  return std::ranges::none_of(Battle.Fighters(), [&](const PracticeFighter& each) {
    return each.IsAlive() && Vector3::Distance(each.PresentPosition(), place) < room;
  });
}

void PracticePlaces::Return(PracticeFighter& fighter) {
  Stage.Mark<GhostComponent>(fighter.VehicleEntity(), true);
  tries[fighter.Number] = 0;
  Appear(fighter);
}

MovementState PracticePlaces::NextPlaceOf(const PracticeFighter& fighter) {
  const std::vector<Vector3> places = SafePlaces(fighter);
  MovementState state;
  state.Position = places[tries[fighter.Number]++ % places.size()];
  state.Orientation = Quaternion::LookRotation({-state.Position.X, 0, -state.Position.Z});
  return state;
}

/// Lets the vehicle appear at its best place. If the client reports that the place is blocked, the next place is used.
/// If all places are blocked, the vehicle stays at the last one: it is a ghost until it has left the other vehicle.
void PracticePlaces::Appear(PracticeFighter& fighter) {
  const MovementState state = NextPlaceOf(fighter);
  fighter.Appear(state);
  Stage.Replace(fighter.VehicleEntity(), Make<SpawnMovementComponent>([&](auto& spawn) { spawn.State = state; }));
}

/// Makes the vehicle of a bot solid after a moment. The game of a person reports when the own vehicle can become solid.
void PracticePlaces::OnReturn(PracticeFighter& fighter) {
  constexpr double ghostTime = 2;  // seconds
  if (!fighter.IsPerson()) EndGhostLater(fighter, ghostTime);
}

void PracticePlaces::EndGhostLater(const PracticeFighter& fighter, double pause) {
  Later.After(pause, [this, &fighter, life = fighter.Life] {
    constexpr double interval = 0.25;  // seconds
    if (life != fighter.Life || !fighter.IsAlive()) return;
    TouchesAnother(fighter) ? EndGhostLater(fighter, interval) : EndGhost(fighter);
  });
}

bool PracticePlaces::TouchesAnother(const PracticeFighter& fighter) const {
  constexpr float reach = 8;  // metres: at this distance, two of the largest vehicles do not touch
  return std::ranges::any_of(Battle.Fighters(), [&](const PracticeFighter& other) {
    return &other != &fighter && other.IsHere() && !other.VehicleEntity().HasComponentOf<GhostComponent>() &&
           Vector3::Distance(other.PresentPosition(), fighter.PresentPosition()) < reach;
  });
}

void PracticePlaces::EndGhost(const PracticeFighter& fighter) {
  if (fighter.IsHere()) Stage.Remove<GhostComponent>(fighter.VehicleEntity());
}

}  // namespace game
