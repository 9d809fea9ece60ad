/*
 * Blurs the image by how far each pixel, or the camera as a whole, has moved since the remembered
 * frame. Render takes the buffers, passes matrices and settings to the main material, fills the
 * velocity buffer and leaves the final drawing to DrawBlur; with CameraMotion, one direction for
 * the whole image replaces the per-pixel velocities. The remembered pose and matrix link one frame
 * to the next: Remember replaces them before the drawing steps to cancel a movement, or after them
 * to prepare the next frame.
 */
#include "extras/render/postfx/standalone/velocity_blur.h"

namespace game {
namespace {

using Format = RenderTextureFormat;

const bool hasShaders = DefineFxShaders({{"VelocityBlur", 8}, {"VelocityBlurCompute", 3}, {"NoVelocity"}});

// Rounds up, so that a partly covered tile at the edge still gets a texel: a width of 1921 and a
// divisor of 8 give (1920 + 8) / 8 = 241.
FxSize CeilDivided(FxSize size, int divisor) {
  return FxSize{WrapAdd(size.Width - 1, divisor), WrapAdd(size.Height - 1, divisor)} / divisor;
}

TemporaryTexture VelocityTexture(FxSize size) {
  TemporaryTexture texture(size, FxGraphicsUtil::Supports(Format::RGHalf) ? Format::RGHalf : Format::ARGBHalf);
  // Point filtering keeps the velocities of neighbouring texels from being mixed.
  texture->FilterMode = FilterMode::Point;
  texture->WrapMode = WrapMode::Clamp;
  return texture;
}

}  // namespace

bool VelocityBlurFx::PrepareResources() {
  ProbeSupport(true, true);
  MakeMaterials({{MainShader, main}});
  // Without the variant, EffectiveFilter falls back to Tiled. That also happens if FilterType
  // changes to TiledCompute later and this method does not run again.
  if (ComputeSupported && FilterType == TiledCompute) MakeMaterials({{VariantShader, variant}});
  return ReportSupport();
}

void VelocityBlurFx::Start() {
  PrepareResources();
  // Has to be set before Remember, which copies this matrix instead of calculating it.
  currentViewProjection = ViewProjection();
  Remember();
  wasActive = false;
}

void VelocityBlurFx::OnEnable() {
  BlitFxBase::OnEnable();
  OwnCamera()->DepthTextureMode |= DepthTexture::Depth;
  wasActive = false;  // movement of the camera while the effect was disabled does not count
}

void VelocityBlurFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // Moves the remembered position 0.75 of the way to the current one before BlurDirection compares
  // them, which weakens the blur from movement.
  if (FilterType == CameraMotion)
    previousPosition = Vector3::Slerp(previousPosition, GetTransform()->Position(), 0.75f);
  const Buffers buffers = TakeBuffers(FxSize::Of(source));
  if (NoiseTexture) NoiseTexture->FilterMode = FilterMode::Point;
  source->WrapMode = WrapMode::Clamp;

  currentViewProjection = ViewProjection();
  const bool isActive = GetGameObject()->ActiveInHierarchy();
  // In the first frame after a pause, the remembered state becomes the current one, so nothing
  // seems to have moved.
  if (isActive && !wasActive) Remember();
  wasActive = isActive;
  SetMatrices();
  SetBuffers(*main, buffers);
  main->SetFloat("_MaxVelocity", buffers.Kernel);
  main->SetTexture("_TileMax", buffers.TileMax);

  if (FilterType == CameraMotion) {
    main->SetVector("_BlurDirection", BlurDirection(static_cast<float>(source->Width())));
  } else {
    DrawVelocity(source, buffers.Velocity);
  }
  // Comes after the matrices, the direction and the velocities, which all need the old state. The
  // exchange stores the frame number, so further renderings in the same frame do not remember
  // again.
  if (!Preview && std::exchange(previousFrame, Time::FrameCount()) != Time::FrameCount()) Remember();
  source->FilterMode = FilterMode::Bilinear;
  DrawBlur(source, destination, buffers);
}

VelocityBlurFx::Buffers VelocityBlurFx::TakeBuffers(FxSize size) {
  // The limits are written back to the public setting. At least 2 also keeps the tile size below
  // from becoming 0.
  MaxVelocity = std::max(2.0f, MaxVelocity);
  if (EffectiveFilter() == Tiled || FilterType == TiledDisc) MaxVelocity = std::min(MaxVelocity, MaxTileRadius);
  // One texel of the tile textures stands for a square of velocity texels: 1920x1080 with
  // MaxVelocity 8 gives 240x135 tiles and a Kernel of 1920 / 240 = 8.
  const FxSize pixels = CeilDivided(size, VelocityDownsample), tiles = CeilDivided(pixels, TruncToInt32(MaxVelocity));
  return {VelocityTexture(pixels), VelocityTexture(tiles), VelocityTexture(tiles),
          static_cast<float>(Divide(pixels.Width, tiles.Width))};
}

void VelocityBlurFx::SetMatrices() {
  // The preview pretends that the last frame was seen from a shifted camera, so even a still
  // camera produces velocities.
  if (Preview) previousViewProjection = ViewProjection(PreviewScale * 0.3333f);
  const Matrix4x4 inverse = currentViewProjection.Inverse();
  main->SetMatrix("_InverseViewProjection", inverse);
  main->SetMatrix("_PreviousViewProjection", previousViewProjection);
  // Leads from the current clip space back to the world and from there to the previous clip space.
  main->SetMatrix("_ToPrevious", previousViewProjection * inverse);
}

// Each material keeps its own values, so DrawBlur calls this again for the variant.
void VelocityBlurFx::SetBuffers(Material& material, const Buffers& buffers) const {
  material.SetFloat("_MaxRadius", buffers.Kernel);
  material.SetFloat("_MinVelocity", MinVelocity);
  material.SetFloat("_VelocityScale", VelocityScale);
  material.SetFloat("_Jitter", Jitter);
  material.SetTexture("_Noise", NoiseTexture);
  material.SetTexture("_Velocity", buffers.Velocity);
  material.SetTexture("_NeighbourMax", buffers.NeighbourMax);
}

void VelocityBlurFx::DrawVelocity(const Ref<RenderTexture>& source, const Ref<RenderTexture>& velocity) {
  Graphics::Blit(source, velocity, main, 0);
  // An empty layer mask excludes nothing, which saves the second rendering.
  if (ExcludedLayers == 0) return;
  Ref<Camera> camera = AuxiliaryCamera();
  if (!camera || !IsUsable(ReplacementShader)) return;
  camera->TargetTexture = velocity;
  camera->CullingMask = ExcludedLayers;
  camera->RenderWithShader(ReplacementShader, "");
}

void VelocityBlurFx::DrawBlur(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination,
                              const Buffers& buffers) {
  // The three steps build on each other: the velocities are reduced to tiles, the tiles are
  // combined with their neighbours, and the last pass blurs the source. The first two passes are
  // adjacent in the shader, such as 2 and 3 in the main material, while the last one differs by
  // filter.
  auto byTiles = [&](const Ref<Material>& material, int tilePass, int lastPass) {
    material->SetFloat("_SoftZDistance", std::max(0.00025f, SoftZDistance));
    Graphics::Blit(buffers.Velocity, buffers.TileMax, material, tilePass);
    Graphics::Blit(buffers.TileMax, buffers.NeighbourMax, material, tilePass + 1);
    Graphics::Blit(source, destination, material, lastPass);
  };
  if (ShowVelocity) {
    main->SetFloat("_ShowScale", ShowVelocityScale);
    return Graphics::Blit(buffers.Velocity, destination, main, 1);
  }
  switch (EffectiveFilter()) {
    case CameraMotion:
      return Graphics::Blit(source, destination, main, 6);
    case Tiled:
      return byTiles(main, 2, 4);
    case TiledDisc:
      return byTiles(main, 2, 7);
    case TiledCompute:
      SetBuffers(*variant, buffers);
      return byTiles(variant, 0, 2);
    // Handles SinglePass and values outside of the enumeration.
    default:
      return Graphics::Blit(source, destination, main, 5);
  }
}

/// Returns how many pixels to blur for tilting, panning, rolling and moving forwards.
Vector4 VelocityBlurFx::BlurDirection(float width) const {
  const float fov = OwnCamera()->FieldOfView;
  // With a field of view of 60 and a PreviewScale of one, this gives (30, 30, 0, 30).
  if (Preview) return Vector4(PreviewScale.Y, PreviewScale.X, 0, PreviewScale.Z) * (0.5f * fov);
  const Transform& place = *GetTransform();
  // An upright camera has a level of 1, so its turn counts fully as panning; lying on its side it
  // has 0, and the turn counts as rolling. With a RotationScale of 1, a field of view of 60 and a
  // width of 1920, a degree is worth 1440 / 60 = 24 pixels.
  const float level = place.Up().Y, pixelsPerDegree = RotationScale / fov * (width * 0.75f);
  const float turn = Vector3::Angle(place.Forward(), previousForward);
  Vector4 direction =
      Vector4(Vector3::Angle(place.Up(), previousUp), level * turn, (1 - level) * turn) * pixelsPerDegree;
  const Vector3 way = previousPosition - place.Position();
  if (way.Magnitude() > Mathf::Epsilon && MovementScale > Mathf::Epsilon) {
    // Expressed along the camera's own axes. X and Y are swapped below because the first component
    // of the direction is vertical and the second one horizontal.
    const Vector3 local = place.InverseTransformDirection(way) * (MovementScale * width * 0.5f);
    direction += Vector4(local.Y, local.X, 0, local.Z);
  }
  return direction;
}

Ref<Camera> VelocityBlurFx::AuxiliaryCamera() {
  if (!auxiliary) {
    const std::string name = "Velocity of " + Name() + " (excluded)";
    // Takes over an existing object with this name before creating a new one.
    auxiliary = GameObject::Find(name);
    if (!auxiliary) auxiliary = GameObject::Create(name, [](GameObject& object) { object.AddComponent<Camera>(); });
  }
  auxiliary->HideFlags = FxHideFlags::NotSaved;
  auxiliary->GetTransform()->SetLocalScale(GetTransform()->LocalScale());
  Ref<Camera> camera = auxiliary->GetComponent<Camera>();
  if (!camera) return {};
  // Copying comes first, as it would otherwise overwrite the settings below.
  camera->CopyFrom(OwnCamera());
  // The camera renders only when DrawVelocity tells it to.
  camera->SetEnabled(false);
  camera->DepthTextureMode = camera->StackDepthTextureMode = DepthTexture::None;
  // Keeps the velocities that are already in the target wherever no excluded object is drawn.
  camera->ClearFlags = CameraClear::Nothing;
  return camera;
}

// The matrices apply from right to left, so the shift is measured along the camera's axes, not the
// world's.
Matrix4x4 VelocityBlurFx::ViewProjection(const Vector3& shift) const {
  const Camera& camera = *OwnCamera();
  return Graphics::GetGPUProjectionMatrix(camera.ProjectionMatrix(), true) * Matrix4x4::Translate(shift) *
         camera.WorldToCameraMatrix();
}

void VelocityBlurFx::Remember() {
  const Transform& place = *GetTransform();
  previousViewProjection = currentViewProjection;
  previousForward = place.Forward();
  previousUp = place.Up();
  previousPosition = place.Position();
}

}  // namespace game
