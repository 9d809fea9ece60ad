/*
 * Drives two countdown panels, one for the battle's time limit and one for announced events, and
 * the timed animation of slots. A panel is shown by switching its state machine: the arrival of
 * the active state sets the animator's flag and schedules a refresh that writes the caption. The
 * systems for the two kinds feed the label and decide when to switch. BuildCountdowns creates both
 * panels, and the component given as Kind determines which system finds them.
 */
#include "battle/hud/timers/countdowns.h"

#include "battle/hud/hud_areas.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/slots/slot_indicator.h"
#include "battle/world/battle_progress.h"
#include "framework/engine/event_scheduler.h"
#include "framework/system.h"
#include "platform/animation/controller.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {

REGISTER(CountdownIdleState);
REGISTER(CountdownActiveState);
REGISTER(TimerStart);
REGISTER(TimerRunning);
REGISTER(TimeLimit);
REGISTER(TimerDisplayMarker);
REGISTER(CountdownAnnouncedEvent);
REGISTER(CountdownCancelledEvent);
REGISTER(SlotEffectComponent);

namespace {

using Idle = NodeWith<CountdownIdleState>;
using Active = NodeWith<CountdownActiveState>;

struct PanelNode : Node {
  Has<CountdownPanel> Panel;
  Has<CountdownStateComponent> States;

  // The handlers that show or hide a panel react to the state component, so visibility should be
  // changed through here and not on the animator.
  void SetActive(bool isActive) const { States->Machine.ChangeState(isActive ? ClassOf<Active>() : ClassOf<Idle>()); }
};
struct ActivePanelNode : PanelNode {
  Has<CountdownActiveState> IsActive;
};

class CountdownStateSetupSystem : public EntityLookup {
 public:
  CountdownStateSetupSystem() {
    On<&CountdownStateSetupSystem::SetUpStates>();
    On<&CountdownStateSetupSystem::ShowHolder>();
    On<&CountdownStateSetupSystem::HideHolder>();
  }

  // Both states are added while the component is being made, before the machine is asked to enter
  // one. Starting in Idle keeps the panel hidden until a system activates it.
  void SetUpStates(ComponentAddedEvent&, NodeWith<CountdownPanel>& panel) {
    auto& states = panel.Entity->AddComponentOf<CountdownStateComponent>([](CountdownStateComponent& made) {
      made.Machine.AddState<Idle>();
      made.Machine.AddState<Active>();
    });
    states.Machine.ChangeState<Idle>();
  }
  void ShowHolder(ComponentAddedEvent&, ActivePanelNode& panel) { panel.Panel->Holder->SetBool(ShownFlag, true); }
  void HideHolder(ComponentRemovedEvent&, ActivePanelNode& panel) {
    // Tested because the state can also be removed along with the panel itself, when the animator
    // may no longer be there.
    if (panel.Panel->Holder) panel.Panel->Holder->SetBool(ShownFlag, false);
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, CountdownStateSetupSystem);

class CountdownStateSwitchSystem : public EntityLookup {
 public:
  CountdownStateSwitchSystem() {
    On<&CountdownStateSwitchSystem::EndAll>();
    On<&CountdownStateSwitchSystem::Refresh>();
  }

  // Any of the three events hides the panels of both kinds. The time limit's panel can return with
  // a later tick if its timer is still there and IsShown holds.
  void EndAll(AnyOf<When<ComponentAddedEvent, HudNodes::EndedBattle>,
                    When<ComponentRemovedEvent, NodeWith<BattleWaitingComponent>>,
                    When<ComponentRemovedEvent, NodeWith<TimeLimit>>>,
              All<NodeList<PanelNode>> panels) {
    for (PanelNode& panel : panels) panel.SetActive(false);
  }
  void Refresh(ComponentAddedEvent&, ActivePanelNode& panel) {
    ScheduleEventOfTypeOnNode<CountdownRefreshEvent>(panel);
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, CountdownStateSwitchSystem);

/// Shows the last seconds of the battle's time limit.
class BattleTimerSystem : public EntityLookup {
 public:
  using StartedNode = NodeWith<BattleStartedComponent>;
  struct TimerNode : Node {
    Has<TimerStart> Timer;
    Has<TimerRunning> Running;
    Has<TimeLimit> Limit;
    Lacks<OutcomeRecord> IsNotOver;

    float Remaining() const { return RemainingTime::Compute(Timer->Record, Running->Start, {Limit->Seconds}); }
    // The marker keeps a running timer visible at any time; otherwise the panel waits for the last
    // seconds. With a threshold of 60, exactly 60 seconds left is still hidden and 59.2 is shown.
    bool IsShown() const {
      const bool isAlwaysShown = Running->IsRunning && Entity->HasComponentOf<TimerDisplayMarker>();
      return isAlwaysShown || Remaining() < Limit->WarningThreshold;
    }
  };
  struct LimitPanelNode : PanelNode {
    Has<TimeLimitCountdown> Kind;
  };

  BattleTimerSystem() {
    On<&BattleTimerSystem::ShowText>();
    On<&BattleTimerSystem::StartTicking>();
    On<&BattleTimerSystem::StopTicking>();
    On<&BattleTimerSystem::TickLabel>();
    On<&BattleTimerSystem::TickState>();
  }

  // Takes any panel, so the captions of announced countdowns are written here as well. The text is
  // looked up again at each activation.
  void ShowText(CountdownRefreshEvent&, PanelNode& panel) {
    panel.Panel->Caption->SetContent(panel.Panel->Text.Text());
  }

  void StartTicking(ComponentAddedEvent&, StartedNode& battle) {
    auto ticks = NewEventOfType<TimerTickEvent>().AttachNode(battle).SchedulePeriodic(1);
    // The handle is kept on the battle's entity because StopTicking needs it to cancel the
    // periodic event.
    battle.Entity->AddComponentOf<TimerTickComponent>().Ticks = ticks;
  }
  void StopTicking(ComponentRemovedEvent&, StartedNode& battle, Self<NodeWith<TimerTickComponent>> timer) {
    // Cancel first: the handle is stored in the component that the next line removes.
    timer->Its->Ticks.Task().Cancel();
    battle.Entity->RemoveComponentOf<TimerTickComponent>();
  }

  /// Updates the label in every frame, because the ticks are not aligned with full seconds.
  void TickLabel(FrameEvent&, TimerNode& timer, All<LimitPanelNode> panel) {
    // Rounding up makes 59.2 read 60 and 0.3 read 1, so 0 appears only when the time is up.
    if (timer.IsShown()) panel->Panel->Label->SetSeconds(std::ceil(timer.Remaining()));
  }
  // Sets the label before the switch, so that the panel does not open with an old number.
  // Visibility is decided only here, once per tick, while TickLabel keeps the number exact in
  // between.
  void TickState(TimerTickEvent&, TimerNode& timer, All<LimitPanelNode> panel) {
    if (timer.IsShown()) panel->Panel->Label->SetSeconds(std::ceil(timer.Remaining()));
    panel->SetActive(timer.IsShown());
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, BattleTimerSystem);

/// Counts down to an event that the server has announced.
class EventCountdownSystem : public EntityLookup {
 public:
  struct AnnouncedNode : PanelNode {
    Has<AnnouncedCountdown> Kind;
  };
  // Restricts CountDown to an active panel; once Cancel or EndAll has made it idle, the label
  // stands still.
  struct CountingNode : AnnouncedNode {
    Has<CountdownActiveState> IsActive;
  };

  EventCountdownSystem() {
    On<&EventCountdownSystem::Start>();
    On<&EventCountdownSystem::Cancel>();
    On<&EventCountdownSystem::CountDown>();
  }

  void Start(CountdownAnnouncedEvent& event, HudNodes::Battle&, All<AnnouncedNode> panel) {
    panel->SetActive(true);
    // The extra second makes up for the label cutting off fractions. An announced 5 starts at 6.0,
    // and the following frames read 5.98 and so on, which shows 5 for a second, then 4, down to 1.
    panel->Panel->Label->SetSeconds(static_cast<float>(event.Seconds) + 1);
  }
  void Cancel(CountdownCancelledEvent&, HudNodes::Battle&, All<AnnouncedNode> panel) { panel->SetActive(false); }
  void CountDown(FrameEvent& frame, CountingNode& panel) {
    const Ref<CountdownLabel>& label = panel.Panel->Label;
    // The label's own Seconds is the counter, including the fraction. A step that would take it
    // below 1 is left out, so the label stays at 1 and never reaches 0 until the panel is hidden.
    if (label && label->Seconds - frame.DeltaTime >= 1) label->SetSeconds(label->Seconds - frame.DeltaTime);
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, EventCountdownSystem);

class TimedSlotSystem : public EntityLookup {
 public:
  struct SlotNode : Node {
    Has<SlotEffectComponent> Effect;
    Has<HudSlotIndicator> Indicator;
  };

  TimedSlotSystem() {
    On<&TimedSlotSystem::StartSlotAnimation>();
    On<&TimedSlotSystem::EndSlotAnimation>();
  }

  void StartSlotAnimation(ComponentAddedEvent&, SlotNode& slot) {
    // Passes the time that is left, not the full length, so an indicator that appears late still
    // ends on time: 8000 ms begun 3 seconds ago gives 5.
    slot.Indicator->StartTimedAnimation(slot.Effect->Duration / 1000 - (GameTime::Now() - slot.Effect->Start));
  }
  void EndSlotAnimation(ComponentRemovedEvent&, SlotNode& slot) { slot.Indicator->EndTimedAnimation(); }
};
INSTALL("HudInstaller.RegisterSystems", 500, TimedSlotSystem);

template <class Kind>
void AddCountdown(GameObject& screen, std::string_view name, const std::string& captionKey, const UiArea& area) {
  Ui::Child(screen, name, [&](GameObject& object) {
    Controller clips;
    // These two states answer to the flag that ShowHolder and HideHolder set; opening fades alpha
    // from 0 to 1 in 0.2 seconds.
    clips.State("Hidden").Unless(ShownFlag).Write(&CanvasGroup::Alpha, 0, 0);
    clips.State("Open", 0.2f).When(ShownFlag).Write(&CanvasGroup::Alpha, 0, 1);
    area.Place(object);
    object.AddComponent<Image>()->SetColor(UiSurface::Warning);
    object.AddComponent<MarkerBarrier>();
    // Invisible from the start, before the animator has written its first value.
    object.AddComponent<CanvasGroup>()->Alpha = 0;
    object.AddComponent<Kind>();
    auto panel = object.AddComponent<CountdownPanel>();
    panel->Holder = object.AddComponent<Animator>();
    panel->Holder->Controller = clips;
    panel->Text = {captionKey};
    panel->Caption = Ui::Note(object, "Caption");
    Ui::Inset(*panel->Caption->GetGameObject(), Gap::Small, 44);
    panel->Label = object.AddComponent<CountdownLabel>();
    // MinutesText is left unset, so the label shows plain seconds, such as 75 instead of 1 and 15.
    const Ref<Text> seconds = panel->Label->SecondsText = Ui::Label(object, "Seconds");
    seconds->SetFontStyle(FontStyle::Bold);
    seconds->SetAlignment(TextAnchor::MiddleRight);
    Ui::Inset(*seconds->GetGameObject(), 160, Gap::Small);
    for (const auto& text : {panel->Caption, seconds}) text->SetColor(UiSurface::TextOnMain);
    Ui::OwnEntity(object);
  });
}

void BuildCountdowns(GameObject& screen) {
  AddCountdown<TimeLimitCountdown>(screen, "EndCountdown", "hudCountdownEnd", HudAreas().Countdown);
  AddCountdown<AnnouncedCountdown>(screen, "StartCountdown", "hudCountdownStart",
                                   HudAreas().Banner.Middle(204).CutTop(24));
}
// Exists for its initialiser, which hands BuildCountdowns to the canvases during static
// initialisation.
const bool isPart = HudCanvases::OnScreen(&BuildCountdowns, 80);

}  // namespace
}  // namespace game
