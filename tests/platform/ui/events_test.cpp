/*
 * Simulates mouse, wheel, touch and focus input and checks which handlers the event system calls,
 * and in which order. Small components append a line to one shared list for each event they get.
 * Input helpers only prepare input; the events follow when a frame runs, after which the fixture
 * returns and empties the list. Frames run directly on the runtime leave their lines in the list,
 * so tests drop these before the step they check. Objects at {0, 0} lie in the middle of the
 * screen, at pixel (960, 540).
 */
#include <gtest/gtest.h>

#include "platform/core/game_object.h"
#include "platform/graphics/camera.h"
#include "platform/machine/cursor.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/testing.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

using Calls = std::vector<std::string>;
Calls calls;
// Leaves an empty list behind, so no line is reported twice.
Calls TakeCalls() { return std::exchange(calls, {}); }

/// Records its pointer events. A test can add an action to a click.
struct Pressed : UIBehaviour, IPointerDownHandler, IPointerUpHandler, IPointerClickHandler {
  std::function<void()> OnClicked;
  void OnPointerDown(PointerEventData*) override { calls.push_back(Name() + " down"); }
  void OnPointerUp(PointerEventData*) override { calls.push_back(Name() + " up"); }
  void OnPointerClick(PointerEventData* data) override {
    // The line is recorded before the action runs, because the action may throw or destroy this
    // very object. For the same reason nothing here touches the object afterwards.
    calls.push_back(Name() + " click " + std::to_string(data->ClickCount));
    if (OnClicked) OnClicked();
  }
};
struct Hovered : UIBehaviour, IPointerEnterHandler, IPointerExitHandler {
  void OnPointerEnter(PointerEventData*) override { calls.push_back(Name() + " enter"); }
  void OnPointerExit(PointerEventData*) override { calls.push_back(Name() + " exit"); }
};
// Only records the drag. The object does not follow the pointer, so a test finds it in its old
// place afterwards.
struct Dragged : UIBehaviour, IBeginDragHandler, IDragHandler, IEndDragHandler {
  void OnBeginDrag(PointerEventData*) override { calls.push_back(Name() + " begin"); }
  void OnDrag(PointerEventData*) override { calls.push_back(Name() + " drag"); }
  void OnEndDrag(PointerEventData*) override { calls.push_back(Name() + " end"); }
};
struct Target : UIBehaviour, IDropHandler, IScrollHandler {
  // Names the dragged object first, as in "item on slot".
  void OnDrop(PointerEventData* data) override { calls.push_back(data->PointerDrag->Name() + " on " + Name()); }
  void OnScroll(PointerEventData* data) override { calls.push_back(Name() + " " + data->ScrollDelta.ToText("F0")); }
};

class EventsTest : public testing::Test {
 protected:
  EventsTest() {
    events = GameObject::Create("events")->AddComponent<EventSystem>();
    canvas = GameObject::Create("canvas")->AddComponent<Canvas>();
    canvas->GetGameObject()->AddComponent<GraphicRaycaster>();
    // Drops lines that the previous test left behind while its objects were taken down.
    TakeCalls();
  }

  Ref<GameObject> Add(const std::string& name, const Vector2& position, const Vector2& size = {100, 100},
                      const Ref<GameObject>& parent = {}) {
    auto object = GameObject::Create(name);
    // Passing false keeps the local placement instead of the world position, so position counts
    // from the parent.
    object->GetTransform()->SetParent(parent ? parent->GetTransform() : canvas->GetTransform(), false);
    auto rect = object->AddComponent<Image>()->GetRectTransform();
    rect->SetAnchoredPosition(position);
    rect->SetSizeDelta(size);
    return object;
  }
  Calls Frame(float seconds = 0.01f) {
    runtime.Frame(seconds);
    return TakeCalls();
  }

  // Declared first, because the objects made in the constructor need a running runtime. It is also
  // destroyed last, after the references below.
  Runtime runtime;
  Ref<EventSystem> events;
  Ref<Canvas> canvas;
};

}  // namespace

TEST_F(EventsTest, QuickClicksAreCounted) {
  auto button = Add("button", {0, 0});
  button->AddComponent<Pressed>();
  runtime.Frame(0.01f);
  Click(button);
  EXPECT_EQ(Frame(), (Calls{"button down", "button up", "button click 1"}));
  Click(button);
  // The frame length is the time between clicks: 0.1 s continues the count, while 0.4 s below
  // starts it again.
  EXPECT_EQ(Frame(0.1f).back(), "button click 2");
  Click(button);
  EXPECT_EQ(Frame(0.4f).back(), "button click 1") << "too late for a third click";
  // Both clicks arrive in one frame. The 0.5 s gap resets the count, so they are numbered 1 and 2.
  Click(button, 0, 2);
  EXPECT_EQ(Frame(0.5f).back(), "button click 2");
}

TEST_F(EventsTest, AClickIsSentWhenTheButtonIsReleased) {
  auto button = Add("button", {0, 0});
  // Starts as true, so the check below also fails if the click never arrives.
  bool wasHeld = true;
  button->AddComponent<Pressed>()->OnClicked = [&] { wasHeld = Input::GetMouseButton(0); };
  runtime.Frame(0.01f);
  MoveTo(button);
  PressMouse(0);
  EXPECT_EQ(Frame(), Calls{"button down"});
  EXPECT_EQ(Frame(), Calls());
  ReleaseMouse(0);
  EXPECT_EQ(Frame(), (Calls{"button up", "button click 1"}));
  EXPECT_FALSE(wasHeld);

  MoveTo(button);
  PressMouse(0);
  runtime.Frame(0.01f);
  // The button covers pixels 910 to 1010 across, so (5, 5) is far outside. The press still belongs
  // to the button, which gets the release but no click.
  MovePointer(5, 5);
  ReleaseMouse(0);
  TakeCalls();
  EXPECT_EQ(Frame(), Calls{"button up"}) << "the button was released elsewhere";
}

TEST_F(EventsTest, CoveredOrDisabledControlsAreNotHit) {
  auto button = Add("button", {0, 0});
  button->AddComponent<Pressed>();
  // Added later, so it is drawn above the button and covers the middle, where Click aims. It has
  // no handler, so a click that it catches leaves no line.
  auto cover = Add("cover", {0, 0}, {20, 20});
  auto group = button->AddComponent<CanvasGroup>();
  auto isHit = [&] {
    // Applies the change made just before, such as a new parent or scale, before the pointer is
    // tested.
    UpdateCanvases();
    Click(button);
    return !Frame().empty();
  };
  EXPECT_FALSE(isHit());
  cover->GetComponent<Image>()->RaycastTarget = false;
  EXPECT_TRUE(isHit());
  group->BlocksRaycasts = false;
  EXPECT_FALSE(isHit());
  group->BlocksRaycasts = true;
  button->GetTransform()->SetLocalScale(Vector3::Zero);
  EXPECT_FALSE(isHit()) << "a button with scale 0 is invisible";
  button->GetTransform()->SetLocalScale(Vector3::One);
  button->GetComponent<Pressed>()->SetEnabled(false);
  EXPECT_FALSE(isHit());
  button->GetComponent<Pressed>()->SetEnabled(true);
  Cursor::LockState = CursorLockMode::Locked;
  EXPECT_FALSE(isHit());
  Cursor::LockState = CursorLockMode::None;
  EXPECT_TRUE(isHit());

  auto mask = Add("mask", {200, 0});
  mask->AddComponent<Mask>();
  // Without the second argument the button keeps its world position, from -50 to 50 across, while
  // the mask spans 150 to 250.
  button->GetTransform()->SetParent(mask->GetTransform());
  EXPECT_FALSE(isHit()) << "the button is outside of its mask";
  button->GetTransform()->SetParent(canvas->GetTransform());
  // This rectangle spans -50 to -10 across and leaves out the clicked middle at 0. The next one is
  // 60 wide, ends at 10 and includes it.
  button->GetComponent<Image>()->SetClipRect({-50, -50, 40, 100}, true);
  EXPECT_FALSE(isHit());
  button->GetComponent<Image>()->SetClipRect({-50, -50, 60, 100}, true);
  EXPECT_TRUE(isHit());
  canvas->GetComponent<GraphicRaycaster>()->SetEnabled(false);
  EXPECT_FALSE(isHit());

  auto raised = button->AddComponent<Canvas>();  // moves the button above the objects that cover it
  // The raycaster of the outer canvas is still disabled, so the nested canvas needs its own to be
  // hit.
  button->AddComponent<GraphicRaycaster>();
  raised->OverrideSorting = true;
  raised->SortingOrder = 30;
  EXPECT_TRUE(isHit());
  raised->SetEnabled(false);
  EXPECT_FALSE(isHit());
  EXPECT_EQ(button->GetComponent<Image>()->Depth(), -1) << "graphics of a disabled canvas are not drawn, either";
  raised->SetEnabled(true);
  EXPECT_TRUE(isHit());
  // The nested canvas is still enabled and has its own raycaster, but a disabled parent canvas
  // takes it out as well.
  canvas->SetEnabled(false);
  EXPECT_FALSE(isHit());
}

TEST_F(EventsTest, TheFrontmostCanvasIsHitFirst) {
  auto low = Add("low", {0, 0});
  // Only the last of the three is a raycast target, so the results may contain "deep" just once.
  // As a child of low it is in front of it.
  for (int i = 0; i < 3; ++i) Add("deep", {0, 0}, {10, 10}, low)->GetComponent<Image>()->RaycastTarget = i == 2;
  auto popup = GameObject::Create("popup")->AddComponent<Canvas>();
  popup->GetGameObject()->AddComponent<GraphicRaycaster>();
  auto button = Add("button", {0, 0}, {100, 100}, popup->GetGameObject());
  runtime.Frame(0.01f);
  auto hits = [&] {
    PointerEventData data(events);
    data.Position = {960, 540};
    std::vector<RaycastResult> results;
    events->RaycastAll(data, results);
    Calls names;
    for (auto& result : results) names.push_back(result.GameObject->Name());
    return names;
  };
  EXPECT_EQ(hits(), (Calls{"button", "deep", "low"})) << "the later canvas is drawn on top";
  // No frame runs before the next query, so a new sorting order has to count at once.
  canvas->SortingOrder = 1;
  EXPECT_EQ(hits(), (Calls{"deep", "low", "button"}));
}

TEST_F(EventsTest, HoveringReachesAllParents) {
  // The children span -75 to -25 and 25 to 75, so they do not overlap, and the panel lies behind
  // both.
  auto panel = Add("panel", {0, 0}, {300, 300}), a = Add("a", {-50, 0}, {50, 50}, panel),
       b = Add("b", {50, 0}, {50, 50}, panel);
  for (auto& object : {panel, a, b}) object->AddComponent<Hovered>();
  runtime.Frame(0.01f);
  MoveTo(a);
  EXPECT_EQ(Frame(), (Calls{"a enter", "panel enter"}));
  MoveTo(b);
  // The panel is a parent of both objects, so moving between them neither leaves nor enters it.
  EXPECT_EQ(Frame(), (Calls{"a exit", "b enter"}));
  b->SetActive(false);
  EXPECT_EQ(Frame(), Calls()) << "the inactive object gets no event, and the panel is still under the pointer";
  MovePointer(0, 0);
  EXPECT_EQ(Frame(), Calls{"panel exit"});
}

TEST_F(EventsTest, DragsBeginAfterTheirThresholdAndEndWithADrop) {
  auto item = Add("item", {0, 0}), slot = Add("slot", {300, 0});
  item->AddComponent<Dragged>();
  auto pressed = item->AddComponent<Pressed>();
  slot->AddComponent<Target>();
  runtime.Frame(0.01f);
  Drag(item, slot);
  // There is no click, because the button is released over another object.
  EXPECT_EQ(Frame(), (Calls{"item down", "item begin", "item drag", "item up", "item on slot", "item end"}));

  MovePointer(960, 540);
  runtime.Frame(0.5f);
  PressMouse(0);
  runtime.Frame(0.01f);
  // Five pixels stay below the drag threshold. The 25 pixels from 965 to 990 further down exceed
  // it.
  MovePointer(965, 540);
  runtime.Frame(0.01f);
  ReleaseMouse(0);
  TakeCalls();
  EXPECT_EQ(Frame(), (Calls{"item up", "item click 1"})) << "a small movement is not a drag";
  // The item can now take drops, yet the result below has no "item on item": a release over the
  // pressed object counts as a click and not as a drop.
  auto itself = item->AddComponent<Target>();
  // Lets the time for a double click pass, so the next click is number 1 again.
  runtime.Frame(0.5f);
  PressMouse(0);
  runtime.Frame(0.01f);
  MovePointer(990, 540);
  runtime.Frame(0.01f);
  ReleaseMouse(0);
  TakeCalls();
  EXPECT_EQ(Frame(), (Calls{"item up", "item click 1", "item end"})) << "an item that is dropped on itself is clicked";
  itself->SetEnabled(false);

  auto button = Add("button", {0, 0}, {20, 20}, item);
  button->AddComponent<Pressed>();
  // Leaves the button as the only object that records presses. The button has no drag handler, so
  // its parent is dragged. As pressed and dragged object now differ, the button is released when
  // the drag begins and gets no click.
  pressed->SetEnabled(false);
  runtime.Frame(0.01f);
  Drag(button, slot);
  EXPECT_EQ(Frame(), (Calls{"button down", "item begin", "button up", "item drag", "item on slot", "item end"}))
      << "dragging the item ends the press of the button";
}

TEST_F(EventsTest, TheWheelScrollsTheObjectUnderThePointer) {
  auto list = Add("list", {0, 0}, {300, 300}), row = Add("row", {0, 0}, {50, 50}, list);
  // The row has no scroll handler, so the event has to climb to its parent.
  list->AddComponent<Target>();
  runtime.Frame(0.01f);
  MoveTo(row);
  Scroll(-1);
  EXPECT_EQ(Frame(), Calls{"list (0, -1)"});
}

TEST_F(EventsTest, HandlersCanDestroyEverything) {
  auto button = Add("button", {0, 0}), next = Add("next", {300, 0});
  auto pressed = button->AddComponent<Pressed>();
  next->AddComponent<Pressed>();
  runtime.Frame(0.01f);
  pressed->OnClicked = [] { throw FormatError("broken handler"); };
  Click(button);
  Click(next);
  // Three lines for each button. The failing click is included, because it is recorded before its
  // action throws.
  EXPECT_EQ(Frame().size(), 6u) << "an error is logged, and the next event is still sent";
  test::ExpectErrors(1);

  pressed->OnClicked = [&] { Object::DestroyImmediate(button); };
  // The button is destroyed inside its own click handler, so the event system must not use it
  // after the call returns.
  Click(button);
  EXPECT_EQ(Frame().size(), 3u);
  EXPECT_FALSE(button);

  next->GetComponent<Pressed>()->OnClicked = [&] {
    Object::DestroyImmediate(canvas->GetGameObject());
    Object::DestroyImmediate(events->GetGameObject());
  };
  // Two clicks wait in the same frame. The first destroys the canvas and the event system, so only
  // its three lines appear.
  Click(next, 0, 2);
  EXPECT_EQ(Frame().size(), 3u);
  EXPECT_EQ(EventSystem::Current(), nullptr);
  // A frame without an event system must run as well.
  runtime.Frame(0.01f);
}

TEST_F(EventsTest, WithoutTheFocusNothingHappens) {
  auto item = Add("item", {0, 0});
  item->AddComponent<Dragged>();
  item->AddComponent<Pressed>();
  runtime.Frame(0.01f);
  MoveTo(item);
  PressMouse(0);
  runtime.Frame(0.01f);
  // 60 pixels are enough to begin a drag, so both a press and a drag are open when the focus is
  // lost.
  MovePointer(900, 540);
  runtime.Frame(0.01f);
  TakeCalls();
  Focus(false);
  EXPECT_EQ(Frame(), (Calls{"item up", "item end"})) << "the drag ends without a click";
  Click(item);
  EXPECT_EQ(Frame(), Calls());
  Focus(true);
  // Lets time pass and then drops whatever the return of the focus caused, so only the new click
  // is checked.
  runtime.Frame(0.5f);
  TakeCalls();
  Click(item);
  EXPECT_EQ(Frame().back(), "item click 1");
}

TEST_F(EventsTest, FingersPressAndRelease) {
  auto button = Add("button", {0, 0});
  button->AddComponent<Pressed>();
  runtime.Frame(0.01f);
  Touch(0, {960, 540});
  EXPECT_EQ(Frame(), Calls{"button down"});
  ReleaseTouch(0);
  EXPECT_EQ(Frame(), (Calls{"button up", "button click 1"}));
}

TEST_F(EventsTest, CanvasesInTheWorldAreHitThroughTheirCamera) {
  auto camera = GameObject::Create("camera")->AddComponent<Camera>();
  camera->GetTransform()->SetPose({0, 0, -500}, Quaternion::Identity);
  canvas->RenderMode = RenderMode::WorldSpace;
  canvas->WorldCamera = camera;
  canvas->GetTransform()->SetPose({100, 0, 0}, Quaternion::Euler({0, 40, 0}));
  auto button = Add("button", {80, 30}, {40, 20});
  button->AddComponent<Pressed>();
  runtime.Frame(0.01f);
  Click(button);
  EXPECT_EQ(Frame().size(), 3u);
  // No frame runs before the click, so the hit test must use the camera's present position rather
  // than that of the last frame.
  camera->GetTransform()->Translate({30, 0, 0});
  Click(button);
  EXPECT_EQ(Frame().size(), 3u) << "the camera has moved";
  Vector2 middle = ScreenPointOf(button);
  // 60 pixels beside the middle is past the edge of the turned button as the camera shows it.
  MovePointer(middle.X + 60, middle.Y);
  PressMouse(0);
  EXPECT_EQ(Frame(), Calls());
}

namespace {

// Handles movement only. Hovering therefore works while this module is active, but presses are
// ignored.
struct OwnModule : PointerInputModule {
  void Process() override {
    calls.push_back("own module");
    PointerEventData& data = GetPointerData(LeftMouse);
    ProcessMove(data);
  }
};

}  // namespace

TEST_F(EventsTest, AModuleOfTheGameReplacesTheBuiltInOne) {
  auto button = Add("button", {0, 0});
  button->AddComponent<Pressed>();
  button->AddComponent<Hovered>();
  runtime.Frame(0.01f);
  // Both modules are now on the same object. Only the new one may run, or the click would add
  // "button down".
  auto own = events->GetGameObject()->AddComponent<OwnModule>();
  Click(button);
  EXPECT_EQ(Frame(), (Calls{"own module", "button enter"}));
  own->SetEnabled(false);
  Click(button);
  EXPECT_EQ(Frame().back(), "button click 1");
}

TEST_F(EventsTest, TheBuiltInModuleReplacesOneThatNeverRan) {
  // Has to come before the next line, because OwnModule is a PointerInputModule too and the lookup
  // could find it.
  Object::DestroyImmediate(events->GetComponent<PointerInputModule>());
  // Disabled before a frame has run, so its Process is never called and the event system needs a
  // built-in module again.
  events->GetGameObject()->AddComponent<OwnModule>()->SetEnabled(false);
  auto button = Add("button", {0, 0});
  button->AddComponent<Pressed>();
  runtime.Frame(0.01f);
  Click(button);
  EXPECT_EQ(Frame(), (Calls{"button down", "button up", "button click 1"}));
}

TEST_F(EventsTest, ExecuteReachesEnabledHandlersOnly) {
  auto panel = Add("panel", {0, 0}), child = Add("child", {0, 0}, {10, 10}, panel);
  panel->AddComponent<Pressed>();
  auto off = child->AddComponent<Pressed>();
  // Calls handlers directly, without a frame or pointer input. The click count of fresh data is 0,
  // as the lines below show.
  PointerEventData data(events);
  EXPECT_TRUE(ExecuteEvents::Execute<IPointerClickHandler>(child, &data));
  off->SetEnabled(false);
  EXPECT_FALSE(ExecuteEvents::Execute<IPointerClickHandler>(child, &data));
  // The child's handler is disabled, so the search climbs to the panel and returns the object that
  // handled the event.
  EXPECT_EQ(ExecuteEvents::ExecuteHierarchy<IPointerClickHandler>(child, &data), panel);
  EXPECT_EQ(TakeCalls(), (Calls{"child click 0", "panel click 0"}));
  panel->GetComponent<Pressed>()->OnClicked = [] { throw FormatError("for the caller"); };
  // A direct call passes the error on, whereas an error during a frame is logged and the next
  // event follows.
  EXPECT_THROW(ExecuteEvents::Execute<IPointerClickHandler>(panel, &data), FormatError);
}
