#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "platform/core/behaviour.h"
#include "platform/core/color.h"
#include "platform/core/geometry.h"

namespace platform {

class CameraListener;
struct CameraView;
class CommandBuffer;
class RenderTexture;
class Shader;

struct CameraClear {
  enum : int { Skybox = 1, Color = 2, Depth = 3, Nothing = 4 };
};
struct CameraPath {
  enum : int { VertexLit = 0, Forward = 1, Deferred = 3 };
};
struct DepthTexture {  // values are bits
  enum : int { None = 0, Depth = 1, DepthNormals = 2, MotionVectors = 4 };
};

/// When a camera runs a command buffer.
enum class CameraEvent {
  AfterDepthTexture = 1,
  AfterFinalPass = 9,
  BeforeImageEffectsOpaque = 12,
  BeforeImageEffects = 18,
  BeforeReflections = 21,
};

/// Shows the world in the direction +z of its object. In camera space, this direction is -z.
///
/// Screen points are pixels of the target, counted from the bottom left. Viewport points go from 0 to 1. Their z is the
/// distance along the view axis. Behind the camera z is negative, and x and y are mirrored through the centre.
class Camera final : public EngineBehaviour {
 public:
  static Ref<Camera> Main();     // the first enabled camera with the tag `MainCamera`
  static Ref<Camera> Current();  // the camera that is rendering

  float Depth = 0;         // cameras with lower numbers render first
  float FieldOfView = 60;  // vertical, in degrees
  float NearClipPlane = 0.3f, FarClipPlane = 1000;
  bool Orthographic = false;
  float OrthographicSize = 5;  // half the height of the view
  platform::Rect Rect = {0, 0, 1, 1};
  int CullingMask = -1;
  int ClearFlags = CameraClear::Skybox;
  Color BackgroundColor = {0.19215687f, 0.3019608f, 0.4745098f, 0};
  bool AllowHdr = true, AllowMsaa = true, UseOcclusionCulling = true;
  int RenderingPath = CameraPath::Deferred;
  std::vector<Ref<Transform>> Hidden;              // not drawn by this camera, with everything below them
  Ref<RenderTexture> TargetTexture;                // null for the screen
  float ResolutionScale = 1;                       // share of the target's resolution; lower values are faster
  int DepthTextureMode = DepthTexture::None;       // requested by all code except the post-processing
  int StackDepthTextureMode = DepthTexture::None;  // requested by the post-processing
  bool UseJitteredForTransparents = true;
  FIELDS(EngineBehaviour, Depth, FieldOfView, NearClipPlane, FarClipPlane, Orthographic, OrthographicSize, Rect,
         CullingMask, ClearFlags, BackgroundColor, AllowHdr, AllowMsaa, UseOcclusionCulling, RenderingPath, Hidden,
         TargetTexture, ResolutionScale, DepthTextureMode, StackDepthTextureMode, UseJitteredForTransparents,
         layerCullDistances)

  int DepthTextures() const { return DepthTextureMode | StackDepthTextureMode; }
  int ActualRenderingPath() const { return RenderingPath; }
  std::array<float, 32> LayerCullDistances() const { return layerCullDistances; }  // 0 means the far plane
  void SetLayerCullDistances(const std::array<float, 32>& value) { layerCullDistances = value; }

  platform::Rect PixelRect() const;
  int PixelWidth() const;
  int PixelHeight() const;
  float Aspect() const;
  void SetAspect(float value) { aspect = value; }
  void ResetAspect() { aspect.reset(); }

  // A matrix that was set stays until it is reset.
  Matrix4x4 ProjectionMatrix() const;  // depth from -1 to 1
  void SetProjectionMatrix(const Matrix4x4& value) { projection = value; }
  void ResetProjectionMatrix() { projection.reset(), nonJittered.reset(); }
  Matrix4x4 NonJitteredProjectionMatrix() const;  // the matrix set for this purpose, or the projection
  void SetNonJitteredProjectionMatrix(const Matrix4x4& value) { nonJittered = value; }
  Matrix4x4 WorldToCameraMatrix() const;
  void SetWorldToCameraMatrix(const Matrix4x4& value) { worldToCamera = value; }
  void ResetWorldToCameraMatrix() { worldToCamera.reset(); }
  Matrix4x4 CameraToWorldMatrix() const { return WorldToCameraMatrix().Inverse(); }

  Vector3 WorldToViewportPoint(const Vector3& world) const;
  Vector3 ViewportToWorldPoint(const Vector3& viewport) const;
  Vector3 WorldToScreenPoint(const Vector3& world) const;
  Vector3 ScreenToWorldPoint(const Vector3& screen) const;
  Vector3 ScreenToViewportPoint(const Vector3& screen) const;
  Vector3 ViewportToScreenPoint(const Vector3& viewport) const;
  Ray ViewportPointToRay(const Vector3& viewport) const;  // starts on the near plane
  Ray ScreenPointToRay(const Vector3& screen) const;

  /// Returns bottom left, top left, top right and bottom right at a distance, in the camera's space, but with +z ahead.
  std::array<Vector3, 4> CalculateFrustumCorners(const platform::Rect& viewport, float z) const;
  /// Returns the projection with its near plane replaced by a plane of camera space.
  Matrix4x4 CalculateObliqueMatrix(const Vector4& clipPlane) const;

  CameraView View() const;
  // Enabled cameras without a target texture, in the order in which they render.
  static std::vector<Ref<Camera>> OfScreen();

  void CopyFrom(const Ref<Camera>& other);  // copies the pose as well
  // Renders immediately, also if disabled or inside another camera's callbacks.
  void Render();
  void RenderWithShader(const Ref<Shader>& shader, const std::string& tag);
  void SetReplacementShader(const Ref<Shader>& shader, const std::string& tag);
  void ResetReplacementShader() { SetReplacementShader({}, {}); }

  void AddCommandBuffer(CameraEvent event, const Ref<CommandBuffer>& buffer);
  void RemoveCommandBuffer(CameraEvent event, const Ref<CommandBuffer>& buffer);
  void RemoveAllCommandBuffers() { buffers.clear(); }

  void OnEnable() override;
  void OnDisable() override;

 private:
  struct AttachedBuffer {
    CameraEvent Event;
    Ref<CommandBuffer> Buffer;
  };
  Vector3 ToCameraSpace(const Vector3& world) const;
  Vector3 FromCameraSpace(const Vector3& point) const;
  Vector3 Unproject(const Vector3& viewport) const;  // returns a point in camera space
  void Tell(void (CameraListener::*callback)());
  void TellRenderedObjects();
  void RunCommandBuffers();
  void RunImageEffects();

  std::array<float, 32> layerCullDistances = {};
  std::optional<float> aspect;
  std::optional<Matrix4x4> projection, nonJittered, worldToCamera;
  std::vector<AttachedBuffer> buffers;  // sorted by event
  Ref<Shader> replacementShader;
  std::string replacementTag;
};

}  // namespace platform
