#include "platform/picture/scene_lights.h"

#include "platform/core/transform.h"
#include "platform/graphics/light.h"

namespace platform {
namespace {

bool ShinesOn(int layers, int layer) { return static_cast<unsigned>(layers) >> (layer & 31) & 1; }

}  // namespace

SceneLights::SceneLights(bool hasOcclusion) : hasOcclusion(hasOcclusion) {
  bool hasSun = false;
  for (auto& light : Object::FindObjectsOfType<Light>()) {
    const bool isSun = light->Shadows != LightShadows::None;  // only the sun casts shadows
    hasSun |= isSun;
    if (!light->Enabled() || !(light->Intensity > 0) || !(light->Range > 0)) continue;
    auto place = light->GetTransform();
    const Color color = light->Color * light->Intensity;
    if (isSun) {
      suns.push_back({-place->Forward(), color, light->CullingMask});
    } else {
      lamps.push_back({place->Position(), color, light->Range, light->CullingMask});
    }
  }
  if (!hasSun) suns.push_back({-(Quaternion::Euler(50, -30, 0) * Vector3::Forward), Color::White, -1});
}

Color SceneLights::FromAllSides(int layer) const {
  constexpr float darkest = 0.25f;  // keeps the ground visible at night
  Color light = Color::White * darkest;
  for (const Sun& sun : suns) {
    if (ShinesOn(sun.Layers, layer)) light = light + sun.Color * (1 - darkest);
  }
  light.A = 1;
  return light;
}

Color SceneLights::At(const Vector3& place, const Vector3& normal, int layer) const {
  const float hidden = hasOcclusion ? (1 - normal.Y) / 2 : 0;  // share of the sky that the ground hides
  Color light = FromAllSides(layer) * (0.5f - 0.2f * hidden);
  for (const Sun& sun : suns) {
    if (!ShinesOn(sun.Layers, layer)) continue;
    // Faces in the shade get different light as well. Otherwise the edges of a box would be invisible there.
    float facing = Vector3::Dot(normal, sun.ToSun);
    light = light + sun.Color * ((facing > 0 ? 0.55f : 0.2f) * facing);
  }
  for (const Lamp& lamp : lamps) {
    if (!ShinesOn(lamp.Layers, layer)) continue;
    Vector3 way = lamp.Place - place;
    float distance = way.Magnitude(), facing = Vector3::Dot(normal, way);
    if (distance >= lamp.Range || facing <= 0) continue;
    float rest = 1 - distance / lamp.Range;
    light = light + lamp.Color * (0.3f * rest * rest * facing / distance);
  }
  return light;
}

}  // namespace platform
