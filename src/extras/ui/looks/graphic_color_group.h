#pragma once

#include "framework/framework.h"

namespace platform {
class Graphic;
}

namespace game {

/// Gives its own graphic's colour to others.
class GraphicColorGroup : public Behaviour {
 public:
  std::vector<Ref<Graphic>> Targets;
  FIELDS(Behaviour, Targets)
  void Apply();
};

}  // namespace game
