/*
 * Shows a number badge above a vehicle that gets a BadgeValueComponent. AttachEffect clears the
 * old badge, hangs a pooled effect under a new upright holder, sets its number and schedules a
 * BadgeShownEvent that carries the value. EndBadge answers that event and removes the value,
 * unless a newer one has taken its place. KeepEffects works apart from this and moves holders from
 * the turrets to the vehicle's own object when it is destroyed.
 */
#include "fx/vehicle_model/badge_effects.h"

#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/effects/effect_placement.h"
#include "framework/needs/log.h"
#include "framework/system.h"
#include "fx/motion/object_facing.h"
#include "fx/vehicle_model/hub/effect_hub.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "ui/looks/number_pictures.h"

namespace game {

REGISTER(AttachedEffectSettings);
REGISTER(BadgeValueComponent);
REGISTER(EffectAnchorUser);
REGISTER(BadgeLink);
REGISTER(UprightEffectHolder);

namespace {

/// To a vehicle: the badge for this value has been visible long enough.
struct BadgeShownEvent : EcsEvent {
  // The component itself and not its number, so that EndBadge can tell a renewed value from the
  // one this event was scheduled for. Shared ownership also keeps the address from being used
  // again while the event waits.
  std::shared_ptr<IComponent> Value;
};

class BadgeEffectSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<BadgeValueComponent> Value;
    Has<AttachedEffectSettings> Settings;
    Has<SceneObjectComponent> Scene;
  };
  struct ValueNode : Node {
    Has<BadgeValueComponent> Value;
  };
  struct WreckNode : Node {
    Has<DestroyedComponent> IsDestroyed;
    Has<SceneObjectComponent> Scene;
  };
  struct TurretNode : Node {
    Has<MuzzlePoints> Muzzles;
    Has<SceneObjectComponent> Scene;
  };

  BadgeEffectSystem() {
    On<&BadgeEffectSystem::AttachEffect>();
    On<&BadgeEffectSystem::EndBadge>();
    On<&BadgeEffectSystem::KeepEffects>();
  }

  void AttachEffect(ComponentAddedEvent&, VehicleNode& vehicle) {
    const AttachedEffectSettings& settings = *vehicle.Settings;
    const float lifetime = settings.EffectPrefab->GetComponent<EffectFadeHub>()->Lifetime;
    // Comes before the request, so the old badge goes even if no new effect is granted. In that
    // case no BadgeShownEvent is scheduled either.
    ReleaseOld(*vehicle.Scene->GameObject);
    Ref<GameObject> effect = EffectPlacement::Request(*this, settings.EffectPrefab, lifetime);
    if (!effect) return;
    Ref<GameObject> holder = vehicle.Scene->GameObject->Child("Badge effect");
    effect->GetTransform()->SetParent(holder->GetTransform(), false);
    // The effect comes from a pool and can still have the placement of its last use.
    effect->GetTransform()->SetLocalPosition({});
    effect->GetTransform()->SetLocalRotation(Quaternion::Identity);
    effect->GetTransform()->SetLocalScale(Vector3::One);
    // The camera is near the player's own vehicle, so the badge is smaller there.
    if (vehicle.Entity->HasComponentOf<DriveInputComponent>())
      holder->GetTransform()->SetLocalScale(Vector3::One * 0.64f);
    holder->AddComponent<UprightEffectHolder>();
    holder->AddComponent<KeepUpright>();
    for (const Ref<EffectAnchorUser>& user : effect->GetComponentsInChildren<EffectAnchorUser>(true)) {
      user->Anchor = holder->GetTransform();
    }
    if (Ref<BadgeLink> link = holder->GetComponentInChildren<BadgeLink>(true)) ShowNumber(*link, vehicle);
    // Comes last, so that the anchors and the number are set before the effect becomes visible.
    effect->SetActive(true);
    const auto end = std::make_shared<BadgeShownEvent>();
    end->Value = vehicle.Entity->ShareComponentOf<BadgeValueComponent>();
    NewEvent(end).AttachNode(vehicle).ScheduleDelayed(settings.FollowUpDelay);
  }
  /// Removes the previous badge, because two badges in one place would be illegible.
  static void ReleaseOld(const GameObject& vehicle) {
    for (const Ref<UprightEffectHolder>& holder : vehicle.GetComponentsInChildren<UprightEffectHolder>(true)) {
      // Detaching the badge lowers ChildCount and so ends the loop. The empty holder then destroys
      // itself in its next Update.
      while (holder->GetTransform()->ChildCount() > 0) {
        const Ref<Transform> badge = holder->GetTransform()->GetChild(0);
        badge->SetParent({});
        EffectInstances::Release(badge->GetGameObject());
      }
    }
  }
  static void ShowNumber(const BadgeLink& link, const VehicleNode& vehicle) {
    const int number = vehicle.Value->BadgeValue;
    const std::vector<std::string>& known = link.Badge->Image->Names;
    // The pictures are found by the number as text, so 7 needs the name "7". A number without a
    // picture is logged and the badge is left as it was.
    if (std::find(known.begin(), known.end(), std::to_string(number)) != known.end()) return link.Badge->Show(number);
    Log::LoggerOf<BadgeEffectSystem>().Format(LogLevel::Warn, "The badge of {1} has no picture for the number {0}",
                                              number, *vehicle.Entity);
  }
  // Compares addresses, not numbers. With a FollowUpDelay of 5, a value replaced by a new
  // component at second 4 survives second 5 and goes with its own event at second 9.
  void EndBadge(BadgeShownEvent& end, ValueNode& vehicle) {
    if (end.Value.get() == &*vehicle.Value) vehicle.Entity->RemoveComponentOf<BadgeValueComponent>();
  }

  /// Moves the turret's effects to the wreck, because the turret flies off.
  void KeepEffects(ComponentAddedEvent&, WreckNode& vehicle,
                   Joined<VehicleGroupComponent, NodeList<TurretNode>> turrets) {
    for (TurretNode& turret : turrets) {
      for (const Ref<UprightEffectHolder>& holder :
           turret.Scene->GameObject->GetComponentsInChildren<UprightEffectHolder>(true)) {
        holder->GetTransform()->SetParent(vehicle.Scene->GameObject->GetTransform());
      }
    }
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, BadgeEffectSystem);

}  // namespace game
