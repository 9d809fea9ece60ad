/*
 * Drives the timed widgets of the battle display with simulated time: countdown warnings, the
 * overlay, queued notifications, the team banner, element bars and the result counters. Tests put
 * components or events on entities, advance time with Run or Frame, and read what the widgets
 * show. The two result counters are built by Add instead, and their progress is set by hand
 * through AnimatedValue. Expected numbers follow from the time that has passed, so changing a Run
 * shifts the checks after it in the same test.
 */
#include "battle/hud/hud_test.h"
#include "battle/hud/messages/notification_queue.h"
#include "battle/hud/messages/team_event_banner.h"
#include "battle/hud/score/count_up.h"
#include "battle/hud/timers/countdown_warnings.h"
#include "battle/hud/timers/element_countdown.h"
#include "battle/hud/toggled_overlay.h"
#include "battle/world/battle_progress.h"
#include "battle/world/player.h"
#include "framework/scene/entity_behaviour.h"
#include "model/battle/team.h"

namespace game {
namespace {

class CountdownsTest : public HudTest {
 protected:
  /// A further widget with an entity of its own.
  template <class T>
  T& Add(const std::function<void(GameObject&, T&)>& build) {
    // Filled inside the Create callback and returned as a reference, so the widget lives as long
    // as its object, not as long as this variable.
    Ref<T> widget;
    GameObject::Create("Widget", [&](GameObject& object) {
      object.AddComponent<RectTransform>();
      widget = object.AddComponent<T>();
      build(object, *widget);
      // Added after build, so the widget's fields are already set when the entity behaviour
      // arrives.
      object.AddComponent<EntityBehaviour>()->EnableScoped = true;
    });
    return *widget;
  }
};

TEST_F(CountdownsTest, WarningsAppearOneByOne) {
  auto& warnings = Widget<CountdownWarnings>();
  // One character per warning, in the order of Entries: x for an active one, - for an inactive
  // one.
  auto shown = [&] {
    std::string text;
    for (auto& warning : warnings.Entries) text += warning->Object->ActiveSelf() ? 'x' : '-';
    return text;
  };
  IEntity& battle = Entity<>();
  battle.AddComponentOf<BattleTimeComponent>([](auto& times) { times.Left = 45; });
  battle.AddComponentOf<BattleStartedComponent>([](auto& start) { start.Time = GameTime::Now(); });
  Frame();
  EXPECT_EQ(shown(), "--");
  // 45 - 15.1 leaves 29.9 seconds, which brings up the second warning. The first belongs to a full
  // minute and is passed over, because the battle began below it.
  Run(15.1f);
  EXPECT_EQ(shown(), "-x") << "there never was a minute left";
  EXPECT_TRUE(GameObject::Find("WarningFlash (copy)"));
  Run(3.1f);
  EXPECT_FALSE(GameObject::Find("WarningFlash (copy)"));

  // About 18 seconds have passed, so 100 leaves about 82, above both warnings. The event alone
  // hides them, without a frame.
  battle.GetComponentOf<BattleTimeComponent>().Left = 100;
  Send<BattleTimeChangedEvent>(battle);
  EXPECT_EQ(shown(), "--");
  // Both thresholds are now behind at once, yet each frame shows just one warning, in order.
  battle.GetComponentOf<BattleTimeComponent>().Left = -100;
  Frame();
  EXPECT_EQ(shown(), "x-");
  Frame();
  EXPECT_EQ(shown(), "xx");
  warnings.Start(-1);
  EXPECT_EQ(warnings.NextThreshold, -1);
  EXPECT_THROW(warnings.ShowNext(), InvalidOperationError);
}

TEST_F(CountdownsTest, AnOverlayClosesByItself) {
  auto& overlay = Widget<ToggledHudOverlay>();
  Tap(KeyCode::Tab);
  EXPECT_TRUE(overlay.IsOpen());
  auto first = overlay.Instance;
  // Opening an open overlay replaces its instance, so the reference to the first one turns false
  // after a frame.
  overlay.SetOpen(true);
  Frame();
  EXPECT_FALSE(first);
  // 29.5 + 0.6 passes the 30 seconds after which the overlay closes. Its instance outlives IsOpen
  // for a moment and is gone 0.4 seconds later.
  Run(29.5f);
  EXPECT_TRUE(overlay.IsOpen());
  Run(0.6f);
  EXPECT_FALSE(overlay.IsOpen());
  EXPECT_TRUE(overlay.Instance);
  Run(0.4f);
  EXPECT_FALSE(overlay.Instance);
  Tap(KeyCode::Tab);
  Tap(KeyCode::Escape);
  EXPECT_FALSE(overlay.IsOpen());
}

TEST_F(CountdownsTest, NotificationsWaitForEachOther) {
  auto& queue = Widget<NotificationQueue>();
  SetText("hudPickedUp", "<{0}>");
  NotificationEvent event;
  IEntity& battle = Entity<>();
  // Sent with the default Code, which is shown as hudRepair; Code 1 is shown as hudShield.
  Send(battle, event);
  event.Code = 1;
  Send(battle, event);
  Run(0.4f);
  event.Code = 99;
  Send(battle, event);  // an unknown one is passed over
  // At 0.4 seconds the notification exists but is inactive. By 0.6 seconds Group has reached alpha
  // 0 and the notification is active.
  EXPECT_FALSE(queue.Current->GetGameObject()->ActiveSelf());
  Run(0.2f);
  EXPECT_EQ(queue.Group->Alpha, 0);
  EXPECT_TRUE(queue.Current->GetGameObject()->ActiveSelf());
  EXPECT_EQ(queue.Current->Label->Content(), "<hudRepair>");
  Run(2);
  EXPECT_EQ(queue.Current->Label->Content(), "<hudShield>");
  EXPECT_TRUE(queue.Current->GetGameObject()->ActiveSelf());
  // After the second notification Group is visible again and no child is left, so the unknown code
  // added no third wait.
  Run(2.6f);
  EXPECT_EQ(queue.Group->Alpha, 1);
  EXPECT_EQ(queue.GetTransform()->ChildCount(), 0);
}

TEST_F(CountdownsTest, ABannerTellsWhoseActionItIs) {
  auto& banner = Widget<TeamEventBanner>();
  IEntity& player = Entity<LocalPlayerComponent>();
  player.AddComponentOf<TeamComponent>([](auto& team) { team.Team = 1; });
  struct Case {
    std::uint8_t Acting, Subject;
    float Seconds;
    std::string Text, Time;
  };
  // The player is in team 1, so ActingTeam selects own or enemy, while the entity's own team gives
  // the number in the text. Subject 0 gives "-" but keeps the timer. Times are rounded down after
  // a frame has passed, so 9 seconds read 0:08, and an end in the past stays at 0:00.
  for (auto& [acting, subject, seconds, text, time] :
       {Case{1, 2, 65.5f, "hudOwnActionTeam2", "1:05"}, Case{2, 2, 9, "hudEnemyActionTeam2", "0:08"},
        Case{2, 1, -30, "hudEnemyActionTeam1", "0:00"}, Case{1, 0, 5, "-", "0:04"}}) {
    IEntity& side = Entity<>();
    side.AddComponentOf<TeamComponent>([&](auto& team) { team.Team = subject; });
    side.AddComponentOf<TeamActionComponent>([&](auto& action) {
      action.ActingTeam = acting;
      action.End = GameTime::Now() + seconds;
    });
    Frame();
    EXPECT_EQ(banner.Text->Content(), text);
    EXPECT_EQ(banner.Timer->GetComponent<Text>()->Content(), time);
  }
}

TEST_F(CountdownsTest, ElementsShowHowLongSomethingLasts) {
  auto& display = Widget<HudElementSpawner>();
  auto make = [&](float passed, std::uint8_t held) -> IEntity& {
    IEntity& shield = Entity<>();
    shield.AddComponentOf<ElementIconComponent>([](auto& icon) { icon.Key = "shield"; });
    // In milliseconds, while Start is in seconds: 10 seconds with 4 passed leave the 6 expected
    // below.
    shield.AddComponentOf<ElementDurationComponent>([](auto& duration) { duration.Duration = 10000; });
    shield.AddComponentOf<ElementStartComponent>([&](auto& start) {
      start.Start = GameTime::Now() - passed;
      start.Held = held;
    });
    shield.AddComponentOf<HudElementComponent>([](auto& element) { element.Kind = HudElementKind::Shield; });
    return shield;
  };
  IEntity& shield = make(4, 0);
  auto& countdown = shield.GetComponentOf<ElementCountdownBar>();
  EXPECT_EQ(countdown.Text->Content(), "6");
  EXPECT_EQ(shield.GetComponentOf<TeamColouredIcon>().Icon->Key, "shield");
  EXPECT_EQ(countdown.Bar->Color(), Color(0.25f, 0.55f, 1));
  Run(3);
  // The bar is measured against the time left when it appeared, not the whole duration: 3 of 6
  // seconds remain, which gives 0.5.
  EXPECT_NEAR(countdown.Bar->GetRectTransform()->AnchorMax().Y, 0.5f, 0.01f);
  EXPECT_EQ(make(20, 0).GetComponentOf<ElementCountdownBar>().Text->Content(), "0");
  // A held element does not count down: it shows HeldText, and its bar is still full after a
  // second.
  auto& held = make(4, 1).GetComponentOf<ElementCountdownBar>();
  Run(1);
  EXPECT_EQ(held.Text->Content(), ElementCountdownBar::HeldText);
  EXPECT_EQ(held.Bar->GetRectTransform()->AnchorMax().Y, 1);
  int elements = display.GetTransform()->ChildCount();
  World().DeleteEntity(shield);
  Frame();
  EXPECT_EQ(display.GetTransform()->ChildCount(), elements - 1);
}

// Counts the calls instead of setting a flag, so that a repeated finish is noticed.
struct EndCounter : Behaviour, ICountUpListener {
  int Ends = 0;
  void CountFinished() override { ++Ends; }
};

TEST_F(CountdownsTest, ExperienceCountsThroughTheLevels) {
  auto& end = Add<EndCounter>([](GameObject&, EndCounter&) {});
  auto& view = Add<LevelCountUp>([](GameObject& object, LevelCountUp& widget) {
    auto icon = [&](const char* name) {
      auto added = object.Child(name)->AddComponent<SpriteByKeyImage>();
      added->GetGameObject()->AddComponent<Image>();
      added->Names = added->Keys = {"1", "2", "3", "4"};
      return added;
    };
    widget.CurrentLevelIcon = icon("Now");
    widget.NextLevelIcon = icon("Next");
    widget.Bar = object.AddComponent<LevelProgressBar>();
    for (auto* text : {&widget.Bar->InLevelText, &widget.Bar->SpanText, &widget.Bar->GainText}) {
      *text = object.Child("Text")->AddComponent<Text>();
    }
    auto bar = object.Child("Bar");
    bar->AddComponent<RectTransform>();
    widget.Bar->Bar = bar->AddComponent<TwoLayerBar>();
    widget.Bar->Bar->Build();
  });
  // Counts from 50 to 300 through level limits 100, 250 and 500. The bar starts at 50 / 100 = 0.5,
  // and the gain reads 300 - 50 = 250.
  view.Play(end, 50, 300, {100, 250, 500});
  EXPECT_EQ(view.Bar->Bar->BaseValue, 0.5f);
  auto value = view.GetComponent<AnimatedValue>();
  int levels = 0;
  // Progress p stands for 50 + 250 * p: 0.3 gives 125 and passes the first limit, 0.9 gives 275
  // and passes the second, hence two level-up triggers. The repeated 1.0 proves that the end is
  // reported once, not on every further frame.
  for (float progress : {0.1f, 0.3f, 0.5f, 0.9f, 1.0f, 1.0f}) {
    value->Value = progress;
    Frame();
    EXPECT_EQ(end.Ends, progress == 1);
  }
  for (auto& write : view.GetComponent<Animator>()->Writes())
    levels += write.Name == AnimatedResultView::LevelUpTrigger;
  EXPECT_EQ(levels, 2);
  // In the last level all progress is new, so the base is 0 and the gain is (300 - 250) / (500 -
  // 250) = 0.2.
  EXPECT_EQ(view.Bar->Bar->BaseValue, 0);
  EXPECT_FLOAT_EQ(view.Bar->Bar->GainValue, 0.2f);
  EXPECT_EQ(view.Bar->GainText->Content(), "+250");
}

TEST_F(CountdownsTest, AmountsCountUp) {
  auto& end = Add<EndCounter>([](GameObject&, EndCounter&) {});
  auto& view = Add<AmountCountUp>([](GameObject& object, AmountCountUp& widget) {
    widget.Counter = object.AddComponent<DeltaCounterView>();
    widget.Counter->Label = object.Child("Number")->AddComponent<Text>();
    widget.PlusText = object.Child("Plus")->AddComponent<Text>();
  });
  view.Counter->SetValue(5000);
  view.Play(end, 100);
  view.GetComponent<AnimatedValue>()->Value = 0.25f;
  Frame();
  // A quarter of 100 is 25, and Base holds the 75 still to come.
  EXPECT_EQ(view.PlusText->Content(), "+25");
  EXPECT_EQ(view.Counter->Base, 75);
  EXPECT_EQ(end.Ends, 0);
  // An amount of 0 finishes without the test moving Value to 1, and the second frame must not
  // report it again.
  view.Play(end, 0);
  Frame();
  Frame();
  EXPECT_EQ(end.Ends, 1);
  EXPECT_EQ(view.PlusText->Content(), "");
}

}  // namespace
}  // namespace game
