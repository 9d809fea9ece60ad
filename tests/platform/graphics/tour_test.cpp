// Shows how the main types of graphics work together: one frame with two cameras and three image effects.

#include <gtest/gtest.h>

#include "platform/graphics/graphics.h"
#include "platform/graphics/testing.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

// A feature defines its shaders as data next to the code that uses them.
const std::string PaintShader =
    Shader::Define({.Name = "Paint", .Properties = {{"_Gloss", PropertyKind::Float, 0.5f}}});
const std::string TintShader = Shader::Define({.Name = "Tint", .Passes = 2});

/// Changes the picture of its camera.
struct Tint : Behaviour, ImageEffect {
  float Strength = 1;
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override {
    auto half = RenderTexture::GetTemporary(source->Width() / 2, source->Height() / 2);
    half->SetName("half");
    material->SetFloat("_Strength", Strength);
    Graphics::Blit(source, half, material, 0);
    Graphics::Blit(half, destination, material, 1);
    RenderTexture::ReleaseTemporary(half);
  }
  Ref<Material> material = New<Material>(Shader::Find(TintShader));
};

/// Adds commands to the camera on the same object.
struct Outline : Behaviour, CameraListener {
  void OnEnable() override { GetComponent<Camera>()->AddCommandBuffer(CameraEvent::BeforeImageEffects, buffer); }
  void OnPreRender() override {
    buffer->Clear();
    buffer->GetTemporaryRT("_Mask", -1, -1);
    buffer->Blit(RenderTarget::Camera(), PropertyId("_Mask"));
  }
  Ref<CommandBuffer> buffer = New<CommandBuffer>();
};

std::string Describe(const DrawRecord& record) {
  auto name = [](const auto& texture) {
    return !texture ? "screen" : texture->Name().empty() ? "picture" : texture->Name();
  };
  std::string text = record.Camera->Name() + ": " + std::string(NameOf(record.Kind));
  if (record.Kind == DrawKind::Blit) text += " " + name(record.Source);
  text += " -> " + name(record.Targets.empty() ? Ref<RenderTexture>() : record.Targets.front());
  if (record.Material) text += FormatText(", pass {0}, strength {1}", record.Pass, record.Values.GetFloat("_Strength"));
  return text;
}

}  // namespace

TEST(GraphicsTour, TwoCamerasDrawWithThreeEffects) {
  Runtime runtime;

  // A red triangle. The renderer has its own copy of the material, so changes do not affect other objects.
  auto triangle = GameObject::Create("Triangle", [](GameObject& o) {
    auto mesh = New<Mesh>();
    mesh->SetVertices({{0, 0, 5}, {0, 1, 5}, {1, 0, 5}});
    mesh->SetTriangles({0, 1, 2});
    o.AddComponent<MeshFilter>()->SetMesh(mesh);
    o.AddComponent<MeshRenderer>()->SetMaterial(New<Material>(Shader::Find(PaintShader)));
  });
  auto renderer = triangle->GetComponent<MeshRenderer>();
  renderer->Material()->SetColor(Color::Red);
  EXPECT_EQ(renderer->Material()->GetFloat("_Gloss"), 0.5f);

  // The mirror camera draws into a texture first. Then the player's camera draws with two effects.
  auto picture = New<RenderTexture>(256, 128, 24);
  picture->SetName("mirror");
  GameObject::Create("View", [](GameObject& o) {
    o.Tag = "MainCamera";
    o.AddComponent<Camera>();
    o.AddComponent<Outline>();
    o.AddComponent<Tint>()->Strength = 1;
    o.AddComponent<Tint>()->Strength = 2;
  });
  GameObject::Create("Mirror", [&](GameObject& o) {
    auto camera = o.AddComponent<Camera>();
    camera->Depth = -1;
    camera->TargetTexture = picture;
    o.AddComponent<Tint>()->Strength = 3;
  });
  EXPECT_EQ(Camera::Main()->WorldToScreenPoint(renderer->Bounds().Min()), Vector3(960, 540, 5));

  runtime.Frame(0.02f);

  std::vector<std::string> drawn;
  for (const DrawRecord& record : DrawLog::Records()) drawn.push_back(Describe(record));
  EXPECT_EQ(drawn, (std::vector<std::string>{
                       "Mirror: Camera -> mirror",
                       "Mirror: Blit picture -> half, pass 0, strength 3",
                       "Mirror: Blit half -> mirror, pass 1, strength 3",
                       "View: Camera -> screen",
                       "View: Blit screen -> _Mask",
                       "View: Blit picture -> half, pass 0, strength 1",
                       "View: Blit half -> picture, pass 1, strength 1",
                       "View: Blit picture -> half, pass 0, strength 2",
                       "View: Blit half -> screen, pass 1, strength 2",
                   }));
  EXPECT_EQ(OpenTemporaries(), 0);
}
