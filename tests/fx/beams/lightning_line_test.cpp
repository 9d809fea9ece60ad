/*
 * Tests a jagged line between an object and an offset from it: the number and spread of its
 * points, its rebuilding and the stepping through texture tiles. A helper builds a bolt of 10 m
 * along Z; the tests either rebuild it directly or let the runtime run frames.
 */
#include "fx/beams/lightning_line.h"

#include <gtest/gtest.h>

#include "platform/graphics/line_renderer.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

const std::string BoltShader = Shader::Define({.Name = "Bolt"});

Ref<LightningLine> Bolt() {
  Ref<LightningLine> bolt;
  GameObject::Create("Bolt", [&](GameObject& object) {
    object.AddComponent<LineRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(BoltShader)));
    bolt = object.AddComponent<LightningLine>();
    bolt->EndOffset = {0, 0, 10};
  });
  return bolt;
}

TEST(LightningLine, StaysNearTheStraightLine) {
  Runtime runtime;
  Ref<LightningLine> bolt = Bolt();
  const LineRenderer& line = *bolt->GetComponent<LineRenderer>();
  // Each subdivision doubles the segments, so n of them give 2^n + 1 points: 65 for 6. The count
  // is limited to 0 to 8, which turns 9 into 257 points and -1 into 2.
  for (auto [subdivisions, points] : {std::pair{9, 257}, {6, 65}, {-1, 2}}) {
    bolt->Subdivisions = subdivisions;
    bolt->Rebuild();
    ASSERT_EQ(line.PositionCount(), points);
    EXPECT_EQ(line.GetPosition(0), Vector3::Zero);
    EXPECT_EQ(line.GetPosition(points - 1), Vector3(0, 0, 10));
    float farthest = 0;
    for (int i = 0; i < points; ++i)
      farthest = std::max(farthest, Vector3::Scale(line.GetPosition(i), {1, 1, 0}).Magnitude());
    // The displacements add up to 1.5 + 0.75 + 0.375 and so on, which stays below 3.
    EXPECT_LE(farthest, 3) << "1.5 m in the middle, half as much for each half";
    EXPECT_EQ(farthest > 0.05f, points > 2);
  }
  // A bolt of no length must keep its points at the origin. Four subdivisions give 17 points, so
  // index 8 is the middle one.
  bolt->EndOffset = {};
  bolt->Subdivisions = 4;
  bolt->Rebuild();
  EXPECT_EQ(line.GetPosition(8), Vector3::Zero);
}

TEST(LightningLine, RendererCanBeAddedLater) {
  Runtime runtime;
  const Ref<GameObject> object = GameObject::Create("Bolt");
  const Ref<LightningLine> bolt = object->AddComponent<LightningLine>();
  // The renderer is added after the bolt, so rebuilding has to find it then. The 65 points come
  // from the default of 6 subdivisions.
  object->AddComponent<LineRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(BoltShader)));
  bolt->Rebuild();
  EXPECT_EQ(object->GetComponent<LineRenderer>()->PositionCount(), 65);
}

TEST(LightningLine, DoesNotReappearAtItsPreviousPosition) {
  Runtime runtime;
  Ref<LightningLine> bolt = Bolt();
  runtime.Frame(0.01f);
  bolt->GetGameObject()->SetActive(false);
  bolt->EndOffset = {0, 10, 0};
  bolt->GetGameObject()->SetActive(true);
  const LineRenderer& line = *bolt->GetComponent<LineRenderer>();
  // Switching the object off and on leaves the line without points until the next frame, so the
  // old shape is not seen at the new place.
  EXPECT_EQ(line.PositionCount(), 0);
  runtime.Frame(0.01f);
  ASSERT_EQ(line.PositionCount(), 65);
  EXPECT_EQ(line.GetPosition(64), Vector3(0, 10, 0));
}

TEST(LightningLine, ShowsItsTilesInTheOrderOfTheMode) {
  Runtime runtime;
  // Two rows and two columns make the tiles 0 to 3. Each frame of 0.06 s moves on by one tile:
  // PingPong turns round at 3 and at 0, while NextTile goes from 3 back to 0.
  for (auto [mode, tiles] : {std::pair{LightningLine::PingPong, std::vector{1, 2, 3, 2, 1, 0, 1}},
                             {LightningLine::NextTile, std::vector{1, 2, 3, 0, 1, 2, 3}},
                             {LightningLine::None, std::vector{0, 0, 0, 0, 0, 0, 0}}}) {
    Ref<LightningLine> bolt = Bolt();
    bolt->TileRows = bolt->TileColumns = 2;
    bolt->FrameMode = mode;
    std::vector<int> seen;
    for (std::size_t i = 0; i < tiles.size(); ++i) {
      runtime.Frame(0.06f);
      seen.push_back(bolt->Frame());
    }
    EXPECT_EQ(seen, tiles);
    if (mode != LightningLine::NextTile) continue;
    const Material& material = *bolt->GetComponent<LineRenderer>()->SharedMaterial();
    EXPECT_EQ(material.MainTextureScale(), Vector2(0.5f, 0.5f));
    // The last tile seen is 3, in the second column and second row, so both offsets are one tile
    // of 0.5.
    EXPECT_EQ(material.MainTextureOffset(), Vector2(0.5f, 0.5f));
    bolt->Paused = true;
    runtime.Frame(0.06f);
    // Without the pause, this frame would have gone on to tile 0.
    EXPECT_EQ(bolt->Frame(), 3);
  }
}

}  // namespace
