/*
 * Draws the scene a second time through a disabled camera with a replacement shader, and publishes
 * the result as a global texture. The texture is kept between calls and replaced when the camera's
 * size changes; Dispose gives up both texture and camera.
 */
#include "render/postfx/stack/depth_normals_renderer.h"

namespace game {
namespace {

const bool hasShader = DefineFxShaders({{"DepthNormals"}});

/// Returns the colour of pixels without an object: the depth of the far plane, and a normal towards the viewer.
Color EmptyPixel() {
  constexpr Color color(127 / 255.0f, 127 / 255.0f, 1);
  // The engine converts a clear colour from gamma to linear in linear colour space. Converting the
  // other way first, 0.498 to about 0.73, makes the stored value come out as 127 / 255 again.
  if (!FxGraphicsUtil::IsLinearColorSpace()) return color;
  return {Mathf::LinearToGamma(color.R), Mathf::LinearToGamma(color.G), Mathf::LinearToGamma(color.B)};
}

}  // namespace

void DepthNormalsRenderer::Render(const Ref<Camera>& camera) {
  if (!replacementShader) replacementShader = FxShader("DepthNormals");
  if (!hiddenCamera) CreateHiddenCamera();
  const FxSize size = FxSize::OfCamera(*camera);
  if (texture && FxSize::Of(texture) != size) ReleaseTexture();
  if (!texture) {
    texture = TemporaryTexture(size, RenderTextureFormat::ARGB32, RenderTextureReadWrite::Linear, 24);
    texture->FilterMode = FilterMode::Point;
    texture->WrapMode = WrapMode::Clamp;
  }
  Imitate(camera);
  hiddenCamera->RenderWithShader(replacementShader, "RenderType");
  hiddenCamera->TargetTexture = nullptr;
  Shader::SetGlobalTexture(TextureId, texture);
}

void DepthNormalsRenderer::Dispose() {
  ReleaseTexture();
  if (hiddenCamera) Object::Destroy(hiddenCamera->GetGameObject());
  hiddenCamera = nullptr;
}

void DepthNormalsRenderer::CreateHiddenCamera() {
  Ref<GameObject> object = GameObject::Create("Depth and normals camera");
  object->HideFlags = FxHideFlags::Hidden;
  hiddenCamera = object->AddComponent<Camera>();
  // Keeps the engine from rendering this camera by itself; it draws only when Render asks it to.
  hiddenCamera->SetEnabled(false);
}

void DepthNormalsRenderer::Imitate(const Ref<Camera>& camera) {
  Camera& hidden = *hiddenCamera;
  // Must come first, because it would overwrite the settings below.
  hidden.CopyFrom(camera);
  hidden.RemoveAllCommandBuffers();
  hidden.DepthTextureMode = hidden.StackDepthTextureMode = DepthTexture::None;
  hidden.RenderingPath = CameraPath::Forward;
  hidden.ClearFlags = CameraClear::Color;
  hidden.BackgroundColor = EmptyPixel();
  hidden.AllowMsaa = hidden.AllowHdr = false;
  hidden.Rect = {0, 0, 1, 1};
  hidden.TargetTexture = texture;
}

}  // namespace game
