#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "platform/core/color.h"

namespace platform {

/// A picture as a file holds it, with row 0 at the bottom.
struct ImageData {
  int Width = 0, Height = 0;
  bool HasAlpha = false;
  std::vector<Color32> Pixels;
};

std::optional<ImageData> ReadImage(std::span<const std::uint8_t> file);  // PNG or JPEG; none when it cannot be read
std::vector<std::uint8_t> WritePng(const ImageData& image);

}  // namespace platform
