/*
 * Checks that the swap setup writes the mesh bounds of each model into that model's own materials,
 * in both slots.
 */
#include "extras/fx/vehicle_model/model_swap.h"

#include "fx/vehicle_model/transition_world.h"
#include "platform/graphics/skinned_mesh_renderer.h"

using namespace test;
using ModelSwapTest = TransitionTest;

TEST_F(ModelSwapTest, MaterialsGetTheBoundsOfTheirOwnModel) {
  auto model = [&](float size) {
    Ref<SkinnedMeshRenderer> look = GameObject::Create("Model")->AddComponent<SkinnedMeshRenderer>();
    look->SharedMesh = New<Mesh>();
    // The second argument is the full size, so size 2 gives extents of 1. The centre's height
    // equals the size, which keeps the values of the two models apart.
    look->SharedMesh->SetBounds(Bounds({0, size, 0}, Vector3::One * size));
    look->SetMaterials({NewMaterial(), NewMaterial()});
    return SweepTarget{.Renderer = look};
  };
  SweepTarget old = model(2), incoming = model(4);
  GameObject::Create("Swap")->AddComponent<ModelSwapMaterialSetup>()->Init(old, incoming, {});
  EXPECT_EQ(old.Renderer->Materials()[1]->GetColor("_SwapExtents"), Color(1, 1, 1, 0));
  EXPECT_EQ(incoming.Renderer->Materials()[1]->GetColor("_SwapCentre"), Color(0, 4, 0, 0));
  EXPECT_EQ(incoming.Renderer->Materials()[0]->GetFloat("_SwapEdge"), 0.69f);
}
