/*
 * Lets a second camera on the main camera's pose render into a global texture in selected frames.
 * Update creates it once a main camera exists, and WatchView tells movement from rest. Two
 * coroutines, one per state, set a shared request flag, which the next Update turns into one
 * enabled frame. Disabling the component destroys camera and texture, so a later Update starts
 * afresh.
 */
#include "extras/fx/screen/auxiliary_camera.h"

#include "platform/graphics/shader.h"
#include "platform/machine/screen.h"

namespace game {

void AuxiliaryCameraTexture::CreateCamera() {
  Ref<Camera> main = Camera::Main();
  AuxCamera = GameObject::Create("Auxiliary view")->AddComponent<Camera>();
  // The copy overwrites the camera's settings, so the overrides below must come after it.
  AuxCamera->CopyFrom(main);
  AuxCamera->Depth = main->Depth + 1;
  AuxCamera->CullingMask = CullingMask;
  AuxCamera->RenderingPath = PathOverride;
  AuxCamera->GetTransform()->SetParent(main->GetTransform());

  auto scaled = [this](int pixels) { return Mathf::RoundToInt(static_cast<float>(pixels) * ResolutionScale); };
  constexpr int depthBits = 16;
  Texture = New<RenderTexture>(scaled(Screen::Width()), scaled(Screen::Height()), depthBits,
                               static_cast<RenderTextureFormat>(TextureFormat));
  Texture->DiscardContents();
  Texture->FilterMode = static_cast<decltype(Texture->FilterMode)>(TextureFilter);
  AuxCamera->TargetTexture = Texture;
  Shader::SetGlobalTexture(TextureName, Texture);
  lastPosition = AuxCamera->GetTransform()->Position();
}

void AuxiliaryCameraTexture::Update() {
  if (!AuxCamera) {
    if (!Camera::Main()) return;
    CreateCamera();
    // The camera is a child of the main camera and dies with it. Loops left from before would add
    // requests of their own.
    StopAllCoroutines();
    StartCoroutine(Request(false, MovingRate));
    StartCoroutine(Request(true, StillRate));
  }
  WatchView();
  AuxCamera->SetEnabled(std::exchange(requested, false));
}
void AuxiliaryCameraTexture::WatchView() {
  Ref<Transform> view = AuxCamera->GetTransform();
  Vector3 position = view->Position();
  Quaternion rotation = view->Rotation();
  // Limits per frame: about 0.003 units, as the distance is squared, or about 0.16 degrees of
  // turn.
  bool hasMoved =
      (position - lastPosition).SqrMagnitude() > 0.00001f || Quaternion::Dot(rotation, lastRotation) <= 0.99999899f;
  stillFrames = hasMoved ? 0 : stillFrames + 1;
  isStill = stillFrames >= 50;
  lastPosition = position;
  lastRotation = rotation;
}
// Both loops keep running, but only the one that matches isStill has an effect. A rate of 40 gives
// a wait of 0.025 s.
Routine AuxiliaryCameraTexture::Request(bool still, int perSecond) {
  for (;;) {
    if (isStill == still) requested = true;
    co_await Seconds(1 / static_cast<float>(perSecond));
  }
}

void AuxiliaryCameraTexture::OnDisable() {
  StopAllCoroutines();
  ReleaseCamera();
}
void AuxiliaryCameraTexture::ReleaseCamera() {
  if (AuxCamera) Object::DestroyImmediate(AuxCamera->GetGameObject());
  if (Texture) Object::DestroyImmediate(Texture);
  AuxCamera = {};
  Texture = {};
}
void AuxiliaryCameraTexture::SetActive(bool on) {
  if (AuxCamera) AuxCamera->GetGameObject()->SetActive(on);
}

}  // namespace game
