#pragma once

#include "framework/framework.h"
#include "platform/ui/toggle.h"

namespace game {

/// A mark at the right edge of a toggle. It shows while the toggle is on.
class ToggleMark : public Behaviour {
 public:
  Ref<platform::Toggle> Toggle;
  FIELDS(Behaviour, Toggle)

  static void AddTo(platform::Toggle& toggle);
  void Update() override;
};

}  // namespace game
