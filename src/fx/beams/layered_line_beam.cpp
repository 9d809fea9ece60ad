/*
 * Animates a beam made of several lines along the same points. Init gives each line its own copy
 * of its material, sets the texture repetition and places the points; Update then changes widths
 * and colours over a repeating period and scrolls the texture. Awake must run before Init, since
 * it sizes TextureScales. Period must be above 0, because Update divides by it.
 */
#include "fx/beams/layered_line_beam.h"

namespace game {

REGISTER(LayeredLineBeam);

void LayeredLineBeam::Init(const std::vector<float>& offsets, const std::vector<Vector3>& points) {
  float length = 0;
  for (std::size_t i = 1; i < points.size(); ++i) length += Vector3::Distance(points[i - 1], points[i]);
  LayerMaterials.clear();
  for (std::size_t i = 0; i < Layers.size(); ++i) {
    BeamLayer& layer = Layers[i];
    const Ref<Material> source = layer.Line->Material();
    Ref<Material> material = Instantiate(source);
    material->SetName(source->Name());  // keeps the name without a suffix, also for copies of copies
    layer.Line->SetMaterial(material);
    LayerMaterials.push_back(material);
    if (!layer.StretchTexture) continue;
    // A length of 25 m with a TextureLength of 10 gives 2.5 repetitions; passed to the next beam
    // as an offset, that becomes 0.5. TextureLength must not be 0 here.
    const float repeats = length / layer.TextureLength;
    material->SetMainTextureScale({repeats, material->MainTextureScale().Y});
    At(TextureScales, static_cast<int>(i)) = repeats;
    material->SetMainTextureOffset(
        {std::fmod(At(offsets, static_cast<int>(i)), 1.0f), material->MainTextureOffset().Y});
  }
  for (BeamLayer& layer : Layers) {
    for (std::size_t i = 0; i < points.size(); ++i) layer.Line->SetPosition(static_cast<int>(i), points[i]);
  }
}

void LayeredLineBeam::Update() {
  Clock = std::fmod(Clock + Time::DeltaTime(), Period);
  const float t = Clock / Period;
  for (BeamLayer& layer : Layers) {
    LineRenderer& line = *layer.Line;
    line.StartWidth = layer.WidthA.Evaluate(t);
    line.EndWidth = layer.WidthB.Evaluate(t);
    line.StartColor = layer.ColourA.Evaluate(t);
    line.EndColor = layer.ColourB.Evaluate(t);
    if (Reverse) {
      std::swap(line.StartWidth, line.EndWidth);
      std::swap(line.StartColor, line.EndColor);
    }
    Material& material = *line.SharedMaterial();
    const Vector2 offset = material.MainTextureOffset();
    // ScrollSpeed is read at the time in seconds, while the curves above run from 0 to 1.
    material.SetMainTextureOffset(
        {std::fmod(Time::DeltaTime() * layer.ScrollSpeed.Evaluate(Clock) + offset.X, 1.0f), offset.Y});
  }
}

}  // namespace game
