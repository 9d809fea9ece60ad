#pragma once

#include "platform/picture/draw_list.h"

namespace platform {

/// Draws pictures, and reuses its memory for the next one.
class Rasteriser {
 public:
  Rasteriser();
  ~Rasteriser();

  Picture& Draw(const DrawList& list, int width,
                int height);  // the background is transparent; the picture is valid until the next call

 private:
  struct Memory;
  std::unique_ptr<Memory> memory;
  std::unique_ptr<Rasteriser> coarse;  // draws lists with fewer pixels
};

/// Draws a single picture.
Picture Rasterise(const DrawList& list, int width, int height);

}  // namespace platform
