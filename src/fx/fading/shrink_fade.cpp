#include "fx/fading/shrink_fade.h"

#include "battle/vehicle/vehicle_state.h"
#include "battle/world/effects/effect_instance.h"
#include "framework/system.h"
#include "fx/effect_timer.h"
#include "fx/fading/effect_material.h"
#include "fx/vehicle_model/materials/material_alpha.h"
#include "model/vehicle/model_objects.h"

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
    On<&ShrinkFadeSystem::ShrinkAndFade>();
    On<&ShrinkFadeSystem::ReleaseShrunkObject>();
  }

  void DetachShrinkingObject(ComponentAddedEvent&, SourceNode& source, Self<SettingsNode> settings) {
    const ShrinkFadeSettings& shrink = *settings->Settings;
    const Ref<GameObject> object = std::exchange(source.Scene->GameObject, {});  // it no longer ends with the source
    IEntity& entity = CreateEntity("Shrinking object");
    entity.AddComponentOf<ShrinkTargetComponent>([&](ShrinkTargetComponent& target) {
      target.TargetScaleY = shrink.TargetScaleY;
      target.TargetScaleXZ = shrink.TargetScaleXZ;
    });
    entity.AddComponentOf<ShrinkingObjectComponent>([&](auto& component) { component.Object = object; });
    EffectMaterialComponent::Attach(entity, object);
    EffectTimerComponent::Start(*this, entity, shrink.Duration);
    source.Entity->RemoveComponentOf<SceneObjectComponent>();
  }

  void ShrinkAndFade(FrameEvent&, ShrinkingNode& node) {
    const Ref<GameObject>& object = node.Shrinking->Object;
    if (!object) return;
    const float progress = node.Timer->Progress(), share = progress / node.Timer->Duration;
    const float sides = 1 - (1 - node.Target->TargetScaleXZ) * share;
    object->GetTransform()->SetLocalScale({sides, 1 - (1 - node.Target->TargetScaleY) * share, sides});
    MaterialAlphaUtil::SetAlpha(node.Look->Material, 1 - progress);
  }
  void ReleaseShrunkObject(EffectExpiredEvent&, ShrinkingNode& node) {
    EffectInstances::Release(node.Shrinking->Object);
    DeleteEntityWithEvent(*node.Entity);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ShrinkFadeSystem);

}  // namespace game
