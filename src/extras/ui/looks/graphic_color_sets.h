#pragma once

#include "framework/framework.h"
#include "platform/ui/graphic.h"

namespace game {

/// Changes the colours of several graphics at once.
class GraphicColorSets : public Behaviour {
 public:
  std::vector<Color> ColorsA, ColorsB;
  std::vector<Ref<Graphic>> Targets;
  FIELDS(Behaviour, ColorsA, ColorsB, Targets)

  void ApplyA() { Apply(ColorsA); }
  void ApplyB() { Apply(ColorsB); }
  void Apply(const std::vector<Color>& colours);
};

}  // namespace game
