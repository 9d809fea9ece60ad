#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "platform/core/color.h"

namespace platform {

enum class TextureFormat {
  Alpha8 = 1,  // getters return 1 for red, green and blue
  RGB24 = 3,   // getters return 1 for alpha
  RGBA32 = 4,
  ARGB32 = 5,
  BGRA32 = 14,
  RGBAHalf = 17,  // RGBAHalf and BC6H keep exact values; the other formats clamp and round to bytes
  BC6H = 24,
  BC7 = 25,
};

/// The pixels of one picture in a given format. Row 0 is at the bottom.
class PixelBlock {
 public:
  PixelBlock() = default;
  PixelBlock(std::size_t count, TextureFormat format);  // all pixels are white

  TextureFormat Format() const { return format; }
  Color Get(std::size_t index) const;
  void Set(std::size_t index, const Color& color);
  std::size_t Count() const { return bytes.empty() ? floats.size() : bytes.size(); }

  // Setters throw if there are too few values, and ignore additional ones.
  std::vector<Color> Colors() const;
  void SetColors(std::span<const Color> colors);
  std::vector<Color32> Colors32() const;
  void SetColors32(std::span<const Color32> colors);

  // In the channel order of the format; four floats per pixel for formats with floats.
  std::vector<std::uint8_t> Raw() const;
  void SetRaw(std::span<const std::uint8_t> data);

 private:
  TextureFormat format = TextureFormat::RGBA32;
  std::vector<Color32> bytes;  // used by formats with bytes
  std::vector<Color> floats;   // used by formats with floats
};

}  // namespace platform
