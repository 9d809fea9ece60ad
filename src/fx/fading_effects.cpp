/*
 * Drives the opacity of wreck effects, of destroyed objects that shrink, and of objects seen from
 * near only. The first two get new entities with a timer: StartTimer stores the span that
 * ProgressOf measures and schedules the EffectExpiredEvent on which object and entity are
 * released. Distance fading needs no timer and stays on the object's own entity, where it moves
 * the opacity toward a target. The systems share EffectMaterialComponent, so marker, target and
 * position components keep their entities apart.
 */
#include "fx/fading_effects.h"

#include "battle/camera/camera_component.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/effects/effect_placement.h"
#include "framework/system.h"
#include "fx/effect_timer.h"
#include "fx/vehicle_model/materials/material_alpha.h"
#include "model/vehicle/model_objects.h"
#include "services/loop/game_time.h"
#include "services/scene/entity_extensions.h"

namespace game {

REGISTER(FadingEffectSource);
REGISTER(FadingEffectSettings);
REGISTER(ShrinkFadeSettings);
REGISTER(DistanceFadeSettings);

namespace {

struct EffectMaterialsComponent : PlainComponent {  // of the whole effect
  MaterialAlphaUtil::Materials Materials;
};
struct EffectMaterialComponent : PlainComponent {
  Ref<platform::Material> Material;
};
struct EffectObjectComponent : PlainComponent {
  Ref<GameObject> Instance;
};
struct FadingEffectMarker : PlainComponent {};
/// The effect has faded in.
struct EffectAppearedEvent : EcsEvent {};

// Only this one material follows a fade-in, a shrinking or a distance; the fade-out of wreck
// effects uses EffectMaterialsComponent instead.
void AttachFirstMaterial(IEntity& entity, const Ref<GameObject>& object) {
  entity.AddComponentOf<EffectMaterialComponent>(
      [&](auto& component) { component.Material = MaterialAlphaUtil::FirstMaterial(object); });
}

float ProgressOf(const EffectTimerComponent& timer) {
  return GameTime::Now().ProgressOver({timer.StartTime}, timer.Duration);
}
/// The entity is told when the time is over.
void StartTimer(IEngine& system, IEntity& entity, float duration) {
  entity.AddComponentOf<EffectTimerComponent>([&](EffectTimerComponent& timer) {
    timer.StartTime = GameTime::Now().Seconds;
    timer.Duration = duration;
  });
  // The delay equals the stored Duration, so the event falls due when ProgressOf has covered the
  // whole span.
  system.NewEventOfType<EffectExpiredEvent>().Attach(entity).ScheduleDelayed(duration);
}

class FadingEffectSystem : public EntityLookup {
 public:
  struct OwnerNode : Node {
    Has<DestroyedComponent> IsWreck;
    Has<SceneObjectComponent> Scene;
  };
  struct SettingsNode : Node {
    Has<FadingEffectSettings> Settings;
  };
  // Matches only during the fade-in: SpawnFadingEffect adds the material and the settings if there
  // is one, and MakeOpaque removes the material at its end.
  struct AppearingNode : Node {
    Has<FadingEffectMarker> IsFading;
    Has<EffectMaterialComponent> Look;
    Has<EffectTimerComponent> Timer;
    Has<FadingEffectSettings> Settings;
  };

  FadingEffectSystem() {
    On<&FadingEffectSystem::SpawnFadingEffect>();
    On<&FadingEffectSystem::MakeInvisible>();
    On<&FadingEffectSystem::MakeOpaque>();
    On<&FadingEffectSystem::FadeIn>();
  }

  void SpawnFadingEffect(ComponentAddedEvent&, OwnerNode& owner, Self<SettingsNode> settings) {
    const Ref<GameObject>& object = owner.Scene->GameObject;
    Ref<GameObject> effect = EffectPlacement::Request(*this, object->GetComponent<FadingEffectSource>()->Prefab);
    // When no object is granted, the wreck gets no effect, and nothing has been created that would
    // need cleaning up.
    if (!effect) return;
    effect->GetTransform()->SetPose(object->GetTransform()->Position(), object->GetTransform()->Rotation());
    MaterialAlphaUtil::Materials materials = MaterialAlphaUtil::CollectMaterials(effect);
    MaterialAlphaUtil::SetTransparentTag(materials, false);
    MaterialAlphaUtil::SetAlphaAll(materials, 1);  // one that was used before has faded out
    IEntity& entity = CreateEntity("Fading effect");
    entity.AddComponentOf<EffectMaterialsComponent>([&](auto& component) { component.Materials = materials; });
    entity.AddComponentOf<EffectObjectComponent>([&](auto& component) { component.Instance = effect; });
    entity.AddComponentOf<FadingEffectMarker>();
    StartTimer(*this, entity, settings->Settings->LifeDuration);
    // Pose, tag and opacity are set by now, so the object does not appear at its old place or
    // still transparent.
    effect->SetActive(true);
    if (settings->Settings->FadeInDuration > 0) {
      // FadeIn reads the duration from the effect's own entity, so the settings are shared with it
      // and the owner is not needed later.
      EntityExtensions::AddTo(owner.Entity->ShareComponentOf<FadingEffectSettings>(), entity);
      // Marker, timer and settings are already on the entity; the material completes
      // AppearingNode, for which MakeInvisible waits.
      AttachFirstMaterial(entity, effect);
      NewEventOfType<EffectAppearedEvent>().Attach(entity).ScheduleDelayed(settings->Settings->FadeInDuration);
    }
  }

  void MakeInvisible(ComponentAddedEvent&, AppearingNode& node) {
    MaterialAlphaUtil::SetInvisible(node.Look->Material);
  }
  void FadeIn(FrameEvent&, AppearingNode& node) {
    // Uses the timer of the whole life, which starts at the spawn just like the delay of
    // EffectAppearedEvent. With a FadeInDuration of 0.5, the opacity is 0.4 after 0.2 seconds.
    const float elapsed = GameTime::Now().Seconds - node.Timer->StartTime;
    MaterialAlphaUtil::SetAlpha(node.Look->Material, elapsed / node.Settings->FadeInDuration);
  }
  void MakeOpaque(EffectAppearedEvent&, AppearingNode& node) {
    MaterialAlphaUtil::SetOpaque(node.Look->Material);
    // Ends FadeIn for this entity and lets FadeOutTail begin, since FadingNode demands that the
    // component is missing. Were it kept, the effect would not fade out.
    node.Entity->RemoveComponentOf<EffectMaterialComponent>();
  }
};

class FadeOutSystem : public EntityLookup {
 public:
  static constexpr float FadeStart = 0.9f;  // of its time: from then on it fades

  struct FadingNode : Node {
    Has<EffectMaterialsComponent> Look;
    Has<EffectTimerComponent> Timer;
    Lacks<EffectMaterialComponent> HasAppeared;
  };
  struct EffectNode : Node {
    Has<FadingEffectMarker> IsFading;
    Has<EffectObjectComponent> Effect;
  };

  FadeOutSystem() {
    On<&FadeOutSystem::FadeOutTail>();
    On<&FadeOutSystem::ReleaseFadedEffect>();
  }

  void FadeOutTail(FrameEvent&, FadingNode& node) {
    const float progress = ProgressOf(*node.Timer);
    // The last tenth of the life is stretched over the full opacity range: progress 0.925 gives 1
    // - 0.025 / 0.1 = 0.75, and progress 1 gives 0.
    const float alpha = progress < FadeStart ? 1 : 1 - (progress - FadeStart) / (1 - FadeStart);
    // The transparent tag is set only while the opacity is below 1, so the effect counts as opaque
    // for the first 90% of its life.
    MaterialAlphaUtil::SetTransparentTag(node.Look->Materials, alpha < 1);
    MaterialAlphaUtil::SetAlphaAll(node.Look->Materials, alpha);
  }
  void ReleaseFadedEffect(EffectExpiredEvent&, EffectNode& node) {
    // The entity holds the reference to the object, so releasing comes before deleting.
    EffectInstances::Release(node.Effect->Instance);
    DeleteEntityWithEvent(*node.Entity);
  }
};

struct ShrinkTargetComponent : PlainComponent {
  float TargetScaleY = 0, TargetScaleXZ = 0;
};
struct ShrinkingObjectComponent : PlainComponent {
  Ref<GameObject> Object;
};

class ShrinkFadeSystem : public EntityLookup {
 public:
  struct SourceNode : Node {
    Has<DestroyedComponent> IsDestroyed;
    Has<SceneObjectComponent> Scene;
  };
  struct SettingsNode : Node {
    Has<ShrinkFadeSettings> Settings;
  };
  // Shrinking entities receive the same expiry event as wreck effects; the first two components
  // make sure that ReleaseShrunkObject answers for its own kind only.
  struct ShrinkingNode : Node {
    Has<ShrinkTargetComponent> Target;
    Has<ShrinkingObjectComponent> Shrinking;
    Has<EffectMaterialComponent> Look;
    Has<EffectTimerComponent> Timer;
  };

  ShrinkFadeSystem() {
    On<&ShrinkFadeSystem::DetachShrinkingObject>();
    On<&ShrinkFadeSystem::ShrinkAndFade>();
    On<&ShrinkFadeSystem::ReleaseShrunkObject>();
  }

  void DetachShrinkingObject(ComponentAddedEvent&, SourceNode& source, Self<SettingsNode> settings) {
    const ShrinkFadeSettings& shrink = *settings->Settings;
    const Ref<GameObject> object = std::exchange(source.Scene->GameObject, {});  // it no longer ends with the source
    IEntity& entity = CreateEntity("Shrinking object");
    // Copied, so that the shrinking does not depend on the source entity and its settings.
    entity.AddComponentOf<ShrinkTargetComponent>([&](ShrinkTargetComponent& target) {
      target.TargetScaleY = shrink.TargetScaleY;
      target.TargetScaleXZ = shrink.TargetScaleXZ;
    });
    entity.AddComponentOf<ShrinkingObjectComponent>([&](auto& component) { component.Object = object; });
    AttachFirstMaterial(entity, object);
    StartTimer(*this, entity, shrink.Duration);
    // Comes after the object has been moved out of the component, which is empty when it is
    // removed.
    source.Entity->RemoveComponentOf<SceneObjectComponent>();
  }

  void ShrinkAndFade(FrameEvent&, ShrinkingNode& node) {
    const Ref<GameObject>& object = node.Shrinking->Object;
    if (!object) return;
    // Progress is divided by Duration a second time for the scale. With TargetScaleY 0.2 and
    // Duration 4, the share ends at 0.25 and the height at 1 - 0.8 * 0.25 = 0.8. A Duration of 0
    // is not allowed, as it is the divisor.
    const float progress = ProgressOf(*node.Timer), share = progress / node.Timer->Duration;
    const float sides = 1 - (1 - node.Target->TargetScaleXZ) * share;
    object->GetTransform()->SetLocalScale({sides, 1 - (1 - node.Target->TargetScaleY) * share, sides});
    MaterialAlphaUtil::SetAlpha(node.Look->Material, 1 - progress);
  }
  void ReleaseShrunkObject(EffectExpiredEvent&, ShrinkingNode& node) {
    EffectInstances::Release(node.Shrinking->Object);
    DeleteEntityWithEvent(*node.Entity);
  }
};

struct EffectPositionComponent : PlainComponent {
  Vector3 Position;
};
struct TargetAlphaComponent : PlainComponent {
  float TargetAlpha = 0;
};

class DistanceFadeSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<DistanceFadeSettings> Settings;
    Has<SceneObjectComponent> Scene;
    Lacks<TargetAlphaComponent> IsNew;
  };
  struct FadedNode : Node {
    Has<EffectPositionComponent> Place;
    Has<TargetAlphaComponent> Target;
    Has<EffectMaterialComponent> Look;
  };
  struct SettingsNode : Node {
    Has<DistanceFadeSettings> Settings;
  };
  struct ViewerNode : Node {
    Has<CameraComponent> Camera;
  };

  DistanceFadeSystem() {
    On<&DistanceFadeSystem::AttachMaterial>();
    On<&DistanceFadeSystem::ResetTargetAlpha>();
    On<&DistanceFadeSystem::TargetAlphaByDistance>();
    On<&DistanceFadeSystem::MoveAlphaTowardTarget>();
  }

  void AttachMaterial(ComponentAddedEvent&, NewNode& node) {
    AttachFirstMaterial(*node.Entity, node.Scene->GameObject);
    // The position is read once, so distances are measured from where the object stood at this
    // moment, even if it moves later.
    node.Entity->AddComponentOf<EffectPositionComponent>(
        [&](auto& component) { component.Position = node.Scene->GameObject->GetTransform()->Position(); });
    // Takes the entity out of NewNode, so it is set up just once. The target starts at 0 until
    // TargetAlphaByDistance sets it.
    node.Entity->AddComponentOf<TargetAlphaComponent>();
  }
  void ResetTargetAlpha(ComponentRemovedEvent&, ViewerNode&, All<NodeList<FadedNode>> nodes) {
    // Without a camera there is no distance to measure. Only the target changes here;
    // MoveAlphaTowardTarget then lowers the opacity at FadeSpeed instead of hiding the objects at
    // once.
    for (FadedNode& node : nodes) node.Target->TargetAlpha = 0;
  }
  void TargetAlphaByDistance(FrameEvent&, FadedNode& node, Self<SettingsNode> settings, All<ViewerNode> viewer) {
    const DistanceFadeSettings& fade = *settings->Settings;
    const float distance = Vector3::Distance(viewer->Camera->Camera->GetTransform()->Position(), node.Place->Position);
    // With NearDistance 10 and FarDistance 30, a distance of 15 gives 1 - 5 / 20 = 0.75. Clamping
    // yields 1 up to the near distance and 0 from the far one on. The two distances must differ,
    // because their difference is the divisor.
    node.Target->TargetAlpha =
        Mathf::Clamp01(1 - (distance - fade.NearDistance) / (fade.FarDistance - fade.NearDistance));
  }
  void MoveAlphaTowardTarget(FrameEvent& event, FadedNode& node, Self<SettingsNode> settings) {
    const float alpha = MaterialAlphaUtil::GetAlpha(node.Look->Material), target = node.Target->TargetAlpha;
    const float step = settings->Settings->FadeSpeed * event.DeltaTime;
    // Moves by at most one step and stops at the target. With opacity 0.5 and step 0.1, target 0.2
    // gives 0.4 and target 0.8 gives 0.6; for target 0.45 the first test fails and the minimum
    // lands exactly on 0.45.
    MaterialAlphaUtil::SetAlpha(node.Look->Material,
                                alpha - step > target ? alpha - step : std::min(alpha + step, target));
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, FadingEffectSystem);
INSTALL("EffectsInstaller.Install", 500, FadeOutSystem);
INSTALL("EffectsInstaller.Install", 500, ShrinkFadeSystem);
INSTALL("EffectsInstaller.Install", 500, DistanceFadeSystem);

}  // namespace game
