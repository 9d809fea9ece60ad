#pragma once

#include <functional>

#include "platform/core/component.h"
#include "platform/core/engine_event.h"
#include "platform/core/routine.h"

namespace platform {

/// A component with callbacks. The frame calls those that a class overrides.
class Behaviour : public Component {
 public:
  static constexpr bool EngineType = false;  // plain fields stay readable after destruction

  bool Enabled() const { return isEnabled; }
  void SetEnabled(bool value);
  bool IsActiveAndEnabled() const;
  // Lower numbers are called first, in each step of the frame and at quit.
  virtual int Order() const { return 0; }
  bool ComesBefore(const Behaviour& other) const;  // by `Order`, then by the time of waking

  virtual void Awake() {}
  virtual void OnEnable() {}
  virtual void Start() {}
  virtual void FixedUpdate() {}
  virtual void Update() {}
  virtual void LateUpdate() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  virtual void OnApplicationFocus(bool hasFocus) {}
  virtual void OnApplicationQuit() {}
  virtual void OnBeforeTransformParentChanged() {}
  virtual void OnTransformParentChanged() {}
  virtual void OnDidApplyAnimationProperties() {}

  template <auto Callback>  // the type of a method names the class that defines it
  static constexpr bool IsInherited = std::is_same_v<decltype(Callback), void (Behaviour::*)()>;
  /// Which of Start, FixedUpdate, Update and LateUpdate the class T overrides, one bit each. The frame calls no others.
  template <class T>
  static constexpr unsigned char FrameCallbacks =
      !requires { requires IsInherited<&T::Start>; } | !requires { requires IsInherited<&T::FixedUpdate>; } << 1 |
      !requires { requires IsInherited<&T::Update>; } << 2 | !requires { requires IsInherited<&T::LateUpdate>; } << 3;

  /// Calls `method` after this time, but never at once: with 0 seconds, the call is made when the frame next runs
  /// delayed calls. An inactive or disabled behaviour gets the call, too.
  template <class C>
  void InvokeAfter(float seconds, void (C::*method)()) {
    InvokeRepeating(seconds, 0, method);
  }
  template <class C>
  void InvokeRepeating(float delay, float period, void (C::*method)()) {
    Delay(delay, period, method, [this, method] { (static_cast<C*>(this)->*method)(); });
  }
  void CancelInvoke();  // cancels all delayed calls of this behaviour
  template <class C>
  void CancelInvoke(void (C::*method)()) {
    CancelDelayed(method);
  }
  bool IsInvoking() const;

  /// Runs the routine up to its first wait. Deactivating the object ends it; disabling the behaviour does not.
  Coroutine StartCoroutine(Routine routine);
  void StopCoroutine(const Coroutine& coroutine);
  void StopAllCoroutines();

  FIELDS(Component)  // without `Enabled`, which cloning copies separately

 private:
  friend struct ObjectAccess;
  bool IsBehaviour() const final { return true; }
  void Delay(float delay, float period, MethodKey method, std::function<void()> call);
  void CancelDelayed(MethodKey method);

  enum class Sleep : char { Asleep, Waking, Awake, Ended };
  bool isEnabled = true;
  Sleep sleep = Sleep::Asleep;  // whether Awake and OnDestroy were called
  bool isRunning = false;       // between OnEnable and OnDisable
  bool isStarted = false;       // Start was called
  bool hasRoutines = false;
  unsigned char callbacks = 0;  // FrameCallbacks of its class
  unsigned char lists = 0;      // bit set of the frame's lists that contain the behaviour
  std::uint64_t wakeNumber = 0;
};

/// Base of the engine's own behaviours: animators, lights, cameras, sound sources, user interface.
class EngineBehaviour : public Behaviour {
 public:
  static constexpr bool EngineType = true;
  FIELDS(Behaviour)
};

}  // namespace platform
