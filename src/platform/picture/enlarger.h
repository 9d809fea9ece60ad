#pragma once

#include "platform/picture/draw_list.h"

namespace platform {

/// Enlarges a picture row by row, by interpolating between its pixels.
class Enlarger {
 public:
  Enlarger(const Picture& from, int width, int height);
  void Fill(int row, Color32* pixels) const;

 private:
  struct Place {
    int First, Second;
    std::uint32_t Share;  // weight of the second pixel, from 0 to 256
  };
  static Place PlaceOf(int pixel, int size, int sizeOfSource);

  const Picture& from;
  int height;
  std::vector<Place> columns;
};

}  // namespace platform
