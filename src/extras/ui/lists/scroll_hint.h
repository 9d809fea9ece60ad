#pragma once

#include "framework/framework.h"

namespace platform {
class Animator;
class ScrollRect;
}  // namespace platform

namespace game {

/// Visible until its list is scrolled to 70 % of its width.
class ScrollHint : public Behaviour {
 public:
  Ref<ScrollRect> List;
  FIELDS(Behaviour, List)
  void Awake() override;
  void Update() override;

 private:
  Ref<Animator> animator;
};

}  // namespace game
