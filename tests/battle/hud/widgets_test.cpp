/*
 * Covers small parts of the battle display. Widgets are driven through direct calls, keys, entity
 * events and frames, then read back through texts, alphas and active flags; the rules for time
 * steps, cells and standings are given plain values. Tests that must fill a widget's fields by
 * hand build it with Add, the others take a ready one through Widget.
 */
#include "battle/hud/display_modes.h"
#include "battle/hud/gauges/ratio_text.h"
#include "battle/hud/hud_test.h"
#include "battle/hud/markers/objective_icon.h"
#include "battle/hud/mode_toggle.h"
#include "battle/hud/score/objective_threshold.h"
#include "battle/hud/score/outcome_banner.h"
#include "battle/hud/score/standing.h"
#include "battle/hud/timers/time_steps.h"
#include "framework/scene/entity_behaviour.h"
#include "services/math/cell_set.h"
#include "ui/animation/clips.h"

namespace game {
namespace {

// Add puts a widget on a fresh object. build fills its fields before EntityBehaviour is added, so
// the widget is complete when that last component arrives.
class HudWidgetsTest : public HudTest {
 protected:
  template <class T>
  T& Add(const std::function<void(GameObject&, T&)>& build = [](GameObject&, T&) {}) {
    Ref<T> widget;
    GameObject::Create("Widget", [&](GameObject& object) {
      object.AddComponent<RectTransform>();
      object.AddComponent<Animator>();
      widget = object.AddComponent<T>();
      build(object, *widget);
      object.AddComponent<EntityBehaviour>()->EnableScoped = true;
    });
    return *widget;
  }
};

TEST_F(HudWidgetsTest, BackslashThinsTheDisplayOut) {
  auto& optional = Widget<HudOptionalGroup>();
  auto& faded = Widget<HudFadedGroup>();
  auto& objects = Widget<HudObjectGroup>();
  // Two letters for the alphas, then one character each for faded.Object, First, Second and Third:
  // ---xx- means that just First and Second remain.
  auto state = [&] {
    std::string text;
    text += optional.GetComponent<CanvasGroup>()->Alpha == 1 ? 'C' : '-';
    text += faded.GetComponent<CanvasGroup>()->Alpha == 1 ? 'B' : '-';
    for (auto& object : {faded.Object, objects.First, objects.Second, objects.Third}) {
      text += object->ActiveSelf() ? 'x' : '-';
    }
    return text;
  };
  // The state is read before each tap, so the first entry is the initial display and the fifth tap
  // leads back to it.
  for (const char* expected : {"CBxxxx", "-Bxxxx", "-B----", "---xx-", "------", "CBxxxx"}) {
    EXPECT_EQ(state(), expected);
    Tap(KeyCode::Backslash);
  }
}

TEST_F(HudWidgetsTest, RatiosKeepTheirWidth) {
  auto& ratio = Add<RatioText>([](GameObject& object, RatioText& widget) {
    widget.FirstText = object.Child("1")->AddComponent<Text>();
    widget.SecondText = object.Child("2")->AddComponent<Text>();
  });
  ratio.SetFirst(3);
  ratio.SetSecond(5);
  EXPECT_EQ(ratio.FirstText->Content(), "3/5");
  auto width = [&] { return ratio.SecondText->GetComponent<LayoutElement>()->PreferredWidth(); };
  // The second text holds 71/0, then 88/0. Once fixed, its width is that of 88/8, with an 8 for
  // each digit, so other digits do not change it.
  ratio.SetLeft(71);
  EXPECT_EQ(width(), -1);
  ratio.SetFixedWidth(true);
  float first = width();
  ratio.SetLeft(88);
  EXPECT_EQ(width(), first);
  EXPECT_EQ(ratio.SecondText->GetPreferredValues("88/8").X, first);  // the widest digit
  ratio.SetConverter([](int value) { return value ? "many" : "none"; });
  EXPECT_EQ(ratio.SecondText->Content(), "many/none");
}

TEST_F(HudWidgetsTest, IconsPlayWhatWasAskedWhileTheyWereOff) {
  auto& icon = Add<StatusIconAnimator>();
  auto animator = icon.GetComponent<Animator>();
  icon.GetGameObject()->SetActive(false);
  // The object is inactive, so the animator gets nothing yet; the request is kept and written once
  // on activation.
  icon.PlayA();
  EXPECT_TRUE(animator->Writes().empty());
  icon.GetGameObject()->SetActive(true);
  ASSERT_EQ(animator->Writes().size(), 1u);
  EXPECT_EQ(animator->Writes()[0].Name, StatusIconAnimator::TakenTrigger);

  std::string calls;
  // Both callbacks wait for the same end and run in order. The one that b adds must wait for the
  // next end, and a third end repeats nothing.
  icon.PlayCThen([&] { calls += 'a'; });
  icon.PlayCThen([&] {
    calls += 'b';
    icon.PlayDThen([&] { calls += 'c'; });
  });
  icon.OnAnimationDone();
  EXPECT_EQ(calls, "ab");
  icon.OnAnimationDone();
  icon.OnAnimationDone();
  EXPECT_EQ(calls, "abc");
}

TEST_F(HudWidgetsTest, ResultsHaveTheirColours) {
  auto& banner = Add<OutcomeBanner>([](GameObject& object, OutcomeBanner& widget) {
    object.AddComponent<CanvasGroup>();
    widget.Label = object.Child("Label")->AddComponent<Text>();
    widget.Colors = {Color::White, Color::Green};
    widget.ResultKey1 = {"won"};
  });
  banner.ShowResult1();
  EXPECT_EQ(banner.Label->Content(), "won");
  EXPECT_EQ(banner.Label->Color(), Color::Green);
  // Nothing was set up for the second result, so the call must throw before it touches the label.
  EXPECT_THROW(banner.ShowResult2(), IndexError);
  EXPECT_EQ(banner.Label->Content(), "won");
}

TEST_F(HudWidgetsTest, AnotherTextWhileTheModeIsOn) {
  auto& toggle = Add<HudModeToggle>([](GameObject& object, HudModeToggle& widget) {
    widget.OffObject = object.Child("Off");
    widget.Second = object.Child("2");
    widget.First = object.Child("1", [](GameObject& first) {
      first.AddComponent<MeshText>();
      first.AddComponent<LinkText>()->Key = "plain";
    });
  });
  auto text = toggle.First->GetComponent<MeshText>();
  SetText(std::string(HudModeToggle::OverrideKey), "");
  toggle.SetMode(true);
  EXPECT_FALSE(toggle.Mode);
  SetText(std::string(HudModeToggle::OverrideKey), "other");
  // The repeated call must not take the override for the text to return to, or switching off would
  // not bring back plain.
  toggle.SetMode(true);
  toggle.SetMode(true);
  EXPECT_EQ(text->Content(), "other");
  EXPECT_FALSE(toggle.OffObject->ActiveSelf());
  toggle.SetMode(false);
  EXPECT_EQ(text->Content(), "plain");
}

TEST_F(HudWidgetsTest, ObjectivesAnswerAWhileAfterTheirThreshold) {
  auto& view = Widget<ObjectiveReachedView>();
  IEntity& objective = Entity<>();
  auto& counter = objective.AddComponentOf<ObjectiveCounterComponent>();
  counter.Delay = 1;
  objective.AddComponentOf<ObjectiveThresholdComponent>([](auto& limit) { limit.Threshold = 2; });
  // The loop writes the component's own Count. Its wait of 1.5 seconds is longer than the delay of
  // 1, so an event at count 1, below the threshold of 2, would have shown its effect before the
  // second is sent.
  for (counter.Count = 1; counter.Count <= 2; ++counter.Count) {
    Run(1.5f);
    EXPECT_FALSE(view.Object->ActiveSelf());
    Send<ObjectiveCountedEvent>(objective);
  }
  Run(1.1f);
  EXPECT_TRUE(view.Object->ActiveSelf());
  // Deletion hides the view at once, without a frame in between.
  World().DeleteEntity(objective);
  EXPECT_FALSE(view.Object->ActiveSelf());
}

TEST(TimeSteps, TwoOfTheirOwnThenOneForEachMinute) {
  TimeStepConfig config;
  // An upper bound belongs to its step: 30 ends the first, 90 the second, and from there every 60
  // seconds add one, so 150 is in step 3 and 151 in step 4.
  const std::pair<float, int> cases[] = {{-1, 0}, {0, 0},  {30, 1},  {31, 2},  {60, 2},
                                         {90, 2}, {91, 3}, {150, 3}, {151, 4}, {211, 5}};
  for (auto [time, step] : cases) EXPECT_EQ(TimeStepRules::StepAt(config, time), step) << time;
  EXPECT_EQ(TimeStepRules::StepFor(config, 29, 0), 0);
  EXPECT_EQ(TimeStepRules::StepFor(config, 59, 0), 1);
  EXPECT_EQ(TimeStepRules::StepFor(config, 125, 40), 3);
  EXPECT_EQ(TimeStepRules::StepFor(config, 124, 40), 2);
  EXPECT_EQ(TimeStepRules::TimeToStep(config, 100, 31), 1);
  EXPECT_EQ(TimeStepRules::TimeToStep(config, 119, 32), 1);
  EXPECT_EQ(TimeStepRules::StepRemainder(config, 10, 40), 20);
  // 122 + 3 = 125, the time at which StepFor goes from 2 to 3 for the same 40.
  EXPECT_EQ(TimeStepRules::StepRemainder(config, 122, 40), 3);
  // There is no result to compare: the call has to come back for an endless time as well.
  TimeStepRules::StepAt(config, Mathf::Infinity);
}

TEST(CellSet, MarksEachCellOnce) {
  CellSet cells(2, 100);
  EXPECT_TRUE(cells.TryMark({1, 1, 1}));
  EXPECT_FALSE(cells.TryMark({1.5f, 0.2f, 1.9f}));
  EXPECT_TRUE(cells.TryMark({3, 1, 1}));
  EXPECT_TRUE(cells.TryMark({1, 3, 1}));
  // With cells of size 2 the point lies in cell 1, 2, 3, which gives 1 + (2 + 300) * 100 = 30201.
  EXPECT_EQ(cells.KeyOf({3, 5, 7}), 1 + (2 + 3 * 100) * 100);
  EXPECT_EQ(CellSet(2, 0).KeyOf({3, 5, 7}), 0);
}

TEST_F(HudWidgetsTest, StandingAmongOthers) {
  IEntity &self = Entity<>(), &other = Entity<>();
  // 10 is near 12 and below it, 15 is above and takes the lead. The 100 belongs to self and must
  // be ignored.
  NearStanding near{&self, 12, 3};
  near.Visit(self, 100);
  EXPECT_TRUE(near.Leading);
  near.Visit(other, 10);
  EXPECT_TRUE(near.Near && near.Leading);
  near.Visit(other, 15);
  EXPECT_FALSE(near.Leading);
  TieStanding tie{&self, 12};
  // An equal value keeps both flags; 11 ends the tie but not the lead.
  tie.Visit(other, 12);
  EXPECT_TRUE(tie.AllEqual && tie.Leading);
  tie.Visit(other, 11);
  EXPECT_TRUE(!tie.AllEqual && tie.Leading);
}

}  // namespace
}  // namespace game
