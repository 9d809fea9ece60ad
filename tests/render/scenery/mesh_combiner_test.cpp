/*
 * Checks which renderers MeshCombiner merges, what the merged mesh contains and how large a group
 * may become. Rocks are placed below the map object; the combiner then runs by itself in a frame,
 * or through Combine or Analyse, and the tests compare the sources with the renderer that was
 * added last.
 */
#include "render/scenery/mesh_combiner.h"

#include "platform/graphics/camera.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/texture.h"
#include "render/scenery.h"
#include "render/scenery/map_dressing.h"

using namespace test;
using MeshCombinerTest = MapDressing;

TEST_F(MeshCombinerTest, NearbyObjectsWithTheSameLookAreCombined) {
  Ref<MeshRenderer> first = AddRock({2.5f, 0, 0}), second = AddRock({-0.25f, 0, 0});
  Ref<MeshRenderer> lit = AddRock({1, 0, 0}), far = AddRock({30, 0, 0}), batched = AddRock({1, 0, 0});
  first->LightmapScaleOffset = {0.5f, 0.5f, 0.1f, 0.2f};
  second->GetTransform()->SetEulerAngles({0, 0, 90});
  lit->LightmapIndex = 0;
  batched->IsPartOfStaticBatch = true;
  Ref<GameObject> emptied = first->GetGameObject(), solid = second->GetGameObject();
  solid->AddComponent<BoxCollider>();
  Ref<MeshCombiner> combiner = map->AddComponent<MeshCombiner>();
  combiner->PositionColors = true;
  runtime.Advance(0.2f, 0.1f);

  // The batched rock is not counted, which leaves four parts. The first two become one draw, while
  // the lightmap and the distance keep the other two apart: three draws.
  EXPECT_EQ(std::pair(combiner->SubmeshCount, combiner->CombinedDrawCount), std::pair(4, 3));
  EXPECT_TRUE(!first && !second && lit && far && batched);
  // An object with nothing left on it is switched off, but one with a collider must remain active.
  EXPECT_TRUE(!emptied->ActiveSelf() && solid->ActiveSelf());
  const Ref<MeshRenderer> combined = Renderers().back();
  const MeshData& mesh = MeshOf(combined)->Data();
  ASSERT_EQ(mesh.Vertices.size(), 8u);
  EXPECT_CLOSE(combined->GetTransform()->TransformPoint(mesh.Vertices[2]), Vector3(3, 0, 0.5f));
  // The lightmap scale and offset are baked in: 0.5 * 0.5 + 0.1 = 0.35 and 0.5 * 0.5 + 0.2 = 0.45.
  EXPECT_CLOSE(mesh.Uv2[2], Vector2(0.35f, 0.45f));
  EXPECT_CLOSE(mesh.Normals[4], Vector3::Left);
  EXPECT_CLOSE(mesh.Tangents[4], Vector4(0, 1, 0, 1));
  // Red holds the fraction of the object's x position in 256 steps: 2.5 gives 0.5 * 256 = 128, and
  // -0.25 wraps to 0.75 * 256 = 192.
  EXPECT_EQ(std::pair(+Color32(mesh.Colors[0]).R, +Color32(mesh.Colors[4]).R), std::pair(128, 192));
  combiner->OnDrawGizmos();
  EXPECT_EQ(DrawLog::Count(DrawKind::Gizmo), 12);
}

TEST_F(MeshCombinerTest, ObjectsThatAreTooLargeAreNotCombined) {
  // Sub-meshes are judged separately. The 11 m triangle stays with the source and its "Wood"
  // material, while the small one joins the neighbour that also uses stone: 3 + 4 = 7 vertices.
  Ref<MeshRenderer> source = AddRock({}, TwoParts(11));
  source->SetSharedMaterials({PlainMaterial(), stone});
  source->SharedMaterial()->SetName("Wood");
  AddRock({2, 0, 0});
  map->AddComponent<MeshCombiner>()->Combine();
  EXPECT_NEAR(AreaSeenFrom(Vector3::Up, MeshOf(source)->Vertices(), MeshOf(source)->Triangles()), 11, 1e-4);
  ASSERT_EQ(source->SharedMaterials().size(), 1u);
  EXPECT_TRUE(source->SharedMaterial()->Name().starts_with("Wood"));
  EXPECT_EQ(MeshOf(Renderers().back())->Data().Normals.size(), 7u);  // one part had no normals
}

TEST_F(MeshCombinerTest, GroupsDoNotExceedTheirMaximumSize) {
  for (int i = 0; i < 12; ++i) AddRock({i * 2.0f, 0, 0});
  Ref<MeshCombiner> combiner = map->AddComponent<MeshCombiner>();
  combiner->Analyse();
  // Five rocks in a row measure 9 m by 1 m, a diagonal of about 9.06, and six would be 11 m long.
  // Three groups are thus the minimum, and up to five are accepted.
  EXPECT_LE(combiner->CombinedDrawCount, 5);
  for (const CombineGroup& group : combiner->Groups) EXPECT_LE(group.Bounds.Size().Magnitude(), 10);
}
