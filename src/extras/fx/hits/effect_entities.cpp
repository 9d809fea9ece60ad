#include "extras/fx/hits/effect_entities.h"

#include "framework/system.h"
#include "fx/effect_timer.h"
#include "fx/hits/impact_effects.h"
#include "model/scenes/scene_constants.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(EffectsRootMember);

namespace {

/// Deletes the entity of an impact effect after 80 % of its particles' lifetime.
class EffectExpirySystem : public EntityLookup {
 public:
  struct EffectNode : Node {
    Has<ImpactEffectPrefab> Effect;
  };
  EffectExpirySystem() { On<&EffectExpirySystem::ScheduleExpiry>(); }

  void ScheduleExpiry(ComponentAddedEvent&, EffectNode& node) {
    node.Entity->AddComponentIfAbsent<ExpiringEntityMarker>();
    NewEventOfType<EffectExpiredEvent>().AttachNode(node).ScheduleDelayed(0.8f *
                                                                          node.Effect->Particles->Main.StartLifetime);
  }
};

/// Places the effects of a scene below one common object.
class EffectsRootSystem : public EntityLookup {
 public:
  struct MemberNode : Node {
    Has<EffectsRootMember> IsMember;
    Has<SceneObjectComponent> Scene;
  };

  EffectsRootSystem() {
    On<&EffectsRootSystem::AttachToRoot>();
    FindRoot();
  }

  void AttachToRoot(ComponentAddedEvent&, MemberNode& effect) {
    if (!root) FindRoot();  // the previous root was destroyed with its scene
    effect.Scene->GameObject->GetTransform()->SetParent(root->GetTransform());
  }

 private:
  void FindRoot() {
    root = GameObject::Find(SceneConstants::EffectsRootName);
    if (!root) root = GameObject::Create(std::string(SceneConstants::EffectsRootName));
  }
  Ref<GameObject> root;
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, EffectExpirySystem);
INSTALL("GameSceneSetup.RegisterSystems", 33, EffectsRootSystem);

}  // namespace game
