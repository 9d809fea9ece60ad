#pragma once

#include "platform/ui/graphic.h"

namespace game {

/// Draws its colour at the edges of the screen. The middle is transparent.
class EdgeShade : public platform::Graphic {
 public:
  FIELDS(Graphic)
  void OnPopulateMesh(platform::VertexHelper& mesh) override;
};

}  // namespace game
