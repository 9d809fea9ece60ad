#include "platform/picture/scene_lights.h"

#include "platform/core/transform.h"
#include "platform/graphics/light.h"

namespace platform {

SceneLights::SceneLights() : toSun(-(Quaternion::Euler(50, -30, 0) * Vector3::Forward)) {
  for (auto& light : Object::FindObjectsOfType<Light>()) {
    if (!light->Enabled() || !(light->Intensity > 0) || !(light->Range > 0)) continue;
    auto place = light->GetTransform();
    if (light->Shadows != LightShadows::None) {
      toSun = -place->Forward();  // only the sun throws shadows
    } else {
      lamps.push_back({place->Position(), light->Color * light->Intensity, light->Range});
    }
  }
}

Color SceneLights::At(const Vector3& place, const Vector3& normal) const {
  // Faces that the sun does not reach differ as well, or a box would have no edges in the shade.
  float sun = Vector3::Dot(normal, toSun);
  Color light = Color::White * (0.5f + (sun > 0 ? 0.55f : 0.2f) * sun);
  for (const Lamp& lamp : lamps) {
    Vector3 way = lamp.Place - place;
    float distance = way.Magnitude(), facing = Vector3::Dot(normal, way);
    if (distance >= lamp.Range || facing <= 0) continue;
    float rest = 1 - distance / lamp.Range;
    light = light + lamp.Color * (0.3f * rest * rest * facing / distance);
  }
  return light;
}

}  // namespace platform
