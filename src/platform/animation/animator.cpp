/*
 * Moves animators through the states of their controllers. Set stores parameters and marks the
 * progress as unsettled; the next Step lets ChangeStates choose states, advances the clips, writes
 * their values to components and then makes the calls that are due. A Progress exists from
 * Activated to Deactivated and is replaced when the controller's data changes. Callbacks can play
 * another state or deactivate the animator during a step, so Step and Write compare the progress
 * and the entry count after running them.
 */
#include "platform/animation/animator.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "platform/animation/frame_steps.h"
#include "platform/core/debug.h"
#include "platform/core/mathf.h"
#include "platform/core/per_run.h"
#include "platform/core/time.h"

namespace platform {
namespace {

constexpr double rounding = 1e-6;  // lets three steps of 0.1 s end a clip of 0.3 s

// In the order in which they were enabled; null for those that were disabled.
PerRun<std::vector<Animator*>> enabledAnimators;

// Names the animator by its instance id, so an entry does not depend on the animator's lifetime.
struct LoggedWrite {
  int Animator;
  AnimatorWrite Write;
};
PerRun<std::vector<LoggedWrite>> loggedWrites;

std::unordered_map<int, std::string>& HashedNames() {  // a function, because static initialisers use it
  static std::unordered_map<int, std::string> names;
  return names;
}

// Prefers the key's own name. A key with only a hash gets the name that StringToHash recorded, or
// an empty text if there is none.
std::string NameOf(const AnimatorKey& key) {
  auto known = HashedNames().find(key.Hash);
  return key.Name.empty() && known != HashedNames().end() ? known->second : std::string(key.Name);
}

}  // namespace

/// The current states of an animator, layer by layer.
struct Animator::Progress {
  struct Place {
    const ControllerState* State = nullptr;  // null if the controller lacks the state
    int Hash = 0;
    float Length = 0;
    double Time = 0;  // in lengths of the clip; exceeds 1 after its end
    AnimatorStateInfo Info() const { return {Hash, Length, static_cast<float>(Time)}; }
    bool HasEnded() const { return State && !State->isLooping && Time + rounding >= 1; }
  };
  struct Layer {
    // Before is a copy made on leaving a state. Its time no longer passes.
    Place Now, Before;
    bool IsInTransition = false;  // from Before to Now
    bool IsHeld = false;          // the conditions of the current state still hold
    // Chosen by the first loop of ChangeStates, then applied and cleared by the second.
    const ControllerState* Wanted = nullptr;
    double CalledUntil = 0;               // time up to which the calls of the clip were made
    std::vector<Ref<Component>> Targets;  // components that the clip changes
    unsigned Entries = 0;                 // increases whenever a state is entered
  };

  // Shares ownership of the data, because the State pointers of the layers point into it.
  std::shared_ptr<Controller::Data> Followed;
  std::vector<Layer> Layers;
  bool IsSettled = false;  // no parameter has changed since the last step

  explicit Progress(std::shared_ptr<Controller::Data> followed) : Followed(std::move(followed)) {
    if (!Followed) return;
    Layers.resize(Followed->Layers.size());
    for (std::size_t i = 0; i < Layers.size(); ++i) {
      // A layer without states keeps a null State, so Step makes no writes or calls for it.
      if (Followed->Layers[i].States.empty()) continue;
      const ControllerState& first = *Followed->Layers[i].States.front();
      Enter(Layers[i], {&first, first.hash, first.length, 0});
    }
  }

  // CalledUntil starts at the entry time, so a clip entered at 0.5 does not make up for its
  // earlier calls. Targets gets one empty slot per write, which Write fills. Clearing IsSettled
  // makes the next step test the conditions again; without this, a state entered by a trigger
  // would stay held after the trigger was reset.
  void Enter(Layer& layer, const Place& place) {
    layer.Now = place;
    layer.IsInTransition = false;
    layer.CalledUntil = place.Time;
    layer.Targets.assign(place.State ? place.State->writes.size() : 0, {});
    ++layer.Entries;
    IsSettled = false;
  }

  bool Has(int layer) const { return layer >= 0 && layer < static_cast<int>(Layers.size()); }
  Layer* At(int layer) {  // without a controller, creates missing layers, so that all can be played
    if (!Followed && layer >= static_cast<int>(Layers.size())) Layers.resize(layer + 1);
    return Has(layer) ? &Layers[layer] : nullptr;
  }
  const ControllerState* Find(std::size_t layer, int hash) const {
    if (!Followed) return nullptr;
    for (const auto& state : Followed->Layers[layer].States) {
      if (state->hash == hash) return state.get();
    }
    return nullptr;
  }

  const ControllerState* Wanted(const Animator& animator, std::size_t layer) const;
  void ChangeStates(Animator& animator);
  static void PassTime(const Animator& animator, Place& place, double seconds);
  void Write(Animator& animator, Layer& layer);
  std::vector<const ControllerState::ClipCall*> TakeCalls(Layer& layer);
};

Animator::Animator() = default;
Animator::~Animator() = default;

int Animator::StringToHash(std::string_view name) {
  int hash = HashOfAnimatorName(name);
  // If two names share a hash, the first one is kept.
  HashedNames().try_emplace(hash, name);
  return hash;
}

Animator::Value* Animator::Find(int parameter) {
  auto found = std::find_if(values.begin(), values.end(), [=](const Value& v) { return v.Parameter == parameter; });
  return found == values.end() ? nullptr : &*found;
}

double Animator::Get(int parameter) const {
  const Value* value = const_cast<Animator*>(this)->Find(parameter);
  return value ? value->Number : 0;
}

bool Animator::DeclaresTrigger(int parameter) const {
  if (!Controller.data) return false;
  const auto& declared = Controller.data->Parameters;
  return std::any_of(declared.begin(), declared.end(), [=](const AnimatorParameter& each) {
    return each.Hash == parameter && each.Type == AnimatorParameterType::Trigger;
  });
}

// Stores numbers, flags and triggers alike as a double. Writes are logged only while the clock
// does not run by itself, and are numbered across all animators.
void Animator::Set(AnimatorKey parameter, double number, bool asTrigger) {
  if (!Clocks().RunsByItself) {
    loggedWrites->push_back({GetInstanceID(), {NameOf(parameter), number, static_cast<int>(loggedWrites->size())}});
  }
  Value* value = Find(parameter.Hash);
  if (!value) value = &values.emplace_back(Value{parameter.Hash, 0, false});
  value->IsTrigger = asTrigger || DeclaresTrigger(parameter.Hash);
  // A trigger that fires while the animator is inactive or disabled is dropped, so it cannot start
  // a state later. Resetting it still works, and other parameters are stored at any time.
  if (value->IsTrigger && number != 0 && !(progress && Enabled())) return;
  value->Number = number;
  if (progress) progress->IsSettled = false;
}

bool Animator::GetBool(AnimatorKey parameter) const { return Get(parameter.Hash) != 0; }
void Animator::SetBool(AnimatorKey parameter, bool value) { Set(parameter, value); }
int Animator::GetInteger(AnimatorKey parameter) const { return TruncToInt32(Get(parameter.Hash)); }
void Animator::SetInteger(AnimatorKey parameter, int value) { Set(parameter, value); }
float Animator::GetFloat(AnimatorKey parameter) const { return static_cast<float>(Get(parameter.Hash)); }
void Animator::SetFloat(AnimatorKey parameter, float value) { Set(parameter, value); }
void Animator::SetTrigger(AnimatorKey parameter) { Set(parameter, 1, true); }
void Animator::ResetTrigger(AnimatorKey parameter) { Set(parameter, 0, true); }

std::vector<AnimatorParameter> Animator::Parameters() const {
  return Controller.data ? Controller.data->Parameters : std::vector<AnimatorParameter>();
}

std::vector<AnimatorWrite> Animator::Writes() const {
  std::vector<AnimatorWrite> own;
  for (const LoggedWrite& logged : *loggedWrites) {
    if (logged.Animator == GetInstanceID()) own.push_back(logged.Write);
  }
  return own;
}

int Animator::GetLayerIndex(std::string_view name) const {
  if (!Controller.data) return -1;
  const auto& layers = Controller.data->Layers;
  auto found = std::find_if(layers.begin(), layers.end(), [=](const auto& layer) { return layer.Name == name; });
  return found == layers.end() ? -1 : static_cast<int>(found - layers.begin());
}

float Animator::GetLayerWeight(int layer) const {
  return layer >= 0 && layer < static_cast<int>(weights.size()) ? weights[layer] : 1;
}

void Animator::SetLayerWeight(int layer, float weight) {
  if (layer < 0) return;
  // Layers in between get the default weight 1: setting layer 2 first leaves layers 0 and 1 at
  // full weight.
  if (layer >= static_cast<int>(weights.size())) weights.resize(layer + 1, 1);
  weights[layer] = weight;
}

Animator::Progress* Animator::GetProgress() const {
  // Another controller restarts the layers in their first states, while the parameter values stay.
  // An inactive animator has no progress, and none is created here.
  if (progress && progress->Followed != Controller.data) progress = std::make_shared<Progress>(Controller.data);
  return progress.get();
}

void Animator::Play(AnimatorKey state, int layer, float normalizedTime) {
  Progress* now = GetProgress();
  Progress::Layer* entered = now ? now->At(layer) : nullptr;
  if (!entered) return;
  const ControllerState* known = now->Find(layer, state.Hash);
  // Without a controller any state can be played. It is then known only by its hash and has no
  // length, writes or calls.
  if (now->Followed && !known) {
    Debug::LogWarning(Name() + " has no animator state " + NameOf(state), this);
  } else {
    now->Enter(*entered, {known, state.Hash, known ? known->length : 0, normalizedTime});
  }
}

// Unlike Play, this takes the length from the caller and accepts a name that the controller lacks.
// Such a state passes time but writes nothing.
void Animator::SetState(std::string_view name, float length, float normalizedTime, int layer) {
  Progress* now = GetProgress();
  if (Progress::Layer* entered = now ? now->At(layer) : nullptr) {
    now->Enter(*entered,
               {now->Find(layer, HashOfAnimatorName(name)), HashOfAnimatorName(name), length, normalizedTime});
  }
}

bool Animator::IsInitialized() const { return progress != nullptr; }

bool Animator::IsInTransition(int layer) const {
  Progress* now = GetProgress();
  return now && now->Has(layer) && now->Layers[layer].IsInTransition;
}

AnimatorStateInfo Animator::GetCurrentAnimatorStateInfo(int layer) const {
  Progress* now = GetProgress();
  if (!now || !now->Has(layer)) return {};
  // During a transition the state being left still counts as the current one, and the entered
  // state is reported as the next.
  return now->Layers[layer].IsInTransition ? now->Layers[layer].Before.Info() : now->Layers[layer].Now.Info();
}

AnimatorStateInfo Animator::GetNextAnimatorStateInfo(int layer) const {
  return IsInTransition(layer) ? progress->Layers[layer].Now.Info() : AnimatorStateInfo();
}

bool AnimatorStateInfo::IsName(std::string_view name) const { return ShortNameHash == HashOfAnimatorName(name); }

/// Returns the first state whose conditions hold and that can be entered from the current state. The current state
/// itself can always stay, unless a trigger is among its conditions.
const ControllerState* Animator::Progress::Wanted(const Animator& animator, std::size_t layer) const {
  using Test = ControllerState::Test;
  const Place& now = Layers[layer].Now;
  for (const auto& state : Followed->Layers[layer].States) {
    auto holds = [&](const ControllerState::Condition& condition) {
      double value = animator.Get(condition.Parameter);
      // Equal compares the exact number. False needs zero and the other tests need a nonzero
      // value. A parameter that was never set reads as 0, so it fulfils False.
      return condition.Holds == Test::Equal ? value == condition.Value
                                            : (value != 0) == (condition.Holds != Test::False);
    };
    // The order of the states is their priority. A state without conditions is never chosen here;
    // it is reached as the first state, through `next`, or by Play and SetState.
    if (state->conditions.empty() || !std::all_of(state->conditions.begin(), state->conditions.end(), holds)) continue;
    const auto& from = state->sources;
    bool stays = state.get() == now.State && !state->IsTriggered();
    if (from.empty() || stays || std::find(from.begin(), from.end(), now.Hash) != from.end()) return state.get();
  }
  return nullptr;
}

void Animator::Progress::ChangeStates(Animator& animator) {
  // Set before the choice, because Enter clears it again for a layer that changes its state.
  bool wasSettled = std::exchange(IsSettled, true);
  for (std::size_t i = 0; i < Layers.size(); ++i) {
    Layer& layer = Layers[i];
    layer.IsInTransition = false;
    if (!Followed) continue;
    const ControllerState* next = nullptr;
    if (!wasSettled) {
      next = Wanted(animator, i);
      layer.IsHeld = next != nullptr;
      // A state that merely stays is not entered again, which would restart its clip. A fired
      // trigger does restart it.
      if (next == layer.Now.State && next && !next->IsTriggered()) next = nullptr;
    }
    // An ended clip leads to its `next` state only if no state was wanted by the conditions.
    // IsHeld keeps that result, because a settled progress skips the tests although its clip can
    // still end.
    if (!layer.IsHeld && layer.Now.State && layer.Now.State->next != 0 && layer.Now.HasEnded()) {
      next = Find(i, layer.Now.State->next);
    }
    layer.Wanted = next;
  }
  for (Layer& layer : Layers) {  // resets triggers only after all layers have used them
    const ControllerState* next = std::exchange(layer.Wanted, nullptr);
    if (!next) continue;
    for (const auto& condition : next->conditions) {
      Value* value = animator.Find(condition.Parameter);  // null if it was never set and `Then` led here
      if (value && condition.Holds == ControllerState::Test::Fired) value->Number = 0;
    }
    layer.Before = layer.Now;
    Enter(layer, {next, next->hash, next->length, 0});
    layer.IsInTransition = true;
  }
}

void Animator::Progress::PassTime(const Animator& animator, Place& place, double seconds) {
  double passed = seconds * animator.Speed;
  // A speed parameter that was never set reads as 0 and stops the clip.
  if (place.State && place.State->speedParameter != 0) passed *= animator.Get(place.State->speedParameter);
  if (std::isnan(passed) || passed == 0) return;
  constexpr double most = 1e9;  // limits an infinite speed
  // Time counts in clip lengths: 0.1 s at speed 2 moves a clip of 0.5 s by 0.4. A clip without
  // length moves by a whole length, so it ends in its first forward step.
  place.Time += place.Length > 0 ? std::clamp(passed / place.Length, -most, most) : passed > 0 ? 1 : -1;
}

/// Writes the values for the current time, and informs behaviours whose fields change.
void Animator::Progress::Write(Animator& animator, Layer& layer) {
  const ControllerState& state = *layer.Now.State;
  double time = layer.Now.Time;
  // A looping clip uses the fraction of its time: 2.25 gives 0.25, and -0.25 gives 0.75. Other
  // clips stay at 1 after the end and at 0 before the start.
  float t = static_cast<float>(state.isLooping        ? time - std::floor(time)
                               : layer.Now.HasEnded() ? 1
                                                      : std::max(time, 0.0));
  std::vector<Ref<Behaviour>> changed;
  const unsigned entry = layer.Entries;
  GameObject& object = *animator.GetGameObject();
  for (std::size_t i = 0; i < state.writes.size(); ++i) {
    const ControllerState::ClipWrite& write = state.writes[i];
    if (write.Free) {
      Guarded(&animator, [&] { write.Free(object, t); });
      // The write may have entered another state, which resizes Targets, or ended this progress.
      // The remaining writes belong to the old state, so they are given up.
      if (animator.progress.get() != this || layer.Entries != entry) return;
      continue;
    }
    Ref<Component>& target = layer.Targets[i];
    // Looked up at the first write after entering the state, and again as long as nothing is
    // found.
    if (!target) target = write.Find(object);
    if (!target || !write.Apply(*target, t)) continue;
    Ref<Behaviour> behaviour = dynamic_cast<Behaviour*>(target.Pointer());
    if (behaviour && std::find(changed.begin(), changed.end(), behaviour) == changed.end())
      changed.push_back(behaviour);
  }
  // Informs behaviours after the loop, once each, so that they see the values of the whole step.
  // The check is repeated here because an earlier callback may have disabled one.
  for (auto& behaviour : changed) {
    if (behaviour && behaviour->IsActiveAndEnabled()) {
      Guarded(behaviour, [&] { behaviour->OnDidApplyAnimationProperties(); });
    }
  }
}

/// Returns the calls that are due, in order. A looping clip makes each call at most once in a step.
std::vector<const ControllerState::ClipCall*> Animator::Progress::TakeCalls(Layer& layer) {
  const ControllerState& state = *layer.Now.State;
  const double until = layer.Now.Time + rounding;
  // The next step begins where this one stops, so a call on the border is made once. Because of
  // the rounding, a call at the end of a 0.3 s clip comes with the third step of 0.1 s and is not
  // repeated by the fourth.
  double from = std::exchange(layer.CalledUntil, until);
  // A long step keeps its last round: from 0.2 to 3.7, the search starts at about 2.7.
  if (state.isLooping) from = std::max(from, until - 1);
  std::vector<std::pair<double, const ControllerState::ClipCall*>> due;
  for (const auto& call : state.calls) {
    double moment = layer.Now.Length > 0 ? call.Time / layer.Now.Length : 1;
    // Moves the call to its first round at or after `from`. For a call at 0.25 and a step from 1.1
    // to 1.3, ceil(0.85) is 1, so it is due at 1.25.
    if (state.isLooping) moment += std::ceil(from - moment);
    if (from <= moment && moment < until) due.push_back({moment, &call});
  }
  std::stable_sort(due.begin(), due.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
  std::vector<const ControllerState::ClipCall*> calls;
  for (const auto& [moment, call] : due) calls.push_back(call);
  return calls;
}

void Animator::Step(double seconds, bool toTheEnd) {
  if (!GetProgress()) return;
  const std::shared_ptr<Progress> now = progress;  // a copy, because a callback can end the progress
  // States change before time passes, so a newly entered clip already gets this step's time.
  now->ChangeStates(*this);
  for (std::size_t i = 0; i < now->Layers.size(); ++i) {
    Progress::Layer& layer = now->Layers[i];
    if (!toTheEnd) {
      Progress::PassTime(*this, layer.Now, seconds);
    } else if (layer.Now.Time < 1) {
      layer.Now.Time = 1;
    }
    // Weight 0 suppresses the writes of a layer, but its time passes and its calls are still made.
    if (!layer.Now.State || layer.Now.State->writes.empty() || GetLayerWeight(static_cast<int>(i)) == 0) continue;
    now->Write(*this, layer);
    if (progress != now) return;
  }
  // A step without time still changes states and writes values, but makes no calls. FinishClip
  // also passes 0 seconds, yet needs the calls up to the end.
  if (seconds == 0 && !toTheEnd) return;
  for (Progress::Layer& layer : now->Layers) {
    if (!layer.Now.State || layer.Now.State->calls.empty()) continue;
    const unsigned entry = layer.Entries;
    for (const ControllerState::ClipCall* call : now->TakeCalls(layer)) {
      bool isReceived = true;
      Guarded(this, [&] { isReceived = call->Make(*GetGameObject()); });
      if (progress != now) return;  // the call has deactivated the object
      if (!isReceived) Debug::LogError("No component of " + Name() + " handles the call of its clip", this);
      // The call has entered a state, so the remaining calls belong to a clip that was left.
      if (layer.Entries != entry) break;
    }
  }
}

void Animator::Update(float seconds) { Step(seconds); }
void Animator::FinishClip() { Step(0, true); }

void Animator::Activated() { progress = std::make_shared<Progress>(Controller.data); }

// Forgets the states and pending triggers but keeps the other parameters, which the first step
// after the next activation tests.
void Animator::Deactivated() {
  progress = nullptr;
  for (Value& value : values) {
    if (value.IsTrigger) value.Number = 0;
  }
}

void Animator::OnEnable() {
  place = static_cast<int>(enabledAnimators->size());
  enabledAnimators->push_back(this);
}

// Empties the slot instead of erasing it, so the places of other animators stay right, even while
// RunAnimators is in its loop.
void Animator::OnDisable() { enabledAnimators.Get()[place] = nullptr; }

void RunAnimators() {
  std::vector<Animator*>& animators = enabledAnimators;
  // Closing the gaps moves animators, so their places must be renumbered before any callback runs:
  // in a list of three with an empty middle, the last one moves from place 2 to 1. With an old
  // place, OnDisable would clear the wrong slot.
  std::erase(animators, nullptr);
  for (std::size_t i = 0; i < animators.size(); ++i) animators[i]->place = static_cast<int>(i);
  // `count` is fixed beforehand, so animators enabled during the loop first run in the next call.
  for (std::size_t i = 0, count = animators.size(); i < count; ++i) {  // the list can grow during the loop
    if (animators[i]) animators[i]->Step(Clocks().Delta);
  }
}

}  // namespace platform
