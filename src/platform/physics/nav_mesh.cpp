/*
 * Turns the solid colliders of static objects into a Detour navigation mesh and finds paths on it.
 * Prepare collects the triangles in world space, passes them through the stages of Recast and
 * keeps the mesh in state that belongs to the run. CalculatePath calls Prepare itself, so the mesh
 * is built on demand. Loading a scene just clears a flag; the old mesh stays until the next
 * Prepare replaces it. Corners given to SetWalkingCorners take precedence over the mesh and are
 * returned without building it.
 */
#include "platform/physics/nav_mesh.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

#include <memory>
#include <optional>

#include "platform/core/debug.h"
#include "platform/core/per_run.h"
#include "platform/core/scene.h"
#include "platform/physics/contact_finder.h"
#include "platform/physics/physics_world.h"
#include "platform/physics/testing.h"

namespace platform {
namespace {

// Sizes are in metres and the slope in degrees. The same values shape the mesh and set how far
// FindPath searches around a point, so changing them affects both.
constexpr float AgentRadius = 2, AgentHeight = 2, AgentClimb = 0.5f, SteepestSlope = 45;
constexpr unsigned short Walkable = 1;  // flag of polygons

struct Surface {
  std::vector<float> Points;
  std::vector<int> Triangles;

  // Corners are not shared between triangles, so the indexes simply count up: 0, 1, 2, then 3, 4,
  // 5. Recast rasterizes the triangles one by one and does not need them to be connected.
  void Add(const Triangle& triangle) {
    for (const Vector3& corner : triangle) {
      Triangles.push_back(static_cast<int>(Points.size() / 3));
      Points.insert(Points.end(), {corner.X, corner.Y, corner.Z});
    }
  }
};

Surface StaticSurface() {
  Surface surface;
  PhysicsWorld& world = PhysicsWorld::Current();
  // Brings the shapes up to date before they are read; objects may have moved since the last
  // query.
  world.Update();
  Polytope polytope;
  for (const PlacedCollider& place : world.Colliders()) {
    if (!place.IsSolid() || !place.Object->IsStatic) continue;
    if (place.Shape.Is == ColliderShape::Kind::Mesh) {
      place.Shape.VisitTriangles(place.Shape.Box, [&](int, const Triangle& triangle) { surface.Add(triangle); });
      continue;
    }
    ColliderShape box = place.Shape;
    if (box.Is == ColliderShape::Kind::Sphere) {  // vehicles cannot climb a sphere, so its box is precise enough
      // SetBox reads the half sizes and axes, so both are filled in for the sphere: a cube along
      // the world axes with sides of twice the radius.
      box.Half = {box.Radius, box.Radius, box.Radius};
      std::tie(box.Axes[0], box.Axes[1], box.Axes[2]) = std::tuple(Vector3::Right, Vector3::Up, Vector3::Forward);
    }
    polytope.SetBox(box);
    for (const auto& [normal, loop] : polytope.Faces) {
      // Splits a face with n corners into n − 2 triangles around its first corner, keeping its
      // winding. Recast needs the winding to tell ground from ceiling.
      for (std::size_t i = 2; i < loop.size(); ++i) {
        surface.Add({polytope.Corners[loop[0]], polytope.Corners[loop[i - 1]], polytope.Corners[loop[i]]});
      }
    }
  }
  return surface;
}

template <auto Free>
struct Freeing {
  // The library's free function is a template argument, so the deleter stores nothing. unique_ptr
  // calls it for non-null pointers only, which covers an allocation that failed.
  template <class T>
  void operator()(T* object) const {
    Free(object);
  }
};
template <class T, auto Free>
using Own = std::unique_ptr<T, Freeing<Free>>;
using Mesh = Own<dtNavMesh, dtFreeNavMesh>;

/// Builds one tile for the whole map. Returns null if there is no walkable ground, or too much.
Mesh BuildNavMesh(const Surface& surface) {
  // rcCalcBounds reads the first point without looking at the count, so an empty surface has to
  // leave here.
  if (surface.Triangles.empty()) return nullptr;
  int pointCount = static_cast<int>(surface.Points.size() / 3);
  int triangleCount = static_cast<int>(surface.Triangles.size() / 3);
  rcConfig config{};
  rcCalcBounds(surface.Points.data(), pointCount, config.bmin, config.bmax);
  constexpr float finest = 0.5f, mostCells = 2000;  // smallest cell in metres; most cells along a side of the map
  float side = std::max(config.bmax[0] - config.bmin[0], config.bmax[2] - config.bmin[2]);
  float height = config.bmax[1] - config.bmin[1];
  // Large maps get coarser cells to bound memory and time: a side of 400 m keeps cells of 0.5 m,
  // while 3000 m gives 1.5 m.
  config.cs = std::max(finest, side / mostCells);
  config.ch = std::max(0.2f, height / 8000);  // heights are stored in 13 bits
  config.walkableSlopeAngle = SteepestSlope;
  // Recast wants these in cells. Height and radius are rounded up and the climb down, so that
  // rounding never allows more than the constants do. With `ch` = 0.2 and `cs` = 0.5 they become
  // 10, 4 and 2 cells (height, radius, climb).
  config.walkableHeight = static_cast<int>(std::ceil(AgentHeight / config.ch));
  config.walkableClimb = static_cast<int>(std::floor(AgentClimb / config.ch));
  config.walkableRadius = static_cast<int>(std::ceil(AgentRadius / config.cs));
  config.maxEdgeLen = static_cast<int>(24 / config.cs);
  config.maxSimplificationError = 1.3f;
  // Region areas count cells, so their size on the ground grows with `cs`. At 0.5 m, 64 cells are
  // 16 m² and 400 cells are 100 m².
  config.minRegionArea = 64;
  config.mergeRegionArea = 400;
  config.maxVertsPerPoly = DT_VERTS_PER_POLYGON;
  config.detailSampleDist = 6 * config.cs;
  config.detailSampleMaxError = config.ch;
  rcCalcGridSize(config.bmin, config.bmax, config.cs, &config.width, &config.height);

  rcContext context(false);
  // rcMarkWalkableTriangles marks the triangles that are flat enough and leaves the rest as they
  // are, so they must start as not walkable. Steep triangles are still rasterized and so remain
  // obstacles.
  std::vector<unsigned char> areas(triangleCount, RC_NULL_AREA);
  rcMarkWalkableTriangles(&context, config.walkableSlopeAngle, surface.Points.data(), pointCount,
                          surface.Triangles.data(), triangleCount, areas.data());
  Own<rcHeightfield, rcFreeHeightField> solid(rcAllocHeightfield());
  Own<rcCompactHeightfield, rcFreeCompactHeightfield> open(rcAllocCompactHeightfield());
  Own<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
  Own<rcPolyMesh, rcFreePolyMesh> polygons(rcAllocPolyMesh());
  Own<rcPolyMeshDetail, rcFreePolyMeshDetail> heights(rcAllocPolyMeshDetail());
  if (!rcCreateHeightfield(&context, *solid, config.width, config.height, config.bmin, config.bmax, config.cs,
                           config.ch) ||
      !rcRasterizeTriangles(&context, surface.Points.data(), pointCount, surface.Triangles.data(), areas.data(),
                            triangleCount, *solid, config.walkableClimb)) {
    return nullptr;
  }
  // The filters need this order. The first makes low steps such as kerbs walkable again; the next
  // two then take away ledges and places without headroom, including any that the first one has
  // just restored.
  rcFilterLowHangingWalkableObstacles(&context, config.walkableClimb, *solid);
  rcFilterLedgeSpans(&context, config.walkableHeight, config.walkableClimb, *solid);
  rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, *solid);
  // Each stage reads the result of the one before, and the first failure ends the chain. The
  // walkable area shrinks by the agent's radius before regions are built, so that a path can later
  // treat the agent as a point.
  if (!rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *solid, *open) ||
      !rcErodeWalkableArea(&context, config.walkableRadius, *open) || !rcBuildDistanceField(&context, *open) ||
      !rcBuildRegions(&context, *open, 0, config.minRegionArea, config.mergeRegionArea) ||
      !rcBuildContours(&context, *open, config.maxSimplificationError, config.maxEdgeLen, *contours) ||
      !rcBuildPolyMesh(&context, *contours, config.maxVertsPerPoly, *polygons) || polygons->npolys == 0 ||
      !rcBuildPolyMeshDetail(&context, *polygons, *open, config.detailSampleDist, config.detailSampleMaxError,
                             *heights)) {
    return nullptr;
  }
  // Recast leaves the flags to its user. Without this bit the filter in FindPath would reject
  // every polygon.
  std::fill(polygons->flags, polygons->flags + polygons->npolys, Walkable);

  dtNavMeshCreateParams parameters{};
  parameters.verts = polygons->verts;
  parameters.vertCount = polygons->nverts;
  parameters.polys = polygons->polys;
  parameters.polyAreas = polygons->areas;
  parameters.polyFlags = polygons->flags;
  parameters.polyCount = polygons->npolys;
  parameters.nvp = polygons->nvp;
  parameters.detailMeshes = heights->meshes;
  parameters.detailVerts = heights->verts;
  parameters.detailVertsCount = heights->nverts;
  parameters.detailTris = heights->tris;
  parameters.detailTriCount = heights->ntris;
  // Detour takes these in metres, unlike the cell counts in `config`.
  parameters.walkableHeight = AgentHeight;
  parameters.walkableRadius = AgentRadius;
  parameters.walkableClimb = AgentClimb;
  std::copy(polygons->bmin, polygons->bmin + 3, parameters.bmin);
  std::copy(polygons->bmax, polygons->bmax + 3, parameters.bmax);
  parameters.cs = config.cs;
  parameters.ch = config.ch;
  parameters.buildBvTree = true;
  unsigned char* data = nullptr;
  int size = 0;
  if (!dtCreateNavMeshData(&parameters, &data, &size)) return nullptr;
  Mesh mesh(dtAllocNavMesh());
  // With DT_TILE_FREE_DATA the mesh owns `data` once init succeeds. If init fails, ownership stays
  // here and the data must be freed by hand.
  if (dtStatusFailed(mesh->init(data, size, DT_TILE_FREE_DATA))) {
    dtFree(data);
    return nullptr;
  }
  return mesh;
}

struct PathState {
  std::optional<std::vector<Vector3>> Answer;  // set by tests
  // `IsBuilt` means that a build was tried, not that it succeeded: `Ground` may still be null.
  bool IsBuilt = false, ListensToScenes = false;
  Mesh Ground;
};
PerRun<PathState> state;

std::vector<Vector3> FindPath(const dtNavMesh& ground, const Vector3& from, const Vector3& to) {
  constexpr int mostNodes = 4096, mostSteps = 512;
  Own<dtNavMeshQuery, dtFreeNavMeshQuery> query(dtAllocNavMeshQuery());
  if (dtStatusFailed(query->init(&ground, mostNodes))) return {};
  dtQueryFilter filter;
  filter.setIncludeFlags(Walkable);
  // Half sizes of the search box: 4 m to each side and 8 m up and down. A point farther than that
  // from the mesh finds no polygon.
  const float around[3] = {2 * AgentRadius, 4 * AgentHeight, 2 * AgentRadius};
  auto place = [&](const Vector3& point, float* onGround) {
    const float where[3] = {point.X, point.Y, point.Z};
    // Stays 0, which is no valid polygon, if nothing is found.
    dtPolyRef polygon = 0;
    query->findNearestPoly(where, around, &filter, &polygon, onGround);
    return polygon;
  };
  float start[3], end[3];
  dtPolyRef first = place(from, start), last = place(to, end);
  if (!first || !last) return {};
  std::vector<dtPolyRef> steps(mostSteps);
  int count = 0;
  // If the goal cannot be reached, or the search runs into its limits, findPath still returns the
  // polygons towards the nearest place it found. That is why `count` is checked rather than the
  // status.
  query->findPath(first, last, start, end, &filter, steps.data(), &count, mostSteps);
  if (count == 0) return {};
  // The path ends at the nearest reachable point.
  if (steps[count - 1] != last) query->closestPointOnPoly(steps[count - 1], end, end, nullptr);
  // Room for three floats per corner.
  std::vector<float> corners(3 * mostSteps);
  int cornerCount = 0;
  // Pulls the path tight through the chain of polygons, which leaves just the ends and the corners
  // where it has to turn.
  query->findStraightPath(start, end, steps.data(), count, corners.data(), nullptr, nullptr, &cornerCount, mostSteps);
  std::vector<Vector3> path;
  for (int i = 0; i < cornerCount; ++i) path.emplace_back(corners[3 * i], corners[3 * i + 1], corners[3 * i + 2]);
  return path;
}

}  // namespace

void NavMesh::Prepare() {
  if (!state->ListensToScenes) {
    // Set before the listener is added and not reset, so one run adds one listener however often
    // Prepare is called.
    state->ListensToScenes = true;
    SceneManager::SceneLoaded().AddListener([](Scene) { state->IsBuilt = false; });
  }
  // The flag is set even if the build then fails. Otherwise a scene without ground would repeat
  // the costly build and the warning for each path.
  if (std::exchange(state->IsBuilt, true)) return;
  state->Ground = BuildNavMesh(StaticSurface());
  if (!state->Ground) Debug::LogWarning("No walking paths: the scene has no static ground");
}

bool NavMesh::CalculatePath(const Vector3& from, const Vector3& to, std::vector<Vector3>& corners) {
  corners.clear();
  if (state->Answer) {
    // The preset corners go through the same test below, so a preset of one corner or none also
    // means that there is no path.
    corners = *state->Answer;
  } else if (IsFinite(from) && IsFinite(to)) {
    Prepare();
    if (state->Ground) corners = FindPath(*state->Ground, from, to);
  }
  return corners.size() > 1;
}

// An empty optional returns to paths from the mesh.
void SetWalkingCorners(std::optional<std::vector<Vector3>> corners) { state->Answer = std::move(corners); }

}  // namespace platform
