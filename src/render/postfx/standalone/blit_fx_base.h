#pragma once

#include "platform/graphics/camera_listener.h"
#include "render/postfx/fx_graphics.h"

namespace game {

/// A shader of an effect, and the field for its material.
struct ShaderPair {
  const Ref<platform::Shader>& Shader;
  Ref<platform::Material>& Material;
};

/// Base of effects that work on a camera without the stack. An effect that the machine does not support copies the
/// picture unchanged and disables itself.
class BlitFxBase : public Behaviour, public ImageEffect {
 public:
  FIELDS(Behaviour)
  bool HdrTexturesSupported = true, ComputeSupported = false;
  bool Supported = true;

  virtual bool PrepareResources();
  void Start() override { PrepareResources(); }
  void OnEnable() override { Supported = true; }
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

  bool ProbeSupport(bool needDepth = false, bool needHdr = false);
  bool IsComputeSupported() const { return ComputeSupported; }
  Ref<Material> MaterialFor(const Ref<Shader>& shader, const Ref<Material>& cached);
  Ref<Material> MaterialForQuiet(const Ref<Shader>& shader, const Ref<Material>& cached);  // never disables the effect
  bool RejectShader(const Ref<Shader>& shader);
  void DisableUnsupported();
  void WarnDisabled() const;
  static void DrawEdgeQuads(const Ref<RenderTexture>& destination, const Ref<Material>& material);

 protected:
  /// Called only if `PrepareResources` has succeeded.
  virtual void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) = 0;

  void MakeMaterials(std::initializer_list<ShaderPair> pairs);
  bool ReportSupport() const;  // logs a warning if the effect is not supported
  /// Checks support and creates the materials, which is enough for most effects.
  bool Prepare(bool needDepth, std::initializer_list<ShaderPair> pairs);
  Ref<Camera> OwnCamera() const { return GetComponent<Camera>(); }

 private:
  void LogMissingShader() const;
  bool lacksShader = false;
};

/// Base of effects that need only one shader.
class ShaderFxBase : public Behaviour, public ImageEffect {
 public:
  Ref<Shader> EffectShader;
  FIELDS(Behaviour, EffectShader)
  Ref<Material> MaterialCache;

  Ref<Material> GetMaterial();
  void Start() override;
  void OnDisable() override { FxGraphicsUtil::DestroyNow(MaterialCache); }

 protected:
  explicit ShaderFxBase(std::string_view defaultShader) : EffectShader(FxShader(defaultShader)) {}
};

/// Draw calls that several effects share.
struct BlitFxUtil {
  static void Blit(const Ref<Texture>& source, const Ref<RenderTexture>& destination);
  static void BlitWithMaterial(const Ref<Material>& material, const Ref<Texture>& source,
                               const Ref<RenderTexture>& destination);
  /// Rotates the picture by `angle` degrees at the centre, decreasing towards the radius.
  static void RenderDistortion(const Ref<Material>& material, const Ref<Texture>& source,
                               const Ref<RenderTexture>& destination, float angle, Vector2 center, Vector2 radius);
};

/// Blurs measure their spread in pixels of a picture with a height of 512.
inline constexpr float BlurBasePixel = 1 / 512.0f;
inline const PropertyId BlurOffsetsId = "_Offsets";

/// Blurs in one direction, into a new temporary texture or a given one.
void BlurAlong(const Vector4& offsets, TemporaryTexture& picture, const Ref<Material>& material, int pass = AllPasses);
void BlurAlong(const Vector4& offsets, const Ref<Texture>& from, const Ref<RenderTexture>& to,
               const Ref<Material>& material, int pass = AllPasses);
/// Blurs vertically, then equally far horizontally.
void BlurBothWays(float spread, float aspect, TemporaryTexture& picture, const Ref<Material>& material,
                  int pass = AllPasses);

inline bool IsUsable(const Ref<Shader>& shader) { return shader && shader->IsSupported; }
/// Returns the material in `cached`, and creates it if necessary.
const Ref<Material>& LazyMaterial(const Ref<Shader>& shader, Ref<Material>& cached,
                                  int hideFlags = FxHideFlags::Hidden);

}  // namespace game
