/*
 * Feeds segments straight into the mesh and reads its vertices, colours, texture coordinates and
 * triangles after a rebuild. Each segment takes four vertices in a row: corner 0 lies on its newer
 * edge, corners 2 and 3 on its older one. Quads run from the oldest segment to the newest, the
 * left ribbon before the right. Changed segments need a Rebuild before the mesh is read.
 */
#include "fx/tracks/track_mark_mesh.h"

#include <gtest/gtest.h>

#include "platform/graphics/shader.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

/// Marks with four segments. The two newest segments are opaque.
class TrackMarkMeshTest : public testing::Test {
 protected:
  TrackMarkMeshTest() {
    GameObject::Create("Hull", [&](GameObject& hull) {
      settings = hull.AddComponent<TrackMarkSettings>();
      emitter = hull.Child("Dust")->AddComponent<ParticleSystem>();
      // The second emitter stays empty, so rebuilding and clearing must accept a missing one.
      settings->Emitters = {emitter, {}};
    });
    settings->MaxSegments = 4;
    settings->FadeStartSegment = 2;
    settings->Material = New<Material>(Shader::Find(Shader::Define({.Name = "Marks"})));
    // Taken before Create, which puts another material into the settings; the first test compares
    // the two.
    asset = settings->Material;
    marks.Create(*settings, GameObject::Create("Root")->GetTransform());
  }

  /// Adds one metre along the z axis, on the left or on the right side.
  void Append(int side, float z, bool connected = true) {
    const float x = side == 0 ? -1.0f : 1.0f;
    marks.AppendSegment(side, {.StartPosition = {x, 0, z},
                               .StartDirection = Vector3::Forward,
                               .EndPosition = {x, 0, z + 1},
                               .EndDirection = Vector3::Forward,
                               .Normal = Vector3::Up,
                               .Width = 0.4f,
                               .Connected = connected});
  }
  int QuadsShown() const {
    int quads = 0;
    const std::vector<int> corners = marks.Mesh->Triangles();
    // Six indices make one quad. Where the first two are equal the triangle has no area, so that
    // quad is unused and not counted.
    for (std::size_t i = 0; i < corners.size(); i += 6) quads += corners[i] != corners[i + 1];
    return quads;
  }
  Vector3 Corner(int quad, int corner) const {
    return marks.Mesh->Vertices()[static_cast<std::size_t>(4 * quad + corner)];
  }
  float AlphaOf(int quad, int corner) const {
    return marks.Mesh->Colors()[static_cast<std::size_t>(4 * quad + corner)].A;
  }

  Runtime runtime;
  Ref<TrackMarkSettings> settings;
  Ref<ParticleSystem> emitter;
  Ref<Material> asset;
  TrackMarkMesh marks;
};

}  // namespace

TEST_F(TrackMarkMeshTest, ShowsBothRibbonsFromTheOldestSegmentOn) {
  EXPECT_NE(settings->Material, asset) << "every vehicle has a material of its own";
  for (float z : {0.0f, 1.0f, 2.0f}) Append(0, z, z > 0);
  Append(1, 0, false);
  marks.Rebuild();
  EXPECT_EQ(QuadsShown(), 4);
  // The middle of the left track is at x = -1 and the width is 0.4, so the edges lie 0.2 to either
  // side, at -1.2 and -0.8.
  EXPECT_EQ(Corner(0, 2), Vector3(-1.2f, 0, 0));  // start of the mark
  EXPECT_EQ(Corner(0, 3), Vector3(-0.8f, 0, 0));
  EXPECT_EQ(Corner(2, 0), Vector3(-1.2f, 0, 3));  // end of the mark
  EXPECT_EQ(Corner(3, 0), Vector3(0.8f, 0, 1)) << "the right one follows the left one";
  EXPECT_FALSE(marks.Dirty);
}

TEST_F(TrackMarkMeshTest, OldestSegmentsFadeAndDisappear) {
  // Six segments go into room for four. Those from z = 0 and z = 1 are lost, and the oldest one
  // left starts at z = 2.
  for (float z = 0; z < 6; ++z) Append(0, z);
  marks.Rebuild();
  EXPECT_EQ(QuadsShown(), 4);
  EXPECT_EQ(Corner(0, 2).Z, 2);
  // At the newer and the older edge of each segment.
  const float alphas[4][2] = {{0.25f, -0.25f}, {0.75f, 0.25f}, {1, 1}, {1, 1}};
  // Alpha climbs by 0.5 along each fading segment, from -0.25 to 0.25 and on to 0.75, and the two
  // agree on the edge they share. The negative value is intended: the mark then reaches zero
  // halfway along the oldest quad.
  for (int quad = 0; quad < 4; ++quad) {
    EXPECT_FLOAT_EQ(AlphaOf(quad, 0), alphas[quad][0]);
    EXPECT_FLOAT_EQ(AlphaOf(quad, 2), alphas[quad][1]);
  }
}

TEST_F(TrackMarkMeshTest, ConnectedSegmentsShareAnEdgeWhereTheMarkBends) {
  for (float z : {0.0f, 1.0f, 2.0f, 3.0f}) Append(0, z);
  // Four segments just fill the room, so segment and quad numbers match here. Segment 3 is
  // connected and must take over the edge of segment 2 in spite of its turned start. Segment 2 is
  // not, so its own start direction shapes its edge.
  marks.Ribbons[0].Segments[3].StartDirection = Vector3::Right;
  marks.Ribbons[0].Segments[2].Connected = false;
  marks.Ribbons[0].Segments[2].StartDirection = Vector3::Right;
  marks.Rebuild();
  EXPECT_EQ(Corner(3, 2), Corner(2, 0));
  EXPECT_NE(Corner(2, 2), Corner(1, 0)) << "an unconnected one begins by itself";
}

TEST_F(TrackMarkMeshTest, TextureDoesNotMoveWhileTheMarkGrows) {
  auto place = [&](int quad) { return marks.Mesh->Uv()[static_cast<std::size_t>(4 * quad)]; };
  Append(0, 0);
  Append(0, 1);
  marks.Rebuild();
  const Vector2 before = place(1);
  Append(0, 2);
  marks.Rebuild();
  // Quad 1 was the newest one and now has a successor. Coordinates counted from the newest end
  // would have shifted by 0.2 here.
  EXPECT_EQ(place(1), before);
  EXPECT_FLOAT_EQ(place(1).Y - place(2).Y, 0.2f) << "five segments for a tile";

  marks.Ribbons[0].Segments[2].UvCos = 0;  // rotated by 90 degrees around its middle
  // Index 11 is corner 3 of quad 2, opposite corner 0, so their mean is the centre. Both are read
  // before the rebuild, while the mesh still has the unturned coordinates. A quarter turn takes
  // (x, y) to (-y, x).
  const Vector2 centre = (place(2) + marks.Mesh->Uv()[11]) * 0.5f, arm = place(2) - centre;
  marks.Rebuild();
  EXPECT_EQ(place(2), centre + Vector2(-arm.Y, arm.X));
}

TEST_F(TrackMarkMeshTest, EmittersWorkOnlyWhileTheMeshHasSegments) {
  auto emits = [&] { return emitter->Shape.Enabled && emitter->Emission.Enabled && emitter->Shape.MeshRenderer; };
  EXPECT_FALSE(emits());
  Append(0, 0);
  marks.Rebuild();
  EXPECT_TRUE(emits());
  marks.Clear();
  EXPECT_FALSE(emits());
  EXPECT_EQ(marks.Mesh->VertexCount(), 0);
  // The left segment from before Clear must not come back, so only this one shows.
  Append(1, 5);
  marks.Rebuild();
  EXPECT_EQ(QuadsShown(), 1);
}
