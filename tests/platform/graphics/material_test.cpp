/*
 * Checks how a material lays its own values over a shader's defaults, how copies part from their
 * source and how shaders are found and removed by name. The tests share the Metal shader, which is
 * defined once for the whole program, and reach it through the name that Define returned. The
 * fixture gives each test a new Runtime, so materials made in one test do not depend on another.
 */
#include <gtest/gtest.h>

#include "platform/graphics/graphics.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

// This and Metal are set during static initialization, so both calls have to work before a Runtime
// exists.
const int GlossId = Shader::PropertyToID("_Gloss");
const std::string Metal = Shader::Define({.Name = "Metal",
                                          .Passes = 3,
                                          .Queue = 2450,
                                          .Tags = {{"RenderType", "Opaque"}},
                                          .Properties = {{"_Gloss", PropertyKind::Float, 0.5f},
                                                         {"_Color", PropertyKind::Color, Color::Red},
                                                         {"_MainTex", PropertyKind::Texture}}});

class MaterialTest : public testing::Test {
 protected:
  Runtime runtime;
};

}  // namespace

TEST_F(MaterialTest, ValuesOverrideTheShadersDefaults) {
  auto material = New<Material>(Shader::Find(Metal));
  EXPECT_EQ(material->PassCount(), 3);
  EXPECT_EQ(material->GetFloat("_Gloss"), 0.5f);
  EXPECT_EQ(material->Color(), Color::Red);
  EXPECT_FALSE(material->MainTexture());
  EXPECT_EQ(material->MainTextureScale(), Vector2::One);

  material->SetFloat(GlossId, 2);
  EXPECT_EQ(material->GetFloat("_Gloss"), 2) << "a name and its number refer to the same value";
  material->SetColor(Color(5, -1, 0, 1));
  EXPECT_TRUE(material->GetVector("_Color").Equals({5, -1, 0, 1})) << "colours are vectors, never clamped";
  material->SetInt("_Unknown", 7);
  EXPECT_EQ(material->GetInt("_Unknown"), 7);
  // HasProperty reports what the shader declares: _Unknown holds 7 but is not declared.
  EXPECT_FALSE(material->HasProperty("_Unknown"));
  EXPECT_TRUE(material->HasProperty("_Gloss"));

  EXPECT_EQ(material->RenderQueue(), 2450);
  material->SetRenderQueue(3000);
  EXPECT_EQ(material->RenderQueue(), 3000);
  // A negative queue removes the override of 3000, so the shader's 2450 shows again.
  material->SetRenderQueue(-1);
  EXPECT_EQ(material->RenderQueue(), 2450);

  material->SetOverrideTag("RenderType", "Glass");
  EXPECT_EQ(material->GetTag("RenderType"), "Glass");
  material->SetOverrideTag("RenderType", "");
  EXPECT_EQ(material->GetTag("RenderType"), "Opaque");

  material->SetShader(Shader::Find(Shader::Define({.Name = "Plain"})));
  EXPECT_EQ(material->GetFloat("_Gloss"), 2) << "values are kept when the shader is replaced";
  // _Other was neither set nor declared, so it reads as 0.
  EXPECT_EQ(material->GetFloat("_Other"), 0);
}

TEST_F(MaterialTest, CopiesAreIndependent) {
  auto source = New<Material>(Shader::Find(Metal));
  source->SetName("steel");
  source->SetFloat("_Gloss", 1);
  source->EnableKeyword("WET");
  // Both ways of copying run before the source changes. If a copy shared its values or keywords,
  // it would read 9 and lose WET.
  auto copy = New<Material>(source), clone = Object::Instantiate(source);
  source->SetFloat("_Gloss", 9);
  source->ClearKeywords();
  for (auto& each : {copy, clone}) {
    EXPECT_EQ(each->GetFloat("_Gloss"), 1);
    EXPECT_TRUE(each->IsKeywordEnabled("WET"));
  }
  EXPECT_EQ(clone->Name(), "steel (copy)");
  EXPECT_THROW(New<Material>(Shader::Find("Unknown")), ArgumentNullError);
}

TEST_F(MaterialTest, ShadersCanBeFoundAndRemoved) {
  auto metal = Shader::Find(Metal);
  EXPECT_EQ(metal, Shader::Find(Metal));
  EXPECT_EQ(metal->GetPropertyKind(metal->FindPropertyIndex("_Color")), PropertyKind::Color);
  EXPECT_EQ(metal->FindPropertyIndex("_Other"), -1);
  // The three properties have the indices 0 to 2, so 3 is the first invalid one. A failed search
  // gives -1 instead of throwing.
  EXPECT_THROW(metal->GetPropertyKind(3), IndexError);
  Shader::Remove(Metal);
  EXPECT_FALSE(Shader::Find(Metal));
  Shader::SetGlobalFloat("_Time", 3);
  EXPECT_EQ(Shader::GetGlobalFloat("_Time"), 3);
}
