#pragma once

#include "framework/component.h"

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

}  // namespace game
