/*
 * Draws a beam as two pairs of lines and a spot at the far end, and fades it through one alpha for
 * all five materials. Show, Hide and Release choose the state, and Update then advances the fade
 * frame by frame. Awake must run first, since it collects the lines that the other methods use,
 * and it leaves the beam at alpha 0. A finished fade-out disables the behaviour, or destroys the
 * object after Release.
 */
#include "fx/beams/beam_effect.h"

#include "fx/vehicle_model/materials/renderer_materials.h"

namespace game {

REGISTER(BeamEffect);
REGISTER(StartLineMarker);
REGISTER(BodyLineMarker);

void BeamEffect::Awake() {
  EndSpot = At(GetComponentsInChildren<CameraFacingQuad>(true), 0);
  CollectLines<StartLineMarker>(StartLines);
  CollectLines<BodyLineMarker>(BodyLines);
  const Ref<Texture> texture = At(BodyLines, 0)->Material()->MainTexture();
  LineTexture = dynamic_cast<Texture2D*>(&*texture);
  if (!LineTexture) throw InvalidCastError("the texture of a beam is not a Texture2D");
  // One repetition of the texture in metres: with the default width and tiling, a texture of 256 x
  // 64 gives 0.05 * 5 * 64 / 256 = 0.0625. Wobble divides by it to turn metres into repetitions.
  TexelScale =
      LineWidth * TilingFactor * static_cast<float>(LineTexture->Height()) / static_cast<float>(LineTexture->Width());
  WobblePhaseA = WobblePhaseB = 0;
  StartAlpha = 0;
  SetAlpha(0);
  Enter(BeamEffectState::Steady);
}

template <class Marker>
void BeamEffect::CollectLines(std::vector<Ref<LineRenderer>>& lines) const {
  lines.clear();
  for (const Ref<Marker>& marker : GetComponentsInChildren<Marker>()) {
    Ref<LineRenderer> line = marker->template GetComponent<LineRenderer>();
    line->StartWidth = line->EndWidth = LineWidth;
    lines.push_back(line);
  }
}

BeamEffect::Materials BeamEffect::AllMaterials() const {
  // DrawMaterial is read anew each time because the quad can switch between its source material
  // and a copy. The prefab needs at least two start lines and two body lines.
  return {EndSpot->DrawMaterial, At(StartLines, 0)->Material(), At(StartLines, 1)->Material(),
          At(BodyLines, 0)->Material(), At(BodyLines, 1)->Material()};
}
std::array<Ref<LineRenderer>, 4> BeamEffect::AllLines() const {
  return {At(StartLines, 0), At(StartLines, 1), At(BodyLines, 0), At(BodyLines, 1)};
}

void BeamEffect::SetAlpha(float alpha) {
  Alpha = alpha;
  SetAlphaOnAll(AllMaterials(), alpha);
}
void BeamEffect::SetAlphaOnAll(const Materials& materials, float alpha) {
  for (const Ref<Material>& material : materials) MaterialHelpers::SetAlpha(material, Material::ColorProperty, alpha);
}
void BeamEffect::SetColor(const Color& color) {
  for (const Ref<Material>& material : AllMaterials()) material->SetColor({color.R, color.G, color.B, Alpha});
}

const Ref<Camera>& BeamEffect::MainCamera() {
  if (!CachedCamera) CachedCamera = Camera::Main();
  return CachedCamera;
}

void BeamEffect::SetEndpoints(const Vector3& start, const Vector3& end, bool linesVisible, bool spotVisible) {
  EndSpot->GetTransform()->SetPose(end, Quaternion::LookRotation((start - end).Normalized()));
  // Draws the spot nearer to the camera, and ends the lines where the spot is visible.
  const Ref<Camera>& camera = MainCamera();  // null between two maps
  const Vector3 toCamera = camera ? (camera->GetTransform()->Position() - end).Normalized() : Vector3::Zero;
  // The quad applies this pull itself when it draws, so its transform stays at the true end and
  // only the lines need the moved point.
  const Vector3 spot = end + toCamera * EndSpot->MaxCameraPull;
  const Vector3 direction = (spot - start).Normalized();
  const Vector3 first = start + direction * StartGap, second = first + direction * StartLength;
  for (int i = 0; i < 2; ++i) {
    At(StartLines, i)->SetPosition(0, first);
    At(StartLines, i)->SetPosition(1, second);
    At(BodyLines, i)->SetPosition(0, second);
    At(BodyLines, i)->SetPosition(1, spot);
  }
  SetPartsEnabled(linesVisible, spotVisible);
}

void BeamEffect::SetPartsEnabled(bool lines, bool spot) {
  EndSpot->SetEnabled(spot);
  for (const Ref<LineRenderer>& line : AllLines()) line->Enabled = lines;
}

void BeamEffect::Enter(BeamEffectState state) {
  State = state;
  Timer = 0;
}
void BeamEffect::Show() {
  // Starts from the current alpha, so that showing a half-hidden beam does not make it jump: from
  // 0.4, half of the fade-in gives 0.4 + 0.6 * 0.5 = 0.7.
  StartAlpha = Alpha;
  Enter(BeamEffectState::FadingIn);
  SetPartsEnabled(true, true);
  SetEnabled(true);
}
void BeamEffect::Hide() {
  StartAlpha = Alpha;
  Enter(BeamEffectState::FadingOut);
}
void BeamEffect::Release() {
  // A hidden beam is disabled and gets no updates, so without this it would never be destroyed.
  SetEnabled(true);
  // A fade-out that is already running keeps its time, so it does not start over.
  if (State != BeamEffectState::FadingOut) Timer = 0;
  State = BeamEffectState::Releasing;
}

void BeamEffect::Update() {
  Wobble(WobblePhaseA, WobbleSpeedA, 0);
  Wobble(WobblePhaseB, WobbleSpeedB, 1);
  switch (State) {
    case BeamEffectState::FadingIn:
      return FadeInStep();
    case BeamEffectState::FadingOut:
      return FadeOutStep(false);
    case BeamEffectState::Releasing:
      return FadeOutStep(true);
    case BeamEffectState::Steady:
      return;
  }
}

void BeamEffect::Wobble(float& phase, float speed, int line) {
  phase += Time::DeltaTime() * speed;
  At(BodyLines, line)->Material()->SetMainTextureOffset({-(std::sin(phase) * WobbleAmplitude) / TexelScale, 0});
}

void BeamEffect::FadeInStep() {
  // Tested before the division, so a FadeInTime of 0 ends the fade at the first update.
  if (Timer >= FadeInTime) {
    State = BeamEffectState::Steady;
    SetAlpha(1);
    return;
  }
  Timer += Time::DeltaTime();
  SetAlpha(StartAlpha + (1 - StartAlpha) * Mathf::Clamp01(Timer / FadeInTime));
}

void BeamEffect::FadeOutStep(bool destroyAtEnd) {
  if (Timer < FadeOutTime) {
    Timer += Time::DeltaTime();
    SetAlpha(StartAlpha * (1 - Mathf::Clamp01(Timer / FadeOutTime)));
  } else if (destroyAtEnd) {
    Destroy(GetGameObject());
  } else {
    State = BeamEffectState::Steady;
    SetAlpha(0);
    SetPartsEnabled(false, false);
    SetEnabled(false);
  }
}

}  // namespace game
