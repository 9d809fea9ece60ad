#include "fx/vehicle_model/part_effects.h"

#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "model/vehicle/animator_param_names.h"
#include "render/environment/paint_shader.h"

namespace game {

void AnimatorBoolSwitch::SetOn() {
  Animator->SetBool(ParamHash, true);
  Animator->Update(0);
}

AnimatorBoolSwitch::Particles AnimatorBoolSwitch::AttachPrefabToEachChild(const Ref<GameObject>& prefab,
                                                                          const Ref<Transform>& parent) {
  Particles all;
  for (const Ref<Transform>& place : parent->Children()) {
    Ref<GameObject> effect = Object::Instantiate(prefab);
    effect->GetTransform()->SetParent(place, false);
    effect->GetTransform()->SetLocalPosition(Vector3::Zero);
    effect->GetTransform()->SetLocalRotation(Quaternion::Identity);
    all.push_back(effect->GetComponent<ParticleSystem>());
    all.back()->Stop();
  }
  return all;
}

static void Play(const AnimatorBoolSwitch::Particles& all) {
  for (const Ref<ParticleSystem>& particles : all) particles->Play();
}
static void Stop(const AnimatorBoolSwitch::Particles& all) {
  for (const Ref<ParticleSystem>& particles : all) particles->Stop();
}

void PartFadeEffect::InitFade(const FadeSettings& settings, const Ref<Material>& material) {
  Ref<Behaviour> owner(this);
  Fade = settings.UseLightFade ? std::make_unique<MaterialLightFade>(DurationMs, material, owner, LightGroup)
                               : std::make_unique<MaterialFade>(DurationMs, material, owner);
}

void MaterialFadeEffect::Init(const FadeSettings& settings) {
  Switch = AnimatorBoolSwitch(Animator, AnimatorParamNames[0]);
  PaintMaterial = VehiclePaintUtil::FindPaintMaterial(Renderer);
  FadeMaterial = VehiclePaintUtil::FindPartFadeMaterial(Renderer);
  Sounds->Init(GetTransform());
  SavedExtraColor = PaintMaterial->GetColor(PaintShaderIds::ExtraColor);
  InitFade(settings, FadeMaterial);
  Initialised = true;
}
void MaterialFadeEffect::StartEffect() {
  PartFadeEffect::StartEffect();
  PaintMaterial->SetColor(PaintShaderIds::ExtraColor, ActiveExtraColor);
}
void MaterialFadeEffect::StopEffect() {
  Fade->StartFadeOut();
  Sounds->PlaySecond();
  RestoreColor();
}
void MaterialFadeEffect::RestoreColor() { PaintMaterial->SetColor(PaintShaderIds::ExtraColor, SavedExtraColor); }

void AttachedPrefabFadeEffect::Init(const FadeSettings& settings) {
  Switch = AnimatorBoolSwitch(Animator, AnimatorParamNames[2]);
  AttachedParticles = AnimatorBoolSwitch::AttachPrefabToEachChild(AttachedPrefab, MountRoot);
  Sounds->Init(GetTransform());
  InitFade(settings, VehiclePaintUtil::FindAttachedFadeMaterial(Renderer));
  Initialised = true;
}
void AttachedPrefabFadeEffect::FadeIn() {
  PartFadeEffect::FadeIn();
  Play(AttachedParticles);
}
void AttachedPrefabFadeEffect::StopEffect() {
  Fade->StartFadeOut();
  Stop(AttachedParticles);
  Sounds->PlaySecond();
}

void AttachedBurstEffect::SetUp() {
  if (Switch.Animator) return;
  AttachedParticles = AnimatorBoolSwitch::AttachPrefabToEachChild(AttachedPrefab, MountRoot);
  Switch = AnimatorBoolSwitch(GetComponent<Animator>(), AnimatorParamNames[1]);
  Sounds->Init(GetTransform());
  if (!SwapExtraColor) return;
  PaintMaterial = VehiclePaintUtil::FindPaintMaterial(Renderer);
  SavedExtraColor = PaintMaterial->GetColor(PaintShaderIds::ExtraColor);
}
void AttachedBurstEffect::StartEffect() {
  StartCoroutine(Burst());
  Sounds->PlayFirst();
  if (SwapExtraColor) PaintMaterial->SetColor(PaintShaderIds::ExtraColor, ActiveExtraColor);
}
void AttachedBurstEffect::StopEffect() {
  Sounds->PlaySecond();
  if (SwapExtraColor) PaintMaterial->SetColor(PaintShaderIds::ExtraColor, SavedExtraColor);
}
Routine AttachedBurstEffect::Burst() {
  Play(AttachedParticles);
  co_await Seconds(BurstSeconds);
  Stop(AttachedParticles);
}

}  // namespace game
