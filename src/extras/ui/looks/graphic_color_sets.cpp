/*
 * Pairs targets and colours by index; surplus colours are ignored.
 */
#include "extras/ui/looks/graphic_color_sets.h"

namespace game {

void GraphicColorSets::Apply(const std::vector<Color>& colours) {
  for (int i = 0; i < static_cast<int>(Targets.size()); ++i) Targets[i]->SetColor(At(colours, i));
}

}  // namespace game
