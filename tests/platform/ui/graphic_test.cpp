/*
 * Checks how canvases are sized and how graphics are registered, ordered, built into meshes,
 * clipped and freed. A change to a graphic only marks it; the mesh, material and depth are brought
 * up to date when the canvases are updated or a frame runs. The tests therefore change something,
 * update and then read the result from the canvas renderer. Registration with a canvas works
 * differently and follows each change at once.
 */
#include "platform/ui/graphic.h"

#include <gtest/gtest.h>

#include "platform/core/game_object.h"
#include "platform/core/testing.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/sprite.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/testing.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

class GraphicTest : public testing::Test {
 protected:
  GraphicTest() { canvas = Make<Canvas>("canvas"); }

  template <class T>
  static Ref<T> Make(const std::string& name, const Ref<Component>& parent = {}) {
    auto object = GameObject::Create(name);
    // The parent is set before the component is added, so the component is already below its
    // canvas when it starts.
    if (parent) object->GetTransform()->SetParent(parent->GetTransform(), false);
    return object->AddComponent<T>();
  }
  static std::vector<Vector3> Points(const Ref<Graphic>& graphic) {
    auto mesh = graphic->GetCanvasRenderer()->GetMesh();
    // Without a mesh the list is empty, so update the canvases before reading single points.
    return mesh ? mesh->Vertices() : std::vector<Vector3>();
  }

  Runtime runtime;
  Ref<Canvas> canvas;
};

/// Moves every vertex. A test can add an action.
struct Shift : BaseMeshEffect {
  std::function<void()> Act;
  void ModifyMesh(VertexHelper& mesh) override {
    // Runs before the mesh is touched, so an action that throws leaves the vertices unshifted.
    if (Act) Act();
    for (int i = 0; i < mesh.CurrentVertCount(); ++i) {
      UIVertex vertex;
      mesh.PopulateUIVertex(vertex, i);
      vertex.Position.X += 1000;
      mesh.SetUIVertex(vertex, i);
    }
  }
};

// Counts how often the mesh is really built, as opposed to how often it is marked as changed.
struct Witness : Graphic {
  int Built = 0;
  void OnPopulateMesh(VertexHelper& mesh) override {
    Graphic::OnPopulateMesh(mesh);
    ++Built;
  }
};

}  // namespace

TEST_F(GraphicTest, CanvasesArePlacedByTheirRenderMode) {
  auto rect = canvas->GetRectTransform();
  EXPECT_EQ(rect->Rect().Size(), Vector2(1920, 1080));
  EXPECT_EQ(rect->GetWorldCorners()[0], Vector3(0, 0, 0)) << "world positions are pixels";

  canvas->ScaleFactor = 2;
  Resize(800, 600);
  runtime.Frame(0.01f);
  // 800 x 600 pixels at 2 pixels per unit give 400 x 300 units. The world corners are still in
  // pixels.
  EXPECT_EQ(rect->Rect().Size(), Vector2(400, 300));
  EXPECT_EQ(rect->GetWorldCorners()[2], Vector3(800, 600, 0));
  EXPECT_EQ(canvas->PixelRect(), Rect(0, 0, 800, 600));

  auto camera = Make<Camera>("camera");
  camera->GetTransform()->SetPose({5, 6, 7}, Quaternion::Euler({0, 90, 0}));
  canvas->RenderMode = RenderMode::ScreenSpaceCamera;
  canvas->WorldCamera = camera;
  canvas->PlaneDistance = 10;
  Canvas::ForceUpdateCanvases();
  // Corner 2 is the top right one. A canvas in front of a camera must fill its view, so this
  // corner lands on the screen corner at the plane distance, even though the camera is moved and
  // turned.
  Vector3 corner = camera->WorldToScreenPoint(rect->GetWorldCorners()[2]);
  EXPECT_NEAR(corner.X, 800, 0.1f);
  EXPECT_NEAR(corner.Y, 600, 0.1f);
  EXPECT_NEAR(corner.Z, 10, 1e-3f);

  canvas->RenderMode = RenderMode::WorldSpace;
  // In the world the canvas keeps the size and position it is given, instead of taking them from
  // the screen.
  rect->SetSizeDelta({30, 20});
  rect->SetPosition({1, 2, 3});
  Canvas::ForceUpdateCanvases();
  EXPECT_EQ(rect->Rect().Size(), Vector2(30, 20));
  EXPECT_EQ(rect->Position(), Vector3(1, 2, 3));
}

TEST_F(GraphicTest, AScalerKeepsTheCanvasHeightUnlessTextsGetTooSmall) {
  canvas->GetGameObject()->AddComponent<CanvasScaler>()->ReferenceResolution = {1920, 1080};
  // Each case lists the window in pixels and the expected canvas in units. At 1280 x 720, a height
  // of 1080 units would leave 720 / 1080 = 0.67 pixels per unit. The canvas shrinks to 1600 x 900
  // instead, which gives 0.8 in both directions.
  const std::tuple<int, int, Vector2> cases[] = {
      {1920, 1080, {1920, 1080}}, {3840, 2160, {1920, 1080}}, {2560, 1080, {2560, 1080}}, {1280, 720, {1600, 900}},
      {1024, 768, {1600, 1200}},  {1280, 1024, {1600, 1280}}, {1280, 600, {1920, 900}}};
  for (auto [width, height, units] : cases) {
    Resize(width, height);
    runtime.Frame(0.01f);
    Vector2 size = canvas->GetRectTransform()->Rect().Size();
    EXPECT_NEAR(size.X, units.X, 0.01f) << width;
    EXPECT_NEAR(size.Y, units.Y, 0.01f) << width;
    Vector3 corner = canvas->GetRectTransform()->GetWorldCorners()[2];
    EXPECT_NEAR(corner.X, static_cast<float>(width), 0.01f);
    EXPECT_NEAR(corner.Y, static_cast<float>(height), 0.01f);
  }
}

TEST_F(GraphicTest, BelongsToTheNearestCanvas) {
  auto panel = Make<RectTransform>("panel", canvas);
  auto a = Make<Image>("a", panel), b = Make<Image>("b", canvas);
  using List = std::vector<Ref<Graphic>>;
  EXPECT_EQ(GraphicRegistry::GraphicsFor(canvas), (List{a, b}));

  // A canvas added in between takes over the graphics below it, without an update. Destroying it
  // hands them back to the outer canvas.
  auto inner = panel->GetGameObject()->AddComponent<Canvas>();
  EXPECT_EQ(a->GetCanvas(), inner);
  EXPECT_EQ(GraphicRegistry::GraphicsFor(canvas), List{b});
  EXPECT_FALSE(inner->IsRootCanvas());
  b->GetTransform()->SetParent(panel);
  EXPECT_EQ(GraphicRegistry::GraphicsFor(inner), (List{a, b}));
  Object::DestroyImmediate(inner);
  EXPECT_EQ(GraphicRegistry::GraphicsFor(canvas), (List{a, b}));
  a->SetEnabled(false);
  EXPECT_EQ(GraphicRegistry::GraphicsFor(canvas), List{b});
}

TEST_F(GraphicTest, IsDrawnInTheOrderOfTheTree) {
  // b is created last but is a child of a, so it is drawn before c: parents come before their
  // children, and these before the next sibling.
  auto a = Make<Image>("a", canvas), c = Make<Image>("c", canvas), b = Make<Image>("b", a);
  EXPECT_EQ(a->Depth(), -1);
  UpdateCanvases();
  EXPECT_EQ((std::vector{a->Depth(), b->Depth(), c->Depth()}), (std::vector{0, 1, 2}));
  c->GetTransform()->SetAsFirstSibling();
  UpdateCanvases();
  EXPECT_EQ((std::vector{c->Depth(), a->Depth(), b->Depth()}), (std::vector{0, 1, 2}));
}

TEST_F(GraphicTest, BuildsItsMeshOncePerUpdateAfterAChange) {
  auto graphic = Make<Witness>("graphic", canvas);
  int told = 0;
  // Added after the graphic was created, so the initial marking is not counted.
  graphic->DirtyVertices.AddListener([&] { ++told; });
  UpdateCanvases();
  UpdateCanvases();
  EXPECT_EQ(graphic->Built, 1);
  graphic->SetColor(Color::Red);
  graphic->SetColor(Color::Red);
  graphic->GetRectTransform()->SetSizeDelta({10, 10});
  // The second red is no change, which leaves the color and the size. Both share one build in the
  // next update.
  EXPECT_EQ(told, 2) << "each real change is reported at once";
  UpdateCanvases();
  EXPECT_EQ(graphic->Built, 2);
  EXPECT_EQ(graphic->GetCanvasRenderer()->GetMesh()->Colors()[0], Color::Red);
}

TEST_F(GraphicTest, EffectsCanChangeTheMeshAndTheTree) {
  auto image = Make<Image>("image", canvas);
  auto shift = image->GetGameObject()->AddComponent<Shift>();
  UpdateCanvases();
  // The image is 100 x 100 around its center, so its first corner is at -50, and the effect adds
  // 1000.
  EXPECT_EQ(Points(image)[0], Vector3(950, -50));
  shift->SetEnabled(false);
  UpdateCanvases();
  EXPECT_EQ(Points(image)[0], Vector3(-50, -50));

  shift->Act = [&] { throw FormatError("broken effect"); };
  shift->SetEnabled(true);
  auto next = Make<Image>("next", canvas);
  UpdateCanvases();
  EXPECT_EQ(Points(next).size(), 4u) << "a broken effect does not stop other graphics";
  test::ExpectErrors(1);

  shift->Act = [&] { Object::DestroyImmediate(image->GetGameObject()); };
  // Setting Act changes nothing that the graphic knows of, so without this the mesh would not be
  // rebuilt and the effect would not run.
  image->SetVerticesDirty();
  UpdateCanvases();
  EXPECT_FALSE(image);
}

TEST_F(GraphicTest, ImagesShowTheAreaOfTheirSprite) {
  auto sprite = Sprite::Create(New<Texture2D>(64, 32), {0, 0, 64, 32}, {0.5f, 0.5f}, 100, {8, 4, 8, 4});
  auto image = Make<Image>("image", canvas);
  image->SetSprite(sprite);
  EXPECT_EQ(image->PreferredWidth(), 64);
  image->SetNativeSize();
  EXPECT_EQ(image->GetRectTransform()->Rect().Size(), Vector2(64, 32));

  image->SetType(ImageType::Filled);
  image->SetFillMethod(FillMethod::Horizontal);
  // Values are limited to 0 to 1, and NaN, which no comparison would catch, becomes 0.
  for (auto [given, kept] : {std::pair{0.25f, 0.25f}, {-1.0f, 0.0f}, {7.0f, 1.0f}, {NAN, 0.0f}}) {
    image->SetFillAmount(given);
    EXPECT_EQ(image->FillAmount(), kept);
  }
  image->SetFillAmount(0.25f);
  // Origin 1 fills from the right. The image spans -32 to 32, so its last quarter begins at x = 16
  // and at 0.75 of the texture.
  image->SetFillOrigin(1);
  UpdateCanvases();
  EXPECT_EQ(Points(image)[0], Vector3(16, -16));
  EXPECT_EQ(Points(image)[2], Vector3(32, 16));
  EXPECT_EQ(image->GetCanvasRenderer()->GetMesh()->Uv()[0], Vector2(0.75f, 0));

  image->SetFillMethod(FillMethod::Radial360);
  image->SetFillOrigin(2);  // clockwise from the top
  UpdateCanvases();
  // The center comes first, followed by the outline. A quarter turn from the top runs from (0, 16)
  // to the right edge at (32, 0).
  auto swept = Points(image);
  EXPECT_EQ(swept.front(), Vector3(0, 0));
  EXPECT_EQ(swept[1], Vector3(0, 16));
  EXPECT_EQ(swept.back(), Vector3(32, 0));

  image->SetType(ImageType::Sliced);
  image->GetRectTransform()->SetSizeDelta({100, 50});
  UpdateCanvases();
  // Nine patches with four vertices each. Point 2 is the inner corner of the first patch: -50 + 8
  // = -42 and -25 + 4 = -21.
  EXPECT_EQ(Points(image).size(), 36u);
  EXPECT_EQ(Points(image)[2], Vector3(-42, -21)) << "corners keep their size";

  image->SetType(ImageType::Tiled);
  UpdateCanvases();
  // Tiles of 64 x 32 need two columns and two rows to cover 100 x 50, and 4 tiles * 4 vertices =
  // 16.
  EXPECT_EQ(Points(image).size(), 16u);
}

TEST_F(GraphicTest, SharesOneMaterialUntilItGetsItsOwn) {
  auto a = Make<Image>("a", canvas), b = Make<Image>("b", canvas);
  EXPECT_EQ(a->Material(), b->Material());
  // A copy with equal content, so the checks below compare identity and not appearance.
  auto own = New<Material>(a->Material());
  int told = 0;
  a->DirtyMaterial.AddListener([&] { ++told; });
  a->SetMaterial(own);
  UpdateCanvases();
  EXPECT_EQ(told, 1);
  EXPECT_EQ(a->GetCanvasRenderer()->GetMaterial(), own);
  a->SetMaterial(nullptr);
  EXPECT_EQ(a->Material(), b->Material());
}

namespace {

struct HalfClip : UIBehaviour, IClipper {
  void OnEnable() override { ClipperRegistry::Register(this); }
  void OnDisable() override { ClipperRegistry::Unregister(this); }
  void ApplyClip() override {
    // The children are looked up in every call, so graphics added later are clipped from the next
    // update on.
    for (auto& graphic : GetComponentsInChildren<MaskableGraphic>()) graphic->SetClipRect({0, 0, 500, 500}, true);
  }
};

}  // namespace

TEST_F(GraphicTest, ClippersAreAppliedInEveryUpdate) {
  auto image = Make<Image>("image", canvas);
  image->GetGameObject()->AddComponent<HalfClip>();
  UpdateCanvases();
  // Created after the update, so it has no clip rectangle until the clipper runs again.
  auto below = Make<Image>("below", image);
  EXPECT_FALSE(below->GetCanvasRenderer()->HasRectClipping());
  UpdateCanvases();
  EXPECT_EQ(below->GetCanvasRenderer()->ClipRect(), Rect(0, 0, 500, 500));
}

TEST_F(GraphicTest, DestroyedPanelsAreFreedWithTheFrame) {
  auto panel = Make<VerticalLayoutGroup>("panel", canvas);
  Make<Text>("text", panel)->SetContent("text");
  Make<Image>("image", panel);
  Make<Button>("button", panel);
  runtime.Frame(0.01f);
  Object::Destroy(panel->GetGameObject());
  // Drops the test's own reference, so that it does not keep the panel in memory while live
  // objects are counted.
  panel = nullptr;
  runtime.Frame(0.01f);
  runtime.Frame(0.01f);
  EXPECT_EQ(LiveObjects<Graphic>(), 0u);
  EXPECT_EQ(LiveObjects<RectTransform>(), 1u) << "only the canvas is left";
}

TEST_F(GraphicTest, ToggledGraphicsMoveToTheEndOfTheOrder) {
  std::vector<Ref<Graphic>> expected;
  for (int i = 0; i < 7; ++i) expected.push_back(Make<Image>("lamp", canvas));
  for (int i = 0; i < 200; ++i) {
    // The index must stay below 7, because begin() + 7 is the end of the list.
    auto blinking = expected.begin() + Random::Range(0, 7);
    (*blinking)->SetEnabled(false);
    (*blinking)->SetEnabled(true);
    // Moves the toggled graphic to the end and keeps the order of the others: toggling number 2 of
    // 0 to 6 gives 0, 1, 3, 4, 5, 6, 2.
    std::rotate(blinking, blinking + 1, expected.end());
    ASSERT_EQ(GraphicRegistry::GraphicsFor(canvas), expected);
  }
}
