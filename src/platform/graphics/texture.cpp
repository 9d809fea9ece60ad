/*
 * Holds the pixels of flat, deep and cube textures in memory and loads, samples and copies them.
 * The base class corrects the size first, and the pixel blocks are then allocated from the
 * corrected size. Writes to a Texture2D pass through Changed, which drops the cached picture, and
 * positions pass through IndexOf, which wraps or clamps them. LoadImage replaces size, format and
 * pixels together, also when the file is invalid.
 */
#include "platform/graphics/texture.h"

#include <algorithm>
#include <bit>

#include "platform/core/assets.h"
#include "platform/core/bundle_data.h"
#include "platform/core/debug.h"
#include "platform/core/per_run.h"
#include "platform/graphics/image_file.h"
#include "platform/graphics/render_texture.h"
#include "platform/machine/files.h"
#include "platform/machine/screen.h"

namespace platform {
namespace {

REGISTER(Texture2D);
REGISTER(Texture3D);
REGISTER(Cubemap);

/// Makes the asset of a bundle's line such as `asset Skins/Red, Texture2D, Picture, red.png`.
Ref<Object> MakePicture(const AssetBundle::Source& source) {
  auto picture = New<Texture2D>(1, 1);
  bool isInside = BundleData::IsIn(source.Argument);
  picture->LoadImage(isInside ? BundleData::Read(source.Argument) : File::ReadAllBytes(source.File));
  // Set after loading, because a failed load clears the name. The folder and extension are
  // dropped, so `red.png` becomes "red".
  picture->SetName(std::filesystem::path(isInside ? source.AssetPath : source.Argument).stem().string());
  return picture;
}
// The initialiser of this constant registers the maker when the program starts.
const bool hasMaker = (AssetBundle::RegisterMaker("Picture", MakePicture), true);

std::size_t Area(int width, int height) { return static_cast<std::size_t>(width) * static_cast<std::size_t>(height); }

// Counts the halvings down to 1 by the longer side: 256 x 64 gives 9 levels, from 256 to 1.
int MipLevels(int width, int height) { return std::bit_width(static_cast<unsigned>(std::max(width, height))); }

std::size_t Wrapped(std::int64_t place, int size, WrapMode mode) {
  if (mode == WrapMode::Clamp) return static_cast<std::size_t>(std::clamp<std::int64_t>(place, 0, size - 1));
  // The remainder of a negative number is negative in C++, so the size is added: for size 4, -1
  // becomes 3 and 4 becomes 0.
  return static_cast<std::size_t>((place % size + size) % size);
}

}  // namespace

void Texture::SetSize(int newWidth, int newHeight) {
  if (newWidth < 1 || newHeight < 1) {
    Debug::LogError("A texture cannot be " + std::to_string(newWidth) + " x " + std::to_string(newHeight));
  }
  // Sizes of at least 1 keep TexelSize and Wrapped from dividing by zero.
  width = std::max(newWidth, 1);
  height = std::max(newHeight, 1);
}

// Width() and Height() give the corrected size, while the parameters may still be below 1.
Texture2D::Texture2D(int width, int height, TextureFormat format, bool mips, bool linear)
    : Texture(width, height), pixels(Area(Width(), Height()), format), hasMips(mips), isLinear(linear) {}

Object* Texture2D::CloneAsset() {
  auto* copy = new Texture2D(Width(), Height(), Format(), hasMips, isLinear);
  CopyFields(*copy, *this);
  // The pixels and the readable flag are not among the fields, so they are copied by hand. The
  // copy's ApplyCount starts at 0.
  copy->pixels = pixels;
  copy->isReadable = isReadable;
  return copy;
}

// Get the block here before writing to it, or Drawn keeps showing the old pixels.
PixelBlock& Texture2D::Changed() {
  Drawn.reset();
  return pixels;
}

int Texture2D::MipmapCount() const { return hasMips ? MipLevels(Width(), Height()) : 1; }

std::size_t Texture2D::IndexOf(std::int64_t x, std::int64_t y) const {
  return Wrapped(y, Height(), WrapMode) * static_cast<std::size_t>(Width()) + Wrapped(x, Width(), WrapMode);
}

// Pixel centres lie at half positions, hence the 0.5. With a width of 4, u = 0.5 gives x = 1.5, an
// even mix of columns 1 and 2. At u = 0, x is -0.5 and floor gives column -1, which wraps to 3 or
// clamps to 0.
Color Texture2D::GetPixelBilinear(float u, float v) const {
  float x = u * static_cast<float>(Width()) - 0.5f, y = v * static_cast<float>(Height()) - 0.5f;
  float left = std::floor(x), bottom = std::floor(y);
  std::int64_t column = TruncToInt32(left), row = TruncToInt32(bottom);
  auto blend = [](const Color& a, const Color& b, float t) { return a + (b - a) * t; };
  Color below = blend(GetPixel(column, row), GetPixel(column + 1, row), x - left);
  Color above = blend(GetPixel(column, row + 1), GetPixel(column + 1, row + 1), x - left);
  return blend(below, above, y - bottom);
}

void Texture2D::Reinitialize(int width, int height) {
  SetSize(width, height);
  // The format is kept, and SetSize must come first because the area is taken from the new size.
  Changed() = PixelBlock(Area(Width(), Height()), Format());
}

void Texture2D::Apply(bool updateMips, bool noLongerReadable) {
  ++applyCount;
  // Works one way: a later call with false does not make the texture readable again.
  if (noLongerReadable) isReadable = false;
}

void Texture2D::ReadPixels(const Rect& area, int x, int y) {
  auto target = RenderTexture::Active();
  std::int64_t width = target ? target->Width() : Screen::Width(),
               height = target ? target->Height() : Screen::Height();
  auto shown = RenderTexture::ShownPixels(target, static_cast<int>(width), static_cast<int>(height));
  std::int64_t left = TruncToInt32(area.X), bottom = TruncToInt32(area.Y);
  // The end is limited by the area, the target and this texture. Without the last limit, SetPixel
  // would wrap or clamp the surplus onto pixels inside the picture.
  std::int64_t right = std::min({left + TruncToInt32(area.Width), width, left + Width() - x});
  std::int64_t top = std::min({bottom + TruncToInt32(area.Height), height, bottom + Height() - y});
  for (std::int64_t row = std::max({bottom, std::int64_t{0}, bottom - y}); row < top; ++row) {
    // Skipped columns keep their offset: for an area starting at -10 and x = 0, copying starts at
    // column 0 of the target and writes to column 10 here.
    for (std::int64_t column = std::max({left, std::int64_t{0}, left - x}); column < right; ++column) {
      SetPixel(x + column - left, y + row - bottom, shown[static_cast<std::size_t>(row * width + column)]);
    }
  }
}

bool Texture2D::LoadImage(std::span<const std::uint8_t> file, bool markNonReadable) {
  auto image = ReadImage(file);
  if (image) {
    SetSize(image->Width, image->Height);
    // The format follows the file and replaces the one given to the constructor.
    Changed() = PixelBlock(image->Pixels.size(), image->HasAlpha ? TextureFormat::RGBA32 : TextureFormat::RGB24);
    pixels.SetColors32(image->Pixels);
  } else {  // shows the error texture
    constexpr int size = 8;
    // The sampling settings are reset too, so the error texture does not depend on earlier ones.
    SetName({});
    FilterMode = platform::FilterMode::Bilinear;
    WrapMode = platform::WrapMode::Repeat;
    AnisoLevel = 1;
    MipMapBias = 0;
    SetSize(size, size);
    Changed() = PixelBlock(size * size, TextureFormat::RGBA32);
    pixels.SetColors(std::vector(size * size, Color::Magenta));
  }
  Apply(true, markNonReadable);
  return image.has_value();
}

std::vector<std::uint8_t> Texture2D::EncodeToPng() const { return WritePng({Width(), Height(), true, GetPixels32()}); }

namespace {
// Creates the texture at the first request of a run. Later callers get the same object, so a
// change to its pixels shows for all of them.
Ref<Texture2D> Plain(PerRun<Ref<Texture2D>>& texture, const Color& color) {
  if (!*texture) {
    texture = New<Texture2D>(1, 1, TextureFormat::RGBA32, false);
    (*texture)->SetPixel(0, 0, color);
  }
  return *texture;
}
}  // namespace

Ref<Texture2D> Texture2D::White() {
  static PerRun<Ref<Texture2D>> white;
  return Plain(white, Color::White);
}
Ref<Texture2D> Texture2D::Black() {
  static PerRun<Ref<Texture2D>> black;
  return Plain(black, Color::Black);
}

// The member `depth` is declared before `pixels` and so is set first. `this->depth` reads its
// corrected value, not the parameter.
Texture3D::Texture3D(int width, int height, int depth, TextureFormat format, bool mips)
    : Texture(width, height),
      depth(std::max(depth, 1)),
      pixels(Area(Width(), Height()) * static_cast<std::size_t>(this->depth), format) {}

// Adds six blocks for each level: size 4 with mips has sides 4, 2 and 1, which makes 18 blocks.
Cubemap::Cubemap(int size, TextureFormat format, bool mips) : Texture(size, size) {
  for (int mip = 0; mip < (mips ? MipLevels(Width(), Width()) : 1); ++mip) {
    int side = std::max(Width() >> mip, 1);
    faces.insert(faces.end(), 6, PixelBlock(Area(side, side), format));
  }
}

PixelBlock& Cubemap::Level(int face, int mip) {
  if (face < 0 || face >= 6) ThrowIndexError(face, 6);
  if (mip < 0 || mip >= MipmapCount()) ThrowIndexError(mip, static_cast<std::size_t>(MipmapCount()));
  // The checks above must precede the cast, which would turn a negative index into a huge one.
  // Face 2 of level 1 is block 8.
  return faces[static_cast<std::size_t>(6 * mip + face)];
}

}  // namespace platform
