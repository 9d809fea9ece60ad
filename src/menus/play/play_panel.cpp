/*
 * Builds the objects of the play panel and keeps the panel's entity in step with the user's search
 * and party. Changes to components on the user, the party or the search schedule a delayed
 * refresh, which reads the present components again and switches the panel's state machine. The
 * new state's component then makes a second system set the clocks and raise the animator flag of
 * that state, and the clip for this flag shows one line of text. Clicks and the end of the
 * countdown come back as events on the panel's entity. A request component with an expiry event
 * covers the time between picking a mode and the arrival of a search.
 */
#include "menus/play/play_panel.h"

#include "framework/needs/config.h"
#include "framework/nodes/latest_node.h"
#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/play/message_flow.h"
#include "model/battle/battle_search.h"
#include "model/rooms/battle_room_settings.h"
#include "model/user/current_user.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/control_look.h"
#include "ui/buttons/button_look.h"
#include "ui/input/answer_wait.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/lists/entity_marks.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/clock_labels.h"

namespace game {

REGISTER(PanelIdleState);
REGISTER(PanelMessageState);
REGISTER(PanelLockedState);
REGISTER(PanelOpenState);
REGISTER(PanelWaitingState);
REGISTER(PanelFirstStepState);
REGISTER(PanelSecondStepState);
REGISTER(PanelTimerState);
REGISTER(PanelCooldownState);
REGISTER(PanelSpareState);
REGISTER(PanelBusyMarker);
REGISTER(PartyMarker);
REGISTER(PanelLeaderComponent);
REGISTER(PanelBlockMarker);

// The gate marker is on the panel while there is a party, so a user without a party gets false
// here even though the leader marker is missing as well.
bool PanelGateMarker::FollowsLeader(const IEntity& panel, const IEntity& user) {
  return panel.HasComponentOf<PanelGateMarker>() && !user.HasComponentOf<PartyLeaderMarker>();
}

void FlagCaptionView::Set(bool flag) { Label->SetContent((flag ? OnKey : OffKey).Text()); }

void TimedPanelView::SetAnimatorState(std::string_view name) {
  // The name is stored before the check below. If the animator is inactive now, OnEnable later
  // raises the flag through ReapplyState.
  AnimatorState = name;
  const Ref<Animator> animator = GetComponent<Animator>();
  if (!animator->IsActiveAndEnabled()) return;
  // All flags are cleared first, because each clip depends on its own flag and two raised flags
  // would leave two clips eligible.
  for (const auto& parameter : animator->Parameters()) animator->SetBool(parameter.Name, false);
  animator->SetBool(AnimatorState, true);
}

void TimedPanelView::ReapplyState() {
  // Passes a copy, because SetAnimatorState assigns to the very string that its argument would
  // otherwise view.
  if (!AnimatorState.empty()) SetAnimatorState(std::string(AnimatorState));
}

void TimedPanelView::BindCountdown() {
  GetComponent<GameClockCountdown>()->OnFinished.AddListener(this, &TimedPanelView::OnCountdownFinished);
}

// The stopwatch and the countdown replace each other: this method stops the countdown first, and
// StartCountdown stops the stopwatch first.
void TimedPanelView::StartStopwatch() {
  StopCountdown();
  GetComponent<ElapsedTimeLabel>()->Restart();
}

void TimedPanelView::KeepStopwatch() {
  const auto stopwatch = GetComponent<ElapsedTimeLabel>();
  if (!stopwatch->Running) stopwatch->Restart();
}

void TimedPanelView::StopStopwatch() { GetComponent<ElapsedTimeLabel>()->Stop(); }

void TimedPanelView::StartCountdown(GameTime target, bool alt) {
  StopStopwatch();
  GetComponent<GameClockCountdown>()->Start(target, alt);
}

void TimedPanelView::StopCountdown() { GetComponent<GameClockCountdown>()->Stop(); }

// Hands the end of the countdown over to the entity system, where EnterBattle decides whether it
// counts.
void TimedPanelView::OnCountdownFinished() { EntityEvents::SendToBoundEntity<PanelCountdownFinishedEvent>(*this); }

void TimedPanelView::SetProgress(std::string_view name, int value, int maximum) {
  NameText->SetContent(name);
  // With a value of 3 and a maximum of 8, the text is the caption followed by "3/8".
  CountText->SetContent(FormatText("{0} {1}/{2}", CaptionKey.Text(), value, maximum));
}

namespace {

// The class name of a state serves as its animator flag. PlayPanelClips and
// StatusAnimatorSystem::Show both take it from here, so the two sides cannot drift apart when a
// state is renamed.
template <class State>
std::string_view FlagOf() {
  return ClassOf<State>().Name;
}

/// Returns clips in which each state shows one line of the panel.
Controller PlayPanelClips() {
  Controller clips;
  // Has no condition and writes nothing, so this state leaves the lines as BuildLines set them.
  clips.State("Unset");
  auto show = [&](std::string_view flag, std::string_view line) {
    // The clip runs after `show` has returned, so `line` is captured by value. The view stays
    // valid because the callers pass string literals.
    clips.State(flag).When(flag).Write([line](GameObject& panel, float) {
      for (const auto& shown : panel.GetTransform()->Find("Lines")->Children()) {
        shown->GetGameObject()->SetActive(shown->Name() == line);
      }
    });
  };
  for (auto flag : {FlagOf<PanelIdleState>(), FlagOf<PanelMessageState>()}) show(flag, "Idle");
  show(FlagOf<PanelLockedState>(), "Locked");
  // These four states look alike on the panel. They differ in what StatusAnimatorSystem does with
  // the stopwatch: it keeps it, restarts it or stops it.
  for (auto flag : {FlagOf<PanelOpenState>(), FlagOf<PanelWaitingState>(), FlagOf<PanelFirstStepState>(),
                    FlagOf<PanelSecondStepState>()})
    show(flag, "Search");
  for (auto flag : {FlagOf<PanelTimerState>(), FlagOf<PanelCooldownState>()}) show(flag, "Countdown");
  show(FlagOf<PanelSpareState>(), "");
  return clips;
}

/// Says what a click on the idle panel does: open the screen of the modes, or leave it.
class IdleCaption : public Behaviour {
 public:
  // Polls the menu, but sets the text only when the answer changes. `wasOpen` begins as false,
  // which matches the caption "navChooseMode" that BuildLines gives the label. Without a menu the
  // screen counts as closed.
  void Update() override {
    const auto menu = ScreenStateManager::Instance();
    const bool isOpen = menu && menu->State() == ScreenState::BattleModes;
    if (std::exchange(wasOpen, isOpen) != isOpen)
      GetComponent<Text>()->SetContent(Localization::Get(isOpen ? "back" : "navChooseMode"));
  }

 private:
  bool wasOpen = false;
};

// The names of the lines must match those in PlayPanelClips, which compares them as text, and
// RefreshPanel finds "Lines" by name. A line renamed in one place would stay hidden.
void BuildLines(GameObject& panel, TimedPanelView& view) {
  const Ref<GameObject> lines = Ui::Child(panel, "Lines");
  // RefreshPanel dims all lines at once through the alpha of this group.
  lines->AddComponent<CanvasGroup>();
  Ui::Inset(*lines, Gap::Inside, Gap::Inside);
  const Ref<Text> idle = Ui::Label(*lines, "Idle", "navChooseMode");
  idle->SetAlignment(TextAnchor::MiddleCenter);
  idle->GetGameObject()->AddComponent<IdleCaption>();
  Ui::Label(*lines, "Locked", "navOffline")->SetAlignment(TextAnchor::MiddleCenter);
  Ui::Row(*lines, "Search", [&](GameObject& line) {
    view.NameText = Ui::Label(line, "Mode");
    view.CountText = Ui::Label(line, "Players");
    const Ref<Text> time = Ui::Label(line, "Time");
    time->SetAlignment(TextAnchor::MiddleRight);
    // The clock goes on the panel and not on the line, because TimedPanelView looks for it on its
    // own object. The countdown below is placed in the same way.
    panel.AddComponent<ElapsedTimeLabel>()->Label = time;
  });
  Ui::Row(*lines, "Countdown", [&](GameObject& line) {
    auto countdown = panel.AddComponent<GameClockCountdown>();
    countdown->CaptionText = Ui::Label(line, "Caption");
    countdown->TimerText = Ui::Label(line, "Time");
    countdown->TimerText->SetAlignment(TextAnchor::MiddleRight);
    countdown->CaptionKey = {"navBattleFound"};
    countdown->PrefixKey = {"navBeginsIn"};
    countdown->CompactCaptionKey = {"navSearchBlocked"};
  });
  for (const char* line : {"Locked", "Search", "Countdown"})  // hidden until the panel has a state
    lines->GetTransform()->Find(line)->GetGameObject()->SetActive(false);
}

void BuildButtons(GameObject& panel, TimedPanelView& view) {
  Ui::Row(panel, "Buttons", [&](GameObject& row) {
    constexpr float width = 440;
    // The offset takes away half the width, 220, so that the row ends a small gap before the
    // panel's left edge.
    Ui::Place(row, {0, 0.5f}, {-Gap::Small - width / 2, 0}, {width, 40});  // to the left of the panel
    const auto layout = row.GetComponent<HorizontalLayoutGroup>();
    layout->SetChildForceExpandWidth(false);
    layout->SetChildAlignment(TextAnchor::MiddleRight);
    const auto add = [](const Ref<Button>& button, std::string_view icon) {
      button->GetComponentInChildren<Text>(true)->SetFontSize(TextSize::Plain);
      return ButtonLook::WithIcon(button, icon)->GetGameObject();
    };
    // Sends the same event as a click on the panel itself. RefreshPanel disables the panel's own
    // button for a member who follows a leader, and offers this one in its place.
    view.ExtraObject = add(EntityEvents::AddButton<MessageTargetEvent>(row, "Party", "navSuggestMode"), "target");
    view.SecondaryObject = add(EntityEvents::AddButton<PanelCancelClickedEvent>(row, "Cancel", "navCancel"), "close");
    view.ActionObject = add(EntityEvents::AddButton<PanelReadyClickedEvent>(row, "Ready"), "check");
    // Takes the button out of the row's layout, which would otherwise override the position set
    // below.
    view.ActionObject->GetComponent<LayoutElement>()->SetIgnoreLayout(true);
    // Far from "Cancel", so that a double click on "Cancel" does not hit this button.
    Ui::Place(*view.ActionObject, {0, 0.5f}, {}, {0, 40})->SetPivot({0, 0.5f});
    // The layout no longer gives this button a width, and the one set above is 0. The fitter
    // derives it from the caption, which switches between two texts of different length.
    view.ActionObject->AddComponent<ContentSizeFitter>()->SetHorizontalFit(FitMode::PreferredSize);
  });
  // RefreshPanel passes whether the leader is blocked: true shows "navLeaderNotReady", false shows
  // "navReady".
  view.Caption = panel.AddComponent<FlagCaptionView>();
  view.Caption->Label = view.ActionObject->GetComponentInChildren<Text>(true);
  view.Caption->OnKey = {"navLeaderNotReady"};
  view.Caption->OffKey = {"navReady"};
  // Hidden until the first refresh decides which buttons apply.
  for (auto& button : {view.SecondaryObject, view.ActionObject, view.ExtraObject}) button->SetActive(false);
}

}  // namespace

// The holder's view must be set before the holder becomes part of an entity, because
// CreatePanelEntity reaches the panel's EntityBehaviour through it.
Ref<PanelHolderComponent> BuildPlayPanel(GameObject& parent) {
  auto holder = Ui::Add<PanelHolderComponent>(parent, "PlayPanelHolder");
  const Ref<GameObject> panel =
      EntityEvents::AddButton<MessageTargetEvent>(*holder->GetGameObject(), "PlayPanel")->GetGameObject();
  panel->AddComponent<EntityBehaviour>();
  panel->AddComponent<Animator>()->Controller = PlayPanelClips();
  holder->View = panel->AddComponent<TimedPanelView>();
  holder->View->CaptionKey = {"navPlayersFound"};
  BuildLines(*panel, *holder->View);
  BuildButtons(*panel, *holder->View);
  return holder;
}

namespace {

struct PanelNode : Node {
  Has<PanelStateComponent> State;
  Has<TimedPanelView> View;
};
using SearchNode = NodeWith<SearchComponent>;
struct SearchRequestExpiredEvent : EcsEvent {};
// Asks UnpickModes to check whether the marks on picked modes can go. It is also sent when a
// request is cancelled or expires, not just after a search.
struct SearchOverEvent : EcsEvent {};

/// Creates the play panel's entity, and updates the panel's state and number of players.
class MemberCountPanelSystem : public EntityLookup {
 public:
  static constexpr std::string_view NamesPath = "modes", NamesKey = "names";

  template <class T>
  using Every = All<NodeList<NodeWith<T>>>;  // the server may share a new entity before it removes the old one
  using HolderNode = NodeWith<PanelHolderComponent>;
  using UserNode = NodeWith<CurrentUserComponent>;
  // Lets ResetPanel react when the user loses just the OfflineComponent and otherwise stays the
  // same. This takes the panel out of the locked state.
  struct OfflineUserNode : UserNode {
    Has<OfflineComponent> Offline;
  };
  // The group holds the limit and the mode, while its members are separate entities. Both carry a
  // SearchGroupComponent, by which they are joined for counting.
  struct GroupNode : Node {
    Has<SearchGroupComponent> Group;
    Has<SearchSizeComponent> Size;
  };
  struct MemberNode : Node {
    Has<SearchGroupComponent> Group;
    Has<SearchMemberMarker> Member;
  };
  using Members = Joined<SearchGroupComponent, NodeList<MemberNode>>;
  template <class... T>
  using AnyWith = AnyOf<NodeWith<T>...>;
  using PartyOrSearchPart =
      AnyWith<PartyMarker, UnlockedMarkerComponent, PartyLeaderMarker, PanelBusyMarker, PanelLeaderComponent,
              PanelBlockMarker, SearchSizeComponent, ProgressItemsList, ProgressTimerComponent, ProgressStartedMarker,
              ProgressAltMarker, ProgressSecondMarker, ProgressReadyMarker, ProgressItemsDoneMarker, CooldownComponent>;

  MemberCountPanelSystem() {
    On<&MemberCountPanelSystem::CreatePanelEntity>();
    On<&MemberCountPanelSystem::DeletePanelEntity>();
    On<&MemberCountPanelSystem::Gate>();
    On<&MemberCountPanelSystem::OpenGate>();
    On<&MemberCountPanelSystem::RefreshForPart>();
    On<&MemberCountPanelSystem::RefreshPanel>();
    On<&MemberCountPanelSystem::RefreshPresenceViews>();
    On<&MemberCountPanelSystem::ResetPanel>();
    On<&MemberCountPanelSystem::ResetAfterSearch>();
    On<&MemberCountPanelSystem::UnpickModes>();
    On<&MemberCountPanelSystem::RequestRefresh>();
    On<&MemberCountPanelSystem::CountOnRefresh>();
    OnLate<&MemberCountPanelSystem::CountNewMember>();
    On<&MemberCountPanelSystem::CountWithoutMember>();
    On<&MemberCountPanelSystem::BeginRequest>();
    On<&MemberCountPanelSystem::EndRequest>();
    On<&MemberCountPanelSystem::ForgetRequest>();
    On<&MemberCountPanelSystem::ForgetCancelled>();
    On<&MemberCountPanelSystem::CancelSearch>();
    On<&MemberCountPanelSystem::SayReady>();
    On<&MemberCountPanelSystem::EnterBattle>();
  }

  void CreatePanelEntity(ComponentAddedEvent&, HolderNode& holder, All<Optional<PanelNode>> existing) {
    // One panel entity is enough, so a further holder gets none while the first exists.
    if (existing) return;
    IEntity& panel = CreateEntity("PlayPanel");
    holder.Its->View->GetComponent<EntityBehaviour>()->AttachEntity(panel);
    panel.AddComponentOf<MessageTargetComponent>();
    // UnpickMode finds the panel by this component and reads the picked mode from it.
    panel.AddComponentOf<EntryLinkComponent>();
    auto& state = panel.AddComponentOf<PanelStateComponent>();
    // The states must be in the machine before the first switch below.
    AddStates<PanelIdleState, PanelMessageState, PanelLockedState, PanelOpenState, PanelWaitingState,
              PanelFirstStepState, PanelSecondStepState, PanelTimerState, PanelCooldownState, PanelSpareState>(
        state.Machine);
    state.Switch<PanelIdleState>();
    ScheduleEventOfType<SearchOverEvent>(panel);  // a search may have ended while there was no panel
  }

  void DeletePanelEntity(ComponentRemovedEvent&, HolderNode&, All<NodeWith<PanelStateComponent>> panel) {
    DeleteEntity(*panel->Entity);
  }

  // Either the panel or the party can appear first, so both trigger this check. The marker may
  // already be there, for instance when a second party entity arrives before the first one leaves.
  void Gate(ComponentAddedEvent&, AnyOf<PanelNode, NodeWith<PartyMarker>>, All<PanelNode> panel,
            Every<PartyMarker> parties) {
    if (!parties.empty()) panel->Entity->AddComponentIfAbsent<PanelGateMarker>();
  }
  void OpenGate(ComponentRemovedEvent&, NodeWith<PartyMarker>& leaving, All<PanelNode> panel,
                Every<PartyMarker> parties) {
    // The list still contains the party that is leaving, so it is passed as the one to skip. If
    // another party remains, the gate stays closed.
    if (!LatestOf(parties, &leaving)) panel->Entity->RemoveComponentIfPresent<PanelGateMarker>();
  }
  void RefreshForPart(AnyOf<ComponentAddedEvent, ComponentRemovedEvent>, PartyOrSearchPart, All<PanelNode> panel) {
    ScheduleRefresh(*panel);
  }

  // Works out everything from the components present now and keeps no record of what changed, so
  // it can run any number of times. Being offline comes before a search, and a search comes before
  // the idle state.
  void RefreshPanel(PanelRefreshEvent&, PanelNode& panel, Every<SearchComponent> searches, Every<PanelBusyMarker> busy,
                    Every<PartyMarker> parties, All<UserNode> user) {
    const SearchNode* search = LatestOf(searches);
    const auto* party = LatestOf(parties);
    const bool isBlocked = IsLeaderBusy(*user->Entity);
    const Progress progress = search ? Progress(*search->Entity) : Progress();
    const bool gate = FollowsLeader(panel, *user);
    Logger->Format(LogLevel::Info,
                   "Play panel: search {0}, timer {1}, started {2}, open {3}, second step {4}, found {5}, cooldown {6}",
                   search != nullptr, progress.HasTimer, progress.Started, progress.Alt, progress.Second,
                   progress.Valued, progress.Cooling);
    TimedPanelView& view = *panel.View;
    // Without a search, `progress` is all false, which hides this button.
    view.ActionObject->SetActive(progress.Allowed && progress.HasTimer);
    const auto* request = panel.Entity->TryGetComponentOf<SearchRequestComponent>();
    // A running search can be cancelled until it has a timer. Before there is a search, the button
    // depends on the request: a pending one shows it, a cancelled or absent one hides it.
    view.SetSecondaryVisible(search ? !progress.HasTimer : request && !request->IsCancelled);
    view.SetCaption(isBlocked);
    view.SetExtraVisible(gate && !isBlocked && (!party || party->Entity->HasComponentOf<UnlockedMarkerComponent>()));
    const Ref<Button> interaction = view.GetComponent<Button>();
    // Off by default. The last branch below turns it on again, for a user who is online, has no
    // search, follows no leader and has no busy party.
    interaction->SetEnabled(false);
    // A member of a party can only suggest a mode, with the button next to the panel.
    const bool isOff = gate && !search;
    view.GetTransform()->Find("Lines")->GetComponent<CanvasGroup>()->Alpha = isOff ? ControlLook::Faint : 1;
    if (user->Entity->HasComponentOf<OfflineComponent>()) {
      panel.State->Switch<PanelLockedState>();
    } else if (search) {
      ShowProgress(panel, *search->Entity, progress);
    } else if (!gate) {
      // A follower without a search reaches none of the branches and keeps the present state.
      // ResetPanel and ResetAfterSearch make the panel idle in that case.
      panel.State->Switch<PanelIdleState>();
      interaction->SetEnabled(busy.empty());
    }
  }

  void RefreshPresenceViews(PanelRefreshEvent&, PanelNode&, Each<All<NodeWith<SearchPresenceView>>> view) {
    ScheduleEventOfTypeOnNode<ViewVisibilityEvent>(*view);
  }

  /// Makes the panel idle. A refresh would not do so while another player leads the party.
  void ResetPanel(ComponentRemovedEvent&, AnyOf<UserNode, OfflineUserNode>, All<PanelNode> panel) {
    panel->State->Switch<PanelIdleState>();
  }
  void ResetAfterSearch(ComponentRemovedEvent&, SearchNode& ended, All<PanelNode> panel,
                        Every<SearchComponent> searches) {
    // The ended search is still in the list and is skipped. If the server has already shared its
    // successor, the panel keeps its state.
    if (LatestOf(searches, &ended)) return;
    panel->State->Switch<PanelIdleState>();
    // Delayed, because the server may share the search for another mode in the same frame.
    NewEventOfType<SearchOverEvent>().AttachNode(*panel).ScheduleDelayed(0);
  }
  void UnpickModes(SearchOverEvent&, PanelNode& panel, Every<SearchComponent> searches, Every<PickedComponent> modes) {
    const auto* request = panel.Entity->TryGetComponentOf<SearchRequestComponent>();
    // Checked when the event arrives, not when it was sent: a new search or a pending request in
    // the meantime keeps the marks. A cancelled request does not.
    if (!searches.empty() || (request && !request->IsCancelled)) return;
    for (auto& mode : modes) mode.Entity->RemoveComponentOf<PickedComponent>();
  }

  // The added panel itself also asks for a refresh, so that it shows a search or party that was
  // there before it.
  void RequestRefresh(AnyOf<PanelUpdateEvent, ComponentAddedEvent>, PanelNode& panel) { ScheduleRefresh(panel); }

  void CountOnRefresh(PanelRefreshEvent&, PanelNode& panel, All<NodeList<GroupNode>> groups) {
    GroupNode* group = LatestOf(groups);
    // Without a group the texts stay as they are.
    if (group) FillPanel(panel, *group, GroupNodesOfType<SearchGroupComponent, MemberNode>(*group->Entity).size());
  }
  void CountNewMember(ComponentAddedEvent&, MemberNode&, Joined<SearchGroupComponent, GroupNode> group, Members members,
                      All<PanelNode> panel) {
    // The new member is already in the list, so the size is the count.
    FillPanel(*panel, *group, std::ssize(members));
  }
  void CountWithoutMember(ComponentRemovedEvent&, MemberNode&, Joined<SearchGroupComponent, GroupNode> group,
                          Members members, All<PanelNode> panel) {
    // The leaving member is still in the list: with 4 entries, the panel shows 3.
    FillPanel(*panel, *group, std::ssize(members) - 1);
  }

  /// Waits for the server to begin a search. A player who follows a leader has only suggested a mode.
  void BeginRequest(EntryActivatedEvent&, Node&, All<PanelNode> panel, All<NodeList<RunningSearchNode>> searches,
                    All<UserNode> user) {
    // A search that the user has cancelled does not count as running, so a new request can begin
    // before the server has removed the old search.
    if (!searches.empty()) return;
    if (FollowsLeader(*panel, *user)) {
      NewEventOfType<SearchOverEvent>().AttachNode(*panel).ScheduleDelayed(0);  // so that the mode can be picked again
      return;
    }
    // Also cancels the expiry event of an earlier request, which would otherwise end the new
    // request too soon.
    DropRequest(*panel);
    panel->Entity->AddComponentOf<SearchRequestComponent>();
    expiry = NewEventOfType<SearchRequestExpiredEvent>().AttachNode(*panel).ScheduleDelayed(AnswerWait::Ordinary);
    ScheduleRefresh(*panel);
  }
  void EndRequest(ComponentAddedEvent&, SearchNode& search, All<PanelNode> panel, All<UserNode> user) {
    const auto* request = panel->Entity->TryGetComponentOf<SearchRequestComponent>();
    // The user cannot cancel a search that the leader of the party has begun.
    const bool isCancelled = request && request->IsCancelled && !FollowsLeader(*panel, *user);
    DropRequest(*panel);
    if (isCancelled) ScheduleEventOfTypeOnNode<CancelSearchEvent>(search);
  }
  /// Gives up when the server has not begun the search in time. Keeps a cancelled request: if the search begins later,
  /// it must still be cancelled.
  void ForgetRequest(SearchRequestExpiredEvent&, PanelNode& panel) {
    const auto* request = panel.Entity->TryGetComponentOf<SearchRequestComponent>();
    if (request && request->IsCancelled) return;
    // The request must go before SearchOverEvent is handled, because UnpickModes keeps the marks
    // while an uncancelled request exists.
    DropRequest(panel);
    ScheduleRefresh(panel);
    ScheduleEventOfTypeOnNode<SearchOverEvent>(panel);
    MessageReturnEvent back;
    back.ResumeRequested = true;
    ScheduleEventOnNode(back, panel);
  }

  /// Forgets a cancelled request, because the next search is that of the party which the player joins.
  void ForgetCancelled(NoteAcceptEvent&, Node&, All<PanelNode> panel) {
    const auto* request = panel->Entity->TryGetComponentOf<SearchRequestComponent>();
    if (request && request->IsCancelled) DropRequest(*panel);
  }

  // Two cases: a request that the server has not answered is just flagged, and EndRequest cancels
  // its search on arrival. A search that already exists is cancelled directly.
  void CancelSearch(PanelCancelClickedEvent&, PanelNode& panel, Every<SearchComponent> searches, All<UserNode> user) {
    auto* request = panel.Entity->TryGetComponentOf<SearchRequestComponent>();
    if (searches.empty() && !request) return;
    if (request) {
      request->IsCancelled = true;
      ScheduleRefresh(panel);
      ScheduleEventOfTypeOnNode<SearchOverEvent>(panel);
      return ScheduleEventOfTypeOnNode<MessageReturnEvent>(panel);
    }
    const SearchNode& search = *LatestOf(searches);
    ScheduleEventOfTypeOnNode<CancelSearchEvent>(search);
    // The server can ignore a member of a party who does not lead it.
    if (!FollowsLeader(panel, *user)) search.Entity->AddComponentIfAbsent<SearchCancelledMarker>();
    ScheduleEventOfTypeOnNode<MessageReturnEvent>(panel);
  }
  void SayReady(PanelReadyClickedEvent&, PanelNode&, Every<SearchComponent> searches) {
    if (!searches.empty()) ScheduleEventOfTypeOnNode<SearchReadyEvent>(*LatestOf(searches));
  }

  /// Enters the battle when its countdown ends. Each change of the search starts the ended countdown again, so its end
  /// counts once. The end of a cooldown is ignored.
  void EnterBattle(PanelCountdownFinishedEvent&, NodeWith<PanelTimerState>&, All<NodeWith<ScreenStateManager>> menu,
                   Every<ProgressTimerComponent> timers) {
    const auto* timer = LatestOf(timers);
    // A repeated end carries the same EndTime as the battle already entered and is dropped. A
    // later battle with another EndTime passes.
    if (!timer || timer->Its->EndTime == enteredAt) return;
    enteredAt = timer->Its->EndTime;
    menu->Its->EnterState7();
  }

  static inline Injected<IConfigProvider> Config;

 private:
  /// The state of a search.
  struct Progress {
    // Default values stand for "no search". The constructor below takes a snapshot of the markers
    // on a search.
    bool HasTimer = false, Started = false, Alt = false, Second = false, Valued = false, Cooling = false,
         Allowed = false;

    Progress() = default;
    explicit Progress(const IEntity& search)
        : HasTimer(search.HasComponentOf<ProgressTimerComponent>()),
          Started(search.HasComponentOf<ProgressStartedMarker>()),
          Alt(search.HasComponentOf<ProgressAltMarker>()),
          Second(search.HasComponentOf<ProgressSecondMarker>()),
          Valued(search.HasComponentOf<ChosenValueComponent>()),
          Cooling(search.HasComponentOf<ChosenMarkerComponent>() || search.HasComponentOf<ProgressReadyMarker>()) {
      const auto* list = search.TryGetComponentOf<ProgressItemsList>();
      // With no list or an empty one, nothing has to be waited for. With two items, this is false
      // until the search gets the ProgressItemsDoneMarker.
      Allowed = !list || list->Items.empty() || search.HasComponentOf<ProgressItemsDoneMarker>();
    }
  };

  // Registers each state under NodeWith<State>, the same type by which PanelStateComponent::Switch
  // asks for it.
  template <class... States>
  static void AddStates(EntityStateMachine& machine) {
    (machine.AddState<NodeWith<States>>(), ...);
  }

  static bool FollowsLeader(const PanelNode& panel, const UserNode& user) {
    return PanelGateMarker::FollowsLeader(*panel.Entity, *user.Entity);
  }
  static bool IsLeaderBusy(const IEntity& user) {
    const auto* link = user.TryGetComponentOf<PanelLeaderComponent>();
    // A missing link, an empty leader and a leader without the marker all count as not busy.
    return link && link->Leader && link->Leader->HasComponentOf<PanelBlockMarker>();
  }

  /// Switches to each state that applies, so that the last one remains.
  static void ShowProgress(PanelNode& panel, const IEntity& search, const Progress& progress) {
    PanelStateComponent& state = *panel.State;
    progress.Alt ? state.Switch<PanelOpenState>() : state.Switch<PanelWaitingState>();
    if (progress.HasTimer && progress.Started) {
      state.Switch<PanelFirstStepState>();
    } else if (progress.HasTimer && progress.Second) {
      state.Switch<PanelSecondStepState>();
    }
    if (progress.Valued && progress.HasTimer) {
      state.Switch<PanelTimerState>();
      // Started after the switches above, because entering PanelWaitingState stops the countdown.
      // HasTimer ensures that the component read here exists.
      panel.View->StartCountdown(PartOf<ProgressTimerComponent>(search).EndTime, false);
    }
    if (progress.Cooling) {
      state.Switch<PanelCooldownState>();
      const auto* cooldown = search.TryGetComponentOf<CooldownComponent>();
      const bool hasEnd = cooldown && search.HasComponentOf<ProgressReadyMarker>();
      // The time is read once, so that the fallback equals `now` exactly and the comparison below
      // gives false. With an end 30 seconds ahead, the comparison gives true.
      const GameTime now = GameTime::Now(), end = hasEnd ? cooldown->EndTime : now;
      panel.View->StartCountdown(end, end > now);
    }
  }

  // Can be called without a request: EndRequest does so when a search arrives that this user did
  // not ask for.
  void DropRequest(const Node& panel) {
    panel.Entity->RemoveComponentIfPresent<SearchRequestComponent>();
    if (const ScheduledEvent dropped = std::exchange(expiry, {})) dropped.Task().Cancel();
  }

  // Delayed, because a removed component is still present while its removal is being handled. The
  // refresh must see the entity without it.
  void ScheduleRefresh(const Node& panel) { NewEventOfType<PanelRefreshEvent>().AttachNode(panel).ScheduleDelayed(0); }

  static void FillPanel(PanelNode& panel, GroupNode& group, std::ptrdiff_t count) {
    const auto names = Config->GetConfig(NamesPath)->Get(NamesKey);
    const std::string number = ToText(group.Size->ModeNumber);
    // The names are keyed by the mode number as text, so mode 7 is looked up as "7". An unknown
    // number leaves the name blank, while the count is still shown.
    panel.View->SetProgress(names->HasKey(number) ? names->GetString(number) : "", static_cast<int>(count),
                            group.Size->Limit);
  }

  GameTime enteredAt;     // end of the last countdown that has entered a battle
  ScheduledEvent expiry;  // ends the request for a search if the server does not answer
};
INSTALL("ModeSelectionInstaller.Install", 6, MemberCountPanelSystem);

/// Updates the animator and the two clocks of the play panel when the panel's state changes.
class StatusAnimatorSystem : public EntityLookup {
 public:
  template <class State>
  struct StatusNode : Node {
    Has<TimedPanelView> View;
    Has<State> Current;
  };
  struct LevelNode : NodeWith<CurrentUserComponent> {
    Has<SourceLevelComponent> Level;
  };

  // Pairs each state with the clock actions on entry. PanelTimerState and PanelCooldownState name
  // none, because ShowProgress starts their countdown itself with the right end time.
  StatusAnimatorSystem() {
    On<&StatusAnimatorSystem::Show<PanelMessageState, &TimedPanelView::StopStopwatch>>();
    On<&StatusAnimatorSystem::Show<PanelWaitingState, &TimedPanelView::StartStopwatch>>();
    On<&StatusAnimatorSystem::Show<PanelFirstStepState, &TimedPanelView::StopStopwatch>>();
    On<&StatusAnimatorSystem::Show<PanelSecondStepState, &TimedPanelView::StopStopwatch>>();
    On<&StatusAnimatorSystem::Show<PanelLockedState, &TimedPanelView::StopStopwatch>>();
    On<&StatusAnimatorSystem::Show<PanelIdleState, &TimedPanelView::StopCountdown, &TimedPanelView::StopStopwatch>>();
    // Leaves a running stopwatch alone, so a change from PanelWaitingState to this state does not
    // set the shown time back.
    On<&StatusAnimatorSystem::Show<PanelOpenState, &TimedPanelView::KeepStopwatch>>();
    On<&StatusAnimatorSystem::Show<PanelTimerState>>();
    On<&StatusAnimatorSystem::Show<PanelCooldownState>>();
    On<&StatusAnimatorSystem::Show<PanelSpareState>>();
    On<&StatusAnimatorSystem::UnpickMode>();
  }

  // Calls the given clock methods from left to right, or none if the list is empty, and then
  // raises the flag of the state.
  template <class State, void (TimedPanelView::*... SetClocks)()>
  void Show(ComponentAddedEvent&, StatusNode<State>& panel) {
    ((*panel.View.*SetClocks)(), ...);
    panel.View->SetAnimatorState(FlagOf<State>());
  }

  /// Removes the mark from a picked mode that the user cannot play, so that it can be picked again later.
  void UnpickMode(LevelCheckEvent&, NodeWith<EntryLinkComponent>& panel, All<LevelNode> user) {
    const auto mode = panel.Its->Entry;
    // The link is empty when no mode is linked to the panel. The mode may also have lost its mark
    // already, which the removal below tolerates.
    if (mode && !LevelRangesComponent::Admit(*mode, user->Level->Value))
      mode->RemoveComponentIfPresent<PickedComponent>();
  }
};
INSTALL("ModeSelectionInstaller.Install", 500, StatusAnimatorSystem);

}  // namespace

}  // namespace game
