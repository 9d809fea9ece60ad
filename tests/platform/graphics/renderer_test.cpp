/*
 * Checks when a renderer or mesh filter copies a material or mesh before handing it out, that
 * replaced objects are freed, and that world bounds are current. The shared getters return what is
 * assigned, while Material, Materials and Mesh first replace an object that does not belong to the
 * component with a copy. Calling one of them therefore changes what the shared getter returns
 * afterwards. Names show which path was taken: "(own)" marks such a copy and "(copy)" one made by
 * Instantiate.
 */
#include <gtest/gtest.h>

#include "platform/core/testing.h"
#include "platform/graphics/graphics.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

class RendererTest : public testing::Test {
 protected:
  static Ref<Material> NewMaterial(const std::string& name) {
    auto material = New<Material>(Shader::Find(Shader::Define({.Name = "Plain"})));
    material->SetName(name);
    return material;
  }
  // Content stands for an asset: a renderer may show it but does not own it, so Material copies
  // it.
  static Ref<Material> ContentMaterial(const std::string& name) {
    auto material = NewMaterial(name);
    material->MarkAsContent();
    return material;
  }
  static Ref<MeshRenderer> Shown(const std::vector<Ref<Material>>& materials) {
    auto renderer = GameObject::Create("Shown")->AddComponent<MeshRenderer>();
    renderer->SetMaterials(materials);
    return renderer;
  }
  Runtime runtime;
};

}  // namespace

TEST_F(RendererTest, CopiesOnlyMaterialsThatAreNotItsOwn) {
  auto prefab = GameObject::Prefab(
      "Box", [](GameObject& o) { o.AddComponent<MeshRenderer>()->SetMaterial(NewMaterial("prefab's")); });
  auto own = Shown({NewMaterial("new")});
  // Material holds the name expected after the first request. If it equals the old name, no copy
  // may have been made.
  struct Case {
    const char* Name;
    Ref<MeshRenderer> Renderer;
    const char* Material;
  };
  for (auto& [name, renderer, expected] : std::vector<Case>{
           {"made at run time", own, "new"},
           {"an instance", Shown({Object::Instantiate(ContentMaterial("gold"))}), "gold (copy)"},
           {"content", Shown({ContentMaterial("gold")}), "gold (own)"},
           {"from a prefab", Object::Instantiate(prefab)->GetComponent<MeshRenderer>(), "prefab's (own)"},
           {"what a prefab keeps for later", Shown({prefab->GetComponent<MeshRenderer>()->SharedMaterial()}),
            "prefab's (own)"},
           {"a clone's", Object::Instantiate(own), "new (own)"},
       }) {
    // Has to be read before Material is called, because that call can replace the shared material.
    auto shared = renderer->SharedMaterial();
    auto material = renderer->Material();
    EXPECT_EQ(material->Name(), expected) << name;
    EXPECT_EQ(material == shared, std::string_view(expected) == shared->Name()) << name;
    EXPECT_EQ(renderer->Material(), material) << name << ": copied once";
    EXPECT_EQ(renderer->SharedMaterial(), material) << name;
  }
}

TEST_F(RendererTest, EachMaterialSlotIsIndependent) {
  auto gold = ContentMaterial("gold"), made = NewMaterial("made");
  auto renderer = Shown({gold, made, {}, gold});
  EXPECT_EQ(renderer->Material()->Name(), "gold (own)");
  // Slots 0 and 3 started with the same material, but the request replaced slot 0 alone.
  EXPECT_EQ(renderer->SharedMaterials()[3], gold) << "only the first material was requested";
  // Requests all slots: the copy in slot 0 stays, the material made at run time is kept, the empty
  // slot stays empty and slot 3 gets a copy of its own.
  auto materials = renderer->Materials();
  EXPECT_EQ(materials[1], made);
  EXPECT_FALSE(materials[2]);
  EXPECT_NE(materials[3], materials[0]);

  auto other = Shown({made});
  EXPECT_EQ(other->Material(), made) << "several renderers can own one material";
  // Assigning gold again drops the earlier copy, so the next request has to copy again.
  renderer->SetSharedMaterials({gold});
  EXPECT_NE(renderer->Material(), gold) << "a renderer does not own assets";
}

TEST_F(RendererTest, ReplacedMaterialsAndMeshesAreFreed) {
  auto renderer = Shown({ContentMaterial("gold")});
  auto filter = renderer->GetGameObject()->AddComponent<MeshFilter>();
  runtime.Frame(0.1f);
  // Counts before the loop, with one material in use and the filter still without a mesh.
  auto materials = LiveObjects<Material>(), meshes = LiveObjects<Mesh>(), textures = LiveObjects<Texture>();
  for (int i = 0; i < 10; ++i) {
    // Each round displaces the material, texture and mesh of the round before. If they were kept,
    // the counts would grow by ten. At the end one of each is in use, and the last material takes
    // the place of the first.
    renderer->SetMaterial(NewMaterial("new"));
    renderer->Material()->SetMainTexture(New<Texture2D>(4, 4));
    filter->SetMesh(New<Mesh>());
    runtime.Frame(0.1f);
  }
  EXPECT_EQ(LiveObjects<Material>(), materials);
  EXPECT_EQ(LiveObjects<Mesh>(), meshes + 1);
  EXPECT_EQ(LiveObjects<Texture>(), textures + 1);
}

TEST_F(RendererTest, MeshFiltersCopySharedMeshes) {
  auto mesh = New<Mesh>();
  auto filter = GameObject::Create("a")->AddComponent<MeshFilter>();
  filter->SetSharedMesh(mesh);
  EXPECT_EQ(filter->Mesh(), mesh);
  // The clone shares the mesh until it asks for its own.
  auto clone = Object::Instantiate(filter);
  EXPECT_EQ(clone->SharedMesh(), mesh);
  auto own = clone->Mesh();
  EXPECT_NE(own, mesh);
  EXPECT_EQ(clone->SharedMesh(), own);
}

TEST_F(RendererTest, WorldBoundsFollowTheTransformImmediately) {
  auto renderer = Shown({});
  auto mesh = New<Mesh>();
  mesh->SetBounds({{1, 0, 0}, {2, 4, 6}});
  renderer->GetGameObject()->AddComponent<MeshFilter>()->SetMesh(mesh);
  auto place = renderer->GetTransform();
  place->SetPosition({10, 0, 0});
  place->SetLocalScale({2, 2, 2});
  // The local centre 1 is doubled and moved by 10, which gives 12. The size (2, 4, 6) doubles to
  // (4, 8, 12).
  EXPECT_EQ(renderer->Bounds(), Bounds({12, 0, 0}, {4, 8, 12}));
  place->SetEulerAngles({0, 90, 0});
  // A quarter turn around y takes +x to -z, so the offset of 2 becomes -2 in z, and the sizes in x
  // and z change places. The distance allows for rounding.
  EXPECT_LT(Vector3::Distance(renderer->Bounds().Center, {10, 0, -2}), 1e-4f);
  EXPECT_LT(Vector3::Distance(renderer->Bounds().Size(), {12, 8, 4}), 1e-4f);

  auto line = GameObject::Create("line")->AddComponent<LineRenderer>();
  line->SetPositionCount(2);
  // The count is 2, so the third position is ignored. The x range from 1 to 3 grows by half a unit
  // at both ends for the width of the line, which gives a size of 3.
  line->SetPositions({{1, 1, 1}, {3, 1, 1}, {9, 9, 9}});
  line->GetTransform()->SetPosition({5, 5, 5});
  // In world space the object's position has no effect. In local space it adds 5 to each
  // coordinate of the centre.
  EXPECT_EQ(line->Bounds(), Bounds({2, 1, 1}, {3, 1, 1}));
  line->UseWorldSpace = false;
  EXPECT_EQ(line->Bounds(), Bounds({7, 6, 6}, {3, 1, 1}));
  EXPECT_THROW(line->SetPosition(2, {}), IndexError);
}
