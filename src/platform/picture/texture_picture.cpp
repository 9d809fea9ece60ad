/*
 * Turns textures into pictures that batches can sample, and keeps the result in the texture's
 * Drawn field until that is cleared. Render textures are drawn through TargetPicture, while a
 * Texture2D is copied and gets a chain of halved pictures. A picture of one colour shrinks to one
 * pixel, which lets PictureOf recognise white and return null.
 */
#include "platform/picture/texture_picture.h"

#include <algorithm>

#include "platform/graphics/render_texture.h"
#include "platform/picture/screen_picture.h"

namespace platform {
namespace {

/// Returns the mean, with the colours weighted by their alpha.
Color32 Mean(std::initializer_list<Color32> colors) {
  // Weighting keeps the hidden colour of transparent pixels out of the mean: one opaque red pixel
  // and three clear ones give pure red with alpha 0.25. If all are transparent, the plain mean is
  // used, which avoids a division by zero. The divisor 4 requires exactly four colours.
  Color sum = Color::Clear, plain = Color::Clear;
  for (const Color color : colors) {
    sum = sum + Color(color.R * color.A, color.G * color.A, color.B * color.A, color.A);
    plain = plain + color;
  }
  Color mean = sum.A > 0 ? sum : plain;
  float count = sum.A > 0 ? sum.A : 4;
  return Color32(Color(mean.R / count, mean.G / count, mean.B / count, sum.A / 4));
}

/// Returns the picture at half the size.
std::shared_ptr<const Picture> Halved(const Picture& picture) {
  // Ends the recursion: 8 x 4 leads to 4 x 2 and 2 x 1, which has no Half. An odd last row or
  // column is left out.
  if (picture.Width < 2 || picture.Height < 2) return {};
  auto half = std::make_shared<Picture>(Picture{picture.Width / 2, picture.Height / 2});
  half->Pixels.reserve(static_cast<std::size_t>(half->Width) * static_cast<std::size_t>(half->Height));
  for (int y = 0; y < half->Height; ++y) {
    const Color32* below = picture.Pixels.data() + std::ptrdiff_t{2} * y * picture.Width;
    const Color32* above = below + picture.Width;
    for (int x = 0; x < 2 * half->Width; x += 2) {
      half->Pixels.push_back(Mean({below[x], below[x + 1], above[x], above[x + 1]}));
    }
  }
  half->Half = Halved(*half);
  return half;
}

bool IsWhite(const Picture& picture) {
  return picture.Pixels.size() == 1 && picture.Pixels.front() == Color32(255, 255, 255);
}

/// Reduces a picture with only one colour to a single pixel.
Picture Shrunk(Picture picture) {
  const auto& pixels = picture.Pixels;
  bool isPlain =
      std::all_of(pixels.begin(), pixels.end(), [&](const Color32& pixel) { return pixel == pixels.front(); });
  return isPlain ? Picture{1, 1, {pixels.front()}} : std::move(picture);
}

std::shared_ptr<const Picture> Drawn(const Texture& texture, int parts) {
  // A target gets no Half chain, and it alone uses `parts`.
  if (auto* target = dynamic_cast<const RenderTexture*>(&texture)) {
    return std::make_shared<Picture>(Shrunk(TargetPicture(*target, parts)));
  }
  auto* pixels = dynamic_cast<const Texture2D*>(&texture);
  if (!pixels) return std::make_shared<Picture>(Picture{1, 1, {{255, 255, 255}}});
  auto picture = std::make_shared<Picture>(Shrunk({pixels->Width(), pixels->Height(), pixels->GetPixels32()}));
  picture->Half = Halved(*picture);
  return picture;
}

std::shared_ptr<const Picture> PictureOf(const Ref<Texture>& texture, int parts) {
  if (!texture) return {};
  if (!texture->Drawn) {
    // A transparent pixel, used if the texture needs itself to be drawn.
    texture->Drawn = std::make_shared<Picture>(Picture{1, 1, {{}}});
    // Drawing a target can lead back here for the same texture. The pixel set before this call
    // then ends the recursion.
    texture->Drawn = Drawn(*texture, parts);
  }
  return IsWhite(*texture->Drawn) ? nullptr : texture->Drawn;
}

}  // namespace

std::shared_ptr<const Picture> PictureOf(const Ref<Texture>& texture) { return PictureOf(texture, 1); }

std::shared_ptr<const Picture> MirrorPictureOf(const Ref<Texture>& texture) {
  struct Mirrored {
    int Texture = 0, Frame = 0;
    std::shared_ptr<const Picture> Shown;
  };
  static PerRun<Mirrored> last;
  if (!texture) return {};
  constexpr int frames = 3;
  // A picture taken in frame 10 also serves frames 11 and 12, and frame 13 asks again. There is
  // one slot, so a different texture replaces the stored one at once.
  const bool isFresh = last->Texture == texture->GetInstanceID() && Time::FrameCount() - last->Frame < frames;
  if (!isFresh) *last = {texture->GetInstanceID(), Time::FrameCount(), PictureOf(texture, 2)};
  return last->Shown;
}

}  // namespace platform
