#pragma once

#include "framework/framework.h"

namespace platform {
class Image;
}

namespace game {

/// Sizes an image so that it covers the rectangle of this object without distortion.
class SpriteCoverFitter : public Behaviour {
 public:
  Ref<platform::Image> Image;
  FIELDS(Behaviour, Image)

  void Fit();
};

}  // namespace game
