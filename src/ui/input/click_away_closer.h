#pragma once

#include "framework/framework.h"

namespace game {

/// Switches its object off when a mouse button is released anywhere.
class ClickAwayCloser : public Behaviour {
 public:
  bool Pinned = false;
  FIELDS(Behaviour, Pinned)

  void Pin() { Pinned = true; }
  void Unpin() { Pinned = false; }
  void Update() override;
};

}  // namespace game
