/*
 * Turns draw calls into log records and keeps the state they depend on: the current targets, the
 * buffers for random writes and the meshes placed for cameras. Most draws go through
 * DrawIntoTargets, which adds the current targets, whereas blits name their own destination and
 * leave the current targets alone. Placed meshes are collected in one list and become visible to
 * readers when TakePlacedMeshes moves them to another.
 */
#include "platform/graphics/drawing.h"

#include "platform/graphics/camera.h"
#include "platform/graphics/frame_steps.h"

namespace platform {
namespace {

struct Targets {
  // In the order of the colour outputs. An empty list means the screen.
  std::vector<Ref<RenderTexture>> Textures;
  std::map<int, Ref<ComputeBuffer>> RandomWrites;
};
PerRun<Targets> current;
PerRun<std::vector<PlacedMesh>> placedNow, placedLast;

}  // namespace

// Maps x and y from 0 to 1 onto the whole target.
const Matrix4x4 Projection::Unit = Matrix4x4::Ortho(0, 1, 0, 1, -1, 100);
const Matrix4x4 Projection::Identity = Matrix4x4::Identity;

void Graphics::Blit(const Ref<Texture>& source, const Ref<RenderTexture>& destination, const Ref<Material>& material,
                    int pass) {
  BlitTo({.Kind = DrawKind::Blit, .Source = source, .Material = material, .Pass = pass}, destination);
}

void Graphics::BlitMultiTap(const Ref<Texture>& source, const Ref<RenderTexture>& destination,
                            const Ref<Material>& material, const std::vector<Vector2>& offsets) {
  BlitTo({.Kind = DrawKind::Blit, .Source = source, .Material = material, .Points = {offsets.begin(), offsets.end()}},
         destination);
}

void Graphics::BlitTo(DrawRecord record, const Ref<RenderTexture>& destination) {
  // Without a destination the record's targets stay empty, which stands for the screen.
  if (destination) {
    destination->Create();
    record.Targets = {destination};
  }
  DrawLog::Add(std::move(record));
}

void Graphics::DrawIntoTargets(DrawRecord record) {
  for (auto& target : current->Textures) {
    if (target) target->Create();
  }
  // Null entries are kept, so that positions still match the colours passed to SetRenderTarget.
  record.Targets = current->Textures;
  DrawLog::Add(std::move(record));
}

void Graphics::SetRenderTarget(const Ref<RenderTexture>& target) {
  current->Textures.clear();
  if (target) current->Textures.push_back(target);
}

void Graphics::SetRenderTarget(const std::vector<RenderBuffer>& colors, const RenderBuffer& depth) {
  current->Textures.clear();
  for (const RenderBuffer& color : colors) current->Textures.push_back(color.Texture);
}

// RenderTargets returns a reference to the live list, so a caller that wants to restore it must
// copy it before setting other targets.
void Graphics::RestoreTargets(std::vector<Ref<RenderTexture>> targets) { current->Textures = std::move(targets); }

const std::vector<Ref<RenderTexture>>& Graphics::RenderTargets() { return current->Textures; }

void Graphics::Clear(bool depth, bool color, const Color& value) {
  // Only a clear of the colour changes the remembered content. A clear of the depth alone is still
  // recorded.
  if (color && current->Textures.empty()) RenderTexture::ScreenContent = value;
  for (auto& target : current->Textures) {
    if (color && target) target->Show(value);
  }
  DrawIntoTargets({.Kind = DrawKind::Clear, .Color = value});
}

void Graphics::ClearWithSkybox(const Ref<Camera>& camera) {
  // The camera is set here because the log fills in the current one only if none is given.
  DrawIntoTargets({.Kind = DrawKind::Clear, .Label = "Skybox", .Camera = camera});
}

void Graphics::DrawMeshNow(const Ref<Mesh>& mesh, const Matrix4x4& matrix, const Ref<Material>& material, int pass) {
  DrawIntoTargets({.Kind = DrawKind::Mesh, .Material = material, .Pass = pass, .Mesh = mesh, .Matrix = matrix});
}

void Graphics::DrawShape(const Ref<Material>& material, int pass, const DrawnShape& shape) {
  DrawIntoTargets({.Kind = DrawKind::Shape, .Material = material, .Pass = pass, .Shape = shape});
}

void Graphics::DrawProceduralIndirect(const Ref<Material>& material, int pass, Topology topology,
                                      const Ref<ComputeBuffer>& arguments, int byteOffset) {
  DrawIntoTargets({.Kind = DrawKind::Procedural, .Material = material, .Pass = pass, .Shape = {.Topology = topology}});
}

void Graphics::DrawMesh(const Ref<Mesh>& mesh, const Matrix4x4& matrix, const Ref<Material>& material, int layer,
                        const Ref<Camera>& camera, int subMesh, bool castShadows, bool receiveShadows) {
  // Unlike DrawMeshNow, this queues the mesh for later as well as logging it, and the record names
  // no targets.
  placedNow->push_back({mesh, matrix, material, subMesh, layer, camera});
  DrawLog::Add({.Kind = DrawKind::Mesh,
                .Material = material,
                .Mesh = mesh,
                .SubMesh = subMesh,
                .Layer = layer,
                .CastShadows = castShadows,
                .ReceiveShadows = receiveShadows,
                .Matrix = matrix,
                .Camera = camera});
}

// Holds the batch of the last TakePlacedMeshes; meshes placed since then are not in it yet.
const std::vector<PlacedMesh>& Graphics::PlacedMeshes() { return *placedLast; }

// Leaves the collecting list empty for the next batch. If nothing was placed since the last call,
// the readers' list becomes empty too.
void TakePlacedMeshes() { placedLast = std::exchange(*placedNow, {}); }

void Graphics::SetRandomWriteTarget(int index, const Ref<ComputeBuffer>& buffer) {
  // Replaces the buffer at the same index. It stays set, and is copied into each new log record,
  // until the targets are cleared.
  current->RandomWrites[index] = buffer;
}
void Graphics::ClearRandomWriteTargets() { current->RandomWrites.clear(); }
const std::map<int, Ref<ComputeBuffer>>& Graphics::RandomWriteTargets() { return current->RandomWrites; }

Matrix4x4 Graphics::GetGPUProjectionMatrix(const Matrix4x4& projection, bool intoTexture) {
  Matrix4x4 matrix = projection;
  // Changes depth from -1 to 1 into 1 to 0, nearest first: with w = 1, z = -1 gives (1 + 1) / 2 =
  // 1 and z = 1 gives 0.
  matrix.SetRow(2, (projection.GetRow(3) - projection.GetRow(2)) * 0.5f);
  // Turns the picture upside down for a texture: y = 0.5 becomes -0.5.
  if (intoTexture) matrix.SetRow(1, -projection.GetRow(1));
  return matrix;
}

}  // namespace platform
