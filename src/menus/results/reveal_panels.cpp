/*
 * Reveals the parts of a panel one after another on a timer. After `StartSequence`, `Update` adds
 * up the frame times and calls `RunNextStep` when an interval has passed; that passes the step
 * number to the panel's own `RunStep` until no steps are left. Stages fade in through an animator
 * flag, and `ResetStages` hides them again.
 */
#include "menus/results/reveal_panels.h"

#include "framework/engine/event_dispatch.h"
#include "menus/results/result_card.h"
#include "menus/results/result_pages.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/ui/canvas_group.h"
#include "ui/gauges/radial_progress_view.h"

namespace game {

Ref<Animator> StagedRevealPanel::MakeStage(GameObject& object, std::string_view flag) {
  Controller clips;
  clips.State("Hidden").Unless(flag).Write(&CanvasGroup::Alpha, 0, 0);
  clips.State("Shown", 0.3f).When(flag).Write(&CanvasGroup::Alpha, 0, 1);
  // Starts at 0, so the object is invisible even before the animator first runs.
  object.AddComponent<CanvasGroup>()->Alpha = 0;
  auto stage = object.AddComponent<Animator>();
  stage->Controller = clips;
  return stage;
}

void StagedRevealPanel::StartSequence() {
  Interval = FirstInterval;
  Running = true;
  stepsLeft = StepCount();
}

void StagedRevealPanel::ResetStages() {
  for (const auto& stage : Stages) Conceal(stage, ShownFlag);
}

void StagedRevealPanel::RunNextStep() {
  if (stepsLeft == 0) return;
  // Steps count up from 0: with four steps, `stepsLeft` 4 gives step 0 and becomes 3. `Running` is
  // set before `RunStep`, so that a step can still stop the timer.
  const int step = StepCount() - stepsLeft--;
  Running = stepsLeft > 0;
  RunStep(step);
}

void StagedRevealPanel::Update() {
  if (!Running) return;
  Elapsed += Time::DeltaTime();
  if (!(Elapsed > Interval)) return;
  Elapsed = 0;
  RunNextStep();
}

void StagedRevealPanel::ShowStage(int index) const { At(Stages, index)->SetBool(ShownFlag, true); }

void StagedRevealPanel::Conceal(const Ref<Animator>& stage, std::string_view flag) {
  if (!stage) return;  // null while the menu is being destroyed
  stage->SetBool(flag, false);
  // Hides the stage at once, without waiting for the animator.
  if (auto group = stage->GetComponentInChildren<CanvasGroup>(true)) group->Alpha = 0;
}

void FourStageRevealPanel::StartSequence() {
  StagedRevealPanel::StartSequence();
  for (const auto& dial : Dials) dial->ClearFlag();
}

void FourStageRevealPanel::ResetStages() {
  Running = false;
  StagedRevealPanel::ResetStages();
}

void FourStageRevealPanel::RunStep(int step) {
  switch (step) {
    case 0:
      return ShowStage(0);
    case 1:
      Running = false;
      ShowStage(1);
      Interval = LaterInterval;
      // If a hold is requested, the timer stays off. A call to `RunNextStep` then continues the
      // sequence and turns `Running` on again while steps remain.
      if (!EventDispatch::ScheduleNew<RevealHoldQuery>().Hold) Running = true;
      return StartDials(0);
    case 2:
      EventDispatch::ScheduleNew<EarningsRevealedEvent>();
      ShowStage(2);
      return StartDials(2);
    default:
      ShowStage(3);
      return ShowParentWidget();
  }
}

void FourStageRevealPanel::StartDials(int first) const {
  for (int dial : {first, first + 1}) At(Dials, dial)->ScheduleUpdate(DialDelay);
}

void FourStageRevealPanel::ShowParentWidget() const {
  const auto widget = GetComponentInParent<StateCardWidget>();
  widget->RefreshParts();
  widget->ShowVisible();
}

void SixStepRevealPanel::ResetStages() {
  Conceal(Header, HeaderFlag);
  StagedRevealPanel::ResetStages();
}

// Steps 0 to 2 show the stage with the same number. Step 3 shows the header instead, so step 4
// shows stage 3.
void SixStepRevealPanel::RunStep(int step) {
  switch (step) {
    case 3:
      EventDispatch::ScheduleNew<CardRevealedEvent>();
      return Header->SetBool(HeaderFlag, true);
    case 4:
      return ShowStage(3);
    case 5:
      return GetComponentInChildren<ItemTileGrid>()->PlayReveal();
    default:
      return ShowStage(step);
  }
}

}  // namespace game
