#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/animation/controller.h"
#include "platform/core/behaviour.h"

namespace platform {

/// A parameter or state, identified by its name or the name's hash.
struct AnimatorKey {
  AnimatorKey(int hash) : Hash(hash) {}
  AnimatorKey(std::string_view name) : Hash(HashOfAnimatorName(name)), Name(name) {}
  AnimatorKey(const std::string& name) : AnimatorKey(std::string_view(name)) {}
  AnimatorKey(const char* name) : AnimatorKey(std::string_view(name)) {}
  int Hash;
  std::string_view Name;  // empty if only the hash is known
};

struct AnimatorStateInfo {
  int ShortNameHash = 0;
  float Length = 0;          // seconds
  float NormalizedTime = 0;  // exceeds 1 after the end; the fraction is the position in a looping clip
  bool IsName(std::string_view name) const;
};

struct AnimatorWrite {
  std::string Name;
  double Value;  // bool: 0 or 1; trigger: 1 when set, 0 when reset
  int Order;     // sequence number among the writes to all animators
};

/// Changes an object according to the states of its controller, which parameters select.
///
/// While the object is inactive, parameters other than triggers are kept and can be read and written. The state is not
/// kept: every activation starts in the first one. Disabling only pauses the animator.
class Animator : public EngineBehaviour {
 public:
  Animator();
  ~Animator() override;

  platform::Controller Controller;  // if empty, only parameters work
  float Speed = 1;
  FIELDS(EngineBehaviour, Controller, Speed)

  // A value can be read immediately, even if the controller does not declare the parameter.
  bool GetBool(AnimatorKey parameter) const;
  void SetBool(AnimatorKey parameter, bool value);
  int GetInteger(AnimatorKey parameter) const;
  void SetInteger(AnimatorKey parameter, int value);
  float GetFloat(AnimatorKey parameter) const;
  void SetFloat(AnimatorKey parameter, float value);
  void SetTrigger(AnimatorKey parameter);  // ignored while the animator is inactive or disabled
  void ResetTrigger(AnimatorKey parameter);
  std::vector<AnimatorParameter> Parameters() const;  // only parameters that the controller declares

  void Play(AnimatorKey state, int layer = 0, float normalizedTime = 0);  // enters the state immediately
  void Update(float seconds);  // an additional step; with 0 seconds, conditions and writes apply without time passing
  using EngineBehaviour::Update;

  int GetLayerIndex(std::string_view name) const;  // -1 for an unknown name
  float GetLayerWeight(int layer) const;
  void SetLayerWeight(int layer, float weight);  // with weight 0, clips of the layer change nothing

  /// True from the step that changes the state until the next step. Until then, the old state is the current state,
  /// although the clip of the new state already runs.
  bool IsInTransition(int layer) const;
  AnimatorStateInfo GetCurrentAnimatorStateInfo(int layer) const;
  AnimatorStateInfo GetNextAnimatorStateInfo(int layer) const;
  bool IsInitialized() const;  // whether the object is active

  static int StringToHash(std::string_view name);

  // For tests.
  std::vector<AnimatorWrite> Writes() const;  // writes to its parameters, in order
  void FinishClip();                          // jumps to the end of the current clips and makes their remaining calls
  void SetState(std::string_view name, float length, float normalizedTime, int layer = 0);

  void OnEnable() override;
  void OnDisable() override;

 private:
  friend void RunAnimators();
  struct Progress;  // the current states, while the object is active

  void Activated() override;
  void Deactivated() override;
  struct Value {
    int Parameter;
    double Number;
    bool IsTrigger;
  };
  Value* Find(int parameter);
  void Set(AnimatorKey parameter, double number, bool asTrigger = false);
  double Get(int parameter) const;
  bool DeclaresTrigger(int parameter) const;
  Progress* GetProgress() const;  // null while inactive; restarts if the controller was replaced
  void Step(double seconds, bool toTheEnd = false);

  std::vector<Value> values;
  std::vector<float> weights;  // of the layers; missing ones are 1
  mutable std::shared_ptr<Progress> progress;
  int place = -1;  // index in the list of enabled animators
};

}  // namespace platform
