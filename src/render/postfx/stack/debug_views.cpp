/*
 * Replaces the picture with depth, normals or motion by recording blits into a command buffer. The
 * chosen mode decides which camera textures are requested, when the buffer runs and which shader
 * passes Populate records. Motion is built up in layers: the faded picture, an optional tint, then
 * optional arrows from a mesh that is kept until the grid changes.
 */
#include "render/postfx/stack/debug_views.h"

#include <numeric>

namespace game {
namespace {

using View = DebugViewFxSettings;

const bool hasShader = DefineFxShaders({{"DebugView", 5}});

namespace Ids {
const PropertyId DepthScale = "_DepthScale", Faded = "_Faded", Tinted = "_Tinted";
const PropertyId Opacity = "_Opacity", Amplitude = "_Amplitude", ArrowScale = "_ArrowScale";
}  // namespace Ids

}  // namespace

void ArrowField::Build(int columns, int rows) {
  // Three lines as pairs of points: the shaft from the origin to the tip, then two strokes from
  // the tip to either side.
  constexpr Vector3 arrow[] = {{0, 0, 0}, {0, 1, 0}, {0, 1, 0}, {-1, 1, 0}, {0, 1, 0}, {1, 1, 0}};
  std::vector<Vector3> vertices;
  std::vector<Vector2> places;
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      vertices.insert(vertices.end(), std::begin(arrow), std::end(arrow));
      // Fills just the six new entries, so all points of an arrow share the centre of its cell. In
      // a grid of 4 x 2, the first cell gives (0.125, 0.25).
      places.resize(vertices.size(), {(column + 0.5f) / columns, (row + 0.5f) / rows});
    }
  }
  std::vector<int> indices(vertices.size());
  std::iota(indices.begin(), indices.end(), 0);

  Release();
  Mesh = New<platform::Mesh>();
  Mesh->HideFlags = FxHideFlags::NotSaved;
  Mesh->SetVertices(std::move(vertices));
  Mesh->SetUv(std::move(places));
  Mesh->SetIndices(std::move(indices), Topology::Lines, 0);
  // Passing true gives up the copy in main memory, so the mesh can't be edited afterwards; a new
  // grid needs a new mesh.
  Mesh->UploadMeshData(true);
  Columns = columns;
  Rows = rows;
}

int DebugViewFx::CameraFlags() const {
  switch (Settings().Mode) {
    case View::Depth:
      return DepthTexture::Depth;
    case View::Normals:
      return DepthTexture::DepthNormals;
    case View::MotionVectors:
      return DepthTexture::Depth | DepthTexture::MotionVectors;
    // Other modes request nothing, which also makes Active return false.
    default:
      return DepthTexture::None;
  }
}

CameraEvent DebugViewFx::CameraEvent() const {
  return Settings().Mode == View::MotionVectors ? CameraEvent::BeforeImageEffects
                                                : CameraEvent::BeforeImageEffectsOpaque;
}

void DebugViewFx::Populate(CommandBuffer& buffer) {
  Ref<Material> material = Context().PlainMaterial("DebugView");
  if (Context().IsGBufferAvailable()) material->EnableKeyword("FROM_GBUFFER");
  if (Settings().Mode == View::Depth) {
    buffer.SetGlobalFloat(Ids::DepthScale, 1 / Settings().DepthScale);
    buffer.Blit({}, RenderTarget::Camera(), material, 0);
  } else if (Settings().Mode == View::Normals) {
    buffer.Blit({}, RenderTarget::Camera(), material, 1);
  } else {
    ShowMotion(buffer, material);
  }
  Context().Interrupt();
}

void DebugViewFx::ShowMotion(CommandBuffer& buffer, const Ref<Material>& material) {
  const View& settings = Settings();
  PropertyId current = Ids::Faded;
  FxCommands::Open(buffer, current, Context().Size(), FilterMode::Bilinear);
  buffer.SetGlobalFloat(Ids::Opacity, settings.SourceOpacity);
  FxCommands::BlitBound(buffer, RenderTarget::Camera(), current, material, 2);
  if (settings.MotionTintOpacity > 0 && settings.MotionTintAmplitude > 0) {
    FxCommands::Open(buffer, Ids::Tinted, Context().Size(), FilterMode::Bilinear);
    buffer.SetGlobalFloat(Ids::Opacity, settings.MotionTintOpacity);
    buffer.SetGlobalFloat(Ids::Amplitude, settings.MotionTintAmplitude);
    FxCommands::BlitBound(buffer, current, Ids::Tinted, material, 3);
    // Releases the faded texture and makes the tinted one current in one step. From here on, as
    // before, exactly one temporary texture is open, and the last line releases it.
    buffer.ReleaseTemporaryRT(std::exchange(current, Ids::Tinted));
  }
  if (settings.ArrowOpacity > 0 && settings.ArrowAmplitude > 0) {
    buffer.SetRenderTarget(current);
    DrawArrows(buffer, material);
  }
  FxCommands::BlitBound(buffer, current, RenderTarget::Camera());
  buffer.ReleaseTemporaryRT(current);
}

void DebugViewFx::DrawArrows(CommandBuffer& buffer, const Ref<Material>& material) {
  const FxSize screen = FxSize::OfScreen();
  // Chooses columns so that cells are about square: 60 rows on a 1920 x 1080 screen give 115200 /
  // 1080, about 107 columns.
  const int rows = Settings().ArrowResolution, columns = Divide(screen.Width * rows, screen.Height);
  if (!arrows.Mesh || arrows.Columns != columns || arrows.Rows != rows) arrows.Build(columns, rows);
  const Vector2 size = Context().Size().AsVector();
  // Gives both axes the same length in pixels. For 60 rows at 1920 x 1080, the shares 0.009375 and
  // 0.0167 are both 18 pixels.
  buffer.SetGlobalVector(Ids::ArrowScale, {size.Y / rows / size.X, 1.0f / rows});
  buffer.SetGlobalFloat(Ids::Opacity, Settings().ArrowOpacity);
  buffer.SetGlobalFloat(Ids::Amplitude, Settings().ArrowAmplitude);
  buffer.DrawMesh(arrows.Mesh, Matrix4x4::Identity, material, 0, 4);
}

}  // namespace game
