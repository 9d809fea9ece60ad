/*
 * Puts components on vehicles for a limited time and takes them off again. Show keeps the end of
 * each effect in `ends`, and Heat builds on it with a value that CoolDown lowers twice a second.
 */
#include "practice/battle/practice_effects.h"

#include "fx/vehicle_model/hub/value_fan_out.h"

namespace game {

BATTLE_TOPIC(145, PracticeEffects);

void PracticeEffects::OnStart() {
  constexpr double interval = 0.5;  // seconds
  Later.Every(interval, [this] { CoolDown(); });
}

void PracticeEffects::Show(const PracticeFighter& fighter, const ComponentPointer& effect, double seconds) {
  const ClassInfo& kind = ClassOf(*effect);
  const EntityId vehicle = fighter.VehicleId();
  double& end = ends[{vehicle, &kind}];
  end = std::max(end, Later.Now + seconds);  // an earlier effect can last longer
  if (!fighter.VehicleEntity().HasComponent(kind)) Stage.Add(fighter.VehicleEntity(), effect);
  // With 10 s shown at 0 and 3 s at 5, the end stays 10: the call at 8 s does nothing, and the one
  // at 10 s removes the component. Holding a reference to `end` works because a std::map does not
  // move its elements and no entry is erased.
  Later.After(seconds, [this, vehicle, &kind, &end] {
    ServerEntity* shown = Stage.Find(vehicle);
    if (Later.Now >= end && shown) Stage.Remove(*shown, kind);
  });
}

/// Heats the vehicle. Its heat stays at 0 for a few seconds before it is removed, because the games follow each new
/// value slowly.
void PracticeEffects::Heat(const PracticeFighter& victim) {
  constexpr float heatOfAHit = 0.25f;
  constexpr double timeToCoolDown = 7;  // seconds
  if (!victim.IsAlive()) return;
  // Has to come before the change, which needs the component on the vehicle. Full heat, reached
  // after four quick hits, cools in 7 steps or about 3.5 s, well within the 7 s.
  Show(victim, Make<FanOutInput>(), timeToCoolDown);
  Stage.Change<FanOutInput>(victim.VehicleEntity(),
                            [](auto& heat) { heat.Value = std::min(heat.Value + heatOfAHit, 1.0f); });
}

void PracticeEffects::CoolDown() {
  constexpr float step = 0.15f;
  for (const PracticeFighter& fighter : Battle.Fighters()) {
    ServerEntity* vehicle = Stage.Find(fighter.VehicleId());
    const auto* heat = vehicle ? vehicle->TryGetComponentOf<FanOutInput>() : nullptr;
    if (!heat) continue;
    // A wreck loses its heat at once, without waiting for the end set by Show.
    if (!fighter.IsAlive()) {
      Stage.Remove<FanOutInput>(*vehicle);
    } else if (heat->Value > 0) {
      Stage.Change<FanOutInput>(*vehicle, [](auto& value) { value.Value = std::max(value.Value - step, 0.0f); });
    }
  }
}

}  // namespace game
