#include "fx/vehicle_model/materials/curve_material.h"

#include "framework/entity.h"
#include "platform/graphics/shader.h"
#include "services/boot/engine_access.h"

namespace game {

// The curve's top lies a little above 1, so that no seam is left.
constexpr float FullLevel = 1.01f;

void CurveMaterialBase::CollectMaterials(const std::vector<Ref<Renderer>>& renderers) {
  Materials.clear();
  for (const Ref<Renderer>& renderer : renderers) {
    std::vector<Ref<Material>> own = renderer->Materials();
    Materials.insert(Materials.end(), own.begin(), own.end());
  }
}
void CurveMaterialBase::ApplyShaders(float first, float second, const Ref<Shader>& shader) {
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
  ApplyCurve(Curve, left, left - CurveOffset);
  if (left > 0) return;
  RestoreShaders();
  SetEnabled(false);
}
void CurveMaterialEffect::RestoreShaders() {
  for (std::size_t i = 0; i < Materials.size(); ++i) Materials[i]->SetShader(SavedShaders[i]);
}

void StagedMaterialEffect::Setup(IEntity& target, bool clearsSecondValue, const std::vector<Ref<Renderer>>& renderers) {
  Target = target.Share();
  Timer = 0;
  CollectMaterials(renderers);
  State = Off;
  if (clearsSecondValue) MaxSecondValue = 0;
}

void StagedMaterialEffect::SetState(int state) {
  int previous = std::exchange(State, state);
  switch (state) {
    case Off:
      EngineAccess::SendEventToBoundEntity<MaterialOffEvent>(Target);
      SetEnabled(false);
      FadeInSound->FadeOut();
      Timer = 0;
      break;
    case On:
      EngineAccess::SendEventToBoundEntity<MaterialOnEvent>(Target);
      ApplyShaders(FullLevel, MaxSecondValue, OnShader);
      SetEnabled(false);
      FadeOutSound->FadeOut();
      Timer = Duration;
      break;
    case FadingIn:
      EngineAccess::SendEventToBoundEntity<MaterialFadingInEvent>(Target);
      if (previous == Off) ApplyShaders(0, 0, TransitionShader);
      SetEnabled(true);
      FadeInSound->PlayNow();
      FadeOutSound->FadeOut();
      break;
    case FadingOut:
      EngineAccess::SendEventToBoundEntity<MaterialFadingOutEvent>(Target);
      if (previous == On) ApplyShaders(FullLevel, MaxSecondValue, TransitionShader);
      SetEnabled(true);
      FadeInSound->FadeOut();
      FadeOutSound->PlayNow();
      break;
    default:
      break;
  }
}

void StagedMaterialEffect::Update() {
  if (State == FadingIn) {
    Timer += Time::DeltaTime();
    float done = Timer / Duration, lagged = done - CurveOffset;
    ApplyCurve(FadeInCurve, done, lagged);
    if (lagged >= 1) SetState(On);
  } else if (State == FadingOut) {
    Timer -= Time::DeltaTime();
    float left = Timer / Duration;
    ApplyCurve(FadeOutCurve, left, left - CurveOffset);
    if (left <= 0) SetState(Off);
  }
}

}  // namespace game
