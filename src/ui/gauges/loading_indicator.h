#pragma once

#include "framework/component.h"
#include "ui/tutorial/step_behaviour.h"

namespace game {

/// Shows that something is loading. Can also free unused assets.
class LoadingIndicator : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Indicator;
  FIELDS(Behaviour, Indicator)

  bool IsVisible() const { return Indicator->ActiveSelf(); }
  void SetVisible(bool visible) { Indicator->SetActive(visible); }
  void UnloadUnused();
  static std::int64_t ReservedMemory();  // bytes

 private:
  Routine WaitRoutine();

  std::shared_ptr<AsyncOperation> unload;
};

/// Finishes its step after `Limit` seconds.
class LoadingTimer : public StepBehaviour {
 public:
  float Limit = 5;  // seconds
  FIELDS(StepBehaviour, Limit)

  float Total = 0;

  void Update() override;
};

}  // namespace game
