#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "platform/animation/animation_clip.h"
#include "platform/core/behaviour.h"

namespace platform {

/// The run of one clip on one object.
struct AnimationState {
  float NormalizedTime = 0;  // runs on past 1; the fraction is the place in the clip
  float Speed = 1;           // stands still with 0
};

/// Plays one of its clips at a time; when it is enabled the default one, from the place that was set.
class Animation : public EngineBehaviour {
 public:
  Ref<AnimationClip> Clip;                // the default one
  std::vector<Ref<AnimationClip>> Clips;  // further ones
  FIELDS(EngineBehaviour, Clip, Clips)

  std::shared_ptr<AnimationState> State(std::string_view clip);  // none for an unknown one
  void Play(std::string_view clip);                              // goes on when it plays already
  void CrossFade(std::string_view clip) { Play(clip); }

  void OnEnable() override;
  void OnDisable() override;

 private:
  friend void RunLegacyAnimations();
  void Rewind();

  struct Run {
    Ref<AnimationClip> Clip;
    std::shared_ptr<AnimationState> State;
  };
  std::vector<Run> runs;
  Run playing;
};

}  // namespace platform
