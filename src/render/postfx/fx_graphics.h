#pragma once

#include <algorithm>

#include "framework/framework.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/drawing.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"

namespace game {

/// Hide flags of objects that effects create at run time.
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

/// A texture from the engine's pool, at least one pixel in size. It is released when it is replaced or leaves its
/// scope.
class TemporaryTexture : public Ref<RenderTexture> {
 public:
  TemporaryTexture() = default;
  explicit TemporaryTexture(FxSize size, RenderTextureFormat format = RenderTextureFormat::Default,
                            RenderTextureReadWrite readWrite = RenderTextureReadWrite::Default, int depthBits = 0);
  TemporaryTexture(TemporaryTexture&&) = default;
  TemporaryTexture& operator=(TemporaryTexture other);
  ~TemporaryTexture() { RenderTexture::ReleaseTemporary(*this); }

  /// Returns a new texture with `source` drawn through a pass of the material; without a material, a copy.
  static TemporaryTexture Drawn(const Ref<Texture>& source, FxSize size, RenderTextureFormat format,
                                const Ref<Material>& material = {}, int pass = AllPasses);
  /// Draws the picture through a pass into a new texture of the same kind, which replaces this texture.
  void Filter(const Ref<Material>& material, int pass = AllPasses);
};

/// Functions that all effects use.
struct FxGraphicsUtil {
  static bool IsLinearColorSpace();
  static bool SupportsComputeEffects();
  static bool Supports(RenderTextureFormat format);
  // Returns the default format if none is supported.
  static RenderTextureFormat FirstSupported(std::initializer_list<RenderTextureFormat> formats);

  static Ref<Texture2D> WhiteTexture();
  static Ref<Mesh> FullScreenQuad();
  static void DisposeQuad();

  static void DrawFullScreen(const Ref<Material>& material, int pass);  // draws into the active targets
  static void ClearAndDraw(const Ref<Texture>& source, const Ref<RenderTexture>& destination,
                           const Ref<Material>& material, int pass, bool clearColor);
  static void ClearTarget(const Ref<RenderTexture>& target, const Color& color);  // `target` stays active

  /// Returns the parameters with which a shader calculates a view position from a pixel and its depth.
  static Vector4 ProjectionInfo(const Matrix4x4& projection, FxSize size);

  static Ref<Material> NewMaterial(const Ref<Shader>& shader, int hideFlags);
  static void DestroyIfPresent(const Ref<Object>& object);  // at the end of the frame
  /// Destroys the objects immediately and resets the references.
  template <class... T>
  static void DestroyNow(Ref<T>&... objects) {
    ((objects ? Object::DestroyImmediate(objects) : void(), objects = nullptr), ...);
  }
  /// Destroys the objects at the end of the frame and resets the references.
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
bool DefineFxShaders(std::initializer_list<FxShaderLine> lines);  // call it in a static initialiser

}  // namespace game
