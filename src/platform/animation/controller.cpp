/*
 * Builds the data that an animator runs on: layers of states, each with its conditions, writes and
 * timed calls, collected through chained calls on the state. Names become hashes at once, so a
 * state can refer to one that is added later, and a name that matches no state is not reported
 * here. Using a parameter in a condition or as a speed also declares it. The first call that adds
 * something creates the data; copies made after that share it, while copies of an empty controller
 * stay separate.
 */
#include "platform/animation/controller.h"

#include <algorithm>

namespace platform {

// Taking bytes as unsigned gives names beyond ASCII the same hash whether or not char is signed.
// Results can be negative.
int HashOfAnimatorName(std::string_view name) {  // FNV-1a hash
  std::uint32_t hash = 2166136261u;
  for (unsigned char c : name) hash = (hash ^ c) * 16777619u;
  return static_cast<int>(hash);
}

// The first declaration of a name decides its type. When("Mode", 2) followed by When("Mode")
// leaves one parameter of type Integer.
static int Declare(std::vector<AnimatorParameter>& parameters, std::string_view name, AnimatorParameterType type) {
  int hash = HashOfAnimatorName(name);
  if (std::none_of(parameters.begin(), parameters.end(), [=](const auto& known) { return known.Hash == hash; })) {
    parameters.push_back({std::string(name), type, hash});
  }
  return hash;
}

// The state keeps a reference to the parameter list, so that list must outlive it and must not
// move.
ControllerState::ControllerState(std::string_view name, float length, std::vector<AnimatorParameter>& parameters)
    : name(name), hash(HashOfAnimatorName(name)), length(length), parameters(parameters) {}

ControllerState& ControllerState::Add(std::string_view parameter, AnimatorParameterType type, Test test, int value) {
  conditions.push_back({Declare(parameters, parameter, type), test, value});
  return *this;
}

ControllerState& ControllerState::When(std::string_view boolean) {
  return Add(boolean, AnimatorParameterType::Bool, Test::True);
}
ControllerState& ControllerState::When(std::string_view integer, int value) {
  return Add(integer, AnimatorParameterType::Integer, Test::Equal, value);
}
ControllerState& ControllerState::Unless(std::string_view boolean) {
  return Add(boolean, AnimatorParameterType::Bool, Test::False);
}
ControllerState& ControllerState::On(std::string_view trigger) {
  return Add(trigger, AnimatorParameterType::Trigger, Test::Fired);
}

bool ControllerState::IsTriggered() const {
  return std::any_of(conditions.begin(), conditions.end(), [](const auto& c) { return c.Holds == Test::Fired; });
}

void ControllerState::AddSource(std::string_view state) { sources.push_back(HashOfAnimatorName(state)); }

ControllerState& ControllerState::Then(std::string_view state) {
  next = HashOfAnimatorName(state);
  return *this;
}

ControllerState& ControllerState::Loop() {
  isLooping = true;
  return *this;
}

ControllerState& ControllerState::SpeedBy(std::string_view parameter) {
  speedParameter = Declare(parameters, parameter, AnimatorParameterType::Float);
  return *this;
}

ControllerState& ControllerState::Write(std::function<void(GameObject&, float)> write) {
  return Add(ClipWrite{nullptr, {}, std::move(write)});
}

ControllerState& ControllerState::Add(ClipWrite write) {
  writes.push_back(std::move(write));
  return *this;
}

ControllerState& ControllerState::Add(ClipCall call) {
  // upper_bound places a call behind those with the same time, so equal times keep the order in
  // which they were added.
  auto later = std::upper_bound(calls.begin(), calls.end(), call.Time,
                                [](float time, const ClipCall& other) { return time < other.Time; });
  calls.insert(later, std::move(call));
  return *this;
}

// AtEnd calls added before this one sort ahead of it, those added later behind it.
ControllerState& ControllerState::Deactivate() {
  return Add(ClipCall{length, [](GameObject& object) {
                        object.SetActive(false);
                        return true;
                      }});
}

Controller::Data& Controller::Own() {
  if (!data) {
    data = std::make_shared<Data>();
    // One unnamed layer exists from the start, because State and Layer use the last layer without
    // a check.
    data->Layers.emplace_back();
  }
  return *data;
}

ControllerState& Controller::State(std::string_view name, float length) {
  Data& own = Own();
  auto& states = own.Layers.back().States;
  // Each state has its own allocation, so the returned reference stays valid while the vector
  // grows.
  states.emplace_back(new ControllerState(name, length, own.Parameters));
  return *states.back();
}

void Controller::Layer(std::string name) {
  auto& layers = Own().Layers;
  // A last layer without states is renamed instead of being left empty, so naming a layer before
  // the first state still gives a single layer.
  if (!layers.back().States.empty()) layers.emplace_back();
  layers.back().Name = std::move(name);
}

void Controller::Declare(std::string_view parameter, AnimatorParameterType type) {
  // The qualified name reaches the free function; unqualified, the member would hide it.
  platform::Declare(Own().Parameters, parameter, type);
}

}  // namespace platform
