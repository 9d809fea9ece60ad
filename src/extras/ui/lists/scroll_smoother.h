#pragma once

#include "framework/framework.h"

namespace platform {
class Scrollbar;
}  // namespace platform

namespace game {

/// Moves a scroll bar smoothly from 0 to its former position.
class ScrollSmoother : public Behaviour {
 public:
  Ref<platform::Scrollbar> Scrollbar;
  FIELDS(Behaviour, Scrollbar)
  bool Animating = false;
  float Target = 0;

  void Begin();
  void Reset();
  void Update() override;
};

}  // namespace game
