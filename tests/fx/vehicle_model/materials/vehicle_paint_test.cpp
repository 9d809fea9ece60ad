/*
 * A paint record is written to the one material of a renderer that is found by its name, and
 * further helpers find and change materials for fades, transparency and render queues. The
 * materials are made from two small test shaders, and their values are read back after each call.
 * Several tests mix materials that must change with others that must stay as they are, because a
 * renderer usually carries both.
 */
#include "fx/vehicle_model/materials/vehicle_paint.h"

#include <gtest/gtest.h>

#include "fx/vehicle_model/materials/hue_cycle.h"
#include "fx/vehicle_model/materials/material_alpha.h"
#include "fx/vehicle_model/materials/renderer_materials.h"
#include "platform/core/culture.h"
#include "platform/graphics/shader.h"
#include "platform/graphics/texture.h"
#include "platform/runtime/runtime.h"
#include "render/materials/paint_shader.h"
#include "render/scenery/render_markers.h"

using namespace game;
using Ids = PaintShaderIds;

namespace {

// Both shaders have a property of the same name, a number here and a colour in the other. So a
// helper that checks only the name and not the kind would be caught.
const std::string FloatFade = Shader::Define(
    {.Name = "FloatFade", .Properties = {{"_FadeProgress", PropertyKind::Float, 0}, {"_Step", PropertyKind::Int, 0}}});
const std::string ColourFade =
    Shader::Define({.Name = "ColourFade", .Properties = {{"_FadeProgress", PropertyKind::Color, Color()}}});

class VehiclePaintTest : public testing::Test {
 protected:
  // The name matters: the paint, fade and track searches go by it.
  Ref<Material> MaterialOf(const std::string& name, const std::string& shader = FloatFade) {
    Ref<Material> material = New<Material>(Shader::Find(shader));
    material->SetName(name);
    return material;
  }
  Ref<Renderer> Part(const std::vector<Ref<Material>>& materials) {
    Ref<Renderer> part = GameObject::Create("Part")->AddComponent<MeshRenderer>();
    part->SetMaterials(materials);
    return part;
  }
  Ref<VehiclePaint> Paint() { return GameObject::Create("Paint")->AddComponent<VehiclePaint>(); }

  Runtime runtime;
};

}  // namespace

TEST_F(VehiclePaintTest, WritesAllValuesOnlyToThePaintMaterial) {
  Ref<Material> steel = MaterialOf("Steel"), body = MaterialOf("Hull PAINT");
  // These two are set beforehand to tell clearing from skipping: a record without a pattern
  // removes the old texture, while one without extras leaves the extra value alone.
  body->SetTexture(Ids::PatternTexture, New<Texture2D>(2, 2));
  body->SetFloat(Ids::ExtraFloat, 7);
  Ref<VehiclePaint> paint = Paint();
  paint->Color = {128, 0, 255, 255};
  paint->IntValue = 3;
  // The record has no second texture, so this 5 is not used and the material gets the neutral 1
  // with the texture switched off.
  paint->SecondTextureFloat = 5;
  paint->OptionalFloatA = 4;
  VehiclePaintUtil::ApplyPaint(Part({steel, body}), *paint);
  // Bytes become fractions of 255, so 128 is about 0.502 and 255 is exactly 1.
  EXPECT_EQ(body->GetColor(Ids::PaintColor), Color(128 / 255.0f, 0, 1, 1));
  EXPECT_EQ(body->GetFloat(Ids::PaintIntValue), 3);
  EXPECT_EQ(body->GetTexture(Ids::PatternTexture), nullptr);
  EXPECT_EQ(body->GetFloat(Ids::SecondTextureOn), 0);
  EXPECT_EQ(body->GetFloat(Ids::SecondTextureFloat), 1);
  EXPECT_EQ(body->GetFloat(Ids::OptionalFloatA), -1) << "switched off";
  EXPECT_EQ(body->GetFloat(Ids::ExtraFloat), 7) << "the record has no extras";
  EXPECT_TRUE(body->IsKeywordEnabled(Ids::PaintKeyword));
  EXPECT_FALSE(steel->IsKeywordEnabled(Ids::PaintKeyword));

  VehiclePaintUtil::ApplyPaint(Part({steel}), *paint);
  EXPECT_TRUE(steel->IsKeywordEnabled(Ids::PaintKeyword)) << "without a paint material the first one";
}

TEST_F(VehiclePaintTest, FindsMaterialsInAnySystemLanguage) {
  // Under these rules PAINT in lower case no longer contains "paint", so a search that used the
  // system language would miss it.
  Culture::SetCurrent(Culture::For("tr-TR"));  // in Turkish, the lower-case form of I has no dot
  Ref<Material> paint = MaterialOf("HULL PAINT"), fade = MaterialOf("TURRETFADE"), track = MaterialOf("TRACK I");
  Ref<Renderer> part = Part({fade, track, paint});
  EXPECT_EQ(VehiclePaintUtil::FindPaintMaterial(part), paint);
  EXPECT_EQ(VehiclePaintUtil::FindPartFadeMaterial(part), fade);
  EXPECT_EQ(VehiclePaintUtil::FindMaterialByFragment3(part), track);
  // None of the names fits, and the result is null rather than the first material.
  EXPECT_EQ(VehiclePaintUtil::FindAttachedFadeMaterial(part), nullptr);
}

TEST_F(VehiclePaintTest, TurretWithSharedPaintUsesTheHullsPaintAndColourCycle) {
  Ref<VehiclePaint> hull = Paint(), turret = Paint();
  Ref<HueCycleMaterials> cycle = hull->GetGameObject()->AddComponent<HueCycleMaterials>();
  // The marker makes the turret ignore its own record: it gets the hull's float of 2, and its
  // material joins the cycle on the hull.
  turret->GetGameObject()->AddComponent<SharedPaintMarker>();
  hull->Float = 2;
  Ref<Material> first = MaterialOf("Paint"), second = MaterialOf("Paint");
  VehiclePaintUtil::ApplyPaintToParts(Part({first}), Part({second}), hull, turret);
  EXPECT_EQ(second->GetFloat(Ids::PaintFloat), 2);
  EXPECT_EQ(cycle->Materials, (std::vector{first, second}));
  runtime.Frame(0.1f);
  EXPECT_EQ(second->GetColor(Ids::PaintColor), first->GetColor(Ids::PaintColor));
  // A hue at full saturation and value has at least one channel at 1, so this colour comes from
  // the cycle.
  EXPECT_EQ(std::max({second->GetColor(Ids::PaintColor).R, second->GetColor(Ids::PaintColor).G,
                      second->GetColor(Ids::PaintColor).B}),
            1);
}

TEST_F(VehiclePaintTest, FadesPaintAndTracksIfTheShaderHasTheProperty) {
  std::vector<Ref<Material>> materials = {MaterialOf("Paint"), MaterialOf("Paint", ColourFade), MaterialOf("Tracks"),
                                          MaterialOf("Glass")};
  VehiclePaintUtil::SetFadeOnSharedMaterials(Part(materials), -0.5f);
  std::vector<float> values;
  for (auto& material : materials) values.push_back(material->GetFloat(Ids::FadeProgress));
  // The second material has a colour under this name and the glass is neither paint nor track, so
  // both keep 0. The negative value is written without a clamp.
  EXPECT_EQ(values, (std::vector<float>{-0.5f, 0, -0.5f, 0}));
}

TEST_F(VehiclePaintTest, HelpersDistinguishNumbersFromColours) {
  Ref<Material> number = MaterialOf("A"), colour = MaterialOf("B", ColourFade);
  // The flag asks for a colour when true and for a number when false. An integer counts as a
  // number, and an absent property is of neither kind.
  EXPECT_TRUE(MaterialHelpers::HasPropertyOfKind(number, "_Step", false));
  EXPECT_FALSE(MaterialHelpers::HasPropertyOfKind(number, "_Step", true));
  EXPECT_FALSE(MaterialHelpers::HasPropertyOfKind(number, "_Absent", false));
  // The material whose property is a number is skipped, and its value stays 0.
  MaterialHelpers::SetColorOnAll(Part({number, colour}), Ids::FadeProgress, Color::Red);
  EXPECT_EQ(number->GetFloat(Ids::FadeProgress), 0);
  EXPECT_EQ(colour->GetColor(Ids::FadeProgress), Color::Red);
  // Only the alpha changes; the red from the call above stays.
  MaterialHelpers::SetAlpha(colour, Ids::FadeProgress, 0.25f);
  EXPECT_EQ(colour->GetColor(Ids::FadeProgress), Color(1, 0, 0, 0.25f));
}

TEST_F(VehiclePaintTest, AlphaChangesHiddenPartsToo) {
  Ref<GameObject> root = GameObject::Create("Root");
  root->AddComponent<MeshRenderer>()->SetMaterials({MaterialOf("A"), MaterialOf("B")});
  Ref<GameObject> hidden = root->Child("Hidden");
  hidden->AddComponent<MeshRenderer>()->SetMaterials({MaterialOf("C")});
  hidden->SetActive(false);
  auto all = MaterialAlphaUtil::CollectMaterials(root);
  // The result is the number of materials changed: two on the root and one on the inactive child.
  // 1.7 is limited to 1.
  EXPECT_EQ(MaterialAlphaUtil::SetAlphaAll(all, 1.7f), 3);
  EXPECT_EQ(MaterialAlphaUtil::GetAlpha(all[2]), 1);
  MaterialAlphaUtil::SetTransparentTag(all, true);
  EXPECT_EQ(all[0]->GetTag("RenderType"), "Transparent");
  MaterialAlphaUtil::SetTransparentTag(all, false);
  EXPECT_EQ(all[0]->GetTag("RenderType"), "");
}

TEST_F(VehiclePaintTest, MarkedObjectsAreFoundBelowUnmarkedObjects) {
  Ref<GameObject> root = GameObject::Create("Map");
  // The group between has no marker, so the search must not stop at it.
  Ref<GameObject> tree = root->Child("Group")->Child("Tree");
  tree->AddComponent<MeshRenderer>()->SetMaterials({MaterialOf("Leaves")});
  tree->AddComponent<RenderMarker>()->Target = tree->AddComponent<RenderMarkerSettings>();
  // This marker points to another marker and its object has no renderer, so the queue change has
  // to pass over it.
  root->Child("Sign")->AddComponent<RenderMarker>()->Target = tree->GetComponent<RenderMarker>();
  RenderMarkerUtil::SetMarkedRenderQueue(root->GetTransform());
  EXPECT_EQ(tree->GetComponent<Renderer>()->Material()->RenderQueue(), 2451);
  RenderMarkerUtil::DisableMarked(root->GetTransform());
  // What is disabled is the component that the marker points to.
  EXPECT_FALSE(tree->GetComponent<RenderMarkerSettings>()->Enabled());
}
