#pragma once

#include "framework/framework.h"

namespace game {

// The behaviours in this file show, hide or destroy objects after some time.

/// Deactivates its object some time after each activation.
class DelayedDeactivate : public Behaviour {
 public:
  float Delay = 3;  // seconds
  FIELDS(Behaviour, Delay)
  bool Pending = false;

  void OnEnable() override;
  void Update() override;

 private:
  void Deactivate() { GetGameObject()->SetActive(false); }
};

/// Hides an object for a while.
class TimedReshow : public Behaviour {
 public:
  Ref<GameObject> Target;
  float Delay = 1;  // seconds
  FIELDS(Behaviour, Target, Delay)

  void Hide() {
    Target->SetActive(false);
    InvokeAfter(Delay, &TimedReshow::Show);
  }
  void CancelShow() { CancelInvoke(&TimedReshow::Show); }
  void Show() { Target->SetActive(true); }
};

/// Destroys its object, or the root object above it, after some time.
class TimedSelfDestroy : public Behaviour {
 public:
  float Delay = 1.5f;  // seconds
  bool DestroyRoot = false;
  FIELDS(Behaviour, Delay, DestroyRoot)
  void Start() override;
};

/// Activates another object shortly after its own object was activated.
class DelayedActivation : public Behaviour {
 public:
  Ref<GameObject> Target;
  float Delay = 0.3f;  // seconds
  FIELDS(Behaviour, Target, Delay)

  void OnEnable() override { InvokeAfter(Delay, &DelayedActivation::ActivateTarget); }
  void OnDisable() override;
  void ActivateTarget() { Target->SetActive(true); }
  void DeactivateTarget() { Target->SetActive(false); }
};

/// Destroys its object when the game's clock passes this time.
class DestroyAtTime : public Behaviour {
 public:
  float DestroyTime = 0;
  FIELDS(Behaviour, DestroyTime)

  void Update() override;
};

}  // namespace game
