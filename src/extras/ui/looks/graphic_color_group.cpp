/*
 * Reads the colour once per call; later changes need another Apply.
 */
#include "extras/ui/looks/graphic_color_group.h"

#include "platform/ui/graphic.h"

namespace game {

void GraphicColorGroup::Apply() {
  Color color = GetComponent<Graphic>()->Color();
  for (auto& target : Targets) target->SetColor(color);
}

}  // namespace game
