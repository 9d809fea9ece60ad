#pragma once

#include "framework/entities/state_machine.h"
#include "framework/event.h"
#include "framework/node.h"
#include "model/battle/battle_search.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace platform {
class Animator;
class Text;
}  // namespace platform

namespace game {

// The play panel, which shows the search for a battle.

struct PanelIdleState : PlainComponent {};
struct PanelMessageState : PlainComponent {};  // a mode is picked, and the server has not answered yet
struct PanelLockedState : PlainComponent {};   // the user cannot search for a battle
struct PanelOpenState : PlainComponent {};     // a search without a time limit
struct PanelWaitingState : PlainComponent {};  // any other search, until it finds a battle
struct PanelFirstStepState : PlainComponent {};
struct PanelSecondStepState : PlainComponent {};
struct PanelTimerState : PlainComponent {};     // the battle is about to begin
struct PanelCooldownState : PlainComponent {};  // the next search is blocked for some time
struct PanelSpareState : PlainComponent {};     // never used

class PanelStateComponent : public StateMachineComponent {
 public:
  template <class State>
  void Switch() {
    Machine.ChangeState<NodeWith<State>>();
  }
};

struct PanelUpdateEvent : EcsEvent {  // requests a refresh
  bool Extended = false;              // the search has a timer
  FIELDS(EcsEvent, Extended)
};
struct PanelRefreshEvent : EcsEvent {};
struct PanelCountdownFinishedEvent : EcsEvent {};
struct PanelCancelClickedEvent : EcsEvent {};
struct PanelReadyClickedEvent : EcsEvent {};

/// On the panel, from the player's request for a battle until the server begins the search.
struct SearchRequestComponent : PlainComponent {
  bool IsCancelled = false;
};
/// On a search that the player has cancelled, until the server removes the search.
struct SearchCancelledMarker : PlainComponent {};
struct RunningSearchNode : Node {
  Has<SearchComponent> Search;
  Lacks<SearchCancelledMarker> IsWanted;
};

// For players in a party.
struct PanelGateMarker : PlainComponent {  // on the panel while there is a party
  /// Whether another player leads the user's party, and chooses the battles.
  static bool FollowsLeader(const IEntity& panel, const IEntity& user);
};
struct PanelBusyMarker : PlainComponent, SharedMarker {};  // the party is busy, so the panel cannot be clicked
// On the party of the user. The panel shows `ExtraObject` only if the party also has an `UnlockedMarkerComponent`.
struct PartyMarker : PlainComponent, SharedMarker {};
struct PanelLeaderComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IEntity> Leader;
  FIELDS(PlainComponent, Leader)
};
struct PanelBlockMarker : PlainComponent, SharedMarker {};  // on a leader who is not ready

/// Shows one of two captions.
class FlagCaptionView : public Behaviour {
 public:
  LocalizedKey OnKey, OffKey;
  Ref<Text> Label;
  FIELDS(Behaviour, OnKey, OffKey, Label)

  void Set(bool flag);
};

/// The play panel. Its object also has an animator with one flag per state, a countdown, a stopwatch and a button.
class TimedPanelView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> ExtraObject, SecondaryObject, ActionObject;
  Ref<FlagCaptionView> Caption;
  LocalizedKey CaptionKey;  // text before the number of players
  Ref<Text> NameText, CountText;
  FIELDS(Behaviour, ExtraObject, SecondaryObject, ActionObject, Caption, CaptionKey, NameText, CountText)

  std::string AnimatorState;

  void SetAnimatorState(std::string_view name);  // sets the flag `name`, and clears all other flags
  void ReapplyState();
  void BindCountdown();
  void SetCaption(bool flag) { Caption->Set(flag); }
  void StartStopwatch();
  void KeepStopwatch();  // starts the stopwatch unless it is running
  void StopStopwatch();
  void StartCountdown(GameTime target, bool alt);
  void StopCountdown();
  void SetExtraVisible(bool value) { ExtraObject->SetActive(value); }
  void SetSecondaryVisible(bool value) { SecondaryObject->SetActive(value); }
  void OnCountdownFinished();
  void SetProgress(std::string_view name, int value, int maximum);

  void Awake() override { BindCountdown(); }
  void OnEnable() override { ReapplyState(); }
};

/// Part of the menu's entity. The panel's own entity exists as long as this component.
class PanelHolderComponent : public Behaviour, public IComponent {
 public:
  Ref<TimedPanelView> View;
  FIELDS(Behaviour, View)
};

Ref<PanelHolderComponent> BuildPlayPanel(GameObject& parent);

}  // namespace game
