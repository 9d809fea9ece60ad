/*
 * Keeps the `TargetLock` of weapons with `AutoTargetingSettings` up to date through a repeating
 * search. Adding the settings schedules a periodic event, and each such event runs a whole
 * targeting pass on the weapon and takes the first hit of the best ray as the candidate. A
 * candidate that passes the filters replaces the lock. Losing sight of the target does not end the
 * lock: a separate check in each frame does that, once the target is gone, destroyed or no longer
 * marked as a target.
 */
#include "battle/teams/hostility.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/weapons/targeting/ray_targeting.h"
#include "battle/weapons/targeting/target_exclusions.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/engine/event_scheduler.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/companion.h"
#include "model/vehicle/weapon_state.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(TargetExclusions);

namespace {

struct AutoTargetingEvent : EcsEvent {};
/// The periodic search of a weapon for targets.
struct AutoTargetingTask : PlainComponent {
  ScheduledEvent Search;
};

/// Lets weapons that aim automatically lock on to the first enemy that they find.
class AutoTargeting : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<AutoTargetingSettings> Settings;
  };
  struct ExclusionNode : Node {
    Has<TargetExclusions> Excluded;
  };
  struct LockedNode : Node {
    Has<TargetLock> Lock;
  };
  AutoTargeting() {
    On<&AutoTargeting::StartSearch>();
    On<&AutoTargeting::EndSearch>();
    On<&AutoTargeting::Check>();
    On<&AutoTargeting::ReleaseLostTarget>();
  }

  void StartSearch(ComponentAddedEvent&, WeaponNode& weapon) {
    // Ends a search left from before; otherwise its schedule would go on beside the new one.
    Cancel(*weapon.Entity);
    MendNumber("the search period of a weapon", weapon.Settings->Period, 0.05f, 3600, 1);
    ScheduledEvent search =
        NewEventOfType<AutoTargetingEvent>().AttachNode(weapon).SchedulePeriodic(weapon.Settings->Period);
    weapon.Entity->AddComponentOf<AutoTargetingTask>([&](auto& task) { task.Search = search; });
    RayTargeting::AddIfNeeded(*weapon.Entity);
  }
  void EndSearch(ComponentRemovedEvent&, WeaponNode& weapon) { Cancel(*weapon.Entity); }

  void Check(AutoTargetingEvent&, WeaponNode& weapon, Self<Optional<ExclusionNode>> exclusions) {
    TargetingData& data = TargetingEngine::Pools->TakeData();
    TargetingRequestEvent request(data);
    ScheduleEventOnNode(request, weapon);
    // A pass that hits nobody keeps the present lock, because letting go is left to
    // `ReleaseLostTarget`.
    if (!data.Best || !data.Best->HasTargetHits()) return;
    const TargetHit& hit = *data.Best->TargetHits.front();
    IEntity& entity = *weapon.Entity;
    if (entity.IsInSameGroup<VehicleGroupComponent>(*hit.Entity)) return;
    if (entity.IsInSameGroup<TeamGroupComponent>(*hit.Entity)) return;
    if (OwnerReferenceComponent::IsOwner(*hit.Entity, entity)) return;  // a drone does not aim at its owner
    if (exclusions && exclusions->Excluded->Contains(*hit.Entity)) return;
    const auto* lock = entity.TryGetComponentOf<TargetLock>();
    // Without this return, each search would remove the lock and add an equal one while the target
    // stays the same.
    if (lock && lock->Target == hit.Entity) return;
    entity.RemoveComponentIfPresent<TargetLock>();
    entity.AddComponentOf<TargetLock>([&](auto& lock) {
      lock.Target = hit.Entity;
      lock.Owner = hit.OwnerEntity;
    });
  }

  void ReleaseLostTarget(FrameEvent&, LockedNode& weapon) {
    const auto& target = weapon.Lock->Target;
    const bool isTarget = target && target->IsAlive() && target->HasComponentOf<TargetMarkerComponent>();
    if (isTarget && !target->HasComponentOf<DestroyedComponent>()) return;
    weapon.Entity->RemoveComponentOf<TargetLock>();
  }

 private:
  static void Cancel(IEntity& weapon) {
    auto* task = weapon.TryGetComponentOf<AutoTargetingTask>();
    if (!task) return;
    // The task holds the handle of the schedule, so the schedule is cancelled before the component
    // goes.
    task->Search.Task().Cancel();
    weapon.RemoveComponentOf<AutoTargetingTask>();
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, AutoTargeting);

}  // namespace game
