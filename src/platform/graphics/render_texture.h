#pragma once

#include <optional>

#include "platform/core/per_run.h"
#include "platform/graphics/camera_view.h"
#include "platform/graphics/texture.h"

namespace platform {

enum class RenderTextureFormat {
  ARGB32 = 0,
  Depth = 1,
  ARGBHalf = 2,
  Default = 7,
  ARGB2101010 = 8,
  DefaultHDR = 9,
  RGHalf = 13,
  RFloat = 14,
  RHalf = 15,
  R8 = 16,
};
enum class RenderTextureReadWrite { Default, Linear, SRGB };

class RenderTexture;

/// The colour or depth buffer of a render texture, or of the screen if the texture is null.
struct RenderBuffer {
  Ref<RenderTexture> Texture;
  bool IsDepth = false;
};

/// A texture as a target. It stores what a camera last saw, and is drawn only when its pixels are needed.
class RenderTexture final : public Texture {
 public:
  RenderTexture(int width, int height, int depth, RenderTextureFormat format = RenderTextureFormat::Default,
                RenderTextureReadWrite readWrite = RenderTextureReadWrite::Default);

  /// Returns a texture that can be used for many frames and must be released once.
  static Ref<RenderTexture> GetTemporary(int width, int height, int depth = 0,
                                         RenderTextureFormat format = RenderTextureFormat::Default,
                                         RenderTextureReadWrite readWrite = RenderTextureReadWrite::Default);
  static void ReleaseTemporary(const Ref<RenderTexture>& texture);  // ignores null

  static Ref<RenderTexture> Active();  // null for the screen
  static void SetActive(const Ref<RenderTexture>& texture);

  bool Create() { return isCreated = true; }
  bool IsCreated() const { return isCreated; }  // true after Create or a draw into the texture
  void Release() { isCreated = false; }
  void DiscardContents();  // only recorded in the DrawLog

  RenderBuffer ColorBuffer();
  RenderBuffer DepthBuffer();
  RenderTextureFormat Format() const { return format; }
  int Depth() const { return depth; }
  bool IsSrgb() const;
  bool UseMipMap = false;
  FIELDS(Texture, UseMipMap)

  Color Content = Color::Clear;    // colour of the last clear
  std::optional<CameraView> View;  // what a camera saw after the last clear
  void Show(const Color& content);
  void Show(CameraView view);
  static inline PerRun<Color> ScreenContent = Color::Black;

  /// Draws the content of a target, or of the screen if it is null, from the bottom row. Set by `platform/picture`.
  static inline std::vector<Color32> (*ShownPixels)(const Ref<RenderTexture>& target, int width, int height) = nullptr;

 private:
  Object* CloneAsset() override;
  int depth;
  RenderTextureFormat format;
  RenderTextureReadWrite readWrite;
  bool isCreated = false;
};

}  // namespace platform
