#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "platform/animation/animation_clip.h"
#include "platform/core/behaviour.h"

namespace platform {

/// The state of one clip on one object.
struct AnimationState {
  float NormalizedTime = 0;  // exceeds 1 after the end; the fraction is the position in the clip
  float Speed = 1;           // 0 stops the clip
};

/// Plays one clip at a time. When enabled, it plays the default clip from the position that was set.
class Animation : public EngineBehaviour {
 public:
  Ref<AnimationClip> Clip;                // the default clip
  std::vector<Ref<AnimationClip>> Clips;  // other clips
  FIELDS(EngineBehaviour, Clip, Clips)

  std::shared_ptr<AnimationState> State(std::string_view clip);  // null for an unknown clip
  void Play(std::string_view clip);                              // continues if the clip is playing already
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
