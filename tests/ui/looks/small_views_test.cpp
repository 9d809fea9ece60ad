/*
 * Tests small UI components one at a time inside a menu world. The fixture's Make builds an object
 * around the component under test and lets the test fill in its fields. The tests then call the
 * component, send events to its entity or move the pointer, and let frames or time pass where the
 * effect needs them. Results are read from the component, its neighbours or the world's event
 * counts.
 */
#include "content/pictures/sprite_by_key_image.h"
#include "framework/scene/entity_behaviour.h"
#include "menus/players/entity_marker_view.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/audio/video_player.h"
#include "platform/graphics/material.h"
#include "platform/graphics/render_texture.h"
#include "platform/graphics/shader.h"
#include "platform/machine/testing.h"
#include "platform/ui/testing.h"
#include "platform/ui/ui.h"
#include "support/menu_world.h"
#include "ui/animation/animated_focus_panel.h"
#include "ui/animation/animated_group_view.h"
#include "ui/animation/animator_switches.h"
#include "ui/building/ui_tree.h"
#include "ui/input/text_focus.h"
#include "ui/layout/bring_to_front.h"
#include "ui/layout/grid_cell_fitter.h"
#include "ui/layout/rect_followers.h"
#include "ui/layout/screen_fitting.h"
#include "ui/layout/world_rotation_lock.h"
#include "ui/looks/flagged_frame.h"
#include "ui/looks/graphic_color_group.h"
#include "ui/looks/icon_views.h"
#include "ui/looks/looping_video_panel.h"
#include "ui/looks/pointer_tilt.h"
#include "ui/numbers/animated_counter_text.h"
#include "ui/numbers/scaled_number_label.h"
#include "ui/popups/hover_list_panel.h"
#include "ui/popups/panel_dismiss_input.h"
#include "ui/popups/popup_builder.h"
#include "ui/popups/text_message.h"
#include "ui/text/dual_text_label.h"
#include "ui/text/scrolled_text.h"
#include "ui/tooltips/tooltip_prefab.h"
#include "ui/tooltips/tooltip_trigger.h"

using namespace game;
using testing::ElementsAre;

namespace {

// Make adds the component before it calls describe, so the callback can set fields and add
// children or sibling components to the same object. It returns the component looked up on the
// finished object. Without a describe function the component keeps its defaults.
struct SmallViews : testing::Test {
  template <class T>
  Ref<T> Make(const std::function<void(T&, GameObject&)>& describe = {}) {
    return world
        .Add("View",
             [&](GameObject& object) {
               auto made = object.AddComponent<T>();
               if (describe) describe(*made, object);
             })
        ->template GetComponent<T>();
  }
  // Both installers run on the engine of this world, so that events sent to an entity find the
  // code that handles them.
  test::MenuWorld world{[](IEngineService& engine) {
    Installers::Run("MenuFolderInstaller.Install", engine);
    Installers::Run("MenuScreensInstaller.Install", engine);
  }};
};

}  // namespace

TEST_F(SmallViews, AFrontViewBringsItsParentToTheFront) {
  auto behind = world.Add("Behind", [](GameObject& object) {
    Ui::Child(object, "View", [](GameObject& view) {
      Ui::OwnEntity(view);
      view.AddComponent<FrontView>();
    });
  });
  // This later sibling would stay last, and so be drawn on top, if the event did not move
  // "Behind". The event goes to the entity of the child view, yet its parent is what has to move.
  world.Add("Above");
  world.Engine().ScheduleEventOfType<BringToFrontEvent>(*behind->GetComponentInChildren<EntityBehaviour>()->Entity);
  EXPECT_EQ(behind->GetTransform()->GetSiblingIndex(), behind->GetTransform()->Parent()->ChildCount() - 1);
}

TEST_F(SmallViews, RectanglesFitTheirSurroundings) {
  auto whole = Make<CanvasFitRect>([](auto& made, auto&) { made.MarginX = 100, made.MarginY = 20; });
  world.Frame();
  const Rect canvas = world.Canvas->GetComponent<RectTransform>()->Rect();
  // A margin is the total for both sides: MarginX = 100 makes the rectangle 100 narrower than the
  // canvas, not 200.
  EXPECT_EQ(whole->GetRectTransform()->Rect().Size(), Vector2(canvas.Width - 100, canvas.Height - 20));

  auto grid = Make<GridCellFitter>([](auto& made, GameObject& object) {
    auto cells = object.AddComponent<GridLayoutGroup>();
    cells->SetConstraint(GridConstraint::FixedColumnCount);
    cells->SetConstraintCount(3);
    cells->SetSpacing({10, 0});
    cells->SetCellSize({1, 40});
    // With three columns and two gaps of 10, a width of 330 leaves 310 for the cells. A third of
    // that is 103.33, which is cut to 103. The cell height of 40 is kept.
    made.Container = Ui::Place(*Ui::Child(object, "Container"), {0.5f, 0.5f}, {}, {330, 100});
  });
  grid->Refresh();
  EXPECT_EQ(grid->GetComponent<GridLayoutGroup>()->CellSize(), Vector2(103, 40));

  // The follower has to copy both the position and the size of its source, here the container of
  // the grid above.
  auto follower = Make<RectFollower>([&](auto& made, auto&) { made.Source = grid->Container; });
  world.Run(0.1f);
  EXPECT_EQ(follower->GetRectTransform()->Position(), grid->Container->Position());
  EXPECT_EQ(follower->GetRectTransform()->SizeDelta(), grid->Container->SizeDelta());
}

TEST_F(SmallViews, LabelsShowTheirNumbers) {
  auto scaled = Make<ScaledNumberLabel>([](auto& made, GameObject& object) {
    made.Factor = 1.5f;
    object.AddComponent<Text>()->SetContent("25");
  });
  // 25 * 1.5 is 37.5, and the label shows 37: the fraction is dropped, not rounded. The factor is
  // applied to the number already in the text.
  scaled->Apply();
  EXPECT_EQ(scaled->GetComponent<Text>()->Content(), "37");

  auto price = Make<IconValueLabel>([](auto& made, GameObject& object) {
    made.Icon = Ui::Icon(object, "Icon");
    made.Text = Ui::Label(object, "Text");
    made.Format = "x{0}";
  });
  price->SetIconKey("coin");
  price->SetValue(7);
  EXPECT_EQ(price->IconKey() + price->Text->Content(), "coinx7");

  auto level = Make<IconView>([](auto& made, GameObject& object) {
    made.LevelIcon = Ui::Icon(object, "Level");
    // Names and Keys are paired by index, so level 6 is looked up as the name "6" and gives the
    // key "six".
    made.LevelIcon->Names = {"6"}, made.LevelIcon->Keys = {"six"};
  });
  level->SetLevel(6);
  EXPECT_EQ(level->LevelIcon->Key, "six");

  // A step of a float is larger than 1 from 2^24 on.
  auto counter = Make<AnimatedCounterText>([](auto& made, GameObject& object) {
    object.AddComponent<Animator>();
    made.Text = object.AddComponent<Text>();
    made.Format = "{0}";
  });
  // 20,000,003 is odd and above 2^24 = 16,777,216, where neighbouring floats are 2 apart, so a
  // float cannot hold it. The counter must still come down to exactly 10.
  counter->SetImmediate(20'000'003);
  counter->AnimateTo(10);
  world.Run(5);
  EXPECT_EQ(counter->Text->Content(), "10");
}

TEST_F(SmallViews, ALongTextStandsAtTheTopWhileItCanBeScrolled) {
  auto label = Make<AutoSizedLabel>([](auto& made, GameObject& object) {
    object.AddComponent<Text>();
    made.Scrollbar = Ui::Add<Scrollbar>(object, "Bar");
  });
  label->SetTextAndRebuild("long");
  // Whether the text can be scrolled is read from the scrollbar object being active. A pivot of 1
  // holds the text at its top edge, and 0 is used when the bar is hidden. The frame lets the label
  // notice the change.
  for (bool canScroll : {true, false}) {
    label->Scrollbar->GetGameObject()->SetActive(canScroll);
    world.Frame();
    EXPECT_EQ(label->GetRectTransform()->Pivot().Y, canScroll ? 1 : 0);
  }
  EXPECT_EQ(label->Text(), "long");
}

TEST_F(SmallViews, AFrameShowsItsFlagAndGivesItsColourToOthers) {
  auto frame = Make<AnimatorFlagView>([](auto& made, GameObject& object) {
    object.AddComponent<Animator>();
    made.Frame = Ui::Add<Image>(object, "Frame");
    for (auto* part : {&made.Part1, &made.Part2, &made.Part3, &made.Part4, &made.Part5, &made.Badge})
      *part = Ui::Child(object, "Part");
  });
  frame->SetFlagOn();
  frame->SetHighlight(true);
  EXPECT_TRUE(frame->GetComponent<Animator>()->GetBool(AnimatorFlagView::FlagParameter));
  // The group is added to the frame's object, since it passes that object's colour on to its
  // targets. Apply has to follow SetHighlight to pick up yellow.
  auto group = frame->Frame->GetGameObject()->AddComponent<GraphicColorGroup>();
  auto other = Make<Image>();
  group->Targets = {other};
  group->Apply();
  EXPECT_EQ(other->Color(), Color::Yellow);
  // The badge is not part of what HideAll switches off, unlike the frame and the numbered parts.
  frame->HideAll();
  EXPECT_FALSE(frame->Part3->ActiveSelf() || frame->Frame->GetGameObject()->ActiveSelf());
  EXPECT_TRUE(frame->Badge->ActiveSelf());
}

TEST_F(SmallViews, AListHasOneEntryForEachKey) {
  auto list = Make<HoverListPanel>([](auto& made, GameObject& object) {
    made.EntryPrefab = SubjectPopupPrefab();
    // The icon is set up in the prefab before any entry is added. The search includes inactive
    // objects, as the prefab's children may be hidden.
    auto mark = made.EntryPrefab->template GetComponentInChildren<PopupIconHolder>(true)->Icon;
    mark->Keys = {"zero", "one"}, mark->Names = {"0", "1"};
    made.Container = object.GetTransform();
  });
  // Key 5 comes twice but must not get a second panel, so three calls leave two entries.
  for (EntityId key : {5, 6, 5}) list->AddEntry(key, "icon", 1);
  EXPECT_EQ(list->GetComponentsInChildren<PopupPanel>(true).size(), 2u);
  list->RemoveEntry(5);
  // The children are searched only after a frame, so the check does not depend on a removed entry
  // vanishing within the call.
  world.Frame();
  EXPECT_EQ(list->GetComponentInChildren<PopupPanel>(true)->SubjectId, 6);
  list->Clear();
  world.Frame();
  EXPECT_FALSE(list->GetComponentInChildren<PopupPanel>(true));
}

TEST_F(SmallViews, AFilmRunsOnItsMaterialUntilThePanelGoes) {
  auto panel = Make<LoopingVideoPanel>([](auto& made, auto&) {
    made.Clip = New<VideoClip>("film", 320, 200, 2.0f);
    made.TargetMaterial = New<Material>(Shader::Find(Shader::Define({.Name = "Test/Film"})));
  });
  world.Run(0.5f);
  EXPECT_EQ(panel->Texture->Width(), 320);
  EXPECT_EQ(panel->TargetMaterial->MainTexture(), panel->Texture);
  EXPECT_TRUE(panel->GetComponent<VideoPlayer>()->IsPlaying());
  // Together with the first 0.5 this makes 3.5, longer than the clip's 2, so a film that did not
  // repeat would have stopped by now.
  world.Run(3);
  EXPECT_TRUE(panel->GetComponent<VideoPlayer>()->IsPlaying()) << "over and over";
}

TEST_F(SmallViews, ScreensStartWithTheirEffects) {
  auto trigger = Make<DelayedTrigger>([](auto& made, GameObject& object) {
    made.Animator = object.AddComponent<Animator>();
    made.Delay = 0.5f, made.TriggerName = "Go";
  });
  auto field = Make<InputFocusKeeper>([](auto&, GameObject& object) {
    object.AddComponent<Image>();
    object.AddComponent<InputField>()->TextComponent = Ui::Label(object, "Text");
  });
  auto upright = Make<WorldRotationLock>();
  // The canvas is turned by 30 degrees so that a child without the lock would turn with it; the
  // locked object must keep the identity rotation in world space.
  world.Canvas->GetTransform()->SetEulerAngles({0, 30, 0});
  // The delay is 0.5: at 0.4 nothing may have been written to the animator, and at 0.6 the trigger
  // must have been written exactly once.
  world.Run(0.4f);
  EXPECT_TRUE(trigger->Animator->Writes().empty());
  EXPECT_EQ(EventSystem::Current()->CurrentSelectedGameObject(), field->GetGameObject());
  EXPECT_EQ(upright->GetTransform()->Rotation(), Quaternion::Identity);
  world.Run(0.2f);
  ASSERT_EQ(trigger->Animator->Writes().size(), 1u);
  EXPECT_EQ(trigger->Animator->Writes()[0].Name, "Go");
}

TEST_F(SmallViews, AnyClickClosesAPanelThatAllowsIt) {
  auto panel = Make<AnimatedFocusPanel>([](auto&, GameObject& object) { object.AddComponent<Animator>(); });
  auto input = Make<PanelDismissInput>([&](auto& made, auto&) { made.Panel = panel; });
  input->Payload = world.Entity("Payload").Share();
  // The press and the release fall into separate frames, so both can be seen. The count is
  // compared with the flag itself: 0 events after the click that is not allowed, 1 after the one
  // that is.
  for (bool isAllowed : {false, true}) {
    panel->Dismissable = isAllowed;
    PressMouse(0);
    world.Frame();
    ReleaseMouse(0);
    world.Frame();
    EXPECT_EQ(world.Count("PanelDismissedEvent"), isAllowed);
  }
}

TEST_F(SmallViews, AnObjectTiltsTowardsThePointerAndBack) {
  auto tilted = Make<PointerTilt>();
  // The pointer is put at the right edge at the object's own height, so that only the turn about
  // the Y axis is tested.
  MovePointer(static_cast<float>(Screen::Width()), tilted->GetTransform()->Position().Y);
  world.Run(2);
  const float angle = tilted->GetTransform()->EulerAngles().Y;
  // Euler angles are read in the range from 0 to 360, so a tilt of -5 degrees appears as 355.
  EXPECT_NEAR(angle, 355, 0.5f) << "half of the screen lies between them";
  tilted->Follow = false;
  world.Run(1);
  // The comparison is exact: the way back has to end at 0 and not merely come close to it.
  EXPECT_EQ(tilted->GetTransform()->EulerAngles().Y, 0);
}

TEST_F(SmallViews, ATooltipIsAsWideAsItsText) {
  auto presenter = BuildTooltip(*Ui::Child(*world.Canvas, "Tooltip"));
  presenter->ShowAt({100, 100, 0}, std::string("Hi"), {}, false);
  const float narrow = presenter->View->GetComponent<RectTransform>()->Rect().Width;
  EXPECT_GT(narrow, 5);
  EXPECT_LT(narrow, 100);
  // 500 letters would need more room than the tooltip may take, so its width must stop at
  // MaxWidth. The same presenter is used again, so it must also grow from its earlier narrow size.
  presenter->ShowAt({100, 100, 0}, std::string(500, 'x'), {}, false);
  EXPECT_EQ(presenter->View->GetComponent<RectTransform>()->Rect().Width, presenter->View->MaxWidth);
}

TEST_F(SmallViews, ALabelAsksOnceForItsNextText) {
  auto view = Make<LabelRequestView>([](auto& made, GameObject& object) {
    made.NextText = "new";
    made.Hint = Ui::Child(object, "Hint"), made.More = Ui::Child(object, "More");
    auto label = object.AddComponent<DualTextLabel>();
    label->Animator = object.AddComponent<Animator>();
    label->Front = Ui::Label(object, "Front"), label->Back = Ui::Label(object, "Back");
    Ui::OwnEntity(object);
  });
  IEntity& entity = *view->GetComponent<EntityBehaviour>()->Entity;
  EXPECT_TRUE(view->Hint->ActiveSelf() && !view->More->ActiveSelf());
  // The template parameter keeps the concrete type of each event, so one helper can send different
  // events to the label's entity.
  auto send = [&]<class E>(E event) { world.Engine().ScheduleEvent(event, entity); };
  send(DualTextLabelRequestEvent());
  // A second request is ignored while the first is still open. The clear event ends that wait, so
  // the request after it is counted again and the total becomes 2.
  send(DualTextLabelRequestEvent());
  EXPECT_EQ(world.Count("LabelTextWantedEvent"), 1);
  send(DualTextLabelClearEvent());
  send(DualTextLabelRequestEvent());
  EXPECT_EQ(world.Count("LabelTextWantedEvent"), 2);
  // The forward event puts NextText on the front, while a TextMessage goes to the back. Both are
  // shown in capitals: "new" becomes "NEW" and "told" becomes "TOLD".
  send(DualTextLabelForwardEvent());
  EXPECT_EQ(view->GetComponent<DualTextLabel>()->FrontText(), "NEW");
  TextMessage message;
  message.Init("told");
  send(message);
  EXPECT_EQ(view->GetComponent<DualTextLabel>()->BackText(), "TOLD");

  auto groups = Make<AnimatedGroupView>([](auto& made, GameObject& object) {
    for (const char* name : {"a", "b"}) made.Groups[name] = Ui::Child(object, name)->AddComponent<Animator>();
    Ui::OwnEntity(object);
  });
  // The component is added to the entity of the label view above, and the groups react to it all
  // the same. Names lists just "b", so the animator of "a" stays unflagged.
  entity.AddComponentOf<ShownGroupsComponent>([](auto& shown) { shown.Names = {"b"}; });
  EXPECT_FALSE(groups->Groups["a"]->GetBool("Shown"));
  EXPECT_TRUE(groups->Groups["b"]->GetBool("Shown"));
}
