/*
 * Checks that tagged meshes get a child which casts their shadow, and that the L key switches the
 * global limit for shader detail.
 */
#include "extras/render/scenery/tagged_shadow_casters.h"

#include "render/postfx/fx_scene.h"

using namespace test;
using TaggedShadowCastersTest = FxScene;

TEST_F(TaggedShadowCastersTest, EachTaggedMeshGetsOneShadowCaster) {
  auto addMesh = [](GameObject& object) {
    object.Tag = TaggedShadowCasters::CasterTag;
    object.GetTransform()->SetLocalPosition({1, 2, 3});
    object.AddComponent<MeshFilter>()->SetSharedMesh(New<Mesh>());
    object.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(FxShader("Copy")));
  };
  // Both objects have the local position (1, 2, 3), so the roof stands at (2, 4, 6). The twin must
  // stand exactly there, without a further offset.
  Ref<GameObject> house = GameObject::Create("House", addMesh), roof = house->Child("Roof", addMesh);
  Ref<GameObject> ruin = GameObject::Create("Ruin", addMesh);
  // A mesh with a disabled renderer must not cast a shadow, so it gets no twin.
  ruin->GetComponent<Renderer>()->Enabled = false;
  view->AddComponent<TaggedShadowCasters>();
  Frame();
  EXPECT_EQ(ruin->GetTransform()->ChildCount(), 0);
  ASSERT_EQ(roof->GetTransform()->ChildCount(), 1);
  const Ref<Transform> twin = roof->GetTransform()->GetChild(0);
  EXPECT_EQ(twin->Position(), Vector3(2, 4, 6));
  EXPECT_EQ(twin->GetComponent<Renderer>()->ShadowCastingMode, ShadowCasting::ShadowsOnly);
  EXPECT_EQ(twin->GetComponent<MeshFilter>()->SharedMesh(), roof->GetComponent<MeshFilter>()->SharedMesh());

  // The limit is checked before the key is pressed: it starts at 500, and two presses lead to 100
  // and back.
  for (int lod : {500, 100, 500}) {
    EXPECT_EQ(*Shader::GlobalMaximumLod, lod);
    Tap(KeyCode::L);
    Frame(2);
  }
}
