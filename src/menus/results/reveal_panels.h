#pragma once

#include "framework/event.h"
#include "ui/animation/clips.h"

namespace platform {
class Animator;
}  // namespace platform

namespace game {

class RadialProgressView;

/// Sent after the second stage. A handler can show something else first: it sets `Hold`, and calls `RunNextStep`
/// afterwards.
struct RevealHoldQuery : EcsEvent {
  bool Show = true, Hold = false;
  FIELDS(EcsEvent, Show, Hold)
};

// To no particular entity.
struct EarningsRevealedEvent : EcsEvent {};  // two of the four stages of the earnings are visible
struct CardRevealedEvent : EcsEvent {};      // three stages of the best player's card are visible

/// Shows its stages one after the other whenever the object becomes active.
class StagedRevealPanel : public Behaviour {
 public:
  static constexpr float FirstInterval = 0.2f;  // seconds

  std::vector<Ref<Animator>> Stages;  // four stages
  FIELDS(Behaviour, Stages)
  float Interval = FirstInterval, Elapsed = 0;
  bool Running = false;

  /// Makes the object fade in when `flag` is set.
  static Ref<Animator> MakeStage(GameObject& object, std::string_view flag = ShownFlag);

  virtual void StartSequence();
  virtual void ResetStages();
  void RunNextStep();

  void OnEnable() override { StartSequence(); }
  void OnDisable() override { ResetStages(); }
  void Update() override;

 protected:
  virtual int StepCount() const = 0;
  virtual void RunStep(int step) = 0;
  void ShowStage(int index) const;
  static void Conceal(const Ref<Animator>& stage, std::string_view flag);

 private:
  int stepsLeft = 0;
};

/// Reveals the earnings of a battle.
class FourStageRevealPanel : public StagedRevealPanel {
 public:
  static constexpr float LaterInterval = 0.5f, DialDelay = 1;

  std::vector<Ref<RadialProgressView>> Dials;  // two for the second stage, two for the third
  FIELDS(StagedRevealPanel, Dials)

  void StartSequence() override;
  void ResetStages() override;
  void ShowParentWidget() const;

 private:
  int StepCount() const override { return 4; }
  void RunStep(int step) override;
  void StartDials(int first) const;
};

/// Reveals the result card of a player.
class SixStepRevealPanel : public StagedRevealPanel {
 public:
  static constexpr std::string_view HeaderFlag = "HeaderShown";

  Ref<Animator> Header;
  FIELDS(StagedRevealPanel, Header)

  void ResetStages() override;

 private:
  int StepCount() const override { return 6; }
  void RunStep(int step) override;
};

}  // namespace game
