#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}

namespace game {

/// Multiplies the number that its text shows at the start by a factor.
class ScaledNumberLabel : public Behaviour {
 public:
  float Factor = 1;
  FIELDS(Behaviour, Factor)
  int BaseValue = 0;
  void Apply();
  void Awake() override;

 private:
  Ref<Text> text;
};

}  // namespace game
