/*
 * Gives the listed materials one common paint colour and advances its hue from a random start; a
 * Speed of 0.5 takes two seconds a cycle.
 */
#include "fx/vehicle_model/materials/hue_cycle.h"

#include "render/materials/paint_shader.h"

namespace game {

void HueCycleMaterials::Start() { Hue = Random::Range(0.0f, 1.0f); }

void HueCycleMaterials::Update() {
  Color color = Color::HSVToRGB(Hue, Saturation, Value);
  Hue += Time::DeltaTime() * Speed;
  if (Hue > 1) Hue = 0;
  for (const Ref<Material>& material : Materials) {
    if (material) material->SetColor(PaintShaderIds::PaintColor, color);
  }
}

}  // namespace game
