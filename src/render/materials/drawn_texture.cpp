/*
 * Fills a texture by calling a formula once for each pixel, row by row.
 */
#include "render/materials/drawn_texture.h"

namespace game {

Ref<Texture2D> DrawnTexture(int width, int height, const std::function<Color(float x, float y)>& colorAt) {
  const Vector2 size(static_cast<float>(width), static_cast<float>(height));
  std::vector<Color> pixels;
  // Samples the centres of the pixels: a width of 4 gives x = 0.125, 0.375, 0.625 and 0.875.
  for (int i = 0; i < width * height; ++i)
    pixels.push_back(colorAt((i % width + 0.5f) / size.X, (i / width + 0.5f) / size.Y));
  Ref<Texture2D> texture = New<Texture2D>(width, height);
  texture->SetPixels(pixels);
  texture->Apply();
  return texture;
}

}  // namespace game
