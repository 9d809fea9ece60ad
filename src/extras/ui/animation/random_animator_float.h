#pragma once

#include "framework/framework.h"

namespace game {

/// Gives the animator on the same object a random speed at the start.
class RandomAnimatorFloat : public Behaviour {
 public:
  static constexpr std::string_view Parameter = "Speed";

  float Minimum = 0, Maximum = 1;
  FIELDS(Behaviour, Minimum, Maximum)

  void Start() override;
};

}  // namespace game
