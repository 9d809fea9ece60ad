#include "fx/vehicle_model/animators/model_animator.h"

#include "framework/system.h"
#include "model/vehicle/model_objects.h"

namespace game {

namespace {

/// Finds the animators of models when these are created.
class AnimatorBindSystem : public EntityLookup {
 public:
  struct ModelNode : Node {
    Has<SceneObjectComponent> Model;
  };
  AnimatorBindSystem() { On<&AnimatorBindSystem::FindAnimator>(); }
  void FindAnimator(ComponentAddedEvent&, ModelNode& node) {
    node.Entity->RemoveComponentIfPresent<AnimatorComponent>();  // the animator of the previous model
    Ref<platform::Animator> animator = node.Model->GameObject->GetComponentInChildren<platform::Animator>(true);
    if (animator) node.Entity->AddComponentOf<AnimatorComponent>([&](auto& model) { model.Animator = animator; });
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, AnimatorBindSystem);

}  // namespace game
