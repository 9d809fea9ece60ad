#pragma once

#include "platform/ui/graphic.h"

namespace game {

/// Its colour at the edge of the screen, and nothing in the middle.
class EdgeShade : public platform::Graphic {
 public:
  FIELDS(Graphic)
  void OnPopulateMesh(platform::VertexHelper& mesh) override;
};

}  // namespace game
