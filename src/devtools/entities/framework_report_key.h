#pragma once

#include "framework/framework.h"
#include "platform/machine/input.h"

namespace game {

/// Prints all entities when the key is released.
class FrameworkReportKey : public Behaviour {
 public:
  static constexpr KeyCode Key = KeyCode::F12;

  FIELDS(Behaviour)

  void Update() override;
};

}  // namespace game
