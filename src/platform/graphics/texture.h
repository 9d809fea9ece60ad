#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "platform/core/geometry.h"
#include "platform/core/object.h"
#include "platform/graphics/pixel_block.h"

namespace platform {

enum class FilterMode { Point, Bilinear, Trilinear };
enum class WrapMode { Repeat, Clamp };

struct Picture;

/// A picture that materials refer to.
class Texture : public Object {
 public:
  int Width() const { return width; }
  int Height() const { return height; }
  Vector2 TexelSize() const { return {1.0f / static_cast<float>(width), 1.0f / static_cast<float>(height)}; }

  platform::FilterMode FilterMode = platform::FilterMode::Bilinear;
  platform::WrapMode WrapMode = platform::WrapMode::Repeat;
  int AnisoLevel = 1;
  float MipMapBias = 0;
  FIELDS(Object, FilterMode, WrapMode, AnisoLevel, MipMapBias)

  mutable std::shared_ptr<const Picture> Drawn;  // cached by the code that draws it, until the texture changes

 protected:
  Texture(int width, int height) { SetSize(width, height); }
  void SetSize(int newWidth, int newHeight);  // a size below 1 becomes 1, and an error is logged

 private:
  int width = 1, height = 1;
};

/// A picture created from data or from a file.
class Texture2D final : public Texture {
 public:
  Texture2D(int width, int height, TextureFormat format = TextureFormat::RGBA32, bool mips = true, bool linear = false);

  TextureFormat Format() const { return pixels.Format(); }
  int MipmapCount() const;
  bool IsReadable() const { return isReadable; }

  // WrapMode wraps or clamps positions outside of the picture.
  Color GetPixel(std::int64_t x, std::int64_t y) const { return pixels.Get(IndexOf(x, y)); }
  void SetPixel(std::int64_t x, std::int64_t y, const Color& color) { Changed().Set(IndexOf(x, y), color); }
  Color GetPixelBilinear(float u, float v) const;  // interpolates between the centres of four pixels

  std::vector<Color> GetPixels() const { return pixels.Colors(); }
  void SetPixels(std::span<const Color> colors) { Changed().SetColors(colors); }
  std::vector<Color32> GetPixels32() const { return pixels.Colors32(); }
  void SetPixels32(std::span<const Color32> colors) { Changed().SetColors32(colors); }
  std::vector<std::uint8_t> RawData() const { return pixels.Raw(); }
  void SetRawData(std::span<const std::uint8_t> data) { Changed().SetRaw(data); }

  void Reinitialize(int width, int height);  // discards the pixels
  void Apply(bool updateMips = true, bool noLongerReadable = false);
  int ApplyCount() const { return applyCount; }

  void ReadPixels(const Rect& area, int x, int y);  // copies from the active render texture or the screen

  /// Loads size and pixels of a PNG or JPEG. Returns false and shows the error texture if the file is invalid.
  bool LoadImage(std::span<const std::uint8_t> file, bool markNonReadable = false);
  std::vector<std::uint8_t> EncodeToPng() const;

  static Ref<Texture2D> White();
  static Ref<Texture2D> Black();

 private:
  Object* CloneAsset() override;
  std::size_t IndexOf(std::int64_t x, std::int64_t y) const;
  PixelBlock& Changed();

  PixelBlock pixels;
  bool hasMips, isLinear, isReadable = true;
  int applyCount = 0;
};

/// Pixels with width, height and depth.
class Texture3D final : public Texture {
 public:
  Texture3D(int width, int height, int depth, TextureFormat format = TextureFormat::RGBA32, bool mips = true);
  int Depth() const { return depth; }
  std::vector<Color> GetPixels() const { return pixels.Colors(); }
  void SetPixels(std::span<const Color> colors) { pixels.SetColors(colors); }  // row by row, slice by slice
  void Apply(bool updateMips = true) {}

 private:
  int depth;
  PixelBlock pixels;
};

/// Six square pictures around a point: +x, -x, +y, -y, +z, -z.
class Cubemap final : public Texture {
 public:
  explicit Cubemap(int size, TextureFormat format = TextureFormat::RGBA32, bool mips = true);
  int MipmapCount() const { return static_cast<int>(faces.size()) / 6; }
  std::vector<Color> GetPixels(int face, int mip = 0) const { return Level(face, mip).Colors(); }
  void SetPixels(std::span<const Color> colors, int face, int mip = 0) { Level(face, mip).SetColors(colors); }

 private:
  PixelBlock& Level(int face, int mip);
  const PixelBlock& Level(int face, int mip) const { return const_cast<Cubemap*>(this)->Level(face, mip); }
  std::vector<PixelBlock> faces;  // the six faces of a mip level, then those of the next level
};

}  // namespace platform
