/*
 * Once per second an armed object runs a targeting pass, and the result switches its alert state
 * and animator triggers. The arrival of the timing component adds the weapon components, and the
 * model, whichever way it arrives, supplies the body before ray targeting is added. The frame
 * handler then adds or removes both alert components together. A newly added state starts a shot
 * if the cooldown allows it, so the check itself does not fire.
 */
#include "battle/weapons/targeting/target_watch.h"

#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/targeting/ray_targeting.h"
#include "battle/weapons/weapon_kinds.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "ui/animation/animator_switches.h"

namespace game {

REGISTER(WatchTiming);
REGISTER(AlertCooldown);
REGISTER(WatcherBody);

namespace {

/// Puts armed objects on alert while a target is in their line of fire.
class TargetWatchSystem : public EntityLookup {
 public:
  static constexpr float CheckInterval = 1;  // seconds

  struct WeaponNode : Node {
    Has<WatchTiming> Timing;
  };
  struct ModelNode : Node {
    Has<WatchTiming> Timing;
    Has<SceneObjectComponent> Model;
  };
  struct SpawnedNode : Node {
    Has<WatchTiming> Timing;
    Has<SpawnedRootComponent> Spawned;
  };
  struct WatcherNode : Node {
    Has<WatchTiming> Timing;
    Has<AnimatorTriggerPair> Triggers;
  };
  struct AlertNode : Node {
    Has<AlertStateA> IsAlert;
    Has<AlertCooldown> Cooldown;
  };
  TargetWatchSystem() {
    On<&TargetWatchSystem::SetUp>();
    On<&TargetWatchSystem::SetUpBody>();
    On<&TargetWatchSystem::SetUpSpawnedBody>();
    On<&TargetWatchSystem::CheckLine>();
    On<&TargetWatchSystem::EndWatch>();
    On<&TargetWatchSystem::ShootWhenCool>();
  }

  void SetUp(ComponentAddedEvent&, WeaponNode& weapon) {
    weapon.Entity->AddComponentIfAbsent<WeaponFlagsComponent>();
    weapon.Entity->AddComponentIfAbsent<WeaponComponentA>();
    SetAlert(*weapon.Entity);  // adds the state and removes it again, so that its handlers run
    SetCalm(*weapon.Entity);
  }

  void SetUpBody(ComponentAddedEvent&, ModelNode& weapon) { TakeBody(*weapon.Entity, *weapon.Model->GameObject); }
  void SetUpSpawnedBody(ComponentAddedEvent&, SpawnedNode& weapon) { TakeBody(*weapon.Entity, *weapon.Spawned->Root); }

  void CheckLine(FrameEvent&, WatcherNode& watcher) {
    const float now = Time::TimeSinceLevelLoad();
    // LastCheckTime starts at 0, so the first check waits until the level clock reaches 1. After a
    // check at 12.0, a frame at 12.9 returns here and one at 13.02 checks; the next is due at
    // 14.02, as lost time is not caught up.
    if (now - watcher.Timing->LastCheckTime < CheckInterval) return;
    watcher.Timing->LastCheckTime = now;
    // Read before the state changes below, because the triggers may fire only on a change from
    // calm to alert or back.
    const bool wasAlert = watcher.Entity->HasComponentOf<AlertStateA>();
    if (AnyValidTarget(watcher)) {
      SetAlert(*watcher.Entity);
      if (!wasAlert) watcher.Triggers->FireB();
      watcher.Timing->LastAlertTime = Time::Now();
    } else {
      SetCalm(*watcher.Entity);
      // Only after an alert: an unused animator trigger would stay set until the next alert.
      if (wasAlert) watcher.Triggers->FireA();
    }
  }

  void EndWatch(ComponentRemovedEvent&, WeaponNode& weapon) { SetCalm(*weapon.Entity); }
  void ShootWhenCool(ComponentAddedEvent&, AlertNode& weapon) {
    if (weapon.Cooldown->Value <= 0) ScheduleEventOfTypeOnNode<FireFollowEvent>(weapon);
  }

 private:
  static void TakeBody(IEntity& weapon, const GameObject& model) {
    Ref<WatcherBody> body = model.GetComponentInChildren<WatcherBody>(true);
    if (!body) return;
    Ref<EntityBehaviour> parts = body->GetComponent<EntityBehaviour>();
    if (!parts->Entity) parts->AttachEntity(weapon);  // already attached if the settings arrive a second time
    // Removed first, so that a second model replaces the reference to the body of the first.
    weapon.RemoveComponentIfPresent<WatcherObject>();
    weapon.AddComponentOf<WatcherObject>([&](auto& object) { object.GameObject = body->GetGameObject(); });
    RayTargeting::AddIfNeeded(weapon);
  }
  // The pass is complete when the request returns, so the results can be read at once. Only the
  // first target of each ray counts: a valid target behind an invalid one does not raise the
  // alert.
  bool AnyValidTarget(WatcherNode& watcher) {
    TargetingData& data = TargetingEngine::Pools->TakeData();
    TargetingRequestEvent request(data);
    ScheduleEventOnNode(request, watcher);
    return std::any_of(data.Results.begin(), data.Results.end(), [](const RayTargetingResult* ray) {
      return ray->HasTargetHits() && ray->TargetHits.front()->IsValid;
    });
  }
  // Adding only what is absent leaves an ongoing alert untouched, so ShootWhenCool is not started
  // again by each check.
  static void SetAlert(IEntity& weapon) {
    weapon.AddComponentIfAbsent<AlertStateA>();
    weapon.AddComponentIfAbsent<AlertStateB>();
  }
  static void SetCalm(IEntity& weapon) {
    weapon.RemoveComponentIfPresent<AlertStateA>();
    weapon.RemoveComponentIfPresent<AlertStateB>();
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, TargetWatchSystem);

}  // namespace game
