#pragma once

#include "battle/hud/gauges/animated_value.h"
#include "battle/hud/gauges/two_layer_bar.h"
#include "battle/hud/score/completion_latch.h"
#include "content/pictures/sprite_by_key_image.h"
#include "model/user/level_progress.h"
#include "platform/animation/animator.h"
#include "platform/ui/text.h"
#include "ui/numbers/delta_counter_view.h"

namespace game {

/// Shows the progress within a level as a bar and numbers.
class LevelProgressBar : public Behaviour {
 public:
  static constexpr std::string_view GainPrefix = "+";

  Ref<Text> InLevelText, SpanText, GainText;
  Ref<TwoLayerBar> Bar;
  FIELDS(Behaviour, InLevelText, SpanText, GainText, Bar)
  std::int64_t BaseTotal = 0;  // points above this total are the gain
  LevelProgress ShownProgress = LevelProgress::FromLevel(-1);

  void Init(const LevelProgress& progress);
  void Show(const LevelProgress& progress);
  void ResetBase() { Bar->SetBase(0); }
  void UpdateTexts(const LevelProgress& progress);
};

/// Called at the end of a count.
struct ICountUpListener {
  virtual void CountFinished() = 0;

 protected:
  ~ICountUpListener() = default;
};

/// A result that counts while an animation moves the AnimatedValue on the same object from 0 to 1.
class AnimatedResultView : public Behaviour {
 public:
  using Requires = Needs<AnimatedValue, Animator>;
  static constexpr std::string_view PlayTrigger = "Change", LevelUpTrigger = "LevelUp";
  FIELDS(Behaviour)

 protected:
  void Begin(const Ref<ICountUpListener>& listener);  // the listener is called once for each animation
  float Progress() const { return GetComponent<AnimatedValue>()->Value; }
  CompletionLatch<&ICountUpListener::CountFinished, Ref<ICountUpListener>> completion;
  bool isPlaying = false;
};

/// Counts experience points up through the levels.
class LevelCountUp : public AnimatedResultView {
 public:
  Ref<SpriteByKeyImage> CurrentLevelIcon, NextLevelIcon;
  Ref<LevelProgressBar> Bar;
  FIELDS(AnimatedResultView, CurrentLevelIcon, NextLevelIcon, Bar)

  void Play(const Ref<ICountUpListener>& listener, std::int64_t start, std::int64_t end,
            std::vector<std::int32_t> thresholds);
  void UpdateIcons() { ShowIcons(AnimatedProgress()); }  // called by the animation at each new level
  void Update() override;

 private:
  LevelProgress AnimatedProgress() const;
  void ShowIcons(const LevelProgress& progress);

  std::int64_t startTotal = 0, endTotal = 0;
  int currentLevel = 0;
  std::vector<std::int32_t> thresholds;
};

/// Counts up an amount.
class AmountCountUp : public AnimatedResultView {
 public:
  Ref<DeltaCounterView> Counter;
  Ref<Text> PlusText;
  FIELDS(AnimatedResultView, Counter, PlusText)
  std::int64_t Amount = 0;

  void Play(const Ref<ICountUpListener>& listener, std::int64_t amount);
  void Update() override;
};

}  // namespace game
