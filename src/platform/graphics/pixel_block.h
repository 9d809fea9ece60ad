#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "platform/core/color.h"

namespace platform {

enum class TextureFormat {
  Alpha8 = 1,  // reads back with rgb 1
  RGB24 = 3,   // reads back with alpha 1
  RGBA32 = 4,
  ARGB32 = 5,
  BGRA32 = 14,
  RGBAHalf = 17,  // this and BC6H keep what they get, the others clamp and round to bytes
  BC6H = 24,
  BC7 = 25,
};

/// Pixels of one picture in a format. Row 0 is at the bottom.
class PixelBlock {
 public:
  PixelBlock() = default;
  PixelBlock(std::size_t count, TextureFormat format);  // white

  TextureFormat Format() const { return format; }
  Color Get(std::size_t index) const;
  void Set(std::size_t index, const Color& color);
  std::size_t Count() const { return bytes.empty() ? floats.size() : bytes.size(); }

  // Setting throws when there are too few, and ignores what is too many.
  std::vector<Color> Colors() const;
  void SetColors(std::span<const Color> colors);
  std::vector<Color32> Colors32() const;
  void SetColors32(std::span<const Color32> colors);

  std::vector<std::uint8_t> Raw() const;  // in the order of the format's channels; four floats where it keeps floats
  void SetRaw(std::span<const std::uint8_t> data);

 private:
  TextureFormat format = TextureFormat::RGBA32;
  std::vector<Color32> bytes;  // either these
  std::vector<Color> floats;   // or these
};

}  // namespace platform
