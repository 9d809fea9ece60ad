#pragma once

#include "framework/framework.h"

namespace game {

/// A flag that anybody can ask for. The instance that woke last counts.
class SceneFlag : public Behaviour {
 public:
  bool Value = true;
  FIELDS(Behaviour, Value)

  void Awake() override { Instance() = Ref<SceneFlag>(this); }
  static Ref<SceneFlag>& Instance();
};

}  // namespace game
