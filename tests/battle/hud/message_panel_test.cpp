/*
 * Drives the message panel, the popup, the number label and the mode toggle through entities,
 * components and events, then reads the animator flag, alpha or text that results. Each fixture
 * creates its widget before the test body runs, so later world changes reach a widget that already
 * exists. Every Run adds to the timers started earlier in the same test, so the order and length
 * of the runs matter.
 */
#include "battle/camera/modes/camera_modes.h"
#include "battle/hud/hud_test.h"
#include "battle/hud/messages/message_popup.h"
#include "battle/hud/messages/message_presenter.h"
#include "battle/hud/messages/number_label.h"
#include "battle/hud/mode_toggle.h"
#include "battle/input/cursor_rules.h"
#include "battle/world/battle_progress.h"
#include "battle/world/player.h"
#include "framework/scene/entity_behaviour.h"
#include "model/battle/battle.h"
#include "platform/ui/mesh_text.h"
#include "ui/animation/clips.h"

namespace game {
namespace {

class MessagePanelTest : public HudTest {
 protected:
  HudMessagePresenter& panel = Widget<HudMessagePresenter>();
  bool IsShown() const { return panel.GetComponent<Animator>()->GetBool(ShownFlag); }
};

TEST_F(MessagePanelTest, ReasonsShowAndForbidIt) {
  panel.ClearReasons();
  panel.AddRequest("A", false);
  // The same name is added twice on purpose: a single RemoveRequest below is enough to hide the
  // panel, so requests are kept by name and not counted.
  panel.AddRequest("A", false);
  EXPECT_TRUE(IsShown());
  panel.AddBlock("B", false);
  EXPECT_FALSE(IsShown());
  panel.RemoveBlock("B", false);
  EXPECT_TRUE(IsShown());

  panel.GetGameObject()->SetActive(false);
  panel.RemoveRequest("A", false);
  EXPECT_TRUE(IsShown());  // it is told when it is back
  panel.GetGameObject()->SetActive(true);
  EXPECT_FALSE(IsShown());
  // The shown flag is false at this point, so the mode flag has to come out true without any
  // request.
  panel.Reapply();
  EXPECT_TRUE(panel.GetComponent<Animator>()->GetBool(HudMessagePresenter::ModeFlag));
}

TEST_F(MessagePanelTest, ShowsWhileThePlayerCannotDrive) {
  IEntity& vehicle = OwnVehicle();
  EXPECT_TRUE(IsShown());
  vehicle.AddComponentOf<ControlEnabledComponent>();
  EXPECT_FALSE(IsShown());
  // Control is still enabled here, so a destroyed vehicle must outweigh that component. The cursor
  // event that follows blocks the panel although this reason remains.
  vehicle.AddComponentOf<DestroyedComponent>();
  EXPECT_TRUE(IsShown());
  IEntity& options = Entity<>();
  Send<CursorNeededEvent>(options);
  EXPECT_FALSE(IsShown());
  Send<CursorReturnedEvent>(options);
  EXPECT_TRUE(IsShown());
  World().DeleteEntity(vehicle);
  EXPECT_FALSE(IsShown());
}

TEST_F(MessagePanelTest, EachAnnouncementHasItsFullTime) {
  // With control enabled, the missing ability to drive gives no reason to show the panel, which
  // leaves the announcement as the only one.
  OwnVehicle().AddComponentOf<ControlEnabledComponent>();
  IEntity& battle = Entity<>();
  HudAnnouncementEvent announcement;
  announcement.Seconds = 2;
  Send(battle, announcement);
  Run(1.5f);
  // The first announcement would end at 2 seconds. The second starts at 1.5 and lasts until 3.5,
  // so the panel is still shown at 3 and hidden at 4.
  Send(battle, announcement);
  Run(1.5f);
  EXPECT_TRUE(IsShown());
  Run(1);
  EXPECT_FALSE(IsShown());
}

TEST_F(MessagePanelTest, HintsShowOnceForSomeSeconds) {
  OwnVehicle().AddComponentOf<ControlEnabledComponent>();
  Run(0.1f);
  EXPECT_FALSE(IsShown());
  IEntity& player = Entity<LocalPlayerComponent>();
  Frame();
  EXPECT_TRUE(IsShown());
  Run(9.5f);
  EXPECT_TRUE(IsShown());
  Run(1);
  EXPECT_FALSE(IsShown());

  Send<HudHintEvent>(player);
  Run(6);
  // The second hint comes 6 seconds into the first. At 12 seconds the first would be over, as
  // hints end between 9.5 and 10.5 seconds, so the repeat must have extended the time.
  Send<HudHintEvent>(player);
  Run(6);
  EXPECT_TRUE(IsShown());
  Tap(KeyCode::LeftAlt);
  EXPECT_FALSE(IsShown());
  Run(10);
  EXPECT_FALSE(IsShown());
}

TEST_F(MessagePanelTest, AHintWaitsWhileThePlayerCannotDrive) {
  IEntity& vehicle = OwnVehicle();
  vehicle.AddComponentOf<ControlEnabledComponent>();
  Entity<LocalPlayerComponent>();
  Run(1);
  vehicle.RemoveComponentOf<ControlEnabledComponent>();
  // The hint has been active for 1 second and now spends 11 without control. Together that is
  // longer than a hint lasts, yet it must still show once control is back, so the time without
  // control does not use it up.
  Run(11);
  vehicle.AddComponentOf<ControlEnabledComponent>();
  EXPECT_TRUE(IsShown());
  Run(10.5f);
  EXPECT_FALSE(IsShown());
}

class MessagePopupTest : public HudTest {
 protected:
  HudMessagePopup& popup = Widget<HudMessagePopup>();
  float Alpha() const { return popup.GetComponent<CanvasGroup>()->Alpha; }
  void Announce(int code, int value) {
    IEntity& source = Entity<>();
    // The code is read from the source entity and only the value travels in the event, so the
    // component must be attached before sending.
    source.AddComponentOf<AnnouncementCodeComponent>([&](auto& component) { component.Code = code; });
    HudCodedAnnouncementEvent event;
    event.Value = value;
    Send(source, event);
    Run(0.5f);
  }
};

TEST_F(MessagePopupTest, CodesChooseThePopup) {
  auto other = Object::Instantiate(popup.GetGameObject(), popup.GetTransform()->Parent());
  auto table = GameObject::Create("Table", [&](GameObject& object) {
    // Code 7 leads to the copy through this table, while 41 reaches the original popup without an
    // entry here and 40 shows nothing.
    object.AddComponent<PopupTableComponent>()->Entries = {{7, other}};
    object.AddComponent<EntityBehaviour>()->EnableScoped = true;
  });
  Announce(40, 1);
  EXPECT_EQ(Alpha(), 0);
  Announce(41, 12);
  EXPECT_EQ(Alpha(), 1);
  EXPECT_EQ(popup.Counter->Text->Content(), "12");
  Announce(7, 3);
  EXPECT_EQ(Alpha(), 0);  // only one shows
  EXPECT_EQ(other->GetComponent<CanvasGroup>()->Alpha, 1);
  Run(5);
  EXPECT_EQ(other->GetComponent<CanvasGroup>()->Alpha, 0);
}

TEST_F(MessagePopupTest, TextsShowBelowTheTitle) {
  SetText("hudPopupDetail", "<{0}>");
  HudTextAnnouncementEvent event;
  event.Text = "Storm";
  popup.GetComponent<PopupSuppression>()->Suppressed = true;
  Send(Entity<>(), event);
  Run(0.5f);
  EXPECT_EQ(Alpha(), 0);
  popup.GetComponent<PopupSuppression>()->Suppressed = false;
  Send(Entity<>(), event);
  Run(0.5f);
  EXPECT_EQ(Alpha(), 1);
  EXPECT_EQ(popup.DetailText->Content(), "<Storm>");
  // An empty detail text switches its object off instead of leaving the previous text visible.
  popup.Show(1, 0, "");
  EXPECT_FALSE(popup.DetailText->GetGameObject()->ActiveSelf());
}

TEST_F(MessagePopupTest, TheBattleIsDarkerBehindIt) {
  Announce(41, 12);
  // The handle is copied so that the last check tests the object itself, which must be gone, and
  // not merely a field that was reset.
  const auto shade = popup.ExtraInstance;
  EXPECT_TRUE(shade);
  Run(4);
  EXPECT_FALSE(shade);
}

TEST_F(MessagePopupTest, ALabelShowsItsNewNumberForAWhile) {
  SetText("hudRound", "Round {0}");
  const auto& label = Widget<HudNumberLabel>();
  HudLabelEvent round;
  round.Argument = 3;
  Send(Entity<>(), round);
  Frame();
  EXPECT_EQ(label.Text->Content(), "Round 3");
  EXPECT_GT(label.GetComponent<CanvasGroup>()->Alpha, 0.9f);
  Run(5);
  EXPECT_EQ(label.GetComponent<CanvasGroup>()->Alpha, 0);
}

TEST_F(MessagePanelTest, TheHintIsForWhatThePlayerDoes) {
  SetText(std::string(HudModeToggle::OverrideKey), "in battle");
  const auto& toggle = Widget<HudModeToggle>();
  const auto hint = [&] { return toggle.First->ActiveSelf() ? toggle.First->GetComponent<MeshText>()->Content() : ""; };
  IEntity& battle = Entity<BattleComponent, BattleWaitingComponent>();
  Frame();
  // No text is set for this key in the test, so the key itself is the expected content.
  EXPECT_EQ(hint(), "hudHint");
  EXPECT_TRUE(toggle.OffObject->ActiveSelf());
  battle.RemoveComponentOf<BattleWaitingComponent>();
  EXPECT_EQ(hint(), "in battle");
  EXPECT_FALSE(toggle.OffObject->ActiveSelf());
  // The marker swaps the first hint for the second, and deleting its entity must bring the first
  // one back.
  IEntity& camera = Entity<FreeModeMarker>();
  EXPECT_TRUE(toggle.Second->ActiveSelf());
  EXPECT_EQ(hint(), "");
  World().DeleteEntity(camera);
  EXPECT_EQ(hint(), "in battle");
}

}  // namespace
}  // namespace game
