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

/// PNG or JPEG. None when it cannot be read, or has more pixels: small files can unpack to any size.
std::optional<ImageData> ReadImage(std::span<const std::uint8_t> file, std::size_t mostPixels = std::size_t{1} << 26);
std::vector<std::uint8_t> WritePng(const ImageData& image);

}  // namespace platform
