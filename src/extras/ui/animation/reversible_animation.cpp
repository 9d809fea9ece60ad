#include "extras/ui/animation/reversible_animation.h"

#include "framework/system.h"
#include "platform/animation/animator.h"

namespace game {
namespace {

class ReversibleAnimationSystem : public EntityLookup {
 public:
  struct AnimationNode : Node {
    Has<ReversibleAnimation> Animation;
  };
  ReversibleAnimationSystem() {
    On<&ReversibleAnimationSystem::PlayForward>();
    On<&ReversibleAnimationSystem::PlayBackward>();
  }
  void PlayForward(PlayForwardEvent&, AnimationNode& node) { Play(*node.Animation, 1); }
  void PlayBackward(PlayBackwardEvent&, AnimationNode& node) { Play(*node.Animation, -1); }

 private:
  /// Plays in the direction of `speed`, 1 or -1. If the clip has run past its start or end, playing begins there.
  static void Play(const ReversibleAnimation& animation, float speed) {
    float time = animation.Animator->GetCurrentAnimatorStateInfo(animation.Layer).NormalizedTime;
    if (speed > 0 ? time < 0 : time > 1) {
      animation.Animator->Play(animation.StateName, animation.Layer, speed > 0 ? 0 : 1);
    }
    animation.Animator->SetFloat(animation.SpeedParameter, speed);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ReversibleAnimationSystem);

}  // namespace
}  // namespace game
