#pragma once

#include <algorithm>

#include "framework/framework.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/drawing.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"

namespace game {

/// Hide flags of what effects make at run time.
struct FxHideFlags {
  enum : int { NotSaved = 52, Hidden = 61 };
};

/// The size of a picture in pixels.
struct FxSize {
  int Width = 0, Height = 0;

  FxSize operator/(int divisor) const { return {Divide(Width, divisor), Divide(Height, divisor)}; }
  FxSize operator>>(int halvings) const { return {Width >> (halvings & 31), Height >> (halvings & 31)}; }
  FxSize AtLeastOne() const { return {std::max(Width, 1), std::max(Height, 1)}; }
  Vector2 AsVector() const { return {static_cast<float>(Width), static_cast<float>(Height)}; }
  float Aspect() const { return AsVector().X / AsVector().Y; }
  bool operator==(const FxSize&) const = default;

  static FxSize Of(const Ref<Texture>& texture) { return {texture->Width(), texture->Height()}; }
  static FxSize OfCamera(const Camera& camera) { return {camera.PixelWidth(), camera.PixelHeight()}; }
  static FxSize OfScreen();
};

/// A texture of the engine's pool, at least one pixel large. It goes back when it is replaced or its scope ends.
class TemporaryTexture : public Ref<RenderTexture> {
 public:
  TemporaryTexture() = default;
  explicit TemporaryTexture(FxSize size, RenderTextureFormat format = RenderTextureFormat::Default,
                            RenderTextureReadWrite readWrite = RenderTextureReadWrite::Default, int depthBits = 0);
  TemporaryTexture(TemporaryTexture&&) = default;
  TemporaryTexture& operator=(TemporaryTexture other);
  ~TemporaryTexture() { RenderTexture::ReleaseTemporary(*this); }

  /// A new one that holds `source` as a pass shows it; without a material, a copy.
  static TemporaryTexture Drawn(const Ref<Texture>& source, FxSize size, RenderTextureFormat format,
                                const Ref<Material>& material = {}, int pass = AllPasses);
  /// Takes its picture through a pass, into another texture like it.
  void Filter(const Ref<Material>& material, int pass = AllPasses);
};

/// What all effects ask of the machine and draw alike.
struct FxGraphicsUtil {
  static bool IsLinearColorSpace();
  static bool SupportsComputeEffects();
  static bool Supports(RenderTextureFormat format);
  static RenderTextureFormat FirstSupported(std::initializer_list<RenderTextureFormat> formats);  // else the default

  static Ref<Texture2D> WhiteTexture();
  static Ref<Mesh> FullScreenQuad();
  static void DisposeQuad();

  static void DrawFullScreen(const Ref<Material>& material, int pass);  // into the active targets
  static void ClearAndDraw(const Ref<Texture>& source, const Ref<RenderTexture>& destination,
                           const Ref<Material>& material, int pass, bool clearColor);
  static void ClearTarget(const Ref<RenderTexture>& target, const Color& color);  // which stays active

  /// Lets a shader rebuild a position of the view from a pixel and its depth.
  static Vector4 ProjectionInfo(const Matrix4x4& projection, FxSize size);

  static Ref<Material> NewMaterial(const Ref<Shader>& shader, int hideFlags);
  static void DestroyIfPresent(const Ref<Object>& object);  // at the end of the frame
  /// Destroys at once what exists, and forgets it.
  template <class... T>
  static void DestroyNow(Ref<T>&... objects) {
    ((objects ? Object::DestroyImmediate(objects) : void(), objects = nullptr), ...);
  }
  /// The same at the end of the frame.
  template <class... T>
  static void DestroyLater(Ref<T>&... objects) {
    ((DestroyIfPresent(objects), objects = nullptr), ...);
  }
};

inline std::string FxShaderName(std::string_view effect) { return "Effects/" + std::string(effect); }
inline Ref<Shader> FxShader(std::string_view effect) { return Shader::Find(FxShaderName(effect)); }

struct FxShaderLine {
  std::string_view Effect;
  int Passes = 1;
};
bool DefineFxShaders(std::initializer_list<FxShaderLine> lines);  // in a static initialiser

}  // namespace game
