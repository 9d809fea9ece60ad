#pragma once

#include "platform/graphics/camera_listener.h"
#include "render/postfx/fx_graphics.h"

namespace game {

/// A shader of an effect, and the field that keeps the material made from it.
struct ShaderPair {
  const Ref<platform::Shader>& Shader;
  Ref<platform::Material>& Material;
};

/// Base of effects that stand on a camera by themselves. One that the machine cannot run lets the picture pass, and
/// switches itself off.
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
  Ref<Material> MaterialForQuiet(const Ref<Shader>& shader, const Ref<Material>& cached);  // never switches it off
  bool RejectShader(const Ref<Shader>& shader);
  void DisableUnsupported();
  void WarnDisabled() const;
  static void DrawEdgeQuads(const Ref<RenderTexture>& destination, const Ref<Material>& material);

 protected:
  /// Called only with everything that `PrepareResources` makes.
  virtual void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) = 0;

  void MakeMaterials(std::initializer_list<ShaderPair> pairs);
  bool ReportSupport() const;  // warns when it is not supported
  /// All that most effects prepare.
  bool Prepare(bool needDepth, std::initializer_list<ShaderPair> pairs);
  Ref<Camera> OwnCamera() const { return GetComponent<Camera>(); }

 private:
  void LogMissingShader() const;
  bool lacksShader = false;
};

/// Base of effects with one shader and no further needs.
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

/// Blits that effects share.
struct BlitFxUtil {
  static void Blit(const Ref<Texture>& source, const Ref<RenderTexture>& destination);
  static void BlitWithMaterial(const Ref<Material>& material, const Ref<Texture>& source,
                               const Ref<RenderTexture>& destination);
  /// Turns the picture by `angle` degrees at the centre, and less and less up to the radius.
  static void RenderDistortion(const Ref<Material>& material, const Ref<Texture>& source,
                               const Ref<RenderTexture>& destination, float angle, Vector2 center, Vector2 radius);
};

/// Blurs count their spread in pixels of a picture that is 512 high.
inline constexpr float BlurBasePixel = 1 / 512.0f;
inline const PropertyId BlurOffsetsId = "_Offsets";

/// One direction of a blur: the picture goes into another temporary texture, or into a given one.
void BlurAlong(const Vector4& offsets, TemporaryTexture& picture, const Ref<Material>& material, int pass = AllPasses);
void BlurAlong(const Vector4& offsets, const Ref<Texture>& from, const Ref<RenderTexture>& to,
               const Ref<Material>& material, int pass = AllPasses);
/// Upwards, then equally far sideways.
void BlurBothWays(float spread, float aspect, TemporaryTexture& picture, const Ref<Material>& material,
                  int pass = AllPasses);

inline bool IsUsable(const Ref<Shader>& shader) { return shader && shader->IsSupported; }
/// The material in `cached`, which is made when there is none.
const Ref<Material>& LazyMaterial(const Ref<Shader>& shader, Ref<Material>& cached,
                                  int hideFlags = FxHideFlags::Hidden);

}  // namespace game
