/*
 * Draws user interface canvases into a picture in memory and checks its pixels. The fixture sets
 * up a 200 x 100 screen with one canvas, and Add and Write put graphics on it. Draw updates the
 * canvases and rasterises their draw list; At, Around and Ink then read that picture, so a test
 * must draw again after a change. Pixel (0, 0) is at the bottom left.
 */
#include "platform/picture/canvas_picture.h"

#include "platform/core/game_object.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/camera_view.h"
#include "platform/machine/testing.h"
#include "platform/picture/draw_list.h"
#include "platform/picture/rasteriser.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/testing.h"

namespace platform {
namespace {

const Color32 Nothing{0, 0, 0, 0}, Red(255, 0, 0), Green(0, 255, 0), Blue(0, 0, 255);

class CanvasPicture : public testing::Test {
 protected:
  CanvasPicture() {
    Resize(200, 100);
    runtime.Frame(0.01f);
    canvas = GameObject::Create("canvas")->AddComponent<Canvas>();
  }

  /// Adds a graphic to the parent, by default in its centre.
  template <class T>
  Ref<T> Add(const Vector2& size, const Color& color, const Ref<Component>& parent = {}, const Vector2& place = {}) {
    auto object = GameObject::Create("part");
    object->GetTransform()->SetParent((parent ? parent : Ref<Component>(canvas))->GetTransform(), false);
    auto graphic = object->AddComponent<T>();
    graphic->SetColor(color);
    graphic->GetRectTransform()->SetSizeDelta(size);
    graphic->GetRectTransform()->SetAnchoredPosition(place);
    return graphic;
  }
  Ref<Text> Write(const std::string& content, float size = 20) {
    auto text = Add<Text>({200, 40}, Color::White);
    text->SetFontSize(size);
    text->SetAlignment(TextAnchor::MiddleCenter);
    text->SetContent(content);
    return text;
  }
  // The factor enlarges only the picture. The screen keeps its size, and so does the layout.
  void Draw(int factor = 1) {
    UpdateCanvases();
    DrawList list;
    AddOverlays(list);
    picture = Rasterise(list, factor * Screen::Width(), factor * Screen::Height());
  }
  Color32 At(int x, int y) const { return picture.Pixels.at(static_cast<std::size_t>(y * picture.Width + x)); }

  /// Returns the smallest rectangle around all pixels that pass the test.
  template <class Test>
  Rect Around(const Test& passes) const {
    // If high stays at -1, no pixel has passed and the result is empty. High takes the far edge of
    // a pixel, so a lone pixel (3, 4) gives a rectangle at (3, 4) of size 1 x 1.
    Vector2 low{1e9f, 1e9f}, high{-1, -1};
    for (int y = 0; y < picture.Height; ++y) {
      for (int x = 0; x < picture.Width; ++x) {
        if (!passes(At(x, y))) continue;
        Vector2 pixel{static_cast<float>(x), static_cast<float>(y)};
        low = Vector2::Min(low, pixel);
        high = Vector2::Max(high, pixel + Vector2::One);
      }
    }
    return high.X < 0 ? Rect() : Rect::MinMaxRect(low.X, low.Y, high.X, high.Y);
  }
  Rect Ink() const {
    return Around([](const Color32& pixel) { return pixel.A > 100; });
  }

  // Members are destroyed in reverse order, so the canvas reference is released before the runtime
  // ends.
  Runtime runtime;
  Ref<Canvas> canvas;
  Picture picture;
};

// The bar spans x 50 to 150 and y 40 to 60 around the screen centre (100, 50), so its filled half
// ends at x = 100.
TEST_F(CanvasPicture, AHalfFilledBarIsDrawnHalf) {
  auto bar = Add<Image>({100, 20}, Color::Red);
  bar->SetType(ImageType::Filled);
  bar->SetFillMethod(FillMethod::Horizontal);
  bar->SetFillAmount(0.5f);
  Draw();
  EXPECT_EQ(Ink(), Rect(50, 40, 50, 20));
  EXPECT_EQ(At(60, 50), Red);
  Draw(2);
  EXPECT_EQ(Ink(), Rect(100, 80, 100, 40)) << "a picture of twice the size";
}

// Both images share their centre, so (85, 50) shows only the larger one. A nested canvas with its
// own sorting order lifts that image over its later sibling, and disabling the nested canvas hides
// it.
TEST_F(CanvasPicture, LaterAndHigherGraphicsCoverOthers) {
  auto lower = Add<Image>({40, 40}, Color::Red), upper = Add<Image>({20, 20}, Color::Green);
  Draw();
  EXPECT_EQ(At(100, 50), Green);
  EXPECT_EQ(At(85, 50), Red);
  auto raised = lower->GetGameObject()->AddComponent<Canvas>();
  raised->OverrideSorting = true;
  raised->SortingOrder = 1;
  Draw();
  EXPECT_EQ(At(100, 50), Red);
  raised->SetEnabled(false);
  Draw();
  EXPECT_EQ(Ink(), Rect(90, 40, 20, 20));
}

TEST_F(CanvasPicture, GroupsMasksAndClipsAreApplied) {
  auto mask = Add<Image>({40, 40}, Color::White);
  auto image = Add<Image>({100, 100}, Color::Blue, mask);
  auto cut = mask->GetGameObject()->AddComponent<Mask>();
  Draw();
  EXPECT_EQ(Around([](const Color32& pixel) { return pixel == Blue; }), Rect(80, 30, 40, 40));
  // The hidden mask still cuts. It covers x 80 to 120 and y 30 to 70, and the clip, whose origin
  // is the canvas centre, covers x 100 to 200 and y 50 to 100. Both together leave 20 x 20 pixels.
  cut->ShowMaskGraphic = false;
  image->SetClipRect({0, 0, 100, 50}, true);  // in canvas coordinates: the upper right quarter
  Draw();
  EXPECT_EQ(Ink(), Rect(100, 50, 20, 20));

  auto group = mask->GetGameObject()->AddComponent<CanvasGroup>();
  group->Alpha = 0.5f;
  Draw();
  EXPECT_NEAR(At(110, 60).B, 128, 1);
  group->Alpha = 0;
  Draw();
  EXPECT_EQ(At(110, 60), Nothing);
  // Its own group frees the image from the alpha 0 of its parent. The mask must still let it
  // through, although the mask's graphic is fully transparent now.
  image->GetGameObject()->AddComponent<CanvasGroup>()->IgnoreParentGroups = true;
  Draw();
  EXPECT_EQ(At(110, 60), Blue);
}

TEST_F(CanvasPicture, LettersAreDrawnInsideTheirRectangle) {
  auto text = Write("HxxH");
  Draw();
  Rect ink = Ink();
  EXPECT_NEAR(ink.Width, text->PreferredWidth(), 5);
  EXPECT_NEAR(ink.Center().X, 100, 2);
  EXPECT_NEAR(ink.Height, 0.73f * 20, 1.5f) << "the height of capital letters";
  EXPECT_NEAR(ink.Center().Y, 50, 2.5f);
  canvas->ScaleFactor = 2;
  Draw();
  EXPECT_NEAR(Ink().Height, 2 * 0.73f * 20, 1.5f);
}

TEST_F(CanvasPicture, MarkupColoursEnlargesAndEmboldens) {
  auto redOnes = [](const Color32& pixel) { return pixel.A > 100 && pixel.R > 200 && pixel.G < 50; };
  Write("H<color=#FF0000>H</color>H");
  Draw();
  Rect red = Around(redOnes), all = Ink();
  EXPECT_GT(red.X, all.X + 10);
  EXPECT_LT(red.XMax(), all.XMax() - 10);

  auto inked = [this] {
    return std::count_if(picture.Pixels.begin(), picture.Pixels.end(), [](auto& pixel) { return pixel.A > 100; });
  };
  auto text = Write("");
  // Hides the first text, which would otherwise be counted as ink.
  canvas->GetTransform()->GetChild(0)->GetGameObject()->SetActive(false);
  text->SetContent("HHHH");
  Draw();
  auto thin = inked();
  text->SetContent("<b>HHHH</b>");
  Draw();
  EXPECT_GT(static_cast<double>(inked()), 1.3 * static_cast<double>(thin));
  text->SetContent("<size=40>H</size>H");
  Draw();
  EXPECT_NEAR(Ink().Height, 0.73f * 40, 1.5f);
}

TEST_F(CanvasPicture, ShowsTheCaretAndTheSelection) {
  GameObject::Create("events")->AddComponent<EventSystem>();
  auto field = Add<Image>({100, 30}, Color::Clear)->GetGameObject()->AddComponent<InputField>();
  field->TextComponent = Write("");
  field->CaretBlinkRate = 0;
  // The image is clear and the text is empty, so the caret will be the only ink.
  Draw();
  EXPECT_EQ(Ink(), Rect());
  field->ActivateInputField();
  Draw();
  EXPECT_EQ(Ink().Width, 1);
  EXPECT_NEAR(Ink().X, 100, 1);
  field->SetText("HH");
  field->SetSelectionAnchorPosition(0);
  field->SetSelectionFocusPosition(1);
  Draw();
  // The text is centred and has two equal letters, so the selection of the first one ends in the
  // middle. White letters do not pass, because their blue equals their red.
  EXPECT_NEAR(Around([](const Color32& pixel) { return pixel.B > pixel.R + 30; }).XMax(), 100, 2);
}

TEST_F(CanvasPicture, CamerasDrawTheirOwnCanvasesAndWorldCanvases) {
  auto camera = GameObject::Create("camera")->AddComponent<Camera>();
  auto draw = [&] {
    UpdateCanvases();
    DrawList list;
    AddCanvases(list, camera->View());
    picture = Rasterise(list, 200, 100);
  };
  Add<Image>({20, 20}, Color::Green);
  draw();
  EXPECT_EQ(Ink(), Rect()) << "an overlay belongs to no camera";
  canvas->RenderMode = RenderMode::ScreenSpaceCamera;
  canvas->WorldCamera = camera;
  draw();
  EXPECT_EQ(Ink(), Rect(90, 40, 20, 20));

  canvas->RenderMode = RenderMode::WorldSpace;
  canvas->GetTransform()->SetPosition({0, 0, 20});
  // One canvas unit is now one world unit. An image 20 units high at distance 20 fills about 87 of
  // the 100 rows if the field of view is 60 degrees.
  canvas->GetTransform()->SetLocalScale(Vector3::One);
  draw();
  EXPECT_GT(Ink().Height, 80);
  canvas->GetTransform()->SetPosition({0, 0, -20});
  draw();
  EXPECT_EQ(Ink(), Rect()) << "the canvas is behind the camera";
}

TEST_F(CanvasPicture, ShowsTheImmediateInterface) {
  struct Meter : Behaviour, GuiListener {
    void OnGUI() override { Gui::Label({10, 10, 100, 30}, "H", {.TextColor = Color::Red, .FontSize = 20}); }
  };
  GameObject::Create("meter")->AddComponent<Meter>();
  // OnGUI is called during a frame, so the label must be recorded before Draw.
  runtime.Frame(0.01f);
  Draw();
  Rect ink = Ink();
  EXPECT_NEAR(ink.X, 12, 1.5f);
  // The interface counts y from the top and the picture from the bottom.
  EXPECT_NEAR(ink.YMax(), 100 - 10 - 0.2f * 20, 2);
  EXPECT_GT(At(static_cast<int>(ink.X) + 1, static_cast<int>(ink.Center().Y)).R, 200);
}

}  // namespace
}  // namespace platform
