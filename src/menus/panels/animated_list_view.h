#pragma once

#include "framework/framework.h"

namespace game {

/// A list that opens over the screen.
class AnimatedListView : public Behaviour {
 public:
  FIELDS(Behaviour)
  virtual void Close() { GetGameObject()->SetActive(false); }
};

}  // namespace game
