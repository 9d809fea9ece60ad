#pragma once

#include "platform/picture/draw_list.h"

namespace platform {

/// Gives a picture more pixels, row by row. Between its own ones it mixes them.
class Enlarger {
 public:
  Enlarger(const Picture& from, int width, int height);
  void Fill(int row, Color32* pixels) const;

 private:
  struct Place {
    int First, Second;
    std::uint32_t Share;  // of the second one, in 256 steps
  };
  static Place PlaceOf(int pixel, int size, int sizeOfSource);

  const Picture& from;
  int height;
  std::vector<Place> columns;
};

}  // namespace platform
