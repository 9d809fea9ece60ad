/*
 * Keeps two independent counts on weapons, both driven by FireEvent: one runs down and restarts,
 * the other only goes up. Handlers for the two number events write the rising count into the event
 * itself, so the sender can read it there after the event was handled.
 */
#include "extras/battle/weapons/firing/shot_counter.h"

#include "battle/weapons/firing/fire_events.h"
#include "framework/system.h"

namespace game {

REGISTER(CountdownReload);
REGISTER(ShotCounter);

namespace {

class ShotCountSystem : public EntityLookup {
 public:
  struct ReloadNode : Node {
    Has<CountdownReload> Settings;
  };
  struct CountdownNode : Node {
    Has<CountdownReload> Settings;
    Has<CountdownCount> Counter;
  };
  struct CounterNode : Node {
    Has<ShotCounter> Counter;
  };

  ShotCountSystem() {
    On<&ShotCountSystem::AddCount>();
    On<&ShotCountSystem::StepCountdown>();
    On<&ShotCountSystem::CountShot>();
    On<&ShotCountSystem::StampShot>();
    On<&ShotCountSystem::StampHit>();
  }
  void AddCount(ComponentAddedEvent&, ReloadNode& weapon) {
    weapon.Entity->AddComponentIfAbsent<CountdownCount>();
    // Set outside the call above, so that a count that already existed also starts again at
    // `Reload`.
    weapon.Entity->GetComponentOf<CountdownCount>().Count = weapon.Settings->Reload;
  }
  void StepCountdown(FireEvent&, CountdownNode& weapon) {
    int& count = weapon.Counter->Count;
    // With a `Reload` of 3 the count goes 3, 2, 1, 3. Testing for 1 or less keeps 0 out of the
    // cycle as long as `Reload` is positive.
    count = count <= 1 ? weapon.Settings->Reload : count - 1;
  }
  void CountShot(FireEvent&, CounterNode& weapon) { weapon.Counter->Next(); }
  // Reads the count without raising it, so several effects of one shot get the same number. Before
  // the first shot it is 0.
  void StampShot(ShotNumberEvent& shot, CounterNode& weapon) { shot.Number = weapon.Counter->Count; }
  void StampHit(HitNumberEvent& hit, CounterNode& weapon) { hit.Number = weapon.Counter->Count; }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, ShotCountSystem);

}  // namespace game
