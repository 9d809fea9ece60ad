/*
 * Converts points between world, camera, viewport and screen, and runs the steps by which each
 * enabled camera renders. Conversions go through camera space, where the camera looks along -Z,
 * while viewport and screen points carry the distance ahead of the camera as positive Z.
 * RenderCameras visits the cameras by depth; each one informs its listeners, draws, runs its
 * command buffers and then its image effects. Listeners may disable or destroy cameras and other
 * listeners along the way, so references are tested again after callbacks. What is rendering now
 * is kept in one shared record, which is saved and restored around each rendering so that
 * renderings can be nested.
 */
#include "platform/graphics/camera.h"

#include <algorithm>

#include "platform/core/debug.h"
#include "platform/core/game_object.h"
#include "platform/core/transform.h"
#include "platform/graphics/camera_view.h"
#include "platform/graphics/command_buffer.h"
#include "platform/graphics/frame_steps.h"
#include "platform/graphics/light.h"
#include "platform/graphics/listeners.h"
#include "platform/graphics/render_settings.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/shader.h"
#include "platform/machine/screen.h"

namespace platform {
namespace {

PerRun<std::vector<Ref<Camera>>> enabledCameras;  // in the order in which they were enabled

/// The camera that is rendering now.
struct Rendering {
  // Qualified, because the member's own name hides the type inside this struct.
  Ref<platform::Camera> Camera;
  BufferRun* Buffers = nullptr;  // owns the temporary textures of this rendering
};
PerRun<Rendering> rendering;

}  // namespace

// Takes the camera enabled first if several carry the tag; disabled cameras are not in the list.
// The result is empty if there is none.
Ref<Camera> Camera::Main() {
  for (auto& camera : *enabledCameras) {
    if (camera->GetGameObject()->CompareTag("MainCamera")) return camera;
  }
  return {};
}

// Empty outside of a rendering. In a nested rendering it is the inner camera.
Ref<Camera> Camera::Current() { return rendering->Camera; }

// Enabling a camera again puts it at the end, which can change the result of Main().
void Camera::OnEnable() { enabledCameras->push_back(this); }
void Camera::OnDisable() { std::erase(*enabledCameras, this); }

/// Returns the part of the target that a camera fills.
static Rect Visible(const Rect& area) {
  // Clamps the edges, not the size: an area from -0.25 to 0.75 keeps the width 0.75. An area
  // wholly outside ends up with no width or height.
  return Rect::MinMaxRect(Mathf::Clamp01(area.XMin()), Mathf::Clamp01(area.YMin()), Mathf::Clamp01(area.XMax()),
                          Mathf::Clamp01(area.YMax()));
}

// In pixels of the target texture, or of the screen without one. The right half of a 1920 x 1080
// screen is (960, 0, 960, 1080).
Rect Camera::PixelRect() const {
  float width = static_cast<float>(TargetTexture ? TargetTexture->Width() : Screen::Width());
  float height = static_cast<float>(TargetTexture ? TargetTexture->Height() : Screen::Height());
  platform::Rect area = Visible(Rect);
  return {area.X * width, area.Y * height, area.Width * width, area.Height * height};
}
int Camera::PixelWidth() const { return Mathf::RoundToInt(PixelRect().Width); }
int Camera::PixelHeight() const { return Mathf::RoundToInt(PixelRect().Height); }

float Camera::Aspect() const {
  if (aspect) return *aspect;
  platform::Rect pixels = PixelRect();
  // An empty area counts as square, which avoids a division by zero in the projection.
  return pixels.Width > 0 && pixels.Height > 0 ? pixels.Width / pixels.Height : 1;
}

Matrix4x4 Camera::ProjectionMatrix() const {
  if (projection) return *projection;
  if (!Orthographic) return Matrix4x4::Perspective(FieldOfView, Aspect(), NearClipPlane, FarClipPlane);
  // OrthographicSize is half of the height: size 5 and aspect 2 show 20 by 10 units.
  float height = OrthographicSize, width = height * Aspect();
  return Matrix4x4::Ortho(-width, width, -height, height, NearClipPlane, FarClipPlane);
}

Matrix4x4 Camera::NonJitteredProjectionMatrix() const { return nonJittered ? *nonJittered : ProjectionMatrix(); }

Matrix4x4 Camera::WorldToCameraMatrix() const {
  if (worldToCamera) return *worldToCamera;
  auto place = GetTransform();
  // The scale of -1 turns the transform's forward axis +Z into the -Z of camera space: a point 5
  // units ahead gets z = -5. The transform's own scale is left out.
  return Matrix4x4::TRS(place->Position(), place->Rotation(), {1, 1, -1}).Inverse();
}

Matrix4x4 Camera::CalculateObliqueMatrix(const Vector4& clipPlane) const {
  // Row 2 of the matrix becomes the scaled plane minus row 3. The scale keeps one corner of the view on the far plane:
  // the corner that lies farthest along the plane's normal.
  Matrix4x4 matrix = ProjectionMatrix();
  // The plane must be in camera space, like this corner. The signs pick the corner that the
  // plane's normal points to.
  Vector4 corner = matrix.Inverse() * Vector4(Mathf::Sign(clipPlane.X), Mathf::Sign(clipPlane.Y), 1, 1);
  // On the plane the new row gives -W, so the plane takes the place of the near plane. At the
  // corner, W is 1 and the row gives 2 - 1 = 1, which is the far plane.
  matrix.SetRow(2, clipPlane * (2 / Vector4::Dot(clipPlane, corner)) - matrix.GetRow(3));
  return matrix;
}

// Subtracts the position first, because the matrix loses precision far from the origin.
Vector3 Camera::ToCameraSpace(const Vector3& world) const {
  if (worldToCamera) return worldToCamera->MultiplyPoint3x4(world);
  auto place = GetTransform();
  Vector3 local = Quaternion::Inverse(place->Rotation()) * (world - place->Position());
  return {local.X, local.Y, -local.Z};
}

// Reverses ToCameraSpace step by step, so here the position is added last.
Vector3 Camera::FromCameraSpace(const Vector3& point) const {
  if (worldToCamera) return worldToCamera->Inverse().MultiplyPoint3x4(point);
  auto place = GetTransform();
  return place->Position() + place->Rotation() * Vector3(point.X, point.Y, -point.Z);
}

// Z is the distance along the view direction and negative behind the camera. Callers must check
// it, because points behind can also land between 0 and 1 in X and Y.
Vector3 Camera::WorldToViewportPoint(const Vector3& world) const {
  Vector3 point = ToCameraSpace(world);
  Vector4 clip = ProjectionMatrix() * Vector4(point, 1);
  if (clip.W == 0) return {0.5f, 0.5f, -point.Z};  // points in the plane of the camera are on no pixel
  // Maps -1..1 to 0..1: a clip X of 0.5 after the division becomes 0.75.
  return {clip.X / clip.W * 0.5f + 0.5f, clip.Y / clip.W * 0.5f + 0.5f, -point.Z};
}

// Finds the camera-space point for a viewport position and a distance. Solving for x and y
// directly also works for oblique and off-centre projections, and needs no depth in clip space.
Vector3 Camera::Unproject(const Vector3& viewport) const {
  // With rows p of the projection and the wanted X = 2u - 1, Y = 2v - 1:
  //   (p0 - X p3) · (x, y, z, 1) = 0  and  (p1 - Y p3) · (x, y, z, 1) = 0,  two equations for x and y.
  Matrix4x4 matrix = ProjectionMatrix();
  auto equation = [&](int row, float place) {
    Vector4 p = matrix.GetRow(row), p3 = matrix.GetRow(3);
    double wanted = 2.0 * place - 1, z = -viewport.Z;
    // The coefficients of x and y, and the constant part moved to the right side. With p = (1, 0,
    // 0, 0), p3 = (0, 0, -1, 0), place 0.75 and distance 10 they are 1, 0 and 5, so x is 5.
    return std::array{p.X - wanted * p3.X, p.Y - wanted * p3.Y, -((p.Z - wanted * p3.Z) * z + (p.W - wanted * p3.W))};
  };
  auto [a, b, e] = equation(0, viewport.X);
  auto [c, d, f] = equation(1, viewport.Y);
  // Cramer's rule. Without a unique solution, the point on the camera's axis is returned.
  double determinant = a * d - b * c;
  if (determinant == 0) return {0, 0, -viewport.Z};
  return {static_cast<float>((e * d - b * f) / determinant), static_cast<float>((a * f - e * c) / determinant),
          -viewport.Z};
}

Vector3 Camera::ViewportToWorldPoint(const Vector3& viewport) const { return FromCameraSpace(Unproject(viewport)); }

// Z passes through unchanged. The camera's area counts: if it starts at 960 and is 960 wide, a
// viewport X of 0.5 is pixel 1440.
Vector3 Camera::ViewportToScreenPoint(const Vector3& viewport) const {
  platform::Rect pixels = PixelRect();
  return {pixels.X + viewport.X * pixels.Width, pixels.Y + viewport.Y * pixels.Height, viewport.Z};
}
Vector3 Camera::ScreenToViewportPoint(const Vector3& screen) const {
  platform::Rect pixels = PixelRect();
  return {(screen.X - pixels.X) / pixels.Width, (screen.Y - pixels.Y) / pixels.Height, screen.Z};
}
Vector3 Camera::WorldToScreenPoint(const Vector3& world) const {
  return ViewportToScreenPoint(WorldToViewportPoint(world));
}
// Z must hold the distance from the camera. With an ordinary perspective, 0 gives the camera's own
// position for every pixel.
Vector3 Camera::ScreenToWorldPoint(const Vector3& screen) const {
  return ViewportToWorldPoint(ScreenToViewportPoint(screen));
}

// Ignores the given Z. Two points, on the near and far planes, define the ray, so it suits
// perspective and orthographic cameras alike; it starts on the near plane.
Ray Camera::ViewportPointToRay(const Vector3& viewport) const {
  Vector3 near = Unproject({viewport.X, viewport.Y, NearClipPlane});
  Vector3 far = Unproject({viewport.X, viewport.Y, FarClipPlane});
  Vector3 way = far - near;
  // Only rotates the way, since a direction must not take up the camera's position.
  Vector3 direction = worldToCamera ? worldToCamera->Inverse().MultiplyVector(way)
                                    : GetTransform()->Rotation() * Vector3(way.X, way.Y, -way.Z);
  return {FromCameraSpace(near), direction};
}
Ray Camera::ScreenPointToRay(const Vector3& screen) const { return ViewportPointToRay(ScreenToViewportPoint(screen)); }

std::array<Vector3, 4> Camera::CalculateFrustumCorners(const platform::Rect& viewport, float z) const {
  auto corner = [&](float x, float y) {
    Vector3 point = Unproject({x, y, z});
    // Unproject returns -z. The corners get +z, to match the transform's axes, where forward is
    // +Z.
    return Vector3(point.X, point.Y, z);
  };
  return {corner(viewport.XMin(), viewport.YMin()), corner(viewport.XMin(), viewport.YMax()),
          corner(viewport.XMax(), viewport.YMax()), corner(viewport.XMax(), viewport.YMin())};
}

// The world pose is copied, so the cameras may have different parents. The scale stays.
void Camera::CopyFrom(const Ref<Camera>& other) {
  CopyFields(*this, *other);
  aspect = other->aspect;
  projection = other->projection;
  nonJittered = other->nonJittered;
  worldToCamera = other->worldToCamera;
  GetTransform()->SetPose(other->GetTransform()->Position(), other->GetTransform()->Rotation());
}

CameraView Camera::View() const {
  // For the right half (0.5, 0, 0.5, 1) the centre is (0.75, 0.5), so the matrix scales X by 0.5
  // and moves it by 0.5: -1..1 becomes 0..1.
  platform::Rect area = Visible(Rect);
  // The projection fills the whole clip space. This matrix moves it to the camera's area.
  Matrix4x4 place = Matrix4x4::TRS({2 * area.Center().X - 1, 2 * area.Center().Y - 1, 0}, Quaternion::Identity,
                                   {area.Width, area.Height, 1});
  // The camera's own skybox wins if it is enabled and has a material; otherwise the one of the
  // render settings is used.
  auto sky = GetComponent<Skybox>();
  return {.Camera = Ref<Camera>(const_cast<Camera*>(this)),
          .WorldToCamera = WorldToCameraMatrix(),
          .CameraToTarget = place * ProjectionMatrix(),
          .Area = area,
          .CullingMask = CullingMask,
          .Hidden = Hidden,
          .ClearFlags = ClearFlags,
          .BackgroundColor = BackgroundColor,
          .Sky = sky && sky->Enabled() && sky->Material ? sky->Material : RenderSettings::Skybox.Get(),
          .FarClipPlane = FarClipPlane,
          .LayerCullDistances = layerCullDistances};
}

bool CameraView::Shows(const GameObject& object) const {
  // Hiding an object hides everything below it too, since IsChildOf is also true for the object
  // itself. Empty references hide nothing.
  const auto hides = [&](const Ref<Transform>& root) { return root && object.GetTransform()->IsChildOf(root); };
  return Shows(object.Layer) && std::ranges::none_of(Hidden, hides);
}

// Sorts a copy, so callbacks can enable or disable cameras while the result is being walked. Lower
// depths come first and are drawn over by higher ones.
static std::vector<Ref<Camera>> CamerasByDepth() {
  auto cameras = *enabledCameras;
  SafeSort(cameras, [](auto& a, auto& b) { return a->Depth < b->Depth; });
  return cameras;
}

std::vector<Ref<Camera>> Camera::OfScreen() {
  auto cameras = CamerasByDepth();
  std::erase_if(cameras, [](auto& camera) { return camera->TargetTexture; });
  return cameras;
}

void RenderCameras() {
  TakePlacedMeshes();
  for (auto& camera : CamerasByDepth()) {
    // An earlier camera's callbacks may have destroyed or disabled this one since the list was
    // made.
    if (camera && camera->IsActiveAndEnabled()) Guarded(camera, [&] { camera->Render(); });
  }
}

void Camera::Render() { RenderWithShader(replacementShader, replacementTag); }

void Camera::SetReplacementShader(const Ref<Shader>& shader, const std::string& tag) {
  replacementShader = shader;
  replacementTag = tag;
}

// Uses the given shader for this rendering only; the one stored by SetReplacementShader stays.
void Camera::RenderWithShader(const Ref<Shader>& shader, const std::string& tag) {
  Ref<Camera> self = this;
  auto before = *rendering;
  auto targetsBefore = Graphics::RenderTargets();
  // Declared before the ScopeExit, so it is destroyed after it: the shared record no longer points
  // to it by then.
  BufferRun run;
  *rendering = {self, &run};
  // Also runs on the early return below, so an outer rendering gets its record and targets back.
  ScopeExit leave([&] {
    *rendering = before;
    Graphics::RestoreTargets(targetsBefore);
  });

  Tell(&CameraListener::OnPreCull);
  TellRenderedObjects();
  Tell(&CameraListener::OnPreRender);
  // From here on members are read, which requires that the callbacks left the camera alive.
  if (!self) return;

  // Listeners may have changed the target. The view is also taken only now, so it includes what
  // they did to the pose and settings.
  Graphics::SetRenderTarget(TargetTexture);
  if (TargetTexture) TargetTexture->Show(View());
  if (ClearFlags == CameraClear::Skybox || ClearFlags == CameraClear::Color) {
    (TargetTexture ? TargetTexture->Content : RenderTexture::ScreenContent.Get()) = BackgroundColor;
  }
  Graphics::DrawIntoTargets({.Kind = DrawKind::Camera, .Label = tag, .Color = BackgroundColor, .Shader = shader});
  RunCommandBuffers();
  RunImageEffects();
  Tell(&CameraListener::OnPostRender);
}

void Camera::Tell(void (CameraListener::*callback)()) {
  Ref<Camera> self = this;
  if (!self) return;  // a listener destroyed this camera
  // Set for each kind of callback, so a target left behind by an earlier one does not matter.
  Graphics::SetRenderTarget(TargetTexture);
  for (auto& listener : GetComponents<CameraListener>()) {
    // Tested just before the call, because an earlier listener may have switched this one off.
    if (IsListening(listener)) Guarded(self, [&] { ((*listener).*callback)(); });
  }
}

// Asks the listeners of all objects, not just those on the camera. Only an enabled renderer and
// the layer decide; whether the object lies within the view does not matter.
void Camera::TellRenderedObjects() {
  for (auto& listener : AllCameraListeners()) {
    if (!IsListening(listener)) continue;
    auto object = dynamic_cast<Component&>(*listener).GetGameObject();
    auto renderer = object->GetComponent<Renderer>();
    // Layer 5 is shown if bit 5 of the mask is set: 32 >> 5 & 1 is 1. The & 31 keeps the shift
    // within the width of the mask.
    bool isShown = renderer && renderer->Enabled && (static_cast<unsigned>(CullingMask) >> (object->Layer & 31) & 1);
    if (isShown) Guarded(object, [&] { listener->OnWillRenderObject(); });
  }
}

// Keeps the list sorted by event, which upper_bound requires. Inserting behind equal events runs
// buffers of the same event in the order they were added; adding one twice runs it twice.
void Camera::AddCommandBuffer(CameraEvent event, const Ref<CommandBuffer>& buffer) {
  auto isLater = [](CameraEvent event, const AttachedBuffer& other) { return event < other.Event; };
  buffers.insert(std::upper_bound(buffers.begin(), buffers.end(), event, isLater), {event, buffer});
}

// Removes all entries with this pair; the same buffer stays attached to other events.
void Camera::RemoveCommandBuffer(CameraEvent event, const Ref<CommandBuffer>& buffer) {
  std::erase_if(buffers, [&](auto& attached) { return attached.Event == event && attached.Buffer == buffer; });
}

void Camera::RunCommandBuffers() {
  // A copy, since running a buffer may change the list. Must be called during RenderWithShader,
  // which sets Buffers.
  auto attached = buffers;
  for (auto& [event, buffer] : attached) {
    if (buffer) Guarded(buffer, [&] { buffer->Execute(*rendering->Buffers); });
  }
}

void Camera::RunImageEffects() {
  Ref<Camera> self = this;
  auto effects = GetComponents<ImageEffect>();
  // Filtered before the loop, because the last entry is the one that writes to the target.
  std::erase_if(effects, [](auto& effect) { return !IsListening(effect); });
  if (effects.empty()) return;

  auto newPicture = [&] {
    // Half floats can hold colours brighter than 1, which 8 bits per channel cannot.
    auto format = AllowHdr ? RenderTextureFormat::ARGBHalf : RenderTextureFormat::ARGB32;
    return RenderTexture::GetTemporary(PixelWidth(), PixelHeight(), 0, format);
  };
  auto source = newPicture();
  source->Create();
  for (std::size_t i = 0; i < effects.size(); ++i) {
    // With two effects, the first goes from picture A to B and the second from B to the target.
    auto destination = i + 1 < effects.size() ? newPicture() : TargetTexture;
    if (IsListening(effects[i])) {
      Guarded(self, [&] { effects[i]->OnRenderImage(source, destination); });
    } else {
      Graphics::Blit(source, destination);  // an earlier effect disabled this one: copy the picture unchanged
    }
    // Each picture is released once its reader is done. The target becomes the source only after
    // the last release, so it is never released here.
    RenderTexture::ReleaseTemporary(source);
    source = destination;
  }
}

}  // namespace platform
