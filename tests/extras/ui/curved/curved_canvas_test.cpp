#include "extras/ui/curved/curved_canvas.h"

#include "extras/ui/curved/curved_canvas_raycaster.h"
#include "extras/ui/curved/curved_event_system.h"
#include "extras/ui/curved/curved_graphic_warp.h"
#include "extras/ui/curved/curved_input_caret.h"
#include "extras/ui/curved/curved_text_mesh_warp.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/mesh.h"
#include "platform/machine/testing.h"
#include "platform/physics/collider.h"
#include "platform/ui/testing.h"
#include "support/menu_world.h"

using namespace game;

namespace {

struct CurvedMenu : testing::Test {
  CurvedMenu() {
    GameObject::Create("Camera", [&](GameObject& object) {
      object.Tag = "MainCamera";
      camera = object.AddComponent<Camera>();
      object.GetTransform()->SetPosition({0, 0, -636.62f});
    });
    screen = GameObject::Create("Screen", [](GameObject& object) {
      object.AddComponent<Canvas>()->RenderMode = RenderMode::WorldSpace;
      object.AddComponent<CurvedCanvas>();
      object.AddComponent<CurvedCanvasRaycaster>();
      object.GetComponent<RectTransform>()->SetSizeDelta({1000, 600});
    });
    curved = screen->GetComponent<CurvedCanvas>();
    raycaster = screen->GetComponent<CurvedCanvasRaycaster>();
  }
  Ref<GameObject> Add(const char* name, Vector2 place, Vector2 size, const GameObject::Build& build) {
    auto object = screen->Child(name, [&](GameObject& made) {
      made.AddComponent<RectTransform>();
      build(made);
    });
    object->GetComponent<RectTransform>()->SetSizeDelta(size);
    object->GetComponent<RectTransform>()->SetAnchoredPosition(place);
    return object;
  }
  void ExpectNear(const Vector3& a, const Vector3& b, float tolerance = 0.05f) {
    EXPECT_LT((a - b).Magnitude(), tolerance) << platform::ToText(a) << " is not " << platform::ToText(b);
  }

  test::MenuWorld world;
  Ref<Camera> camera;
  Ref<GameObject> screen;
  Ref<CurvedCanvas> curved;
  Ref<CurvedCanvasRaycaster> raycaster;
};

}  // namespace

TEST_F(CurvedMenu, TheShapeCanChangeWhileTheMenuIsHidden) {
  const auto hidden = GameObject::Create("Hidden", [](GameObject& object) {
    object.SetActive(false);
    object.AddComponent<Canvas>()->RenderMode = RenderMode::WorldSpace;
    object.AddComponent<CurvedCanvas>();
    object.AddComponent<CurvedCanvasRaycaster>();
  });
  hidden->GetComponent<CurvedCanvas>()->SetBuildColliders(false);
  hidden->GetComponent<CurvedCanvas>()->SetBuildColliders(true);
  hidden->SetActive(true);
  world.Frame();
  EXPECT_TRUE(hidden->GetComponentInChildren<Collider>());
}

TEST_F(CurvedMenu, TheWidthBecomesAnArcOrAChord) {
  world.Frame();
  EXPECT_NEAR(curved->Radius(), 636.62f, 0.01f);
  ExpectNear(curved->CanvasToCurvedLocal({0, 70, 0}), {0, 70, 0});
  ExpectNear(curved->CanvasToCurvedLocal({500, 0, 0}), {450.16f, 0, -186.46f});
  ExpectNear(curved->CurvedNormal({500, 0, 0}), {0.7071f, 0, 0.7071f}, 0.001f);
  curved->SetKeepProportions(false);
  EXPECT_NEAR(curved->Radius(), 707.11f, 0.01f);
  curved->SetAngle(270);
  EXPECT_NEAR(curved->Radius(), 500, 0.01f);
  curved->SetAngle(0);
  EXPECT_EQ(curved->Angle(), 1);
  curved->SetShape(static_cast<CurveShape>(7));
  EXPECT_EQ(curved->CanvasToCurvedLocal({1, 1, 1}), Vector3());
}

TEST_F(CurvedMenu, PointsOnEveryShapeConvertBackToTheCanvas) {
  world.Frame();
  struct Case {
    const char* Name;
    CurveShape Shape;
    int Angle;
    bool KeepProportions, RingFlipped;
  };
  for (auto& [name, shape, angle, keep, flipped] :
       {Case{"cylinder", CurveShape::Cylinder, 90, true, false}, Case{"away", CurveShape::Cylinder, -60, true, false},
        Case{"vertical", CurveShape::VerticalCylinder, 90, true, false},
        Case{"ring", CurveShape::Ring, 180, true, false}, Case{"flipped ring", CurveShape::Ring, 180, true, true},
        Case{"sphere", CurveShape::Sphere, 90, true, false},
        Case{"free sphere", CurveShape::Sphere, 90, false, false}}) {
    SCOPED_TRACE(name);
    curved->SetShape(shape);
    curved->SetKeepProportions(keep);
    curved->SetRingFlipped(flipped);
    curved->SetAngle(angle);
    world.Frame();
    for (Vector3 flat : {Vector3(120, 80, 0), Vector3(-300, -150, 0)}) {
      Vector3 target = curved->CanvasToCurvedWorld(flat);
      Vector3 way = curved->CurvedNormal(flat);
      Vector2 found;
      ASSERT_TRUE(curved->RaycastToCanvasSpace({target - way * 20, way}, found) ||
                  curved->RaycastToCanvasSpace({target + way * 20, -way}, found));
      ExpectNear({found.X, found.Y, 0}, flat, 4);  // not exact, because the colliders consist of flat pieces
    }
  }
  curved->SetVerticalAngle(0);
  world.Frame();
  EXPECT_TRUE(screen->GetComponents<Collider>().empty());
}

TEST_F(CurvedMenu, ARayFindsTheButtonUnlessSomethingHidesIt) {
  int clicks = 0;
  auto button = Add("Button", {250, 0}, {100, 60}, [](GameObject& object) {
    object.AddComponent<Image>();
    object.AddComponent<Button>();
  });
  button->GetComponent<Button>()->OnClick.AddListener([&] { ++clicks; });
  curved->AddWarpComponentsToChildren();
  world.Run(0.1f);
  EXPECT_EQ(raycaster->ColliderContainer()->GetTransform()->ChildCount(), 7);

  const Vector3 eye{0, 0, -636.62f}, target{243.62f, 0, -48.46f};
  const Ray ray{eye, (target - eye).Normalized()};
  Vector2 place;
  ASSERT_TRUE(curved->RaycastToCanvasSpace(ray, place));
  EXPECT_NEAR(place.X, 250, 0.5f);
  EXPECT_EQ(curved->ObjectsHitByRay(ray), std::vector{button});

  WorldUiInputModule::Instance();
  curved->SetControlMethod(WorldUiInputModule::ControlMethods::CustomRay);
  WorldUiInputModule::Instance()->CustomRay = ray;
  auto press = [&] {
    for (bool isHeld : {true, false}) {
      WorldUiInputModule::Instance()->PointerHeld = isHeld;
      world.Frame();
    }
  };
  press();
  EXPECT_EQ(clicks, 1);

  auto wall = GameObject::Create("Wall", [&](GameObject& object) {
    object.Layer = screen->Layer;
    object.AddComponent<BoxCollider>()->Size = Vector3(50, 50, 50);
    object.GetTransform()->SetPosition((eye + target) / 2);
  });
  EXPECT_TRUE(curved->ObjectsHitByRay(ray).empty());
  press();
  EXPECT_EQ(clicks, 1);
  wall->SetActive(false);
  curved->RaycastEnabled = false;
  press();
  EXPECT_EQ(clicks, 1);
}

TEST_F(CurvedMenu, LookingLongEnoughClicksOnce) {
  int clicks = 0;
  auto button = Add("Button", {0, 0}, {200, 100}, [](GameObject& object) {
    object.AddComponent<Image>();
    object.AddComponent<Button>();
  });
  button->GetComponent<Button>()->OnClick.AddListener([&] { ++clicks; });
  camera->GetTransform()->SetPosition({0, 0, -300});
  auto module = WorldUiInputModule::Instance();
  module->ControlMethod = WorldUiInputModule::ControlMethods::CameraGaze;
  module->GazeClickEnabled = true;
  module->GazeProgressImage = world.Add("Progress")->AddComponent<Image>();
  world.Run(2);
  EXPECT_NEAR(module->GazeProgressImage->FillAmount(), 0.5f, 0.05f);
  EXPECT_EQ(clicks, 0);
  world.Run(3);
  EXPECT_EQ(clicks, 1);

  const auto lookFor = [&](float seconds, float turn) {
    camera->GetTransform()->SetLocalEulerAngles({0, turn, 0});
    world.Run(seconds);
  };
  lookFor(1, 180);
  lookFor(2, 0);
  lookFor(3, 180);
  lookFor(2, 0);
  EXPECT_EQ(clicks, 1) << "the time before he looked away does not count";
}

TEST_F(CurvedMenu, GraphicsAreSubdividedAndBent) {
  screen->GetComponent<RectTransform>()->SetSizeDelta({1200, 600});
  auto picture = Add("Picture", {0, 0}, {600, 300}, [](GameObject& object) { object.AddComponent<Image>(); });
  auto text =
      Add("Text", {0, 0}, {600, 300}, [](GameObject& object) { object.AddComponent<Text>()->SetContent("ab"); });
  curved->AddWarpComponentsToChildren();
  world.Run(0.2f);
  auto mesh = [](const Ref<GameObject>& object) { return object->GetComponent<CanvasRenderer>()->GetMesh(); };
  auto corner = [&] {
    auto vertices = mesh(picture)->Vertices();
    return *std::min_element(vertices.begin(), vertices.end(), [](auto& a, auto& b) { return a.X < b.X; });
  };
  EXPECT_EQ(mesh(picture)->Triangles().size(), 3u * 6);
  EXPECT_EQ(mesh(text)->Triangles().size(), 2u * 6);
  Vector3 edge = curved->CanvasToCurvedLocal({-300, 0, 0});
  EXPECT_NEAR(corner().X, edge.X, 0.1f);
  EXPECT_NEAR(corner().Z, edge.Z, 0.1f);

  picture->GetComponent<RectTransform>()->SetAnchoredPosition({-200, 0});
  world.Run(0.1f);
  EXPECT_NEAR(corner().X + -200, curved->CanvasToCurvedLocal({-500, 0, 0}).X, 0.1f);
  picture->GetTransform()->SetLocalEulerAngles({0, 0, 90});
  world.Run(0.1f);
  EXPECT_GT(mesh(picture)->Triangles().size(), 3u * 6) << "now its height runs along the bend";
  curved->SetEnabled(false);
  world.Run(0.1f);
  EXPECT_EQ(mesh(picture)->Triangles().size(), 6u) << "flat again";
}

TEST_F(CurvedMenu, MeshTextsAreBentToo) {
  auto text =
      Add("Text", {300, 0}, {200, 50}, [](GameObject& object) { object.AddComponent<MeshText>()->SetContent("abc"); });
  curved->AddWarpComponentsToChildren();
  world.Run(0.1f);
  auto depth = [&] { return text->GetComponent<CanvasRenderer>()->GetMesh()->Vertices().at(0).Z; };
  float first = depth();
  EXPECT_LT(first, -10);
  text->GetComponent<MeshText>()->SetContent("abcdef");
  world.Run(0.1f);
  EXPECT_EQ(text->GetComponent<CanvasRenderer>()->GetMesh()->Triangles().size(), 6u * 6);
  text->GetComponent<RectTransform>()->SetAnchoredPosition({400, 0});
  world.Run(0.1f);
  EXPECT_LT(depth(), first - 10);
}

TEST_F(CurvedMenu, TheCaretIsBehindTheTypedText) {
  auto field = Add("Field", {0, 0}, {300, 40}, [](GameObject& object) {
                 object.AddComponent<Image>();
                 auto input = object.AddComponent<InputField>();
                 input->TextComponent = object.Child("Text")->AddComponent<Text>();
                 object.AddComponent<CurvedInputCaret>();
               })->GetComponent<InputField>();
  auto caret = field->GetComponent<CurvedInputCaret>();
  field->SetText("abc");
  field->ActivateInputField();
  field->SetCaretPosition(3);
  world.Frame();
  auto last = field->TextComponent->Characters().at(2);
  EXPECT_NEAR(caret->Caret()->AnchoredPosition().X, last.CursorPosition.X + last.Width + 2, 0.01f);
  EXPECT_EQ(field->CaretColor.A, 0);
  EXPECT_FALSE(caret->Caret()->GetGameObject()->ActiveSelf());
  world.Run(0.9f);
  EXPECT_TRUE(caret->Caret()->GetGameObject()->ActiveSelf());

  field->SetSelectionAnchorPosition(3);
  field->SetSelectionFocusPosition(1);
  world.Frame();
  Vector2 size = caret->Caret()->SizeDelta(), place = caret->Caret()->AnchoredPosition();
  field->SetSelectionAnchorPosition(1);
  field->SetSelectionFocusPosition(3);
  world.Frame();
  EXPECT_EQ(caret->Caret()->SizeDelta(), size);
  EXPECT_EQ(caret->Caret()->AnchoredPosition(), place);
  EXPECT_GT(size.X, 5);
}

TEST_F(CurvedMenu, ClicksWorkWithoutTheWindowFocus) {
  Object::FindObjectOfType<EventSystem>()->GetGameObject()->SetActive(false);
  auto system = GameObject::Create("Events")->AddComponent<CurvedEventSystem>();
  EXPECT_EQ(*CurvedEventSystem::Instance, system);
  int clicks = 0;
  auto button = world.Add("Button", [](GameObject& object) {
    object.AddComponent<Image>();
    object.AddComponent<Button>();
  });
  button->GetComponent<Button>()->OnClick.AddListener([&] { ++clicks; });
  Focus(false);
  world.Run(0.1f);
  Click(button);
  world.Run(0.1f);
  EXPECT_EQ(clicks, 1);
}
