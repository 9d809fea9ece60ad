/*
 * Renders a camera into a texture with 0.7 times the screen's width and height, and lets a second
 * camera copy it to the screen. LateUpdate attaches the texture, the presenter's OnRenderImage
 * copies it, and a coroutine detaches it at the end of the frame, so it must be attached anew for
 * each frame. OnDisable undoes all of this.
 */
#include "render/camera/render_scale_camera.h"

#include "platform/graphics/drawing.h"
#include "platform/machine/screen.h"

namespace game {

// Repeated calls with the same `on` change nothing.
void RenderScaleCamera::Apply(const Ref<Camera>& camera, bool on) {
  Ref<RenderScaleCamera> present = camera->GetComponent<RenderScaleCamera>();
  if (on && !present) camera->GetGameObject()->AddComponent<RenderScaleCamera>();
  if (!on && present) Destroy(present);
}

void RenderScaleCamera::OnEnable() {
  OwnCamera = GetComponent<Camera>();
  OwnCamera->ResolutionScale = Scale;
  // The slightly greater depth makes the presenter render after this camera, when the picture is
  // complete.
  Presenter = RenderScalePresenter::Create(this, OwnCamera->Depth + 0.01f);
  StartCoroutine(ClearTargetAtFrameEnd());
}
void RenderScaleCamera::OnDisable() {
  StopAllCoroutines();
  // The camera may have been destroyed before this component.
  if (OwnCamera) {
    OwnCamera->TargetTexture = nullptr;
    OwnCamera->ResolutionScale = 1;
  }
  if (Presenter) Destroy(Presenter->GetGameObject());
  ReleaseTarget();
}

/// Between frames the camera covers the whole screen, so that rays through the mouse pointer are correct.
Routine RenderScaleCamera::ClearTargetAtFrameEnd() {
  while (true) {
    co_await EndOfFrame();
    if (OwnCamera) OwnCamera->TargetTexture = nullptr;
  }
}

void RenderScaleCamera::PrepareTarget() {
  const int width = TruncToInt32(static_cast<float>(Screen::Width()) * Scale);
  const int height = TruncToInt32(static_cast<float>(Screen::Height()) * Scale);
  // A screen of 1920 by 1080 gives 1344 by 756. The texture is kept until the size changes,
  // because a new one for each frame would be costly.
  if (!Target || Target->Width() != width || Target->Height() != height) {
    ReleaseTarget();
    Target = New<RenderTexture>(width, height, 24);
  }
  OwnCamera->TargetTexture = Target;
}
void RenderScaleCamera::ReleaseTarget() {
  if (!Target) return;
  Target->Release();
  Destroy(Target);
  Target = nullptr;
}
void RenderScaleCamera::PresentTo(const Ref<RenderTexture>& destination) const {
  if (Target) Graphics::Blit(Target, destination);
}

Ref<RenderScalePresenter> RenderScalePresenter::Create(const Ref<RenderScaleCamera>& owner, float depth) {
  return GameObject::Create("Screen presenter",
                            [&](GameObject& object) {
                              Ref<Camera> camera = object.AddComponent<Camera>();
                              camera->Depth = depth;
                              // No layer is drawn; the camera exists only so that OnRenderImage is
                              // called.
                              camera->CullingMask = 0;
                              camera->ClearFlags = CameraClear::Nothing;
                              camera->AllowHdr = camera->AllowMsaa = camera->UseOcclusionCulling = false;
                              object.AddComponent<RenderScalePresenter>()->Owner = owner;
                            })
      ->GetComponent<RenderScalePresenter>();
}
void RenderScalePresenter::OnRenderImage(const Ref<RenderTexture>&, const Ref<RenderTexture>& destination) {
  if (Owner) Owner->PresentTo(destination);
}

}  // namespace game
