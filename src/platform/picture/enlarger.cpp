/*
 * Stretches a picture by mixing neighbouring pixels in two passes. The constructor works out once
 * which two source columns each target column needs. `Fill` mixes two source rows at the source's
 * width, then spreads the result over those columns. The source is held by reference, so it must
 * outlive this object.
 */
#include "platform/picture/enlarger.h"

#include <algorithm>
#include <bit>

namespace platform {
namespace {

/// Mixes two channels at a time.
std::uint32_t Mix(std::uint32_t first, std::uint32_t second, std::uint32_t share) {
  constexpr std::uint32_t pair = 0xff00ff;
  // The two weights add up to 256, so a channel reaches at most 255 * 256 = 65280 and cannot spill
  // into its neighbour.
  const std::uint32_t rest = 256 - share;
  return (((first & pair) * rest + (second & pair) * share) >> 8 & pair) |
         (((first >> 8 & pair) * rest + (second >> 8 & pair) * share) & ~pair);
}

}  // namespace

Enlarger::Enlarger(const Picture& from, int width, int height) : from(from), height(height) {
  columns.reserve(static_cast<std::size_t>(width));
  for (int x = 0; x < width; ++x) columns.push_back(PlaceOf(x, width, from.Width));
}

Enlarger::Place Enlarger::PlaceOf(int pixel, int size, int sizeOfSource) {
  // Matches the centres of pixels. From 4 pixels to 8, pixel 3 is at 1.75 - 0.5 = 1.25: first 1,
  // second 2, share 64.
  const float middle = (static_cast<float>(pixel) + 0.5f) * static_cast<float>(sizeOfSource) / static_cast<float>(size);
  const float place = std::clamp(middle - 0.5f, 0.0f, static_cast<float>(sizeOfSource - 1));
  const int first = static_cast<int>(place);
  return {first, std::min(first + 1, sizeOfSource - 1),
          static_cast<std::uint32_t>((place - static_cast<float>(first)) * 256)};
}

void Enlarger::Fill(int row, Color32* pixels) const {
  const Place rows = PlaceOf(row, height, from.Height);
  const Color32 *below = &from.Pixels[static_cast<std::size_t>(rows.First) * static_cast<std::size_t>(from.Width)],
                *above = &from.Pixels[static_cast<std::size_t>(rows.Second) * static_cast<std::size_t>(from.Width)];
  // One buffer per thread, so that several threads can fill different rows at once.
  thread_local std::vector<std::uint32_t> mixed;
  mixed.resize(static_cast<std::size_t>(from.Width));
  for (std::size_t x = 0; x < mixed.size(); ++x)
    mixed[x] = Mix(std::bit_cast<std::uint32_t>(below[x]), std::bit_cast<std::uint32_t>(above[x]), rows.Share);
  for (const Place& column : columns) {
    *pixels++ = std::bit_cast<Color32>(Mix(mixed[static_cast<std::size_t>(column.First)],
                                           mixed[static_cast<std::size_t>(column.Second)], column.Share));
  }
}

}  // namespace platform
