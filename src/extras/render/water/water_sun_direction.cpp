/*
 * Writes the forward axis of the sun into the water's material on every update, so a moving sun is
 * followed. It does nothing while the sun, the quality component or its material is missing.
 */
#include "extras/render/water/water_sun_direction.h"

#include "extras/render/water/water_depth_quality.h"
#include "render/water/water_material.h"

namespace game {

void WaterSunDirection::Update() {
  if (!QualityComponent) QualityComponent = GetComponent<WaterDepthQuality>();
  if (Sun && QualityComponent && QualityComponent->Material)
    QualityComponent->Material->SetVector(WaterShaderIds::SunDirection, Sun->Forward());
}

}  // namespace game
