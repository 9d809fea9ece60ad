/*
 * Drives the callbacks of behaviours through each frame. Waking gives a behaviour its number,
 * enabling puts it on the list of those to start, and starting it moves it on to the lists of the
 * update steps that its class uses. Disabling only clears a flag; the list entries go before the
 * next update step. Delayed calls and routines are kept in the same state of the run, and each
 * kind is worked off by its own function of Frame.
 */
#include "platform/core/behaviour.h"

#include <algorithm>
#include <array>
#include <map>

#include "platform/core/debug.h"
#include "platform/core/frame.h"
#include "platform/core/object_access.h"
#include "platform/core/per_run.h"
#include "platform/core/time.h"

namespace platform {
namespace {

using Callback = void (Behaviour::*)();

/// Behaviours in the order in which a step calls them: by `Order`, then by the time of waking.
class CallList {
 public:
  explicit CallList(Callback callback) : Method(callback) {}
  const Callback Method;

  // New entries are collected apart, so that adding during Each does not move the entries it is
  // visiting.
  void Add(Behaviour& behaviour, std::uint64_t wakeNumber) {
    added.push_back({behaviour.Order(), wakeNumber, &behaviour});
  }

  // Must not be called during Each, which has already fixed the number of entries it visits.
  template <class IsGone>
  void RemoveIf(const IsGone& isGone) {
    std::erase_if(entries, [&](const Entry& e) { return isGone(*e.Target); });
    std::erase_if(added, [&](const Entry& e) { return isGone(*e.Target); });
  }

  /// Skips behaviours that are added during the call.
  template <class Visit>
  void Each(const Visit& visit) {
    Merge();
    for (std::size_t i = 0, count = entries.size(); i < count; ++i) visit(*entries[i].Target);
  }
  // Empties the list before anything is called, so behaviours added by the callbacks wait for the
  // next call.
  std::vector<Behaviour*> TakeAll() {
    Merge();
    std::vector<Behaviour*> all;
    for (Entry& entry : std::exchange(entries, {})) all.push_back(entry.Target);
    return all;
  }

 private:
  struct Entry {
    int Order;
    std::uint64_t WakeNumber;
    Behaviour* Target;
    bool operator<(const Entry& other) const {
      return Order != other.Order ? Order < other.Order : WakeNumber < other.WakeNumber;
    }
  };
  void Merge() {
    if (added.empty()) return;
    if (!std::is_sorted(added.begin(), added.end()))
      std::sort(added.begin(), added.end());  // the list is mostly sorted already
    // If the first new entry does not belong before the last old one, appending is enough. For
    // example, an entry of order 5 goes behind orders 0 and 5, but one of order 0 needs the merge,
    // which relies on both parts being sorted.
    auto isInOrder = entries.empty() || !(added.front() < entries.back());
    auto middle = entries.insert(entries.end(), added.begin(), added.end());
    if (!isInOrder) std::inplace_merge(entries.begin(), middle, entries.end());
    added.clear();
  }
  std::vector<Entry> entries, added;
};

struct DelayedCall {
  Ref<Behaviour> Owner;  // null for calls of the engine itself
  MethodKey Method;
  // Seconds between calls; zero means a single call.
  double Period;
  std::function<void()> Call;
};

}  // namespace

// One started routine. It owns the code's frame and empties Code when the routine ends, while the
// run itself lives on for Coroutine objects that still ask whether it is done.
struct RoutineRun {
  Routine::Handle Code;
  Ref<Behaviour> Owner;
  double Due = 0;
  int Frame = 0;  // number of the frame in which the wait began
  // While IsRunning is set, the frame must not be destroyed, because its code is executing.
  // IsStopped is also set when a routine ends by itself.
  bool IsRunning = false, IsStopped = false;

  ~RoutineRun() {
    if (Code) Code.destroy();
  }
};

namespace {

struct FrameState {
  // These values index Lists and are also the bit positions in a behaviour's callbacks and lists:
  // Updating is 2, so its bit is 4. The order must match the initialiser below.
  enum { Starting, Fixed, Updating, Late, ListCount };
  std::array<CallList, ListCount> Lists{CallList(&Behaviour::Start), CallList(&Behaviour::FixedUpdate),
                                        CallList(&Behaviour::Update), CallList(&Behaviour::LateUpdate)};
  // Lets a step skip the search for disabled behaviours when there are none.
  bool AnyDisabled = false;
  std::uint64_t LastWake = 0;
  std::map<std::pair<double, std::uint64_t>, DelayedCall> Calls;  // by due time, then in the order requested
  std::uint64_t LastCall = 0;
  std::vector<std::shared_ptr<RoutineRun>> Routines;
  EngineEvent<> Ended;
};
FrameState& State() {
  static PerRunState<FrameState> state;
  return *state;
}

}  // namespace

EngineEvent<>& Frame::Ended() { return State().Ended; }

static PerRun<std::optional<int>> quitCode;  // set once the program was asked to quit
void Frame::RequestQuit(int exitCode) {
  // The first request decides the exit code; later ones change nothing.
  if (!*quitCode) quitCode = exitCode;
}
bool Frame::IsQuitRequested() { return quitCode->has_value(); }
int Frame::ExitCode() { return quitCode->value_or(0); }

void ObjectAccess::WakeBehaviour(Behaviour& behaviour, std::exception_ptr& firstError) {
  if (behaviour.sleep != Behaviour::Sleep::Asleep) return;
  behaviour.sleep = Behaviour::Sleep::Waking;
  behaviour.wakeNumber = ++State().LastWake;
  behaviour.callbacks = ClassOf(behaviour).FrameCallbacks;
  bool hasWoken = false;
  KeepFirst(firstError, &behaviour, [&] {
    behaviour.Awake();
    hasWoken = true;
  });
  // A behaviour whose Awake throws is switched off, so EnableBehaviour will pass over it.
  if (!hasWoken) behaviour.isEnabled = false;
  // Awake may have destroyed its own behaviour; the state is then Ended and must stay so.
  if (behaviour.sleep == Behaviour::Sleep::Waking) behaviour.sleep = Behaviour::Sleep::Awake;
}

void ObjectAccess::EnableBehaviour(Behaviour& behaviour, std::exception_ptr& firstError) {
  if (behaviour.isRunning || behaviour.sleep != Behaviour::Sleep::Awake || !behaviour.IsActiveAndEnabled()) return;
  behaviour.isRunning = true;
  auto list = [&](int index) {
    // Adds the behaviour only if its class has this callback and it has no entry yet. After a
    // quick disable and enable the old entry is still there, and a second one would call it twice
    // per step.
    if ((behaviour.callbacks & ~behaviour.lists & 1 << index) == 0) return;
    behaviour.lists |= 1 << index;
    State().Lists[index].Add(behaviour, behaviour.wakeNumber);
  };
  if (behaviour.isStarted) {
    for (int i = FrameState::Fixed; i < FrameState::ListCount; ++i) list(i);
  } else if ((behaviour.lists & 1) == 0 && behaviour.callbacks != 0) {
    behaviour.lists |= 1;
    State().Lists[FrameState::Starting].Add(behaviour, behaviour.wakeNumber);
  }
  KeepFirst(firstError, &behaviour, [&] { behaviour.OnEnable(); });
}

void ObjectAccess::DisableBehaviour(Behaviour& behaviour) {
  // Makes OnDisable run once for each time the behaviour was enabled, however often this is
  // called.
  if (!std::exchange(behaviour.isRunning, false)) return;
  // The entries stay for now, because a step may be going through the lists at this moment.
  // ForgetDisabled removes them.
  State().AnyDisabled = true;
  Guarded(&behaviour, [&] { behaviour.OnDisable(); });
}

void ObjectAccess::EndBehaviour(Behaviour& behaviour) {
  using Sleep = Behaviour::Sleep;
  // Set first, so that no callback enables the behaviour again.
  Sleep before = std::exchange(behaviour.sleep, Sleep::Ended);
  DisableBehaviour(behaviour);
  StopRoutines(behaviour);
  // OnDestroy is only for behaviours whose Awake has at least begun.
  if (before == Sleep::Waking || before == Sleep::Awake) Guarded(&behaviour, [&] { behaviour.OnDestroy(); });
}

// Both components must be of the same class, as the casts do not check it. Only the enabled flag
// or the place of a transform is copied here.
void ObjectAccess::CopyState(Component& to, Component& from) {
  if (Behaviour* behaviour = AsBehaviour(to)) {
    behaviour->isEnabled = static_cast<Behaviour&>(from).isEnabled;
  } else if (&to == &TransformOf(Owner(to))) {
    static_cast<Transform&>(to).CopyPlaceFrom(static_cast<Transform&>(from));
  }
}

bool Behaviour::IsActiveAndEnabled() const {
  return SlotOf(this)->Alive && sleep != Sleep::Ended && isEnabled && ObjectAccess::IsAwake(ObjectAccess::Owner(*this));
}

bool Behaviour::ComesBefore(const Behaviour& other) const {
  return Order() != other.Order() ? Order() < other.Order() : wakeNumber < other.wakeNumber;
}

void Behaviour::SetEnabled(bool value) {
  RequireAlive();
  if (isEnabled == value) return;
  ObjectAccess::RequireOwnGame(*this);
  // Set before enabling, because EnableBehaviour tests it. On an inactive object, this flag is all
  // that changes.
  isEnabled = value;
  if (!value) return ObjectAccess::DisableBehaviour(*this);
  std::exception_ptr error;
  ObjectAccess::EnableBehaviour(*this, error);
  // An exception from OnEnable reaches the caller only after the behaviour has been enabled and
  // listed.
  if (error) std::rethrow_exception(error);
}

void ObjectAccess::TellParentChange(GameObject& object, void (Behaviour::*callback)()) {
  for (GameObject* below : Tree(object)) {
    // The size is read anew each time, because a callback can add or remove components.
    for (std::size_t i = 0; i < below->Components().size(); ++i) {
      Behaviour* behaviour = AsBehaviour(*below->Components()[i]);
      if (behaviour && behaviour->sleep == Behaviour::Sleep::Awake) (behaviour->*callback)();
    }
  }
}

void Frame::CallStarts() {
  for (Behaviour* behaviour : State().Lists[FrameState::Starting].TakeAll()) ObjectAccess::StartBehaviour(*behaviour);
}

void ObjectAccess::StartBehaviour(Behaviour& behaviour) {
  // Cleared even if the behaviour is disabled by now, so that enabling it later can put it on the
  // list again.
  behaviour.lists &= ~1;
  // A disabled behaviour leaves here before isStarted is set, so its Start is still to come.
  if (!behaviour.isRunning || std::exchange(behaviour.isStarted, true)) return;
  for (int i = FrameState::Fixed; i < FrameState::ListCount; ++i) {
    if ((behaviour.callbacks >> i & 1) == 0) continue;
    // The lists are joined before Start runs. If Start throws, or disables and enables its own
    // behaviour, the updates still follow and no entry is doubled.
    behaviour.lists |= 1 << i;
    State().Lists[i].Add(behaviour, behaviour.wakeNumber);
  }
  Guarded(&behaviour, [&] { behaviour.Start(); });
}

void ObjectAccess::CallRunning(int list) {
  ForgetDisabled();
  CallList& calls = State().Lists[list];
  calls.Each([&](Behaviour& behaviour) {
    // Asked for each behaviour, since an earlier callback in this step can disable a later one.
    if (behaviour.isRunning) Guarded(&behaviour, [&] { (behaviour.*calls.Method)(); });
  });
}

void Frame::CallFixedUpdates() { ObjectAccess::CallRunning(FrameState::Fixed); }
void Frame::CallUpdates() { ObjectAccess::CallRunning(FrameState::Updating); }
void Frame::CallLateUpdates() { ObjectAccess::CallRunning(FrameState::Late); }

void ObjectAccess::ForgetDisabled() {
  if (!std::exchange(State().AnyDisabled, false)) return;
  for (int i = 0; i < FrameState::ListCount; ++i) {
    State().Lists[i].RemoveIf([=](Behaviour& behaviour) {
      // A behaviour that was enabled again in the meantime keeps its entry and its place.
      if (behaviour.isRunning) return false;
      behaviour.lists &= ~(1 << i);
      return true;
    });
  }
}

namespace {

/// Returns all enabled behaviours, for callbacks that are so rare that they have no list.
std::vector<Behaviour*> Running() {
  // Serves only to sort by order and wake number; its method is never called.
  CallList ordered(nullptr);
  for (GameObject* root : ObjectAccess::AllRoots()) {
    for (GameObject* object : ObjectAccess::Tree(*root)) {
      for (Component* component : object->Components()) {
        Behaviour* behaviour = ObjectAccess::AsBehaviour(*component);
        if (behaviour && behaviour->IsActiveAndEnabled()) {
          ordered.Add(*behaviour, ObjectAccess::WakeNumber(*behaviour));
        }
      }
    }
  }
  return ordered.TakeAll();
}

}  // namespace

void ObjectAccess::CallQuit() {
  for (Behaviour* behaviour : Running()) {
    // Asked again, because an earlier callback can have disabled it.
    if (behaviour->IsActiveAndEnabled()) Guarded(behaviour, [&] { behaviour->OnApplicationQuit(); });
  }
}

void Frame::CallFocus(bool hasFocus) {
  for (Behaviour* behaviour : Running()) {
    if (behaviour->IsActiveAndEnabled()) Guarded(behaviour, [&] { behaviour->OnApplicationFocus(hasFocus); });
  }
}

// A negative delay counts as zero.
static double DueIn(float seconds) { return Clocks().Now + (seconds > 0 ? seconds : 0); }

void Behaviour::Delay(float delay, float period, MethodKey method, std::function<void()> call) {
  RequireAlive();
  constexpr float shortestPeriod = 1e-5f;  // a shorter period would never let the step end
  // The running number keeps calls with the same due time apart and in the order of their
  // requests.
  State().Calls[{DueIn(delay), ++State().LastCall}] = {this, method, period > 0 ? std::max(period, shortestPeriod) : 0,
                                                       std::move(call)};
}

void ObjectAccess::CallAfter(float seconds, std::function<void()> call) {
  State().Calls[{DueIn(seconds), ++State().LastCall}] = {{}, {}, 0, std::move(call)};
}

void Behaviour::CancelInvoke() {
  std::erase_if(State().Calls, [this](const auto& call) { return call.second.Owner == this; });
}

void Behaviour::CancelDelayed(MethodKey method) {
  std::erase_if(State().Calls,
                [&](const auto& call) { return call.second.Owner == this && call.second.Method == method; });
}

bool Behaviour::IsInvoking() const {
  return std::any_of(State().Calls.begin(), State().Calls.end(),
                     [this](const auto& call) { return call.second.Owner == this; });
}

void Frame::RunDelayedCalls() {
  auto& calls = State().Calls;
  const std::uint64_t newest = State().LastCall;  // calls requested during this step wait for the next frame
  // Finds the first due call that is not new. The search starts over after each call, because a
  // call can add or cancel others.
  auto next = [&] {
    auto at = calls.begin();
    while (at != calls.end() && at->first.first <= Clocks().Now && at->first.second > newest) ++at;
    return at != calls.end() && at->first.first <= Clocks().Now ? at : calls.end();
  };
  for (auto at = next(); at != calls.end(); at = next()) {
    auto [due, number] = at->first;
    DelayedCall call = std::move(at->second);
    // Removed before it runs, so that changes to the map by the call cannot affect it.
    calls.erase(at);
    // An owner that was set but now tests as null has been destroyed, so its call ends here,
    // repeats included. Calls of the engine never had an owner.
    if (call.Owner.IsSet() && !call.Owner) continue;
    // Stored before the call, so that the call can cancel its own repetition. The number is kept,
    // so missed periods are made up in the same step: due at 1.0 with period 0.1, it runs three
    // times by 1.25.
    if (call.Period > 0) calls[{due + call.Period, number}] = call;
    Guarded(call.Owner, call.Call);
  }
}

void ObjectAccess::ForgetCalls() {
  State().Calls.clear();
  State().Routines.clear();
  State().Ended = {};
}

namespace {

bool Resume(const std::shared_ptr<RoutineRun>& run) {  // returns false once the routine has ended
  run->IsRunning = true;
  run->Code.resume();
  run->IsRunning = false;
  // Read now, because the promise is destroyed together with the code.
  const std::exception_ptr failure = run->Code.done() ? run->Code.promise().Failure : nullptr;
  // A routine that was stopped while it ran has reached a wait or its end by now, so its code can
  // be destroyed.
  if (run->IsStopped || run->Code.done()) {
    run->IsStopped = true;
    // Code is emptied first, so that a destructor in the routine that stops it again finds nothing
    // to destroy.
    std::exchange(run->Code, {}).destroy();
    if (failure) Debug::LogException(failure, run->Owner);  // a listener of the log may destroy the owner
    return false;
  }
  run->Frame = Clocks().FrameCount;
  run->Due = Clocks().Now + run->Code.promise().Wait.Seconds;
  return true;
}

bool IsWaitOver(const RoutineRun& run) {
  const RoutineWait& wait = run.Code.promise().Wait;
  switch (wait.For) {
    case RoutineWait::Kind::Frame:
      return run.Frame < Clocks().FrameCount;
    case RoutineWait::Kind::Time:
      // The frame must have changed as well, so a wait of zero seconds still lasts until the next
      // frame.
      return run.Frame < Clocks().FrameCount && run.Due <= Clocks().Now;
    case RoutineWait::Kind::Condition:
      return run.Frame < Clocks().FrameCount && wait.IsOver();
    case RoutineWait::Kind::EndOfFrame:
      // RunEndOfFrameRoutines resumes these.
      return false;
  }
  return false;
}

void Stop(RoutineRun& run) {
  run.IsStopped = true;
  if (!run.IsRunning && run.Code) std::exchange(run.Code, {}).destroy();  // a running routine ends at its next wait
}

template <class Test>
void ResumeThose(const Test& isReady) {
  auto& routines = State().Routines;
  // Routines started during the loop have already run to their first wait, so they are left for a
  // later step.
  for (std::size_t i = 0, count = routines.size(); i < count; ++i) {
    std::shared_ptr<RoutineRun> run = routines[i];  // a copy, because the list can grow during the loop
    // IsStopped is tested first, because a stopped run can have no code left to ask about its
    // wait.
    if (!run->IsStopped && isReady(*run)) Resume(run);
  }
  std::erase_if(routines, [](const auto& run) { return run->IsStopped; });
}

}  // namespace

bool Coroutine::IsDone() const { return !run || run->IsStopped; }

Coroutine Behaviour::StartCoroutine(Routine routine) {
  RequireAlive();
  if (sleep == Sleep::Ended || !ObjectAccess::IsActivated(ObjectAccess::Owner(*this))) {
    Debug::LogError(
        "Cannot start a routine on " + Name() + ": the object is inactive, or the behaviour is being destroyed", this);
    return {};
  }
  auto run = std::make_shared<RoutineRun>();
  run->Code = routine.Release();
  run->Owner = this;
  hasRoutines = true;
  // Listed before it first runs, so that StopAllCoroutines finds it even when its own first part
  // calls that.
  State().Routines.push_back(run);
  Resume(run);
  return Coroutine(run);
}

void Behaviour::StopCoroutine(const Coroutine& coroutine) {
  if (!coroutine.IsDone()) Stop(*coroutine.Run());
}

void Behaviour::StopAllCoroutines() { ObjectAccess::StopRoutines(*this); }

void ObjectAccess::StopRoutines(Behaviour& behaviour) {
  // Saves the search for behaviours that have started no routine since the last stop.
  if (!std::exchange(behaviour.hasRoutines, false)) return;
  for (std::size_t i = 0; i < State().Routines.size(); ++i) {
    auto run = State().Routines[i];
    // The entry stays in the list, because ResumeThose may be looping over it; that function
    // erases stopped runs at its end.
    if (run->Owner.Slot() == SlotOf(&behaviour)) Stop(*run);
  }
}

void Frame::RunRoutines() { ResumeThose(IsWaitOver); }

void Frame::RunEndOfFrameRoutines() {
  ResumeThose([](const RoutineRun& run) { return run.Code.promise().Wait.For == RoutineWait::Kind::EndOfFrame; });
}

}  // namespace platform
