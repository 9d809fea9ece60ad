/*
 * Shows a number effect on a vehicle that gains a badge value, and takes the value away after a
 * delay. AttachEffect hangs the effect under a new holder object and schedules BadgeShownEvent,
 * which EndBadge answers by removing the value. The effect itself is not ended here: it was
 * requested for a fixed lifetime, and its holder destroys itself once it has no children. If the
 * vehicle is destroyed, holders below its turrets move to the wreck.
 */
#include "fx/badge_effects.h"

#include "battle/vehicle/groups.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/muzzle_points.h"
#include "framework/system.h"
#include "fx/effect_placement.h"
#include "fx/object_followers.h"
#include "fx/vehicle_model/effect_hub.h"
#include "fx/vehicle_model/model_objects.h"
#include "menus/panels/number_sprite_view.h"

namespace game {

REGISTER(AttachedEffectSettings);
REGISTER(EffectAnchorUser);
REGISTER(BadgeLink);
REGISTER(UprightEffectHolder);

namespace {

/// The badge was shown long enough.
struct BadgeShownEvent : EcsEvent {};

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
    // Read from the prefab, because the lifetime is part of the request for an instance.
    const float lifetime = settings.EffectPrefab->GetComponent<EffectFadeHub>()->Lifetime;
    Ref<GameObject> effect = EffectPlacement::Request(*this, settings.EffectPrefab, lifetime);
    if (!effect) return;
    Ref<GameObject> holder = vehicle.Scene->GameObject->Child("Badge effect");
    // The effect becomes a child before the holder gets UprightEffectHolder, whose Update destroys
    // a holder without children. The local pose is then reset, so that the effect sits exactly on
    // the holder whatever pose it came with.
    effect->GetTransform()->SetParent(holder->GetTransform(), false);
    effect->GetTransform()->SetLocalPosition({});
    effect->GetTransform()->SetLocalRotation(Quaternion::Identity);
    effect->GetTransform()->SetLocalScale(Vector3::One);
    holder->AddComponent<UprightEffectHolder>();
    holder->AddComponent<KeepUpright>();
    // The effect is activated only after its anchors and its number are set, so these searches
    // include inactive objects.
    for (const Ref<EffectAnchorUser>& user : effect->GetComponentsInChildren<EffectAnchorUser>(true)) {
      user->Anchor = holder->GetTransform();
    }
    if (Ref<BadgeLink> link = holder->GetComponentInChildren<BadgeLink>(true)) {
      link->Badge->Show(vehicle.Value->BadgeValue);
    }
    effect->SetActive(true);
    NewEventOfType<BadgeShownEvent>().AttachNode(vehicle).ScheduleDelayed(settings.FollowUpDelay);
  }
  // ValueNode asks for the value alone, so the badge can end even if the vehicle has lost its
  // settings or its scene object by then.
  void EndBadge(BadgeShownEvent&, ValueNode& vehicle) { vehicle.Entity->RemoveComponentOf<BadgeValueComponent>(); }

  /// A turret that flies off leaves its effects with the wreck.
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
