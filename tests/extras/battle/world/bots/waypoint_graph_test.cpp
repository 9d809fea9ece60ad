/*
 * Checks a graph that leads from place to place by a table of next hops. The start and the goal
 * are each replaced by their nearest point, and the table gives the next point for that pair; if
 * both have the same point, the goal itself is returned. Points must be built before hops can be
 * set.
 */
#include "extras/battle/world/bots/waypoint_graph.h"

#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"

using namespace game;

namespace {

class WaypointGraphTest : public testing::Test {
 protected:
  void Build(std::initializer_list<Vector3> points) {
    graph->Build(GameObject::Create("Points", [&](GameObject& root) {
      for (const Vector3& point : points) root.Child("Point")->GetTransform()->SetPosition(point);
    }));
  }

  // Declared before the graph, because members are created in this order and the graph's object is
  // made in the runtime.
  Runtime runtime;
  Ref<WaypointGraph> graph = GameObject::Create("Graph")->AddComponent<WaypointGraph>();
};

constexpr Vector3 A{0, 0, 0}, B{10, 0, 0}, C{10, 0, 10};

}  // namespace

TEST_F(WaypointGraphTest, ReturnsTheNextPointOfThePath) {
  Build({A, B, C});
  EXPECT_EQ(graph->NextPoint({1, 0, 1}, {2, 0, 0}), Vector3(2, 0, 0)) << "both are nearest to A";
  EXPECT_EQ(graph->NextPoint(B, C), A) << "a new table leads through the first point";
  EXPECT_EQ(graph->NextPoint(B, A), A);
  ASSERT_TRUE(graph->SetNextHop(A, C, B));
  EXPECT_EQ(graph->NextPoint({0.5f, 0, 0}, {10, 0, 11}), B);
  graph->SetNextHop(B, C, C);
  Vector3 place = A;
  graph->Walk(place, {10, 0, 12});
  // The walk goes over B to C, which is also the point nearest to the goal, and from there to the
  // goal itself.
  EXPECT_EQ(place, Vector3(10, 0, 12));
  graph->SetNextHop(B, C, A);  // the path becomes a loop
  place = A;
  graph->Walk(place, {10, 0, 12});
  // A leads to B and B back to A, so Walk() must give up at some time and not run forever.
  EXPECT_NE(place, Vector3(10, 0, 12));
}

TEST_F(WaypointGraphTest, RebuildingRemovesTheOldPoints) {
  EXPECT_EQ(graph->NearestCached(A), -1);
  EXPECT_FALSE(graph->SetNextHop(A, B, C));
  Build({A, B, C});
  EXPECT_EQ(graph->NearestCached(C), 2);
  Build({A, B});
  // The answer for this place was 2 before, so rebuilding must also drop cached answers. B is 10 m
  // away and A about 14 m.
  EXPECT_EQ(graph->NearestCached(C), 1);
  EXPECT_EQ(graph->NextPoint(C, A), A);
}

TEST_F(WaypointGraphTest, EachCellHasItsOwnKey) {
  // The key fits 2 + 7 * 2000 - 3 * 4000000, with the fractions cut off.
  EXPECT_EQ(WaypointGraph::CellKey({2.5f, -3.2f, 7.9f}), -11985998);
  // With rows of only 1000 cells both places would have the key 999.
  EXPECT_NE(WaypointGraph::CellKey({-1, 0, 1}), WaypointGraph::CellKey({999, 0, 0}));
  // No integer can hold these values, and converting them directly is undefined in C++. The calls
  // must only return.
  WaypointGraph::CellKey({std::numeric_limits<float>::quiet_NaN(), 1e30f, -Mathf::Infinity});
}
