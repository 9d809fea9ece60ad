/*
 * Drives tutorials, which are entities grouped with the entities of their steps. An activated
 * trigger leads to OnStepActivated and TryStartStep, which starts the step only if it is due and
 * no other tutorial runs. A completed step is marked as done, and the automatic triggers are then
 * tried for the next one. When a tutorial is marked as completed, its running mark is removed,
 * which in turn abandons the step objects. The second system asks the player before leaving, and
 * then marks all open steps as done.
 */
#include <algorithm>

#include "framework/system.h"
#include "menus/navigation/popup_backgrounds.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/selectable.h"
#include "services/application/input_names.h"
#include "tutorial/tutorial_queries.h"
#include "tutorial/tutorial_steps.h"
#include "ui/layout/visibility.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_events.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/dialog_popup.h"
#include "ui/popups/popup_events.h"
#include "ui/text_input/text_focus.h"
#include "ui/tutorial/tutorial_components.h"
#include "ui/tutorial/tutorial_overlay.h"
#include "ui/tutorial/tutorial_panels.h"
#include "ui/tutorial/tutorial_step_trigger.h"

namespace game {

namespace {

// To a step, in the scheduler's next tick.
struct DeferredStepEventA : EcsEvent {};  // completes the step
struct DeferredStepEventB : EcsEvent {};  // announces the item of the step

struct TutorialNode : Node {
  Has<TutorialComponent> Tutorial;
  Has<TutorialGroupComponent> Steps;
  std::int64_t Id() const { return Tutorial->TutorialId; }
  bool IsCompleted() const { return Entity->HasComponentOf<TutorialCompletedComponent>(); }
};
struct RunningNode : TutorialNode {
  Has<RunningTutorialComponent> Running;
};
struct TutorialStepNode : Node {
  Has<TutorialStepComponent> Step;
  Has<TutorialGroupComponent> Tutorial;
  std::int64_t Id() const { return Step->StepId; }
  bool IsDone() const { return Entity->HasComponentOf<StepDoneComponent>(); }
};
using UserNode = NodeWith<CurrentUserComponent>;

/// Returns the steps of a tutorial in the order of their creation.
std::vector<TutorialStepNode*> StepsOf(const TutorialNode& tutorial) {
  std::vector<TutorialStepNode*> steps;
  for (auto& step : IEngine::GroupNodesOfType<TutorialGroupComponent, TutorialStepNode>(*tutorial.Entity))
    steps.push_back(&step);
  // Sorted by entity id, not by StepId. FindDueStep takes the meaning of "previous step" from this
  // order.
  std::ranges::sort(steps, {}, [](auto* step) { return step->Entity->Id(); });
  return steps;
}

/// Decides which step can start, starts the step, and records completed steps.
class TutorialFlowSystem : public EntityLookup {
 public:
  using StepTriggerNode = NodeWith<TutorialStepTrigger>;
  using AnswerStepNode = NodeWith<AnswerStep>;
  using RunningNoticeNode = NodeWith<TutorialRunningNotice>;
  using InterruptingNode = AnyOf<NodeWith<PopupOpenMarker>, NodeWith<TutorialInterruption>>;
  using OwnTutorial = Joined<TutorialGroupComponent, TutorialNode>;

  TutorialFlowSystem() {
    On<&TutorialFlowSystem::CheckTrigger>();
    On<&TutorialFlowSystem::AutoActivate>();
    OnLate<&TutorialFlowSystem::AutoActivateAtSignIn>();  // late, after the tutorials were created
    On<&TutorialFlowSystem::OnStepActivated>();
    On<&TutorialFlowSystem::BlockBeforeBattle>();
    On<&TutorialFlowSystem::NotifyStepBegun>();
    On<&TutorialFlowSystem::OnStepCompleted>();
    On<&TutorialFlowSystem::StopRunning>();
    On<&TutorialFlowSystem::ForwardAnswerStep>();
    On<&TutorialFlowSystem::OnAnswer>();
    On<&TutorialFlowSystem::PauseOverlay>();
    On<&TutorialFlowSystem::ResumeOverlay>();
    On<&TutorialFlowSystem::AnswerRunning>();
    On<&TutorialFlowSystem::NotifyRunning>();
    On<&TutorialFlowSystem::NotifyAllRunning>();
    On<&TutorialFlowSystem::MakeWay>();
    OnLate<&TutorialFlowSystem::ForwardToCurrent>();  // late, after the dialog was shown
    On<&TutorialFlowSystem::MarkSkipped>();
    On<&TutorialFlowSystem::CompleteLater>();
    On<&TutorialFlowSystem::AnnounceLater>();
    On<&TutorialFlowSystem::CompleteDeferred>();
    On<&TutorialFlowSystem::AnnounceItem>();
  }

  void CheckTrigger(ComponentAddedEvent&, StepTriggerNode& node) {
    // Before any tutorial exists, each trigger would look unknown and be retired. It is left alone
    // instead, and AutoActivateAtSignIn gets to the automatic ones later.
    if (Select<TutorialNode>().empty()) return;
    TutorialStepTrigger& trigger = *node.Its;
    TutorialNode* tutorial = FindTutorial(trigger.Tutorial);
    // Only the existence of the step is tested. The trigger of a finished step in an unfinished
    // tutorial stays, and FindDueStep turns it down.
    auto isItsStep = [&](auto* step) { return step->Id() == trigger.StepId; };
    if (tutorial && !tutorial->IsCompleted() && std::ranges::any_of(StepsOf(*tutorial), isItsStep)) {
      if (trigger.IsAutomatic()) trigger.InvokeAfter(0, &TutorialStepTrigger::Activate);
      return;
    }
    trigger.InvokeAfter(0, &TutorialStepTrigger::Retire);
    Logger->Info(FormatText("Trigger of tutorial step {0} disabled: the step is done or unknown", trigger.StepId));
  }
  void AutoActivate(ScreenEvent&, Node&) { ActivateAutomatic(); }
  void AutoActivateAtSignIn(LobbyReadyEvent&, Node&) { ActivateAutomatic(); }

  void OnStepActivated(StepActivatedEvent&, StepTriggerNode& node, All<UserNode> user) {
    // The query is read right after it is sent, so handlers such as BlockBeforeBattle have to
    // answer during the call.
    StepStartBlockedQueryEvent query;
    ScheduleEventOnNode(query, node);
    if (query.Blocked || user->Entity->HasComponentOf<TutorialsDisabledComponent>()) return;
    if (!Select<NodeWith<TutorialBlocker>>().empty()) return;
    Ref<TutorialStepTrigger> trigger(*node.Its);
    Logger->Info(FormatText("Tutorial step {0} was activated", trigger->StepId));
    // A trigger that cannot start yet is not retired, so that it can be tried again, for example
    // after the previous step is completed.
    if (!TryStartStep(*trigger)) return;
    trigger->Retire();
    NotifyNotices();
    if (auto switcher = Object::FindObjectOfType<ChildSwitcher>()) switcher->HideAllExcept(trigger->KeptChild);
  }
  void BlockBeforeBattle(StepStartBlockedQueryEvent& query, Node&, All<NodeWith<ScreenStateManager>> menu) {
    // Combined with "or", so that a block set by another handler is kept.
    query.Blocked |= menu->Its->State() == ScreenState::EnteringBattle;
  }
  // The last argument is false when a step begins and true when it is completed; OnStepCompleted
  // sends the second half of the pair.
  void NotifyStepBegun(StepStartingEvent&, TutorialStepNode& step, OwnTutorial tutorial, All<UserNode> user) {
    ScheduleEvent(TutorialStepStateEvent(tutorial->Id(), step.Id(), false), *user->Entity);
  }

  void OnStepCompleted(StepCompletedEvent&, TutorialStepNode& step, OwnTutorial tutorial, All<UserNode> user) {
    // Marked before the test below, which has to count this step too: in a tutorial of three
    // steps, the third one completes the tutorial here.
    step.Entity->AddComponentIfAbsent<StepDoneComponent>();
    ScheduleEvent(TutorialStepStateEvent(tutorial->Id(), step.Id(), true), *user->Entity);
    if (tutorial->IsCompleted() || std::ranges::all_of(StepsOf(*tutorial), &TutorialStepNode::IsDone)) {
      // The new component calls StopRunning. Until the running mark is gone, MayRun refuses every
      // other tutorial.
      tutorial->Entity->AddComponentIfAbsent<TutorialCompletedComponent>();
      Logger->Info(FormatText("Tutorial {0} is completed", tutorial->Id()));
      SendId(tutorial->Id(), *user);
    }
    // Tries the triggers in turn until one starts its step. An attempt can destroy later entries,
    // hence the test of each reference.
    for (auto& trigger : AutomaticTriggers()) {
      if (trigger && TryStartStep(*trigger)) return;
    }
  }
  void StopRunning(ComponentAddedEvent&, NodeWith<TutorialCompletedComponent>& tutorial) {
    tutorial.Entity->RemoveComponentIfPresent<RunningTutorialComponent>();
  }

  void ForwardAnswerStep(ComponentAddedEvent&, AnswerStepNode& asking, All<UserNode> user) {
    if (asking.Its->Data) SendId(asking.Its->StepKey(), *user);
  }
  void OnAnswer(TutorialAnswerEvent& answer, UserNode& user, All<NodeList<AnswerStepNode>> asking) {
    // The matching steps are collected before any answer is applied, because an answer can end a
    // step and change the nodes that are being walked.
    std::vector<Ref<AnswerStep>> steps;
    for (AnswerStepNode& node : asking) {
      if (node.Its->Data && node.Its->StepKey() == answer.StepId) steps.emplace_back(*node.Its);
    }
    for (auto& step : steps) ApplyAnswer(*step, answer, user);
  }

  void PauseOverlay(ComponentAddedEvent&, InterruptingNode) {
    const auto overlay = TutorialOverlay::Instance();
    // `BackAllowed` is false from the start of a step, before the overlay is visible.
    if (overlay && (overlay->IsShown || !overlay->BackAllowed)) overlay->Pause();
  }
  // The closing entity can still be in the lists during this event, so it is left out of the
  // count. With two windows open, closing one leaves the overlay paused and closing the other
  // resumes it.
  void ResumeOverlay(ComponentRemovedEvent&, InterruptingNode closed, All<NodeList<NodeWith<PopupOpenMarker>>> open,
                     All<NodeList<NodeWith<TutorialInterruption>>> others) {
    const auto isOther = [&](auto& popup) { return popup.Entity != closed.Entity; };
    if (std::ranges::any_of(open, isOther) || std::ranges::any_of(others, isOther)) return;
    if (auto overlay = TutorialOverlay::Instance()) overlay->Resume();
  }

  // The unnamed last parameter is the condition: the handler needs a running tutorial, and without
  // one the query keeps its default. The two handlers below use it in the same way.
  void AnswerRunning(TutorialRunningQueryEvent& query, Node&, All<RunningNode>) { query.Running = true; }
  void NotifyRunning(ComponentAddedEvent&, RunningNoticeNode& notice, All<RunningNode>) {
    ScheduleEventOfTypeOnNode<TutorialRunningEvent>(notice);
  }
  void NotifyAllRunning(StepConfirmedEvent&, Node&, All<RunningNode>) { NotifyNotices(); }
  void MakeWay(TutorialRunningEvent&, RunningNoticeNode& notice) { notice.Its->OnRunning.Invoke(); }
  void ForwardToCurrent(TutorialCloseRequestEvent&, Node&, All<RunningNode> tutorial) {
    ScheduleEventOfTypeOnNode<CurrentTutorialEvent>(*tutorial);
  }
  void MarkSkipped(StepSkippedEvent&, TutorialStepNode& step) {
    step.Entity->AddComponentIfAbsent<StepSkippedComponent>();
  }

  // A message can be both confirmed and closed, so several of these events may reach one step.
  // Each one is put off to the next tick, where CompleteDeferred lets only the first complete the
  // step.
  void CompleteLater(AnyOf<MessageClosedEvent, MessageConfirmedEvent, StepConditionMetEvent>, TutorialStepNode& step) {
    NewEventOfType<DeferredStepEventA>().AttachNode(step).ScheduleDelayed(0);
  }
  void AnnounceLater(StepNoticeEvent&, TutorialStepNode& step) {
    NewEventOfType<DeferredStepEventB>().AttachNode(step).ScheduleDelayed(0);
  }
  void CompleteDeferred(DeferredStepEventA&, TutorialStepNode& step) {
    // The first completion adds StepDoneComponent at once, so a second deferred event for the same
    // step ends here.
    if (!step.IsDone()) ScheduleEventOfTypeOnNode<StepCompletedEvent>(step);
  }
  // The node type demands an item, so a step without one announces nothing.
  void AnnounceItem(DeferredStepEventB&, NodeWith<StepItemComponent>& step) {
    TutorialKeyEvent announcement;
    announcement.Key = step.Its->ItemId;
    ScheduleEventOnNode(announcement, step);
  }

 private:
  /// Returns references, because starting one trigger can destroy others.
  static std::vector<Ref<TutorialStepTrigger>> AutomaticTriggers() {
    std::vector<Ref<TutorialStepTrigger>> triggers;
    for (StepTriggerNode& node : NodesOfType<StepTriggerNode>()) {
      // A trigger that has already started its step is left out, or it would be tried again after
      // each completed step.
      if (node.Its->IsAutomatic() && !node.Its->Started) triggers.emplace_back(*node.Its);
    }
    return triggers;
  }
  /// Waits for the next frame, because a ScreenEvent is sent before its screen replaces the previous one.
  static void ActivateAutomatic() {
    for (auto& trigger : AutomaticTriggers()) trigger->InvokeAfter(0, &TutorialStepTrigger::Activate);
  }

  static TutorialNode* FindTutorial(std::int64_t id) {
    for (TutorialNode& tutorial : NodesOfType<TutorialNode>()) {
      if (tutorial.Id() == id) return &tutorial;
    }
    return nullptr;
  }

  // A prerequisite that is not among the known tutorials counts as met. If 10 and 30 are needed
  // and only 10 exists, a completed 10 is enough.
  static bool PrerequisitesMet(const TutorialNode& tutorial) {
    auto* needed = tutorial.Entity->TryGetComponentOf<TutorialPrerequisitesComponent>();
    return !needed || std::ranges::all_of(needed->Prerequisites, [](std::int64_t id) {
      TutorialNode* earlier = FindTutorial(id);
      return !earlier || earlier->IsCompleted();
    });
  }

  /// Returns the step with this id if it is the next one: the previous step is done, but this step is not.
  static TutorialStepNode* FindDueStep(const TutorialNode& tutorial, std::int64_t id) {
    // True at first, so that the first step needs no predecessor. With steps A (done), B and C,
    // asking for B returns B, while asking for C returns null because B is still open. Only the
    // direct predecessor is looked at.
    bool isPreviousDone = true;
    for (TutorialStepNode* step : StepsOf(tutorial)) {
      if (isPreviousDone && !step->IsDone() && step->Id() == id) return step;
      isPreviousDone = step->IsDone();
    }
    return nullptr;
  }

  // Keeps the rule that one tutorial runs at a time. The running tutorial itself passes, because
  // each of its later steps comes through here too.
  bool MayRun(const TutorialNode& tutorial) {
    if (!PrerequisitesMet(tutorial)) return false;
    if (tutorial.IsCompleted()) {
      Logger->Info(FormatText("Tutorial {0} does not start: it is already completed", tutorial.Id()));
      return false;
    }
    // Looking at the first node is enough, since TryStartStep adds the running mark only after
    // this test.
    RunningNode* running = NodesOfType<RunningNode>().First();
    if (running && running->Entity != tutorial.Entity)
      Logger->Info(
          FormatText("Tutorial {0} does not start: tutorial {1} is still running", tutorial.Id(), running->Id()));
    return !running || running->Entity == tutorial.Entity;
  }

  // Returns false without changing anything if the trigger is not ready, the tutorial is unknown
  // or may not run, or the step is not due. OnStepCompleted relies on this to try one trigger
  // after another.
  bool TryStartStep(TutorialStepTrigger& trigger) {
    Logger->Info(FormatText("Trying to start tutorial step {0}", trigger.StepId));
    TutorialNode* tutorial = trigger.CanActivate() ? FindTutorial(trigger.Tutorial) : nullptr;
    TutorialStepNode* step = tutorial && MayRun(*tutorial) ? FindDueStep(*tutorial, trigger.StepId) : nullptr;
    if (!step) return false;
    // Only the first step to start finds the mark missing; later steps continue the same run.
    if (!tutorial->Entity->HasComponentOf<RunningTutorialComponent>()) {
      tutorial->Entity->AddComponentOf<RunningTutorialComponent>();
      Logger->Info(FormatText("Tutorial {0} has started", tutorial->Id()));
    }
    Logger->Info(FormatText("{0} starts tutorial step {1}", trigger.Name(), trigger.StepId));
    // Sent before StartStep, because some steps complete as soon as they begin, and the user's
    // entity must hear of the beginning first.
    ScheduleEventOfTypeOnNode<StepStartingEvent>(*step);
    // Filled in by a handler while it is sent. Without an answer, page and count are both passed
    // on as 0.
    StepPageQueryEvent page;
    ScheduleEventOnNode(page, *step);
    trigger.StartStep(*step->Entity, page.PageIndex, page.PageCount);
    return true;
  }

  // A rejected answer goes to the step alone. An accepted one first reports the tutorial's id to
  // the user's entity, while the step still has its data.
  void ApplyAnswer(AnswerStep& step, const TutorialAnswerEvent& answer, UserNode& user) {
    if (!answer.Accepted) return step.OnAnswerRejected();
    if (auto* tutorial = GroupNodesOfType<TutorialGroupComponent, TutorialNode>(*step.Data->Entity).First())
      SendId(tutorial->Id(), user);
    step.OnAnswerAccepted();
  }

  void NotifyNotices() {
    // Shared pointers keep the entities valid during the loop, as the handler of one notice may
    // delete another. A deleted one is skipped by the test for IsAlive.
    std::vector<std::shared_ptr<IEntity>> notices;
    for (Node& notice : NodesOfType<RunningNoticeNode>()) notices.push_back(notice.Entity->Share());
    for (auto& notice : notices) {
      if (notice->IsAlive()) ScheduleEventOfType<TutorialRunningEvent>(*notice);
    }
  }

  void SendId(std::int64_t id, UserNode& user) {
    TutorialIdEvent event;
    event.Id = id;
    ScheduleEventOnNode(event, user);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, TutorialFlowSystem);

/// Lets the player leave a tutorial.
class TutorialStepSystem : public EntityLookup {
 public:
  TutorialStepSystem() {
    On<&TutorialStepSystem::RequestClose>();
    On<&TutorialStepSystem::OnCancelInput>();
    On<&TutorialStepSystem::ShowOverlayPopup>();
    On<&TutorialStepSystem::ArmOverlayPopup>();
    On<&TutorialStepSystem::FinishTutorial>();
    On<&TutorialStepSystem::ReleaseSteps>();
  }

  void RequestClose(TutorialStepRequestCloseEvent&, Node& button) {
    ScheduleEventOfTypeOnNode<TutorialCloseRequestEvent>(button);
  }
  // Runs in each frame while a tutorial is running. The key counts only if no text is being edited
  // and the overlay holds the menu; otherwise it is left to others.
  void OnCancelInput(FrameEvent&, RunningNode& tutorial) {
    const auto overlay = TutorialOverlay::Instance();
    if (!InputNames::Button2Down() || TextFocus::IsEditingText() || !overlay || !overlay->HoldsMenu()) return;
    if (Popup()->IsOpen) return Popup()->OnFirstButton();  // closes the question, and the tutorial continues
    // A step that can be skipped does not open the question about leaving.
    if (overlay->StepPanel->CanSkip()) return;
    const bool isDeclined = ScreenStateManager::Instance()->IsLocked() && !BackOverride::IsTaken();
    if (isDeclined) return;  // the key declines a waiting invitation instead
    ScheduleEventOfTypeOnNode<TutorialCloseRequestEvent>(tutorial);
  }

  // First half of the question: this shows the dialog, then the late ForwardToCurrent sends
  // CurrentTutorialEvent, and ArmOverlayPopup makes the dialog's controls usable. That order
  // matters, because the controls are looked up in the dialog after it was shown.
  void ShowOverlayPopup(TutorialCloseRequestEvent&, Node&, PopupBackgrounds screens) {
    Popup()->Show(AnimatorsOf(screens));
  }
  void ArmOverlayPopup(CurrentTutorialEvent&, RunningNode&) {
    Ref<TutorialOverlay> overlay = TutorialOverlay::Instance();
    overlay->ExemptButton->SetActive(true);
    for (auto& control : Popup()->GetComponentsInChildren<Selectable>()) {
      overlay->AllowButton(control);
      control->SetInteractable(true);
    }
  }

  void FinishTutorial(DialogSecondButtonEvent&, NodeWith<LeaveTutorialDialog>&, All<UserNode> user) {
    RunningNode* running = NodesOfType<RunningNode>().First();
    if (!running) return;
    // Fetched as a plain tutorial node before the next line, since completing the tutorial removes
    // its running mark and the node in `running` depends on that mark.
    TutorialNode& tutorial = NodeOfEntity<TutorialNode>(*running->Entity);
    tutorial.Entity->AddComponentIfAbsent<TutorialCompletedComponent>();
    for (TutorialStepNode* step : StepsOf(tutorial)) {
      if (step->IsDone()) continue;
      // Reports each open step as begun and then as completed, the same pair that a played step
      // sends. Three open steps give six events.
      for (bool isCompleted : {false, true})
        ScheduleEvent(TutorialStepStateEvent(tutorial.Id(), step->Id(), isCompleted), *user->Entity);
      // Finished steps were skipped above, so the component cannot be there yet.
      step->Entity->AddComponentOf<StepDoneComponent>();
    }
    TutorialOverlay::Instance()->Hide();
  }

  // Reached whenever the running mark is removed, both after the last step and after the player
  // has left, so a step that is still waiting does not outlive its tutorial.
  void ReleaseSteps(ComponentRemovedEvent&, RunningNode&) {
    for (auto& step : Object::FindObjectsOfType<TutorialStep>()) step->Abandon();
  }

 private:
  static Ref<DialogPopup> Popup() { return TutorialOverlay::Instance()->GetComponentInChildren<DialogPopup>(true); }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, TutorialStepSystem);

}  // namespace

}  // namespace game
