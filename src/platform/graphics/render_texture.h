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

/// The colours or the depth of a render texture; those of the screen without one.
struct RenderBuffer {
  Ref<RenderTexture> Texture;
  bool IsDepth = false;
};

/// A texture that is drawn into. It keeps what a camera saw in it last, and is drawn when somebody looks.
class RenderTexture final : public Texture {
 public:
  RenderTexture(int width, int height, int depth, RenderTextureFormat format = RenderTextureFormat::Default,
                RenderTextureReadWrite readWrite = RenderTextureReadWrite::Default);

  /// May live for many frames, and must be released once.
  static Ref<RenderTexture> GetTemporary(int width, int height, int depth = 0,
                                         RenderTextureFormat format = RenderTextureFormat::Default,
                                         RenderTextureReadWrite readWrite = RenderTextureReadWrite::Default);
  static void ReleaseTemporary(const Ref<RenderTexture>& texture);  // none is harmless

  static Ref<RenderTexture> Active();  // none: the screen
  static void SetActive(const Ref<RenderTexture>& texture);

  bool Create() { return isCreated = true; }
  bool IsCreated() const { return isCreated; }  // by Create, or by being drawn into
  void Release() { isCreated = false; }
  void DiscardContents();  // recorded

  RenderBuffer ColorBuffer();
  RenderBuffer DepthBuffer();
  RenderTextureFormat Format() const { return format; }
  int Depth() const { return depth; }
  bool IsSrgb() const;
  bool UseMipMap = false;
  FIELDS(Texture, UseMipMap)

  Color Content = Color::Clear;    // of the last clear
  std::optional<CameraView> View;  // what a camera saw since
  void Show(const Color& content);
  void Show(CameraView view);
  static inline PerRun<Color> ScreenContent = Color::Black;

  /// Draws what a target, or without one the screen, shows: rows from below. Set by the folder that can draw.
  static inline std::vector<Color32> (*ShownPixels)(const Ref<RenderTexture>& target, int width, int height) = nullptr;

 private:
  Object* CloneAsset() override;
  int depth;
  RenderTextureFormat format;
  RenderTextureReadWrite readWrite;
  bool isCreated = false;
};

}  // namespace platform
