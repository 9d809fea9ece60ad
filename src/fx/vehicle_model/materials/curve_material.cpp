/*
 * Plays a timed transition by swapping the shader of all collected materials and driving two
 * shader values. Play collects the materials, saves their shaders and starts the countdown; Update
 * moves the values and, at the end, puts the shaders back. Materials and SavedShaders are matched
 * by index, so they must be filled together and keep the same order.
 */
#include "fx/vehicle_model/materials/curve_material.h"

#include "platform/graphics/shader.h"

namespace game {

void CurveMaterialBase::CollectMaterials(const std::vector<Ref<Renderer>>& renderers) {
  Materials.clear();
  for (const Ref<Renderer>& renderer : renderers) {
    std::vector<Ref<Material>> own = renderer->Materials();
    Materials.insert(Materials.end(), own.begin(), own.end());
  }
}
void CurveMaterialBase::ApplyShaders(float first, float second, const Ref<Shader>& shader) {
  // Drawn once for each call, so all materials get the same texture.
  Ref<Texture> texture = At(Textures, Random::Range(0, static_cast<int>(Textures.size())));
  for (const Ref<Material>& material : Materials) {
    material->SetShader(shader);
    material->SetTexture(TextureId, texture);
    material->SetTextureScale(TextureId, TextureScale);
  }
  SetValues(first, second);
}
void CurveMaterialBase::ApplyCurve(const AnimationCurve& curve, float fraction, float laggedFraction) {
  SetValues(Mathf::Lerp(0, FullLevel, curve.Evaluate(fraction)), Mathf::Lerp(0, MaxSecondValue, laggedFraction));
}
void CurveMaterialBase::SetValues(float first, float second) {
  for (const Ref<Material>& material : Materials) {
    material->SetFloat(FirstValueId, first);
    material->SetFloat(SecondValueId, second);
  }
}

void CurveMaterialEffect::Play() {
  if (Running && Enabled()) RestoreShaders();  // otherwise it would save the effect's own shader
  TimeLeft = Duration;
  CollectMaterials(Renderers);
  SavedShaders.clear();
  for (const Ref<Material>& material : Materials) SavedShaders.push_back(material->Shader());
  ApplyShaders(FullLevel, MaxSecondValue, EffectShader);
  SetEnabled(true);
  if (Sound) Sound->PlayNow();
  Running = true;
}
void CurveMaterialEffect::Update() {
  if (!Running) return;
  TimeLeft -= Time::DeltaTime();
  float left = TimeLeft / Duration;
  // With a Duration of 2, an offset of 0.3 and 1 s left, the curve gets 0.5 and the second value
  // is 70 * 0.2 = 14.
  ApplyCurve(Curve, left, left - CurveOffset);
  if (left > 0) return;
  RestoreShaders();
  // Running stays true after the end, so Play needs Enabled() to tell a transition in progress
  // from a finished one.
  SetEnabled(false);
}
void CurveMaterialEffect::RestoreShaders() {
  for (std::size_t i = 0; i < Materials.size(); ++i) Materials[i]->SetShader(SavedShaders[i]);
}

}  // namespace game
