/*
 * Checks the immediate-mode GUI by feeding simulated input into frames and reading back what
 * happened. The runtime calls OnGUI of the components during a frame, for input events and then
 * for drawing. Results reach the tests through the shared list of heard events, the stored window
 * rectangle, the draw log and the static state of Gui.
 */
#include "platform/ui/gui.h"

#include <gtest/gtest.h>

#include "platform/core/behaviour.h"
#include "platform/core/game_object.h"
#include "platform/graphics/draw_log.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

std::vector<std::pair<int, KeyCode>> heard;

struct Listener : Behaviour, GuiListener {
  void OnGUI() override {
    heard.emplace_back(static_cast<int>(GuiEvent::Current()->Type), GuiEvent::Current()->KeyCode);
  }
};

struct Meter : Behaviour, GuiListener {
  Rect Place{100, 100, 200, 50};
  void OnGUI() override {
    Gui::Color = Color::Red;
    // The window call returns the rectangle after a drag, so it must be stored in Place, or the
    // next call would pass the old position again.
    Place = Gui::Window(
        3, Place,
        [](int) {
          Gui::Label({10, 5, 50, 20}, "60");
          Gui::DragWindow({0, 0, 1920, 1080});
        },
        "");
  }
};

class GuiTest : public testing::Test {
 protected:
  GuiTest() { heard.clear(); }
  Runtime runtime;
};

}  // namespace

TEST_F(GuiTest, EachEventIsHandledOnceAndThenDrawn) {
  auto listener = GameObject::Create("listener")->AddComponent<Listener>();
  runtime.Frame(0.01f);
  EXPECT_EQ(heard.size(), 1u) << "without input, the only event is the repaint";
  heard.clear();
  Type("a");
  PressMouse(1);
  ReleaseMouse(1);
  runtime.Frame(0.01f);
  std::vector<int> types;
  for (auto& [type, key] : heard) types.push_back(type);
  EXPECT_EQ(std::count(types.begin(), types.end(), 4), 1) << "the typed character causes no second event";
  EXPECT_EQ(heard.front().second, KeyCode::A);
  EXPECT_EQ(types.back(), 7);
  EXPECT_EQ(std::count(types.begin(), types.end(), 16), 1);
  EXPECT_EQ(GuiEvent::Current(), nullptr);

  listener->SetEnabled(false);
  heard.clear();
  runtime.Frame(0.01f);
  EXPECT_TRUE(heard.empty());
}

TEST_F(GuiTest, WindowsCanBeDragged) {
  auto meter = GameObject::Create("meter")->AddComponent<Meter>();
  runtime.Frame(0.01f);
  ASSERT_EQ(DrawLog::Count(DrawKind::Gui), 2);
  EXPECT_EQ(DrawLog::Records().front().Area, meter->Place) << "the dark background behind the label";
  const DrawRecord& label = DrawLog::Records().back();
  EXPECT_EQ(label.Label, "60");
  EXPECT_EQ(label.Area, Rect(110, 105, 50, 20));
  EXPECT_EQ(label.Color, Color::Red);

  // The pointer's Y counts up from the bottom of the 1080 high screen, while GUI coordinates count
  // down from the top. The pointer moves from (150, 120) to (250, 140) in GUI coordinates, so the
  // window moves by (100, 20), from (100, 100) to (200, 120).
  MovePointer(150, 1080 - 120);
  PressMouse(0);
  runtime.Frame(0.01f);
  EXPECT_NE(Gui::HotControl, 0);
  MovePointer(250, 1080 - 140);
  runtime.Frame(0.01f);
  EXPECT_EQ(meter->Place, Rect(200, 120, 200, 50));
  ReleaseMouse(0);
  runtime.Frame(0.01f);
  EXPECT_EQ(Gui::HotControl, 0);
}
