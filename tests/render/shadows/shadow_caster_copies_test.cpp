/*
 * Checks that ShadowCasterCopies gives lightmapped renderers a second renderer that casts shadows
 * without being visible. The copies appear in the first frame after the component is added.
 */
#include "render/shadows/shadow_caster_copies.h"

#include "render/scenery/map_dressing.h"

using namespace test;
using ShadowCasterCopiesTest = MapDressing;

TEST_F(ShadowCasterCopiesTest, LightmappedSceneryGetsCopiesThatOnlyCastShadows) {
  map->GetTransform()->SetPosition({5, 0, 0});
  Ref<MeshRenderer> lit = AddRock({1, 2, 3});
  lit->LightmapIndex = 0;
  lit->GetTransform()->SetLocalScale({2, 2, 2});
  AddRock({});
  Ref<Transform> group = map->Child("Group")->GetTransform();
  lit->GetTransform()->SetParent(group);
  // Nested scales of 2 and 0.5 and the moved map must cancel out in the copy too, since its bounds
  // are compared in world space.
  group->SetLocalScale({0.5f, 0.5f, 0.5f});
  map->AddComponent<ShadowCasterCopies>();
  runtime.Frame(0.1f);
  // Two rocks and one copy: the rock without a lightmap gets none.
  ASSERT_EQ(Renderers().size(), 3u);
  const Ref<MeshRenderer> copy = Renderers().back();
  EXPECT_EQ(copy->ShadowCastingMode, ShadowCasting::ShadowsOnly);
  EXPECT_EQ(copy->Bounds(), lit->Bounds());
  EXPECT_EQ(copy->SharedMaterial(), stone);
}
