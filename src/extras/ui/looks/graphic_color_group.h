#pragma once

#include "framework/framework.h"

namespace platform {
class Graphic;
}

namespace game {

/// Copies the colour of its own graphic to other graphics.
class GraphicColorGroup : public Behaviour {
 public:
  std::vector<Ref<Graphic>> Targets;
  FIELDS(Behaviour, Targets)
  void Apply();
};

}  // namespace game
