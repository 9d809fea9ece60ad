#pragma once

#include "platform/picture/draw_list.h"

namespace platform {

/// Draws one picture after the other, and keeps its memory from each to the next.
class Rasteriser {
 public:
  Rasteriser();
  ~Rasteriser();

  Picture& Draw(const DrawList& list, int width,
                int height);  // it was transparent before, and stays until the next one

 private:
  struct Memory;
  std::unique_ptr<Memory> memory;
  std::unique_ptr<Rasteriser> coarse;  // for lists with fewer pixels
};

/// One picture alone.
Picture Rasterise(const DrawList& list, int width, int height);

}  // namespace platform
