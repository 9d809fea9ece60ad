/*
 * Puts a substitute object where a destroyed vehicle stands, fades it in if asked to, and fades it
 * out over the last tenth of its life. SpawnFadingEffect gives the object its own entity and
 * timer. While that entity has an EffectMaterialComponent, FadingEffectSystem raises the opacity
 * of this one material; once MakeOpaque removes the component, FadeOutSystem takes over with all
 * the materials. EffectExpiredEvent ends both object and entity.
 */
#include "fx/fading/wreck_effect.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/effects/effect_placement.h"
#include "framework/system.h"
#include "fx/effect_timer.h"
#include "fx/fading/effect_material.h"
#include "fx/vehicle_model/materials/material_alpha.h"
#include "model/vehicle/model_objects.h"
#include "services/loop/game_time.h"
#include "services/scene/entity_extensions.h"

namespace game {

REGISTER(FadingEffectSource);
REGISTER(FadingEffectSettings);

namespace {

struct EffectMaterialsComponent : PlainComponent {  // all materials of the effect
  MaterialAlphaUtil::Materials Materials;
};
struct EffectObjectComponent : PlainComponent {
  Ref<GameObject> Instance;
};
struct FadingEffectMarker : PlainComponent {};
/// Sent when the effect has faded in.
struct EffectAppearedEvent : EcsEvent {};

class FadingEffectSystem : public EntityLookup {
 public:
  // Asks for PartsShownMarker besides the destruction, so the pose is not copied before the marker
  // is there.
  struct OwnerNode : Node {
    Has<DestroyedComponent> IsWreck;
    Has<PartsShownMarker> IsPlaced;
    Has<SceneObjectComponent> Scene;
  };
  struct SettingsNode : Node {
    Has<FadingEffectSettings> Settings;
  };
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
    const auto source = object->GetComponent<FadingEffectSource>();
    // Without a source on the vehicle, or when the request yields nothing, neither effect nor
    // entity is made.
    Ref<GameObject> effect = source ? EffectPlacement::Request(*this, source->Prefab) : nullptr;
    if (!effect) return;
    effect->GetTransform()->SetPose(object->GetTransform()->Position(), object->GetTransform()->Rotation());
    MaterialAlphaUtil::Materials materials = MaterialAlphaUtil::CollectMaterials(effect);
    MaterialAlphaUtil::SetTransparentTag(materials, false);
    MaterialAlphaUtil::SetAlphaAll(materials, 1);  // a reused object has faded out before
    IEntity& entity = CreateEntity("Fading effect");
    entity.AddComponentOf<EffectMaterialsComponent>([&](auto& component) { component.Materials = materials; });
    entity.AddComponentOf<EffectObjectComponent>([&](auto& component) { component.Instance = effect; });
    entity.AddComponentOf<FadingEffectMarker>();
    EffectTimerComponent::Start(*this, entity, settings->Settings->LifeDuration);
    // Activated after pose and opacity are set, so that a reused object does not show its former
    // state.
    effect->SetActive(true);
    // With a FadeInDuration of 0 the entity never gets an EffectMaterialComponent: FadeOutTail
    // handles it from the start, and FadeIn has no chance to divide by 0.
    if (settings->Settings->FadeInDuration > 0) {
      EntityExtensions::AddTo(owner.Entity->ShareComponentOf<FadingEffectSettings>(), entity);
      EffectMaterialComponent::Attach(entity, effect);
      NewEventOfType<EffectAppearedEvent>().Attach(entity).ScheduleDelayed(settings->Settings->FadeInDuration);
    }
  }

  void MakeInvisible(ComponentAddedEvent&, AppearingNode& node) {
    MaterialAlphaUtil::SetInvisible(node.Look->Material);
  }
  void FadeIn(FrameEvent&, AppearingNode& node) {
    // Counted from the start of the life, so LifeDuration includes the fade-in. With a
    // FadeInDuration of 2, the opacity is 0.25 after 0.5 seconds.
    const float elapsed = GameTime::Now().Seconds - node.Timer->StartTime;
    MaterialAlphaUtil::SetAlpha(node.Look->Material, elapsed / node.Settings->FadeInDuration);
  }
  void MakeOpaque(EffectAppearedEvent&, AppearingNode& node) {
    MaterialAlphaUtil::SetOpaque(node.Look->Material);
    // Takes the entity out of AppearingNode and into FadingNode. The fade-in should end within the
    // first 90% of the life, or the opacity drops at this handover.
    node.Entity->RemoveComponentOf<EffectMaterialComponent>();
  }
};

class FadeOutSystem : public EntityLookup {
 public:
  static constexpr float FadeStart = 0.9f;  // share of the effect's lifetime after which the effect fades out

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
    const float progress = node.Timer->Progress();
    // With a LifeDuration of 10, the opacity stays 1 for 9 seconds; at 9.5 progress is 0.95 and
    // the opacity 1 - 0.05 / 0.1 = 0.5.
    const float alpha = progress < FadeStart ? 1 : 1 - (progress - FadeStart) / (1 - FadeStart);
    MaterialAlphaUtil::SetTransparentTag(node.Look->Materials, alpha < 1);
    MaterialAlphaUtil::SetAlphaAll(node.Look->Materials, alpha);
  }
  void ReleaseFadedEffect(EffectExpiredEvent&, EffectNode& node) {
    EffectInstances::Release(node.Effect->Instance);
    DeleteEntityWithEvent(*node.Entity);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, FadingEffectSystem);
INSTALL("EffectsInstaller.Install", 500, FadeOutSystem);

}  // namespace game
