#include "platform/graphics/image_file.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <limits>
#include <memory>

namespace {

constexpr std::size_t largestSide = 16384;
constexpr std::size_t largestPicture = std::size_t{1} << 26;  // pixels

// Small files can unpack to any size: what no allowed picture needs is not given out.
constexpr std::size_t largestMemory = 5 * largestPicture;
void* Allocate(std::size_t size) { return size <= largestMemory ? std::malloc(size) : nullptr; }
void* Reallocate(void* memory, std::size_t size) {
  return size <= largestMemory ? std::realloc(memory, size) : nullptr;
}

}  // namespace

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wsign-compare"
#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STBI_MALLOC Allocate
#define STBI_REALLOC Reallocate
#define STBI_FREE std::free
#include <stb/stb_image.h>
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

namespace platform {
namespace {

using Memory = std::unique_ptr<std::uint8_t, void (*)(void*)>;

std::vector<Color32> UpsideDown(const Color32* pixels, std::size_t width, std::size_t height) {
  std::vector<Color32> turned(width * height);
  for (std::size_t row = 0; row < height; ++row) {
    std::copy_n(pixels + row * width, width, turned.data() + (height - 1 - row) * width);
  }
  return turned;
}

}  // namespace

std::optional<ImageData> ReadImage(std::span<const std::uint8_t> file) {
  if (file.empty() || file.size() > std::numeric_limits<int>::max()) return {};
  int length = static_cast<int>(file.size()), width = 0, height = 0, channels = 0;
  if (!stbi_info_from_memory(file.data(), length, &width, &height, &channels)) return {};
  auto columns = static_cast<std::size_t>(width), rows = static_cast<std::size_t>(height);
  if (width < 1 || height < 1 || columns > largestSide || rows > largestSide || columns * rows > largestPicture) {
    return {};
  }
  Memory pixels(stbi_load_from_memory(file.data(), length, &width, &height, &channels, 4), std::free);
  if (!pixels) return {};
  static_assert(sizeof(Color32) == 4);
  bool isJpeg = file[0] == 0xFF;
  return ImageData{width, height, !isJpeg, UpsideDown(reinterpret_cast<const Color32*>(pixels.get()), columns, rows)};
}

std::vector<std::uint8_t> WritePng(const ImageData& image) {
  auto pixels =
      UpsideDown(image.Pixels.data(), static_cast<std::size_t>(image.Width), static_cast<std::size_t>(image.Height));
  int length = 0;
  Memory file(stbi_write_png_to_mem(reinterpret_cast<const unsigned char*>(pixels.data()), 4 * image.Width, image.Width,
                                    image.Height, 4, &length),
              std::free);
  if (!file) throw OverflowError("the picture is too large for a PNG");
  return {file.get(), file.get() + length};
}

}  // namespace platform
