#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/animation/controller.h"
#include "platform/core/behaviour.h"

namespace platform {

/// A parameter or state, given by its name or by the hash of it.
struct AnimatorKey {
  AnimatorKey(int hash) : Hash(hash) {}
  AnimatorKey(std::string_view name) : Hash(HashOfAnimatorName(name)), Name(name) {}
  AnimatorKey(const std::string& name) : AnimatorKey(std::string_view(name)) {}
  AnimatorKey(const char* name) : AnimatorKey(std::string_view(name)) {}
  int Hash;
  std::string_view Name;  // empty when given by hash
};

struct AnimatorStateInfo {
  int ShortNameHash = 0;
  float Length = 0;          // seconds
  float NormalizedTime = 0;  // runs on past 1; the fraction is the place in a looping clip
  bool IsName(std::string_view name) const;
};

struct AnimatorWrite {
  std::string Name;
  double Value;  // 0 and 1 for truth values, 1 for a trigger that was set and 0 for one that was reset
  int Order;     // among the writes to all animators
};

/// Moves an object through the states of its controller, steered by parameters.
///
/// Parameters other than triggers are kept while the object is inactive, and can be read and written. The state is not:
/// every activation starts in the first one. Disabling only freezes.
class Animator : public EngineBehaviour {
 public:
  Animator();
  ~Animator() override;

  platform::Controller Controller;  // empty: parameters only
  float Speed = 1;
  FIELDS(EngineBehaviour, Controller, Speed)

  // A value is read back at once, also one that the controller does not declare.
  bool GetBool(AnimatorKey parameter) const;
  void SetBool(AnimatorKey parameter, bool value);
  int GetInteger(AnimatorKey parameter) const;
  void SetInteger(AnimatorKey parameter, int value);
  float GetFloat(AnimatorKey parameter) const;
  void SetFloat(AnimatorKey parameter, float value);
  void SetTrigger(AnimatorKey parameter);  // counts only while the animator is active and enabled
  void ResetTrigger(AnimatorKey parameter);
  std::vector<AnimatorParameter> Parameters() const;  // those that the controller declares

  void Play(AnimatorKey state, int layer = 0, float normalizedTime = 0);  // enters it at once
  void Update(float seconds);  // a step of its own; with 0 conditions and writes apply without time passing
  using EngineBehaviour::Update;

  int GetLayerIndex(std::string_view name) const;  // −1 for an unknown one
  float GetLayerWeight(int layer) const;
  void SetLayerWeight(int layer, float weight);  // with 0 its clips write nothing

  /// In a transition from the step that changes the state to the next one: the new state, whose clip already runs, is
  /// the next one, and the old one still the current.
  bool IsInTransition(int layer) const;
  AnimatorStateInfo GetCurrentAnimatorStateInfo(int layer) const;
  AnimatorStateInfo GetNextAnimatorStateInfo(int layer) const;
  bool IsInitialized() const;  // its object is active

  static int StringToHash(std::string_view name);

  // For tests.
  std::vector<AnimatorWrite> Writes() const;  // to its parameters, in order
  void FinishClip();                          // jumps to the end of the current clips and makes their outstanding calls
  void SetState(std::string_view name, float length, float normalizedTime, int layer = 0);

  void OnEnable() override;
  void OnDisable() override;

 private:
  friend void RunAnimators();
  struct Progress;  // through the controller, while the object is active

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
  Progress* GetProgress() const;  // none while inactive; starts anew when the controller was replaced
  void Step(double seconds, bool toTheEnd = false);

  std::vector<Value> values;
  std::vector<float> weights;  // of layers; absent ones are 1
  mutable std::shared_ptr<Progress> progress;
  int place = -1;  // in the list of enabled animators
};

}  // namespace platform
