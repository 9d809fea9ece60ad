/*
 * At the start, switches the light's object off up to one quality level, and replaces its
 * intensity and colour up to another.
 */
#include "extras/render/lighting/quality_light.h"

#include "platform/graphics/light.h"
#include "platform/machine/quality.h"

namespace game {

void QualityLight::Start() {
  const int level = QualitySettings::GetQualityLevel();
  if (level <= DisableUpToLevel) GetGameObject()->SetActive(false);
  if (level > OverrideUpToLevel) return;
  const Ref<Light> light = GetComponent<Light>();
  light->Intensity = Intensity;
  light->Color = Colour;
}

}  // namespace game
