/*
 * Keeps the newest segments of two track marks in ring buffers and turns them into one mesh of
 * quads. Create sets up the mesh, its renderer and the particle emitters, and Allocate sizes the
 * arrays once. AppendSegment then only stores a segment and sets Dirty; the caller has to call
 * Rebuild to write the arrays again and upload them. Emitters are switched on only while the mesh
 * has some extent, because they start their particles on it.
 */
#include "fx/tracks/track_mark_mesh.h"

#include "platform/graphics/mesh_filter.h"

namespace game {

REGISTER(TrackMarkSettings);

namespace {

constexpr int MeshRendererShape = 13;  // shape setting of particles that start on a visible mesh

}  // namespace

TrackMarkRibbon::TrackMarkRibbon(const TrackMarkSettings& settings)
    : Segments(static_cast<std::size_t>(settings.MaxSegments)),
      Capacity(settings.MaxSegments),
      FadeStart(settings.FadeStartSegment),
      Alpha(settings.Alpha),
      SegmentsPerTile(settings.SegmentsPerTile),
      TileStep(1 / static_cast<float>(settings.SegmentsPerTile)) {}

// Head starts at -1, so the first segment goes to index 0. Once Count has reached Capacity, each
// new segment overwrites the oldest one.
void TrackMarkRibbon::Append(const TrackMarkSegment& segment) {
  Head = (Head + 1) % Capacity;
  At(Segments, Head) = segment;
  Count = std::min(Count + 1, Capacity);
  TileIndex = (TileIndex + 1) % SegmentsPerTile;
}
void TrackMarkRibbon::Clear() {
  Head = -1;
  Count = TileIndex = 0;
}
// Expects an age from 1 to Count. Adding Capacity keeps the index from going negative: with
// Capacity 100 and Head 2, age 4 gives (2 + 1 - 4 + 100) % 100 = 99.
const TrackMarkSegment& TrackMarkRibbon::OfAge(int age) const {
  return At(Segments, (Head + 1 - age + Capacity) % Capacity);
}

void TrackMarkMesh::Create(TrackMarkSettings& settings, const Ref<Transform>& container) {
  Mesh = New<platform::Mesh>();
  // The copy replaces the material in the settings, so later changes of alpha through the settings
  // act on this vehicle's marks alone.
  settings.Material = Object::Instantiate(settings.Material);
  GameObject::Create("Track marks", [&](GameObject& marks) {
    marks.GetTransform()->SetParent(container);
    marks.AddComponent<MeshFilter>()->SetMesh(Mesh);
    Renderer = marks.AddComponent<MeshRenderer>();
    Renderer->SetMaterial(settings.Material);
  });
  Emitters = settings.Emitters;
  for (const Ref<ParticleSystem>& emitter : Emitters) {
    if (!emitter) continue;
    emitter->Shape.Enabled = true;
    emitter->Shape.Type = MeshRendererShape;
    emitter->Shape.MeshRenderer = Renderer;
    // Remembers which emitters emit at the start. SetEmittersActive must not turn on the emission
    // of the others.
    if (emitter->Emission.Enabled) EmittingEmitters.push_back(emitter);
  }
  UpdateEmitters();
  Allocate(settings);
}

// Reserves one quad for each segment of both marks: 100 segments per mark need 200 quads, with 800
// vertices and 1200 indices. The writers below write by index and rely on these sizes.
void TrackMarkMesh::Allocate(const TrackMarkSettings& settings) {
  const std::size_t quads = 2 * static_cast<std::size_t>(settings.MaxSegments);
  Vertices.resize(4 * quads);
  Uvs.resize(4 * quads);
  Normals.resize(4 * quads);
  Colors.resize(4 * quads);
  Triangles.resize(6 * quads);
  Ribbons = {TrackMarkRibbon(settings), TrackMarkRibbon(settings)};
}

void TrackMarkMesh::AppendSegment(int side, const TrackMarkSegment& segment) {
  At(Ribbons, side).Append(segment);
  Dirty = true;
}

void TrackMarkMesh::Rebuild() {
  int quads = 0;
  // The second mark follows directly after the first. Quads behind it still have zero indices and
  // draw nothing, since the number of used quads shrinks only in Clear, which zeroes them.
  for (const TrackMarkRibbon& ribbon : Ribbons) quads = WriteRibbon(ribbon, quads);
  Mesh->SetVertices(Vertices);
  Mesh->SetUv(Uvs);
  Mesh->SetNormals(Normals);
  Mesh->SetTriangles(Triangles);
  Mesh->SetColors(Colors);
  Mesh->RecalculateBounds();
  // Must follow RecalculateBounds, because it reads the new bounds.
  UpdateEmitters();
  Dirty = false;
}

/// Writes the segments, from the oldest to the newest. Returns the next free quad.
int TrackMarkMesh::WriteRibbon(const TrackMarkRibbon& ribbon, int quad) {
  Edge last;
  for (int age = ribbon.Count; age > 0; --age, ++quad) {
    const TrackMarkSegment& segment = ribbon.OfAge(age);
    const Edge end = EdgeAt(segment.EndPosition, segment.EndDirection, segment);
    // A connected segment reuses the end edge of the one before it, which leaves no gap in bends.
    // The two oldest segments build their own start: with a Count of 5, ages 5 and 4 do, and ages
    // 3 to 1 can share. So `last` is never read before it is set.
    const bool goesOn = segment.Connected && age < ribbon.Count - 1;
    WriteQuad(quad, end, goesOn ? last : EdgeAt(segment.StartPosition, segment.StartDirection, segment));
    WriteTexture(quad, ribbon, age);
    WriteColors(quad, ribbon, age);
    std::fill_n(Normals.begin() + 4 * quad, 4, segment.Normal);
    last = end;
  }
  return quad;
}

TrackMarkMesh::Edge TrackMarkMesh::EdgeAt(const Vector3& centre, const Vector3& direction,
                                          const TrackMarkSegment& segment) {
  const Vector3 side = Vector3::Cross(direction, segment.Normal).Normalized() * (segment.Width / 2);
  return {centre + side, centre - side};
}

void TrackMarkMesh::WriteQuad(int quad, const Edge& end, const Edge& start) {
  const int first = 4 * quad;
  std::ranges::copy(std::array{end.Plus, end.Minus, start.Plus, start.Minus}, Vertices.begin() + first);
  // Both triangles share the diagonal between vertices 1 and 2 and have the same winding.
  // WriteTexture and WriteColors depend on this vertex order: two at the end, then two at the
  // start.
  std::ranges::copy(std::array{first, first + 1, first + 2, first + 3, first + 2, first + 1},
                    Triangles.begin() + 6 * quad);
}

/// Writes the texture coordinates. They depend on the position, so that the texture does not move as the segments get
/// older.
void TrackMarkMesh::WriteTexture(int quad, const TrackMarkRibbon& ribbon, int age) {
  const TrackMarkSegment& segment = ribbon.OfAge(age);
  // Appending raises both the age and TileIndex, so their difference stays. With 5 segments per
  // tile, age 1 at TileIndex 3 starts at -0.4, and so does age 2 at TileIndex 4. When TileIndex
  // wraps to 0, age 3 starts at 0.6, exactly one texture further.
  const float start = static_cast<float>(age - ribbon.TileIndex) * ribbon.TileStep, end = start - ribbon.TileStep;
  const Vector2 centre(segment.UScale / 2, (start + end) / 2);
  // The cosine has to lie between -1 and 1, or acos gives no number. The sine is never negative,
  // so the texture turns in one direction only.
  const float cosine = segment.UvCos, sine = std::sin(std::acos(cosine));
  auto corner = Uvs.begin() + 4 * quad;
  for (const Vector2& uv :
       {Vector2(0, end), Vector2(segment.UScale, end), Vector2(0, start), Vector2(segment.UScale, start)}) {
    const Vector2 arm = uv - centre;
    *corner++ = centre + Vector2(arm.X * cosine - arm.Y * sine, arm.Y * cosine + arm.X * sine);
  }
}

void TrackMarkMesh::WriteColors(int quad, const TrackMarkRibbon& ribbon, int age) {
  float end = ribbon.Alpha, start = ribbon.Alpha;
  if (age > ribbon.FadeStart) {
    const float fading = static_cast<float>(ribbon.Capacity - ribbon.FadeStart);
    const float middle = 1 - static_cast<float>(age - ribbon.FadeStart) / fading;
    end *= middle + 0.5f / fading;
    start *= middle - 0.5f / fading;
  }
  auto color = Colors.begin() + 4 * quad;
  std::fill_n(color, 2, Color(end, end, end, end));
  std::fill_n(color + 2, 2, Color(start, start, start, start));
}

void TrackMarkMesh::Clear() {
  SetEmittersActive(false);
  Mesh->Clear();
  for (TrackMarkRibbon& ribbon : Ribbons) ribbon.Clear();
  // The arrays keep their size and are only zeroed. Otherwise the next Rebuild would upload old
  // quads behind the new ones.
  std::ranges::fill(Vertices, Vector3());
  std::ranges::fill(Normals, Vector3());
  std::ranges::fill(Uvs, Vector2());
  std::ranges::fill(Colors, Color::White);
  std::ranges::fill(Triangles, 0);
}

void TrackMarkMesh::UpdateEmitters() {
  SetEmittersActive(Mesh->VertexCount() > 0 && !(Mesh->Bounds().Size() == Vector3::Zero));
}

void TrackMarkMesh::SetEmittersActive(bool on) {
  for (const Ref<ParticleSystem>& emitter : Emitters) {
    // Skips emitters that are already in the wanted state. While off, an emitter has no renderer
    // to start particles on.
    if (!emitter || emitter->Shape.Enabled == on) continue;
    emitter->Shape.MeshRenderer = on ? Renderer : Ref<MeshRenderer>();
    emitter->Shape.Enabled = on;
  }
  for (const Ref<ParticleSystem>& emitter : EmittingEmitters) {
    if (emitter) emitter->Emission.Enabled = on;
  }
}

}  // namespace game
