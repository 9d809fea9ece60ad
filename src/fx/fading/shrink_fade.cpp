/*
 * Lets a destroyed object shrink and turn transparent instead of vanishing with its entity. Three
 * handlers take the object from whichever component of the destroyed entity holds it and pass it
 * on to Shrink, which puts it on a new entity with target scales, first material and timer.
 * ShrinkAndFade changes it frame by frame until EffectExpiredEvent, when ReleaseShrunkObject
 * releases the object and deletes the entity.
 */
#include "fx/fading/shrink_fade.h"

#include "battle/vehicle/vehicle_state.h"
#include "battle/world/effects/effect_instance.h"
#include "battle/world/objects/prefab_instance.h"
#include "framework/system.h"
#include "fx/effect_timer.h"
#include "fx/fading/effect_material.h"
#include "fx/vehicle_model/materials/material_alpha.h"
#include "model/vehicle/model_objects.h"
#include "platform/physics/collider.h"

namespace game {

REGISTER(ShrinkFadeSettings);

namespace {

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
  struct LyingNode : Node {  // the object is part of the map
    Has<DestroyedComponent> IsDestroyed;
    Has<SpawnedRootComponent> Spawned;
  };
  struct BoxNode : Node {
    Has<DestroyedComponent> IsDestroyed;
    Has<PrefabInstanceComponent> Box;
  };
  struct SettingsNode : Node {
    Has<ShrinkFadeSettings> Settings;
  };
  struct ShrinkingNode : Node {
    Has<ShrinkTargetComponent> Target;
    Has<ShrinkingObjectComponent> Shrinking;
    Has<EffectMaterialComponent> Look;
    Has<EffectTimerComponent> Timer;
  };

  ShrinkFadeSystem() {
    On<&ShrinkFadeSystem::DetachShrinkingObject>();
    On<&ShrinkFadeSystem::DetachLyingObject>();
    On<&ShrinkFadeSystem::DetachBox>();
    On<&ShrinkFadeSystem::ShrinkAndFade>();
    On<&ShrinkFadeSystem::ReleaseShrunkObject>();
  }

  void DetachShrinkingObject(ComponentAddedEvent&, SourceNode& source, Self<SettingsNode> settings) {
    if (source.Entity->HasComponentOf<SpawnedRootComponent>()) return;  // DetachLyingObject detaches it
    // The reference is emptied before the component is removed below, so the removal finds no
    // object there.
    Shrink(std::exchange(source.Scene->GameObject, {}), *settings->Settings);
    source.Entity->RemoveComponentOf<SceneObjectComponent>();
  }
  void DetachLyingObject(ComponentAddedEvent&, LyingNode& source, Self<SettingsNode> settings) {
    ShrinkUntouched(std::exchange(source.Spawned->Root, {}), *settings->Settings);
  }
  void DetachBox(ComponentAddedEvent&, BoxNode& source, Self<SettingsNode> settings) {
    ShrinkUntouched(std::exchange(source.Box->Instance, {}), *settings->Settings);
  }

  void ShrinkAndFade(FrameEvent&, ShrinkingNode& node) {
    const Ref<GameObject>& object = node.Shrinking->Object;
    if (!object) return;
    // The share is progress divided by Duration once more. With TargetScaleXZ 0.5 and Duration 2,
    // progress 1 gives share 0.5 and sides 0.75; with Duration 1, sides ends at 0.5. Opacity
    // follows progress alone, so it reaches 0 in both cases. Duration must not be 0.
    const float progress = node.Timer->Progress(), share = progress / node.Timer->Duration;
    const float sides = 1 - (1 - node.Target->TargetScaleXZ) * share;
    object->GetTransform()->SetLocalScale({sides, 1 - (1 - node.Target->TargetScaleY) * share, sides});
    MaterialAlphaUtil::SetAlpha(node.Look->Material, 1 - progress);
  }
  void ReleaseShrunkObject(EffectExpiredEvent&, ShrinkingNode& node) {
    // The reference lives on the entity, so the object has to be released before the entity is
    // deleted.
    EffectInstances::Release(node.Shrinking->Object);
    DeleteEntityWithEvent(*node.Entity);
  }

 private:
  /// Disables the colliders first, so that no vehicle hits the shrinking object.
  void ShrinkUntouched(const Ref<GameObject>& object, const ShrinkFadeSettings& shrink) {
    // An empty reference creates no entity and starts no timer.
    if (!object) return;
    for (const Ref<Collider>& collider : object->GetComponentsInChildren<Collider>(true)) collider->Enabled = false;
    Shrink(object, shrink);
  }
  /// Gives the object an entity of its own, because the destroyed entity can be deleted earlier.
  void Shrink(const Ref<GameObject>& object, const ShrinkFadeSettings& shrink) {
    IEntity& entity = CreateEntity("Shrinking object");
    // The scales are copied because the settings stay behind on the destroyed object's entity.
    entity.AddComponentOf<ShrinkTargetComponent>([&](ShrinkTargetComponent& target) {
      target.TargetScaleY = shrink.TargetScaleY;
      target.TargetScaleXZ = shrink.TargetScaleXZ;
    });
    entity.AddComponentOf<ShrinkingObjectComponent>([&](auto& component) { component.Object = object; });
    EffectMaterialComponent::Attach(entity, object);
    EffectTimerComponent::Start(*this, entity, shrink.Duration);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ShrinkFadeSystem);

}  // namespace game
