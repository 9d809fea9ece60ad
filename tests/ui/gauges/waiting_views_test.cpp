/*
 * Tests the views a player sees while something takes time: busy panels, loading, countdowns,
 * timed progress, counters, upgrade slots, and the intro film, along with lights that depend on
 * quality. Views are made in a navigation world with their parts assigned in the build callback,
 * then started by a call, a field or an event. Time moves in chosen steps, either by frames of a
 * given length or by setting the wall clock, so the expected figures can be worked out by hand.
 */
#include "ui/gauges/waiting_views.h"

#include "content/assets/asset_request.h"
#include "menus/home/intro_video.h"
#include "menus/navigation/navigation_world.h"
#include "menus/stages/timed_progress_view.h"
#include "menus/upgrades/slot_counter_view.h"
#include "menus/upgrades/upgrade_levels.h"
#include "model/scenes/loading_status.h"
#include "platform/audio/video_player.h"
#include "platform/graphics/light.h"
#include "platform/machine/preferences.h"
#include "platform/machine/quality.h"
#include "render/lighting/quality_light.h"
#include "ui/animation/spinner.h"
#include "ui/gauges/curve_progress_counter.h"
#include "ui/gauges/fill_bar.h"

namespace game {
namespace {

class Waiting : public testing::Test, protected NavigationWorld {
 protected:
  Waiting() : NavigationWorld({"LoadingProgressSystem", "IntroVideoSystem"}) {}

  // Builds the intro with a film of ten seconds; it starts to matter only once a test goes to the
  // home menu.
  Ref<IntroVideoPanel> Intro() {
    return Make({400, 300}, [](GameObject& parent) {
      auto panel = IntroVideoPanel::Build(parent);
      panel->SetClip(New<VideoClip>("Intro", 4, 3, 10.0f));
      return panel;
    });
  }
};

TEST_F(Waiting, ABusyPanelIsGreyAndLocked) {
  SetText("step", "Step");
  auto panel = Make<BusyPanel>([](auto& view, GameObject& object) {
    object.AddComponent<CanvasGroup>();
    object.AddComponent<Button>();
    view.Spinner = Ui::Add<Image>(object, "Spinner");
    view.Caption = Ui::Label(object, "Caption");
    view.CaptionKey = {"step"};
  });
  // Busy comes first, so the second round proves that alpha, button and spinner are all restored.
  for (bool busy : {true, false}) {
    panel->SetBusy(busy);
    EXPECT_EQ(panel->GetComponent<CanvasGroup>()->Alpha, busy ? 0.6f : 1);
    EXPECT_EQ(panel->GetComponent<Button>()->Interactable(), !busy);
    EXPECT_EQ(IsShown(panel->Spinner), busy);
  }
  // 255 appears as 0, which is what adding one within eight bits gives.
  panel->SetStep(255);
  EXPECT_EQ(TextOf("Caption"), "Step 0");
}

TEST_F(Waiting, UnloadingIsReportedBeforeAndAfter) {
  Make<LoadingIndicator>()->UnloadUnused();
  EXPECT_EQ(WrittenLines().size(), 2u);
  // The second pair of lines needs frames to pass, so unloading is not finished when the call
  // returns.
  Frames(3);
  EXPECT_EQ(WrittenLines().size(), 4u);
}

TEST_F(Waiting, TheMarkOfAFillIsHiddenAtBothEnds) {
  auto bar = Make<CurveProgressFill>([](auto& view, GameObject& object) {
    view.Fill = Ui::Child(object, "Mark")->template GetComponent<RectTransform>();
    view.TopCurve = AnimationCurve::Linear(0, 0, 1, 20);
  });
  // The mark disappears at exactly 0 and 1 only; 1.2 is neither limited nor hidden and lands at
  // 480.
  for (auto [value, isShown] : {std::pair{0.0f, false}, {1.0f, false}, {1.2f, true}, {0.5f, true}}) {
    bar->SetProgress(value);
    EXPECT_EQ(IsShown(bar->Fill), isShown);
    EXPECT_FLOAT_EQ(bar->Fill->AnchoredPosition().X, 400 * value);
  }
  // The curve gives 10 for the last value, 0.5, and the top edge is moved down by that much.
  EXPECT_FLOAT_EQ(bar->Fill->OffsetMax().Y, -10);
}

TEST_F(Waiting, AButtonIsLockedUntilItsTimeIsUp) {
  SetText("timeLeft", "{seconds} s");
  Clocks().Wall = 1'000'000'000'000;
  auto label = Make<TimeLeftLabel>([](auto& view, GameObject& object) {
    view.Display = object.AddComponent<LayoutElement>();
    view.Button = Ui::AddButton(object, "Send");
    view.Label = Ui::Label(object, "Left");
  });
  label->Begin(60);
  // Starting from 60 seconds, 59.5 remaining reads as 60 and 58.9 as 59, so the figure isn't cut
  // off. The last step brings the total to 60.1, and the label disappears.
  for (auto [seconds, text] : {std::pair{0.5, "60 s"}, {0.6, "59 s"}, {59.0, "(not shown)"}}) {
    // The lock is checked before the clock moves on, so it still has to hold with 58.9 seconds
    // left.
    EXPECT_FALSE(label->Button->Interactable());
    // The wall clock counts ten million units a second.
    Clocks().Wall += static_cast<std::int64_t>(seconds * 1e7);
    Frame();
    EXPECT_EQ(TextOf("Left"), text);
  }
  EXPECT_TRUE(label->Button->Interactable());
  EXPECT_EQ(label->Display->PreferredHeight(), 50);
}

TEST_F(Waiting, ACountdownFinishesOnce) {
  SetText("count", "{0:0}");
  auto countdown = Make<CountdownText>([](auto& view, GameObject& object) {
    view.Label = object.AddComponent<Text>();
    view.Format = {"count"};
  });
  int finished = 0;
  countdown->OnFinished.AddListener([&] { ++finished; });
  countdown->Duration = 3;
  countdown->Begin();
  // After this single frame of 2 seconds the text still reads 3, the full duration.
  Frame(2);
  EXPECT_EQ(countdown->Label->Content(), "3");
  // Now 4 seconds have passed for a duration of 3. The surplus must neither call the listener
  // again nor push Remaining below 0.
  Pass(2);
  EXPECT_EQ(finished, 1);
  EXPECT_EQ(countdown->Remaining, 0);
}

TEST_F(Waiting, LoadingProgressIsKeptOnTheEntity) {
  IEntity& entity = Entity("map");
  LoadingProgressEvent news;
  for (float share : {0.25f, 0.5f}) {
    news.Progress = share;
    // The event carries the total so far, not the increase, so the component ends with 20 and not
    // 30.
    news.LoadedBytes += 10;
    Send(news, entity);
  }
  EXPECT_EQ(entity.GetComponentOf<LoadingPercentComponent>().Percent, 50);
  EXPECT_EQ(entity.GetComponentOf<LoadingStatusComponent>().Value, 20);
  EXPECT_EQ(Count("LoadingChangedEvent"), 2);
}

TEST_F(Waiting, TimedProgressRisesAtOnceAndSinksSlowly) {
  auto view = Make<TimedProgressView>([](auto& made, GameObject& object) {
    made.RunningPart = Ui::Label(object, "Percent")->GetGameObject();
    made.OtherPart = Ui::Child(object, "Other");
    made.RemainingLabel = Ui::Label(object, "Left");
    made.RemainingMirror = Ui::Label(object, "Mirror");
    made.Fill = Ui::Add<Image>(object, "Fill");
    made.Fill->SetFillAmount(0);
    made.Duration = 1e9f;
    made.EndTime = {1e9f};
  });
  // After the frame 20.1 of 100 seconds remain: 79.9 percent is cut to 79, and the fill rises
  // there without delay.
  view->Start(GameTime::Now() + 20.5f, 100, false);
  Frame(0.4f);
  EXPECT_EQ(TextOf("Percent") + " " + TextOf("Mirror"), "79% 00:20");
  // The new end puts the progress at about 0.10, below the 0.80 shown. After 0.1 seconds the fill
  // is halfway between them, at 0.45.
  view->Start(GameTime::Now() + 90, 100, true);
  Frame(0.1f);
  EXPECT_NEAR(view->Fill->FillAmount(), 0.45f, 0.001f);
  EXPECT_FALSE(Shown("Percent"));
}

TEST_F(Waiting, ACounterRunsAlongItsCurve) {
  auto counter = Make<CurveProgressCounter>([](auto& made, GameObject& object) {
    made.Slider = Ui::Add<Slider>(object, "Slider");
    made.Slider->SetMaxValue(1000);
    made.Text = Ui::Label(object, "Count");
    made.Target = object.AddComponent<Animator>()->GetGameObject();
    made.Curve = AnimationCurve::Linear(0, 0, 1, 1);
  });
  counter->From = 3, counter->To = 7, counter->Total = 7, counter->Duration = 2;
  // The request is a field and is picked up by the next frame, which is why an ordinary frame
  // precedes the measured one.
  counter->StartRequested = true;
  Frame();
  Frame(1.01f);
  // 1.01 of 2 seconds is 0.505 of the curve: 3 plus 4 times 0.505 is 5.02, written as 5. The
  // slider stands at about a hundred times that number.
  EXPECT_EQ(TextOf("Count"), "5 / 7");
  EXPECT_NEAR(counter->Slider->Value(), 502, 1);
  EXPECT_FALSE(WasSet(counter->Target, "Reached"));
  Frame(1);
  // Reaching the target sets its parameter and stops the counter; WasFull stays unset although the
  // target equals the total.
  EXPECT_TRUE(WasSet(counter->Target, "Reached") && !WasSet(counter->Target, "WasFull") && !counter->Running);
}

TEST_F(Waiting, TheLastLevelHasNoPlaceLeft) {
  auto view = Make<SlotCounterView>([](SlotCounterView& made, GameObject& object) {
    for (auto* text : {&made.CountText, &made.NextText, &made.ValueText}) *text = Ui::Label(object, "Text");
    for (auto* bar : {&made.CountFill, &made.ValueFill})
      *bar = Ui::Add<Image>(object, "Bar")->GetGameObject()->AddComponent<FillBar>();
    made.Marker = made.ExtraGraphic = Ui::Add<Image>(object, "Marker");
    made.MoreIndicator = Ui::Child(object, "More");
    made.FeatureOn = made.MoreWanted = true;
  });
  UpgradeLevels::Max = 5;
  // One level below the maximum there is still room, so the indicator shows and the marker keeps
  // its plain colour.
  view->SetCount(4);
  EXPECT_TRUE(Shown("More"));
  EXPECT_EQ(view->Marker->Color(), Color::White);
  view->SetValue(1);
  view->SetCount(5);
  // The texts come in the order they were made: count, next and value. The next number is 6 even
  // though the maximum is 5.
  EXPECT_THAT(Texts("Text"), ElementsAre("5", "6", "1"));
  EXPECT_TRUE(!Shown("More") && view->CountFill->Fill() == 1 && view->Marker->Color() == view->HighlightColor);
}

TEST_F(Waiting, LightsFollowTheLevelOfQuality) {
  // At level 2 the light keeps its intensity of 3, at level 1 it drops to 1, and at level 0 the
  // object is hidden as well, since that level is within the disabling limit.
  for (auto [level, intensity, isShown] : {std::tuple{2, 3.0f, true}, {1, 1.0f, true}, {0, 1.0f, false}}) {
    // The level is set before the light is made, and each round makes a new one.
    QualitySettings::SetQualityLevel(level, false);
    auto light = Make<QualityLight>([](auto& made, GameObject& object) {
      object.AddComponent<Light>()->Intensity = 3;
      made.DisableUpToLevel = 0;
    });
    EXPECT_EQ(light->GetComponent<Light>()->Intensity, intensity);
    EXPECT_EQ(IsShown(light), isShown);
  }
}

TEST_F(Waiting, TheIntroIsSkippedBySpaceAfterItsHintAndNeverComesAgain) {
  auto intro = Intro();
  // A key pressed before the home menu is reached neither skips the film nor brings up the hint.
  TapKey(KeyCode::Space);
  Menu->GoHome();
  Menu->GoHome();
  Pass(1);
  EXPECT_TRUE(intro && intro->Player->IsPlaying() && !Shown("Hint"));
  // These presses only bring up the hint; the film goes on until Space is pressed with the hint
  // visible.
  TapKey(KeyCode::Space);
  TapKey(KeyCode::A);
  Pass(1);
  ASSERT_TRUE(intro && Shown("Hint"));
  TapKey(KeyCode::Space);
  Pass(1);
  EXPECT_FALSE(intro);

  // A new panel in the same world is gone after one frame, because the intro has already been
  // seen.
  intro = Intro();
  Menu->GoHome();
  Frame();
  EXPECT_FALSE(intro);
}

TEST_F(Waiting, TheIntroEndsWithItsFilm) {
  auto intro = Intro();
  Menu->GoHome();
  // The film lasts 10 seconds: the panel is still there after 9 and gone after 11.
  Pass(9);
  EXPECT_TRUE(intro);
  Pass(2);
  EXPECT_FALSE(intro);
}

}  // namespace
}  // namespace game
