#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "platform/core/color.h"

namespace platform {

/// A decoded picture, with row 0 at the bottom.
struct ImageData {
  int Width = 0, Height = 0;
  bool HasAlpha = false;
  std::vector<Color32> Pixels;
};

/// Reads a PNG or JPEG. Returns nothing if it is invalid or has more than `mostPixels`, because small files can contain
/// huge pictures.
std::optional<ImageData> ReadImage(std::span<const std::uint8_t> file, std::size_t mostPixels = std::size_t{1} << 26);
std::vector<std::uint8_t> WritePng(const ImageData& image);

}  // namespace platform
