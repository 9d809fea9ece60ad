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

/// One state of a controller: when it is entered, what its clip writes, and whom it calls.
///
/// The words read like the rule: `clips.State("Open", 0.3f).When("Shown").Write(&CanvasGroup::Alpha, 0, 1);`
class ControllerState {
 public:
  // All conditions must hold for the state to be entered; one without any is entered by `Then` and `Play` only.
  ControllerState& When(std::string_view boolean);
  ControllerState& When(std::string_view integer, int value);
  ControllerState& Unless(std::string_view boolean);
  ControllerState& On(std::string_view trigger);  // which is used up
  template <class... Names>
  ControllerState& From(const Names&... states) {  // only from these; without it from every state
    (AddSource(states), ...);
    return *this;
  }
  ControllerState& Then(std::string_view state);  // when the clip has ended and nothing else applies

  ControllerState& Loop();
  ControllerState& SpeedBy(std::string_view parameter);  // a float that scales the clip's time; below 0 it runs back

  /// On every step while the state lasts, at the end value after the clip's end. Writes to the nearest T: on the own
  /// object, then on its children, inactive ones included.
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

  /// Calls a method of the nearest T when the clip passes that moment. Calls of a clip that is left early are not made,
  /// nor those of one that runs back.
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
  ControllerState& Deactivate();  // the animator's object, at the end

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
    std::function<bool(Component&, float t)> Apply;  // whether that changes anything
    std::function<void(GameObject&, float t)> Free;  // instead of both
  };
  struct ClipCall {
    float Time;
    std::function<bool(GameObject&)> Make;  // false without a receiver
  };

  ControllerState(std::string_view name, float length, std::vector<AnimatorParameter>& parameters);
  template <class T>
  static Ref<Component> Nearest(const GameObject& object) {
    return object.GetComponentInChildren<T>(true);
  }
  bool IsTriggered() const;  // a trigger is among the conditions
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
  int next = 0, speedParameter = 0;  // 0 for none
  bool isLooping = false;
  std::vector<ClipWrite> writes;
  std::vector<ClipCall> calls;  // by time
};

/// What an animator follows: states in order of precedence. In each step the first one whose conditions hold is the one
/// to be in; the first of all is where every activation starts. Copies share their states.
class Controller {
 public:
  ControllerState& State(std::string_view name, float length = 0);
  void Layer(std::string name);  // the states that follow belong to a further one
  void Declare(std::string_view parameter, AnimatorParameterType type);  // one that no condition names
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
