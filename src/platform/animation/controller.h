#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/core/game_object.h"

namespace platform {

enum class AnimatorParameterType { Bool, Integer, Float, Trigger };

struct AnimatorParameter {
  std::string Name;
  AnimatorParameterType Type;
  int Hash;  // of the name
};
int HashOfAnimatorName(std::string_view name);

/// One state of a controller: when it is entered, what its clip changes, and which methods it calls.
///
/// Example: `clips.State("Open", 0.3f).When("Shown").Write(&CanvasGroup::Alpha, 0, 1);`
class ControllerState {
 public:
  // A state is entered when all its conditions hold. A state without conditions is entered only by `Then` and `Play`.
  ControllerState& When(std::string_view boolean);
  ControllerState& When(std::string_view integer, int value);
  ControllerState& Unless(std::string_view boolean);
  ControllerState& On(std::string_view trigger);  // resets the trigger
  template <class... Names>
  ControllerState& From(const Names&... states) {  // allows only these source states; by default all
    (AddSource(states), ...);
    return *this;
  }
  // The next state when the clip has ended and no other state's conditions hold.
  ControllerState& Then(std::string_view state);

  ControllerState& Loop();
  // A float parameter that scales the clip's time; negative values play it backwards.
  ControllerState& SpeedBy(std::string_view parameter);

  /// Changes a field in every step of the state, and keeps the end value after the clip's end. Changes the first T on
  /// the same object, or else on its children, including inactive ones.
  template <class T, class V>
  ControllerState& Write(V T::* field, std::type_identity_t<V> from, std::type_identity_t<V> to) {
    return Add(ClipWrite{&Nearest<T>, [=](Component& target, float t) {
                           V value = t <= 0 ? from : t >= 1 ? to : static_cast<V>(from + (to - from) * t);
                           V& written = static_cast<T&>(target).*field;
                           bool changes = !(written == value);
                           written = value;
                           return changes;
                         }});
  }
  ControllerState& Write(std::function<void(GameObject&, float t)> write);  // t runs from 0 to 1

  /// Calls a method of the first T when the clip reaches this time. Not called if the clip is left earlier or runs
  /// backwards.
  template <class T, class R>
  ControllerState& At(float seconds, R (T::*method)()) {
    return Add(ClipCall{seconds, [method](GameObject& object) {
                          auto target = object.GetComponentInChildren<T>(true);
                          if (target) ((*target).*method)();
                          return static_cast<bool>(target);
                        }});
  }
  template <class T, class R>
  ControllerState& AtEnd(R (T::*method)()) {
    return At(length, method);
  }
  ControllerState& Deactivate();  // deactivates the animator's object at the end of the clip

 private:
  friend class Animator;
  friend class Controller;
  enum class Test { True, False, Equal, Fired };
  struct Condition {
    int Parameter;
    Test Holds;
    int Value;
  };
  struct ClipWrite {
    Ref<Component> (*Find)(const GameObject&);
    std::function<bool(Component&, float t)> Apply;  // returns whether the value has changed
    std::function<void(GameObject&, float t)> Free;  // used in place of Find and Apply
  };
  struct ClipCall {
    float Time;
    std::function<bool(GameObject&)> Make;  // returns false if no component receives the call
  };

  ControllerState(std::string_view name, float length, std::vector<AnimatorParameter>& parameters);
  template <class T>
  static Ref<Component> Nearest(const GameObject& object) {
    return object.GetComponentInChildren<T>(true);
  }
  bool IsTriggered() const;  // whether a trigger is among the conditions
  void AddSource(std::string_view state);
  ControllerState& Add(std::string_view parameter, AnimatorParameterType type, Test test, int value = 0);
  ControllerState& Add(ClipWrite write);
  ControllerState& Add(ClipCall call);

  std::string name;
  int hash;  // of the name
  float length;
  std::vector<AnimatorParameter>& parameters;  // of the controller
  std::vector<Condition> conditions;
  std::vector<int> sources;
  int next = 0, speedParameter = 0;  // 0 if not set
  bool isLooping = false;
  std::vector<ClipWrite> writes;
  std::vector<ClipCall> calls;  // sorted by time
};

/// The states of an animator, in order of precedence. Each step enters the first state whose conditions hold. Every
/// activation starts in the first state. Copies share their states.
class Controller {
 public:
  ControllerState& State(std::string_view name, float length = 0);
  void Layer(std::string name);  // starts a new layer for the states that follow
  void Declare(std::string_view parameter, AnimatorParameterType type);  // for parameters that no condition names
  bool IsEmpty() const { return !data; }

 private:
  friend class Animator;
  struct StateLayer {
    std::string Name;
    std::vector<std::unique_ptr<ControllerState>> States;
  };
  struct Data {
    std::vector<AnimatorParameter> Parameters;
    std::vector<StateLayer> Layers;
  };
  Data& Own();

  std::shared_ptr<Data> data;
};

template <>
struct KindFor<Controller> : PlainKind<Controller> {};

}  // namespace platform
