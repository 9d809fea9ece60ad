#pragma once

#include "framework/framework.h"

namespace game {

/// Holds a flag that any code can read. The latest instance is used.
class SceneFlag : public Behaviour {
 public:
  bool Value = true;
  FIELDS(Behaviour, Value)

  void Awake() override { Instance() = Ref<SceneFlag>(this); }
  static Ref<SceneFlag>& Instance();
};

}  // namespace game
