/*
 * Holds the settings of a blur along movement and the state it carries from frame to frame. The
 * settings choose between one direction for the whole image and a velocity per pixel, which is
 * then blurred directly or by tiles. PrepareResources has to make the materials before Render can
 * use them.
 */
#pragma once

#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// Blurs each pixel along its movement since the last frame, calculated from the camera's movement and the depth.
class VelocityBlurFx : public BlitFxBase {
 public:
  // CameraMotion uses BlurDirection; the others read the velocity texture. TiledCompute needs the
  // variant material.
  enum : int { CameraMotion, SinglePass, Tiled, TiledCompute, TiledDisc };
  // Limits MaxVelocity for Tiled, TiledDisc and the fallback from TiledCompute, but not for the
  // other filters.
  static constexpr float MaxTileRadius = 10;

  int FilterType = Tiled;
  bool Preview = false;  // shows the effect with an artificial movement
  Vector3 PreviewScale = Vector3::One;
  // These affect only CameraMotion. A MovementScale of 0 leaves just the blur from rotation.
  float MovementScale = 0, RotationScale = 1;
  // TakeBuffers raises MaxVelocity to at least 2 and uses its whole part as the tile size.
  float MaxVelocity = 8, MinVelocity = 0.1f;  // pixels
  float VelocityScale = 0.375f;
  float SoftZDistance = 0.005f;
  // Divides the size of the velocity texture: 2 turns 1920x1080 into 960x540.
  int VelocityDownsample = 1;
  int ExcludedLayers = 0;
  Ref<Shader> MainShader = FxShader("VelocityBlur"), VariantShader = FxShader("VelocityBlurCompute");
  Ref<Shader> ReplacementShader = FxShader("NoVelocity");
  Ref<Texture> NoiseTexture;
  float Jitter = 0.05f;
  bool ShowVelocity = false;
  float ShowVelocityScale = 1;
  FIELDS(BlitFxBase, FilterType, Preview, PreviewScale, MovementScale, RotationScale, MaxVelocity, MinVelocity,
         VelocityScale, SoftZDistance, VelocityDownsample, ExcludedLayers, MainShader, VariantShader, ReplacementShader,
         NoiseTexture, Jitter, ShowVelocity, ShowVelocityScale)

  bool PrepareResources() override;
  void Start() override;
  void OnEnable() override;
  // AuxiliaryCamera makes its object again on demand, but the materials need another
  // PrepareResources before the next Render.
  void OnDisable() override { FxGraphicsUtil::DestroyNow(main, variant, auxiliary); }

 private:
  struct Buffers {
    TemporaryTexture Velocity, TileMax, NeighbourMax;
    // Width of a tile in texels of the velocity texture.
    float Kernel;
  };
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  int EffectiveFilter() const { return FilterType == TiledCompute && !variant ? Tiled : FilterType; }
  Buffers TakeBuffers(FxSize size);
  void SetMatrices();
  void SetBuffers(Material& material, const Buffers& buffers) const;
  void DrawVelocity(const Ref<RenderTexture>& source, const Ref<RenderTexture>& velocity);
  void DrawBlur(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination, const Buffers& buffers);
  Vector4 BlurDirection(float width) const;
  Ref<Camera> AuxiliaryCamera();
  Matrix4x4 ViewProjection(const Vector3& shift = {}) const;
  void Remember();

  // The variant stays null unless TiledCompute was selected and supported in PrepareResources.
  Ref<Material> main, variant;
  Ref<GameObject> auxiliary;  // has a camera that renders the excluded objects
  Matrix4x4 currentViewProjection, previousViewProjection;
  int previousFrame = 0;
  bool wasActive = false;
  Vector3 previousForward = Vector3::Forward, previousUp = Vector3::Up, previousPosition;
};

}  // namespace game
