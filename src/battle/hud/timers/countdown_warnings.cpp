/*
 * Runs a queue of warnings against the time left in the battle. Start fills the queue when a
 * battle arrives or its time changes, and a check in every frame compares the front threshold with
 * the remaining time. When the time falls below it, an event is scheduled for the side effects and
 * ShowNext moves the queue on.
 */
#include "battle/hud/timers/countdown_warnings.h"

#include "battle/hud/hud_canvases.h"
#include "battle/hud/messages/message_popup.h"
#include "battle/world/battle_progress.h"
#include "framework/system.h"

namespace game {

// Skips warnings whose moment has already passed. With thresholds 60, 30 and 10 and 45 seconds
// left, 30 and 10 are queued and NextThreshold is 30. If the time is extended, a warning that was
// already shown is queued again.
void CountdownWarnings::Start(float remaining) {
  Clear();
  Pending.clear();
  for (auto& warning : Entries) {
    if (remaining >= warning->Threshold) Pending.push_back(warning);
  }
  NextThreshold = PeekThreshold();
  Active = true;
}

void CountdownWarnings::ShowNext() {
  // Before the first Start the queue is empty, so without this test such a call would throw.
  if (!Active) return;
  if (!HasPending()) throw InvalidOperationError("no countdown warning is pending");
  auto next = Pending.front();
  Pending.pop_front();
  next->Object->SetActive(IsActiveAndEnabled());  // stays inactive if the player has hidden the warnings
  NextThreshold = PeekThreshold();
}

// Only hides the objects. The queue stays, so the later warnings still take their turn.
void CountdownWarnings::Clear() {
  for (auto& warning : Entries) warning->Object->SetActive(false);
  Root->SetActive(false);
}

namespace {

class CountdownWarningsSystem : public EntityLookup {
 public:
  struct BattleNode : Node {
    Has<BattleTimeComponent> Times;
    Has<BattleStartedComponent> Start;
    Lacks<OutcomeRecord> IsNotOver;
    // A start at 100 with 300 seconds and a clock at 370 leaves 30.
    float Remaining() const { return Start->Time + Times->Left - GameTime::Now(); }
  };
  struct WarningsNode : Node {
    Has<CountdownWarnings> Warnings;
  };
  struct SeenNode : Node {
    Has<WarningSeenComponent> State;
  };
  struct TaggedNode : WarningsNode {
    Has<HudTagSource> Source;
  };
  struct EffectNode : WarningsNode {
    Has<WarningEffectComponent> Effect;
  };

  CountdownWarningsSystem() {
    OnArrival<&CountdownWarningsSystem::BeginWarnings>(*this);
    On<&CountdownWarningsSystem::RestartWarnings>();
    On<&CountdownWarningsSystem::CheckWarnings>();
    On<&CountdownWarningsSystem::ForgetSeen>();
    On<&CountdownWarningsSystem::TagWarnings>();
    On<&CountdownWarningsSystem::SpawnEffect>();
  }

  void BeginWarnings(EcsEvent&, BattleNode& battle, All<WarningsNode> display) {
    display->Warnings->Start(battle.Remaining());
  }
  void RestartWarnings(BattleTimeChangedEvent&, BattleNode& battle, All<WarningsNode> display) {
    display->Warnings->Start(battle.Remaining());
  }
  void CheckWarnings(FrameEvent&, BattleNode& battle, All<WarningsNode> display) {
    CountdownWarnings& warnings = *display->Warnings;
    // HasPending must be tested too: an empty queue has the threshold -1, which is still greater
    // than a remaining time of -2, and ShowNext would throw. At most one warning is taken per
    // frame.
    if (!warnings.HasPending() || !(warnings.NextThreshold > battle.Remaining())) return;
    ScheduleEventOfTypeOnNode<CountdownWarningEvent>(*display);
    warnings.ShowNext();
  }
  void ForgetSeen(CountdownWarningEvent&, SeenNode& display) { display.State->Seen = false; }
  void TagWarnings(ComponentAddedEvent&, TaggedNode& display) { display.Source->ApplyTo(*display.Entity); }
  // Follows the same rule as ShowNext: no effect while the warnings are hidden. The created object
  // is destroyed after EffectSeconds.
  void SpawnEffect(CountdownWarningEvent&, EffectNode& display) {
    if (display.Warnings->IsActiveAndEnabled()) Object::Destroy(Spawn(display.Effect->Prefab), EffectSeconds);
  }

 private:
  static constexpr float EffectSeconds = 3;
  static Ref<GameObject> Spawn(const Ref<GameObject>& prefab) { return Object::Instantiate(prefab); }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, CountdownWarningsSystem);

}  // namespace game
