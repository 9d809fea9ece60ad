/*
 * Fades a light, a sound volume or a material property in and out, one frame at a time. Start
 * looks up the hub and calls Init, which finds the target and lets Restart clear the flags, apply
 * the first value and schedule the delays. After that, the subclass's Update decides from these
 * flags and the hub's switch whether StepIn or StepOut may move Current, and both hand the result
 * to Apply.
 */
#include "fx/vehicle_model/hub/hub_fades.h"

#include "platform/graphics/renderer.h"

namespace game {

Ref<Material> EffectMaterialOf(const Component& member) {
  if (Ref<Renderer> renderer = member.GetComponent<Renderer>()) return renderer->Material();
  Ref<Projector> projector = member.GetComponent<Projector>();
  if (!projector || !projector->Material) return {};
  constexpr std::string_view ownMark = " (own)";
  // The name suffix marks a projector material as already copied: "Paint" becomes "Paint (own)",
  // and a later call returns that copy instead of making another.
  if (!projector->Material->Name().ends_with(ownMark)) {
    Ref<Material> own = New<Material>(projector->Material);
    own->SetName(projector->Material->Name() + std::string(ownMark));
    projector->Material = own;
  }
  return projector->Material;
}

void HubFade::Start() {
  Hub = EffectFadeHub::FindAbove(*this);
  if (Hub) Hub->AddListener(this, &HubFade::OnPlayed);
  Init();
}
void HubFade::OnEnable() {
  if (Initialized) Restart();
}
void HubFade::Init() {
  // Without a target, Initialized stays false, so SetMaterial can try again later.
  if (Initialized || !FindTarget()) return;
  Restart();
  Initialized = true;
}

void HubFade::Restart() {
  FadeInStarted = FadeOutStarted = FadeInDone = FadeOutDone = PlayReceived = CycleFinished = false;
  Current = HasFadeIn() ? 0 : Maximum();
  Apply(Current);
  if (HasTime(FadeInDelay)) {
    InvokeAfter(FadeInDelay, &HubFade::StartFadeIn);
  } else {
    FadeInStarted = true;
  }
  // With a fade-in, StepIn schedules the fade-out instead, so that its delay counts from the full
  // value.
  if (!HasFadeIn() && !FadeOutOnPlay) InvokeAfter(FadeOutDelay, &HubFade::StartFadeOut);
}

void HubFade::OnPlayed() {
  PlayReceived = true;
  if (!HasFadeIn() && FadeOutOnPlay) InvokeAfter(FadeOutDelay, &HubFade::StartFadeOut);
}

void HubFade::StepIn() {
  // With a maximum of 2 and a FadeInTime of 0.5, a frame of 0.1 s adds 0.1 / 0.5 * 2 = 0.4.
  Current += Time::DeltaTime() / FadeInTime * Rise();
  if (Current >= Maximum()) {
    Current = Maximum();
    FadeInDone = true;
    if (!HasFadeOut()) CycleFinished = true;
    InvokeAfter(FadeOutDelay, &HubFade::StartFadeOut);
  }
  Apply(Current);
}
void HubFade::StepOut() {
  Current -= Time::DeltaTime() / FadeOutTime * Rise();
  if (Current <= 0) {
    Current = 0;
    FadeOutDone = true;
    CycleFinished = true;
  }
  Apply(Current);
}

void HubCycleFade::Update() {
  if (!FadeInStarted) return;
  if (Hub && Loop && CycleFinished && Hub->IsOn) {
    Restart();
    // Restart clears FadeInStarted if there is a delay; stepping then waits for StartFadeIn.
    if (!FadeInStarted) return;
  }
  if (HasFadeIn() && !FadeInDone && (!Hub || !Loop || Hub->IsOn)) StepIn();
  if (HasFadeOut() && !FadeOutDone && FadeOutStarted && MayFadeOut()) StepOut();
}
bool HubCycleFade::MayFadeOut() const {
  if (!Hub) return true;
  if (!Loop) return !FadeOutOnPlay || PlayReceived;
  return !Hub->IsOn || FadesOutUnderHub();
}

bool HubLightFade::FindTarget() {
  Light = GetComponent<platform::Light>();
  if (Light) BaseIntensity = Light->Intensity;
  return static_cast<bool>(Light);
}

void HubFollowFade::SetMaterial(const Ref<platform::Material>& material) {
  Material = material;
  Init();
}
bool HubFollowFade::FindTarget() {
  if (!Material) Material = EffectMaterialOf(*this);
  return static_cast<bool>(Material);
}

void HubFollowFade::Update() {
  if (!FadeInStarted) return;
  if (!Loop) {
    if (HasFadeIn() && !FadeInDone) StepIn();
    if (HasFadeOut() && FadeOutStarted && !FadeOutDone && (!FadeOutOnPlay || PlayReceived)) StepOut();
    return;
  }
  // A looping fade ignores FadeOutStarted. Clearing the done flag of the opposite fade lets that
  // fade run from Current once the switch changes.
  if (!Hub) return;
  (Hub->IsOn ? FadeOutDone : FadeInDone) = false;
  if (HasFadeIn() && Hub->IsOn && !FadeInDone) StepIn();
  if (HasFadeOut() && !Hub->IsOn && !FadeOutDone) StepOut();
}

bool HubColorFade::FindTarget() {
  if (!HubFollowFade::FindTarget()) return false;
  // Must be stored before Init reaches Restart, which reads this alpha through Maximum.
  BaseColor = Material->GetColor(PropertyName);
  return true;
}
void HubColorFade::Apply(float alpha) {
  Color color = BaseColor;
  color.A = alpha;
  Material->SetColor(PropertyName, color);
}

}  // namespace game
