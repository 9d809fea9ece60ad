/*
 * Tests toasts, a countdown, the user's level view, a label with several captions and a list
 * event, most of them inside a simulated menu with its screen systems installed. The fixture adds
 * a system that answers level progress requests from the user's points and thresholds, which the
 * level view depends on. Widgets are built as small object trees, then driven by calls, by
 * simulated time through world.Run or by changes to the user entity, and judged by what they show.
 */
#include "content/pictures/sprite_by_key_image.h"
#include "framework/scene/entity_behaviour.h"
#include "menus/home/user_level_view.h"
#include "model/user/current_user.h"
#include "model/user/level_progress_request.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "support/menu_world.h"
#include "ui/gauges/countdown_bar.h"
#include "ui/lists/list_events.h"
#include "ui/popups/popup_builder.h"
#include "ui/popups/toast_panel.h"
#include "ui/text/state_captions.h"
#include "ui/text/text_label_adapter.h"

using namespace game;

namespace {

/// Answers from points and table, as the menus' panels do.
struct ProgressSystem : EntityLookup {
  struct UserNode : Node {
    Has<PointsComponent> Points;
    Has<LevelTableComponent> Table;
  };
  ProgressSystem() { On<&ProgressSystem::Answer>(); }
  // The answer is written into the event itself, so the sender can read Progress as soon as the
  // send returns.
  void Answer(LevelProgressRequestEvent& event, UserNode& user) {
    event.Progress = LevelProgress(user.Points->Points, user.Table->Thresholds);
  }
};

struct Notices : testing::Test {
  test::MenuWorld world{[](IEngineService& engine) {
    Installers::Run("MenuScreensInstaller.Install", engine);
    engine.RegisterSystem<ProgressSystem>();
  }};
};

}  // namespace

TEST_F(Notices, AToastOpensWhenItHasItsText) {
  auto prefab = GameObject::Prefab("Toast", [](GameObject& object) {
    object.AddComponent<RectTransform>();
    object.AddComponent<EntityBehaviour>()->EnableScoped = true;
    object.AddComponent<PopupPanel>();
    object.AddComponent<Button>();
    // The adapter and its Text sit on the same object as the panel and the button, because the
    // test reaches them through GetComponent on the panel's content.
    auto label = object.AddComponent<TextLabelAdapter>();
    label->Primary = object.AddComponent<Text>();
  });
  auto panel = world
                   .Add("Toasts",
                        [&](GameObject& object) {
                          object.AddComponent<Animator>();
                          object.AddComponent<CanvasGroup>();
                          auto toasts = object.AddComponent<ToastPanel>();
                          toasts->ContentPrefab = prefab;
                          toasts->Parent = object.GetTransform();
                        })
                   ->GetComponent<ToastPanel>();
  auto isOpen = [&] { return panel->GetComponent<Animator>()->GetBool(ToastPanel::OpenFlag); };

  panel->Show(5, true);
  // No frame has run since the first Show, so this request replaces it: one child with subject 7
  // is left, not two toasts.
  panel->Show(7, false);
  world.Run(0.5f);
  auto toast = panel->Content;
  EXPECT_EQ(toast->GetComponent<PopupPanel>()->SubjectId, 7);
  EXPECT_EQ(panel->GetTransform()->ChildCount(), 1);
  // The content exists by now but has no text yet, and the panel waits for that before it opens.
  EXPECT_FALSE(isOpen());
  toast->GetComponent<TextLabelAdapter>()->SetText("You have won");
  EXPECT_TRUE(isOpen());
  toast->GetComponent<Button>()->OnClick.Invoke();
  EXPECT_EQ(world.Count("ToastClickedEvent"), 1);
  panel->Hide();
  EXPECT_FALSE(isOpen());
}

TEST_F(Notices, ACountdownStartsWhereItWouldBe) {
  auto bar = world
                 .Add("Countdown",
                      [](GameObject& object) {
                        auto countdown = object.AddComponent<CountdownBar>();
                        countdown->Slider = object.Child("Slider")->AddComponent<Slider>();
                        countdown->RunningObject = object.Child("Running");
                        countdown->StoppedObject = object.Child("Stopped");
                        countdown->FinishedObject = object.Child("Finished");
                      })
                 ->GetComponent<CountdownBar>();
  // The start lies in the past, so the bar must join the countdown part-way, with 4 already
  // elapsed, instead of beginning at zero.
  bar->StartFrom(WallClock::Local() - 46'000'000);
  EXPECT_EQ(bar->Elapsed(), 4);
  EXPECT_FLOAT_EQ(bar->Slider->Value(), 0.6f);
  EXPECT_TRUE(bar->RunningObject->ActiveSelf());
  // Running past the end must swap the running object for the stopped one and leave the slider at
  // 1.
  world.Run(6.1f);
  EXPECT_TRUE(bar->StoppedObject->ActiveSelf());
  EXPECT_EQ(bar->Slider->Value(), 1);
  // This start is so far back that the countdown is already over, so the bar must not show as
  // running at all.
  bar->StartFrom(WallClock::Local() - 120'000'000);
  EXPECT_FALSE(bar->RunningObject->ActiveSelf());
  // Finishing replaces the stopped look, so the two objects are not shown together.
  bar->Finish(true);
  EXPECT_FALSE(bar->StoppedObject->ActiveSelf());
  EXPECT_TRUE(bar->FinishedObject->ActiveSelf());
}

TEST_F(Notices, TheUserShowsWithLevelAndProgress) {
  world.SetText("progress", "{0} of {1}");
  auto label =
      world
          .Add("User",
               [](GameObject& object) {
                 auto view = object.AddComponent<ServiceTextLabel>();
                 view->ProgressSlider = object.Child("Slider")->AddComponent<Slider>();
                 // The loop goes over pointers to the fields, so each new Text lands in the view
                 // itself and not in a copy.
                 for (auto* text : {&view->LevelText, &view->NextLevelText, &view->ProgressText, &view->NameText}) {
                   *text = object.Child("Text")->AddComponent<Text>();
                 }
                 view->ProgressTemplate = {"progress"};
               })
          ->GetComponent<ServiceTextLabel>();
  // The view is created before any user exists and has to stay empty instead of failing.
  EXPECT_EQ(label->NameText->Content(), "") << "nobody has signed in";

  IEntity& user = world.Entity("User");
  user.AddComponentOf<NameTextComponent>([](auto& name) { name.Text = "Ann"; });
  user.AddComponentOf<PointsComponent>([](auto& points) { points.Points = 350; });
  user.AddComponentOf<LevelTableComponent>([](auto& table) { table.Thresholds = {100, 250, 500}; });
  // CurrentUser finds the user by this component, as its removal at the end shows. It is added
  // last, so name, points and thresholds are in place by the time the entity counts as current.
  user.AddComponentOf<CurrentUserComponent>();
  // With 350 points the user has passed 100 and 250 but not 500, and two thresholds passed make
  // level 3. Progress counts from the last threshold passed: 350 - 250 = 100 out of 500 - 250 =
  // 250, which puts the slider at 0.4.
  label->Refresh();
  EXPECT_EQ(label->NameText->Content(), "Ann");
  EXPECT_EQ(label->LevelText->Content(), "3");
  EXPECT_EQ(label->NextLevelText->Content(), "4");
  EXPECT_EQ(label->ProgressText->Content(), "100 of 250");
  EXPECT_FLOAT_EQ(label->ProgressSlider->Value(), 0.4f);
  // The value is above the signed 32-bit maximum of 2,147,483,647, so narrowing it on the way
  // would turn it negative and lose the level. All three thresholds are passed, which gives level
  // 4, and the next level stays blank because there is none.
  user.GetComponentOf<PointsComponent>().Points = 3'000'000'000;
  label->Refresh();
  EXPECT_EQ(label->LevelText->Content(), "4");
  EXPECT_EQ(label->NextLevelText->Content(), "");
  user.RemoveComponentOf<CurrentUserComponent>();
  EXPECT_FALSE(CurrentUser::Entity());
}

TEST_F(Notices, ALabelKeepsItsSpecialCaptionUntilItIsSwitched) {
  world.SetText("normal", "Join");
  world.SetText("inactive", "Full");
  world.SetText("special", "Joined");
  Ref<Image> frame;
  auto label = world
                   .Add("Label",
                        [&](GameObject& object) {
                          auto state = object.AddComponent<LocalizedStateLabel>();
                          state->Label = object.AddComponent<Text>();
                          state->Group = object.AddComponent<CanvasGroup>();
                          frame = object.Child("Frame")->AddComponent<Image>();
                          state->Graphics = {frame};
                          state->NormalCaption = {"normal"};
                          state->InactiveCaption = {"inactive"};
                          state->SpecialCaption = {"special"};
                        })
                   ->GetComponent<LocalizedStateLabel>();
  auto shown = [&] { return label->Label->Content(); };
  // The label counts as inactive until SetActive(true) is called, so it starts with that caption
  // and a frame dimmed to 0.6.
  EXPECT_EQ(shown(), "Full");
  EXPECT_EQ(frame->Color().A, 0.6f);
  label->ShowSpecial();
  // ShowNormal does not displace the special caption; the SetActive call below does. The special
  // caption also lifts the dimming, although the label has not been switched to active.
  label->ShowNormal();
  EXPECT_EQ(shown(), "Joined");
  EXPECT_EQ(frame->Color().A, 1);
  label->SetActive(true);
  EXPECT_EQ(shown(), "Join");
}

TEST(ListEvents, HoldEveryIdOnce) {
  // The repeated 5 is dropped, so 5, 5, 7 becomes 5, 7 and a receiver walking the list meets no id
  // twice.
  IdListTargetEvent event(3, std::vector<EntityId>{5, 5, 7});
  EXPECT_EQ(event.Ids.Values(), (std::vector<EntityId>{5, 7}));
  EXPECT_EQ(event.Target, 3);
}
