/*
 * Keeps a position for each clip that was asked for on an object, and moves the playing one
 * forward at every call of RunLegacyAnimations. Enabling a component lists it and starts its
 * default clip; disabling removes and rewinds it. A position can be set through State before Play,
 * which starts from there.
 */
#include "platform/animation/legacy_animation.h"

#include <algorithm>

#include "platform/animation/frame_steps.h"
#include "platform/core/debug.h"
#include "platform/core/per_run.h"
#include "platform/core/time.h"

namespace platform {

static PerRun<std::vector<Animation*>> enabledAnimations;

std::shared_ptr<AnimationState> Animation::State(std::string_view clip) {
  auto isMeant = [=](const Ref<AnimationClip>& each) { return each && each->Name() == clip; };
  auto found = std::find_if(Clips.begin(), Clips.end(), isMeant);
  // The default clip wins over another clip with the same name.
  Ref<AnimationClip> meant = isMeant(Clip) ? Clip : found != Clips.end() ? *found : nullptr;
  if (!meant) return nullptr;
  // Repeated calls return the same state, so a speed set by the caller affects playback.
  auto run = std::find_if(runs.begin(), runs.end(), [&](const Run& known) { return known.Clip == meant; });
  if (run == runs.end()) run = runs.insert(run, {meant, std::make_shared<AnimationState>()});
  return run->State;
}

void Animation::Play(std::string_view clip) {
  auto state = State(clip);
  if (!state) {
    Debug::LogWarning(Name() + " has no animation " + std::string(clip), this);
  } else if (state != playing.State) {
    // Only the clip being left is rewound; the new one keeps its position.
    Rewind();
    playing = *std::find_if(runs.begin(), runs.end(), [&](const Run& run) { return run.State == state; });
  }
}

void Animation::Rewind() {
  if (playing.State) playing.State->NormalizedTime = 0;
  playing = {};
}

void Animation::OnEnable() {
  enabledAnimations->push_back(this);
  if (Clip) Play(Clip->Name());
}

void Animation::OnDisable() {
  std::erase(enabledAnimations.Get(), this);
  Rewind();
}

void RunLegacyAnimations() {
  for (Animation* animation : *enabledAnimations) {
    const Animation::Run& run = animation->playing;
    // The length check prevents a division by zero. With a length of 2 s and speed 1, a frame of
    // 0.5 s adds 0.25.
    if (run.State && run.Clip && run.Clip->Length > 0) {
      run.State->NormalizedTime += Time::DeltaTime() * run.State->Speed / run.Clip->Length;
    }
  }
}

}  // namespace platform
