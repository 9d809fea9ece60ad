/*
 * Scrolls the waves by time and forwards the current camera to the reflection and the depth
 * setting. Both are optional, and either one may be missing.
 */
#include "extras/render/water/water_surface_driver.h"

#include "extras/render/water/reflection_surface.h"
#include "extras/render/water/water_depth_quality.h"
#include "render/water/water_material.h"

namespace game {

void WaterSurfaceDriver::CacheComponents() {
  // References that were assigned beforehand are kept.
  if (!Reflection) Reflection = GetComponent<ReflectionSurface>();
  if (!DepthQuality) DepthQuality = GetComponent<WaterDepthQuality>();
}

void WaterSurfaceDriver::Update() {
  const Ref<Material> material = WaterMaterial::Of(*this);
  if (!material) return;
  // At 50 seconds, a speed of 1 and a scale of 1 give 50 / 20 = 2.5, which is wrapped to an offset
  // of 0.5 below.
  const Vector4 way = material->GetVector(WaterShaderIds::WaveSpeed) *
                      (Time::Now() / 20 * material->GetFloat(WaterShaderIds::WaveScale));
  material->SetVector(WaterShaderIds::WaveOffset, {Mathf::Repeat(way.X, 1), Mathf::Repeat(way.Y, 1),
                                                   Mathf::Repeat(way.Z, 1), Mathf::Repeat(way.W, 1)});
}

void WaterSurfaceDriver::OnWillRenderObject() {
  if (Reflection) Reflection->OnSurfaceWillRender(GetTransform(), Camera::Current());
  if (DepthQuality) DepthQuality->OnCameraWillRender(Camera::Current());
}

}  // namespace game
