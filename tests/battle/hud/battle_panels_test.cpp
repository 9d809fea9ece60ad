/*
 * Tests the display of a battle from the outside: a test changes components or sends events, lets
 * frames pass and reads the texts, gauges and flags of the widgets. BattlePanels covers dialog,
 * cursor, chat, message feed, outcome and timers, with two players on opposite sides.
 * AmmunitionGauges covers the weapon's gauge, whose kind follows from the components the weapon
 * has when its vehicle is shown. Texts that a test does not set appear as their keys, which is why
 * keys such as hudOutcomeDraw are expected.
 */
#include <gtest/gtest.h>

#include "account/chat/battle_chat.h"
#include "account/chat/chat_panel.h"
#include "account/chat/chat_rows.h"
#include "account/chat/chat_text_box.h"
#include "account/chat/input_contexts.h"
#include "battle/hud/confirm_dialog.h"
#include "battle/hud/gauges/ammunition_gauges.h"
#include "battle/hud/gauges/ratio_text.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/hud_relays.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/messages/hud_names.h"
#include "battle/hud/messages/message_feed.h"
#include "battle/hud/messages/message_presenter.h"
#include "battle/hud/messages/team_event_message.h"
#include "battle/hud/panel_state.h"
#include "battle/hud/score/battle_outcome.h"
#include "battle/hud/status_widgets.h"
#include "battle/hud/timers/countdowns.h"
#include "battle/hud/toggled_overlay.h"
#include "battle/input/action_names.h"
#include "battle/input/cursor_rules.h"
#include "battle/input/input_binding.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/fire_events.h"
#include "battle/weapons/fire_states.h"
#include "battle/weapons/weapon_state.h"
#include "battle/world/battle_progress.h"
#include "battle/world/combined_parts.h"
#include "battle/world/objects/deploy_placement.h"
#include "battle/world/player.h"
#include "battle/world/trigger_state.h"
#include "battle/world/weapon_charge.h"
#include "feed_lines.h"
#include "framework/engine/event_dispatch.h"
#include "framework/entity.h"
#include "framework/injected.h"
#include "hud_test.h"
#include "menus/players/target_options.h"
#include "model/battle/battle.h"
#include "model/battle/mode_rules.h"
#include "model/groups.h"
#include "model/user/block_list.h"
#include "model/user/current_user.h"
#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "platform/machine/screen.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/testing.h"
#include "services/loop/game_time.h"
#include "ui/animation/clips.h"
#include "ui/layout/screen_fitting.h"
#include "ui/menu/screen_events.h"
#include "ui/numbers/formatted_value_label.h"

namespace game {
namespace {

// The entities are members and exist before the constructor's body runs. "Me" becomes the local
// player on side 1 and "Bob" stays an opponent on side 2; many expected texts depend on this. The
// F9 binding counts only in the mouse look context, so Looks() tells whether that context is
// active.
class BattlePanels : public HudTest {
 protected:
  BattlePanels() {
    me.AddComponentOf<LocalPlayerComponent>();
    options.GetComponentOf<CursorLockSetting>().LockCursor = true;
    input.RegisterBinding(std::make_shared<InputBinding>(InputBinding{
        .Query = {"Look", std::string(InputContexts::MouseLook)}, .Action = {"Test", "Look"}, .Keys = {KeyCode::F9}}));
    OwnVehicle();
    Frame();
  }

  // Reads the action while the key is down, then lets go and runs another frame, so that the next
  // question starts with the key up.
  bool Answers(std::string_view action, KeyCode key) {
    Press(key);
    Frame();
    const bool isHeld = input.IsActionHeld(action);
    Release(key);
    Frame();
    return isHeld;
  }
  bool Drives() { return Answers(DriveActions::Forward, KeyCode::W); }
  bool Looks() { return Answers("Look", KeyCode::F9); }
  bool IsTyping() { return Widget<BattleChatView>().Root->ActiveSelf(); }
  BattleConfirmDialog& Dialog() { return Widget<BattleConfirmDialog>(); }

  // The message goes to the battle, and the sender is named only by id. The optional function can
  // alter the message before it is sent.
  void Say(IEntity& sender, const std::string& text, const std::function<void(BattleChatMessageEvent&)>& change = {}) {
    BattleChatMessageEvent message;
    message.Text = text;
    message.Sender = sender.Id();
    if (change) change(message);
    Send(battle, message);
  }
  std::vector<Ref<ChatTextBox>> Rows() { return Display->GetComponentsInChildren<ChatTextBox>(); }

  IInputService& input = *Injected<IInputService>();
  IEntity &options = Entity<CursorLockSetting>(), &battle = Entity<BattleComponent, TeamBattleMarker>();
  IEntity &me = Player("Me", 1), &enemy = Player("Bob", 2);
};

TEST_F(BattlePanels, DialogOwnsCursorAndKeysUntilItIsGone) {
  EXPECT_TRUE(Looks());
  Cursor::LockState = CursorLockMode::Locked;
  Cursor::Visible = false;
  Tap(KeyCode::Escape);
  Send<LeaveQuestionEvent>(me);  // a second time must not save the freed cursor
  Run(0.5f);
  EXPECT_TRUE(me.HasComponentOf<DialogOpenMarker>());
  EXPECT_TRUE(*Cursor::Visible);
  EXPECT_FALSE(Drives());

  Tap(KeyCode::Escape);
  // The cursor returns to its saved state as soon as the dialog starts to close, but the driving
  // keys come back only when it has finished and DialogOpenMarker is gone.
  EXPECT_EQ(*Cursor::LockState, CursorLockMode::Locked);
  EXPECT_FALSE(*Cursor::Visible);
  EXPECT_FALSE(Drives());
  Run(0.5f);
  EXPECT_FALSE(me.HasComponentOf<DialogOpenMarker>());
  EXPECT_TRUE(Drives());
  EXPECT_TRUE(Looks());
}

TEST_F(BattlePanels, EscapeClosesTheOpenOverlayAlone) {
  Tap(KeyCode::Tab);
  Tap(KeyCode::Escape);
  // One press of Escape does one thing: with an overlay open it closes that, and the question
  // about leaving must not appear as well.
  EXPECT_FALSE(Widget<ToggledHudOverlay>().IsOpen());
  EXPECT_FALSE(Dialog().IsActiveAndEnabled());
  EXPECT_TRUE(Drives());
}

TEST_F(BattlePanels, DialogWarnsOnlyWhoLeavesARatedFightThatGoesOn) {
  // The comma operator sends the event first and then yields the two texts, so each call reads
  // what the dialog says about the state just set.
  const auto ask = [&] {
    return Send<LeaveQuestionEvent>(me), Dialog().TitleText->Content() + " " + Dialog().HintText->Content();
  };
  EXPECT_EQ(ask(), "hudLeaveTitle hudLeaveHint");
  // Markers are only added from here on, so each new one has to prevail over those before it. Once
  // the opponent is out the title is mild again, but the hint at a penalty stays until the player
  // counts as a late joiner.
  battle.AddComponentOf<LeavingCountsMarker>();
  EXPECT_EQ(ask(), "hudLeaveTitleDeserter hudLeaveHintPenalty");
  EXPECT_TRUE(Dialog().ExtraText->IsActive());
  enemy.AddComponentOf<ParticipantOutMarker>();
  EXPECT_EQ(ask(), "hudLeaveTitle hudLeaveHintPenalty");
  EXPECT_FALSE(Dialog().ExtraText->IsActive());
  me.AddComponentOf<LateJoinerMarker>();
  EXPECT_EQ(ask(), "hudLeaveTitle hudLeaveHint");
  me.AddComponentOf<SpecialCaseMarker>();
  EXPECT_EQ(ask(), "hudLeaveTitle hudLeaveHintSpecial");
}

TEST_F(BattlePanels, WayHomeWithoutAMenuAsksToLeave) {
  EventDispatch::ScheduleNew<MenuEntityRequest>();
  // The dialog is up as soon as the request is sent; no frame runs in between.
  EXPECT_TRUE(Dialog().IsActiveAndEnabled());
}

TEST_F(BattlePanels, OutcomeReplacesThePanel) {
  const auto end = [&](std::uint8_t state, std::uint8_t kind) {
    // The banner takes its text when a record is added, so the old record has to go before each
    // new one.
    battle.RemoveComponentIfPresent<OutcomeRecord>();
    battle.AddComponentOf<OutcomeRecord>(
        [&](auto& outcome) { outcome.State = state, outcome.Detail.emplace().Kind = kind; });
    return Widget<OutcomeBanner>().Label->Content();
  };
  battle.AddComponentOf<OutcomeRecord>();
  EXPECT_EQ(Widget<OutcomeBanner>().Label->Content(), "") << "there is no result to tell";
  EXPECT_EQ(end(1, 0), "hudOutcomeDraw");
  EXPECT_EQ(end(1, 7), "hudOutcomeSide1");
  EXPECT_EQ(end(1, 2), "hudOutcomeSide2");
  // The state comes before the kind: kind 2 gave side 2 with state 1, and with state 0 it gives no
  // winner.
  EXPECT_EQ(end(0, 2), "hudOutcomeNoWinner");
  // The winner is marked before the record arrives, because the text is read right after that.
  enemy.AddComponentOf<OutcomeWinnerMarker>();
  EXPECT_EQ(end(4, 2), "hudOutcomeWinner");
  Run(1);
  EXPECT_EQ(Widget<OutcomeBanner>().GetComponent<CanvasGroup>()->Alpha, 1);
  EXPECT_EQ(Widget<BattleHudPanel>().GetComponent<CanvasGroup>()->Alpha, 0);
}

TEST_F(BattlePanels, TypingTakesTheControlsAndEveryWayOutGivesThemBack) {
  // Ways 0 and 2 enter the chat by Return, 1 and 3 by T. Each pass must give everything back,
  // since the next one starts from there.
  const std::function<void()> waysOut[] = {[&] { Tap(KeyCode::Return); }, [&] { Tap(KeyCode::KeypadEnter); },
                                           [&] { Tap(KeyCode::Escape); }, [&] { Tap(KeyCode::Mouse0); }};
  for (int way = 0; way < 4; ++way) {
    SCOPED_TRACE(way);
    Tap(way % 2 ? KeyCode::T : KeyCode::Return);
    Frame();
    ASSERT_TRUE(IsTyping());
    EXPECT_FALSE(Widget<HudMessagePresenter>().Blocks.empty()) << "the cursor is needed elsewhere";
    EXPECT_FALSE(Drives());
    EXPECT_FALSE(Looks());
    waysOut[way]();
    Run(0.1f);
    EXPECT_FALSE(IsTyping());
    EXPECT_TRUE(Widget<HudMessagePresenter>().Blocks.empty());
    // Escape has been used up by the chat and must not also open the question about leaving.
    EXPECT_FALSE(Dialog().IsActiveAndEnabled());
    EXPECT_TRUE(Drives());
    EXPECT_TRUE(Looks());
  }
}

TEST_F(BattlePanels, FreeCursorKeySuspendsTheMouseLook) {
  Press(KeyCode::LeftAlt);
  Frame();
  // A request to resume the mouse look while Alt is still down must not win; only letting go of
  // the key brings the look back.
  Send<MouseLookResumeEvent>(options);
  EXPECT_FALSE(Looks());
  Release(KeyCode::LeftAlt);
  Frame();
  EXPECT_TRUE(Looks());
}

TEST_F(BattlePanels, ChosenChannelColoursThePromptUntilItIsGone) {
  IEntity &all = Entity<ChatChannelType>(), &team = Entity();
  team.AddComponentOf<ChatChannelType>([](auto& type) { type.Mode = 1; });
  const ChatPanel& panel = Widget<ChatPanel>();
  EXPECT_TRUE(all.HasComponentOf<ChatChannelSelected>());

  team.GetComponentOf<ChatEntityButton>().Choose();
  EXPECT_FALSE(all.HasComponentOf<ChatChannelSelected>());
  EXPECT_EQ(panel.NameText->Content(), "[hudChatGroup]");
  EXPECT_EQ(panel.Tint(), panel.ColorA);
  EXPECT_EQ(panel.BackgroundColor().A, 0.4f);
  // When the chosen channel disappears the choice falls back to the remaining one, so the prompt
  // never names a channel that is gone.
  World().DeleteEntity(team);
  EXPECT_TRUE(all.HasComponentOf<ChatChannelSelected>());
  EXPECT_EQ(panel.NameText->Content(), "[hudChatAll]");
}

TEST_F(BattlePanels, RowsAreColouredBySideAndIgnoredPlayersAreNotHeard) {
  const ChatLogPalette& palette = Widget<ChatLogPalette>();
  Say(me, "go");
  Say(enemy, "no", [](auto& message) { message.IsGroup = true; });
  // This is addressed to Bob himself and not to the local player, so it gets no row.
  Say(enemy, "psst", [&](auto& message) { message.Addressee = enemy.Id(); });
  IEntity& user = Entity<CurrentUserComponent>();
  // The list holds the key of the player's group, not the id of the entity that messages name as
  // their sender.
  user.AddComponentOf<BlockListComponent>().Ids.Add(enemy.GetComponentOf<PlayerGroupComponent>().Key);
  Say(enemy, "unheard");
  Say(enemy, "notice", [](auto& message) { message.IsSystem = true; });

  auto rows = Rows();
  // Left are "go", "no" and "notice". A system message passes the block list although it carries a
  // blocked sender, and it shows no name.
  ASSERT_EQ(rows.size(), 3u);
  EXPECT_EQ(rows[0]->Text->Content() + rows[0]->Message->Content(), "Me: go");
  EXPECT_EQ(rows[0]->Text->Color(), palette.OwnName);
  EXPECT_EQ(rows[1]->Text->Color(), palette.EnemyName);
  EXPECT_EQ(rows[1]->Message->Color(), palette.EnemyGroupMessage);
  EXPECT_EQ(rows[2]->Text->Content() + rows[2]->Message->Content(), "notice");
}

TEST_F(BattlePanels, LogShowsThreeRowsAndSixWhileTyping) {
  for (int i = 0; i < 8; ++i) Say(me, "go");
  const float row = Rows()[0]->GetComponent<RectTransform>()->Rect().Height;
  // With a height of zero the comparisons below would hold for any number of rows.
  ASSERT_GT(row, 0);
  EXPECT_NEAR(Widget<ChatLogHolder>().Window->Rect().Height, 3 * row, 0.01);
  EXPECT_FALSE(Widget<ChatPanel>().IsMarkerVisible());
  Tap(KeyCode::T);
  EXPECT_NEAR(Widget<ChatLogHolder>().Window->Rect().Height, 6 * row, 0.01);
  EXPECT_TRUE(Widget<ChatPanel>().IsMarkerVisible());
}

TEST_F(BattlePanels, FeedTellsWhoseVehicleWasLostAndHow) {
  SetText("hudLostFellDeep", "{name} of {side} fell deep");
  SetText("hudLostRammed", "{side} rammed {name}");
  auto& feed = *Widget<BattleMessageTemplates>().GetComponent<HudMessageFeed>();
  // Waits until the feed has taken up the message, then reads its newest line.
  const auto lastLine = [&] { return Run(3), LinesOf(feed).back(); };
  FallLossEvent fall;
  fall.IsDeep = true;
  Send(enemy, fall);
  EXPECT_EQ(lastLine(), "1 Bob of hudTheirs fell deep");
  // Without a local player there is no "ours" or "theirs", so sides are named by their team.
  me.RemoveComponentOf<LocalPlayerComponent>();
  enemy.AddComponentOf<CauseMarker>();
  Send<CollisionLossEvent>(enemy);
  EXPECT_EQ(lastLine(), "hudTeam2 rammed 1 Bob");
  // The general event does not say how the vehicle was lost, so there is no text for it and
  // sending it throws.
  EXPECT_THROW(Send<VehicleLostEvent>(enemy), ArgumentError);
}

TEST_F(BattlePanels, FeedTellsWhoseObjectiveWasTakenAndDelivered) {
  SetText("hudObjectiveTaken", "{relation} taken by {name}");
  SetText("hudObjectiveDelivered", "{name} for {relation}");
  auto& feed = *Widget<BattleMessageTemplates>().GetComponent<HudMessageFeed>();
  Run(0.2f);  // both have joined
  const auto tell = [&] {
    // Clearing first removes the lines about joining and those of the previous round, so the whole
    // feed can be compared.
    feed.Clear();
    for (IEntity* player : {&me, &enemy}) {
      Send<PlayerTookObjectiveEvent>(*player);
      Send<PlayerDeliveredObjectiveEvent>(*player);
    }
    return Run(0.5f), LinesOf(feed);
  };
  using Lines = std::vector<std::string>;
  // A taken objective is named from the other side, so the local player takes "theirs", while a
  // delivery counts for the player's own side. Without a local player both lines carry the team of
  // the player who acts.
  EXPECT_EQ(tell(),
            (Lines{"hudTheirs taken by 1 Me", "1 Me for hudOurs", "hudOurs taken by 1 Bob", "1 Bob for hudTheirs"}));
  me.RemoveComponentOf<LocalPlayerComponent>();
  EXPECT_EQ(tell(),
            (Lines{"hudTeam1 taken by 1 Me", "1 Me for hudTeam1", "hudTeam2 taken by 1 Bob", "1 Bob for hudTeam2"}));
}

TEST_F(BattlePanels, ReadyTextsAppearInTheFeed) {
  Run(0.2f);
  const auto& feed = *Widget<BattleMessageTemplates>().GetComponent<HudMessageFeed>();
  // Lines about joining are already there, so only those after this count are compared, in the
  // order in which the two texts were added.
  const std::size_t before = feed.View->Lines.size();
  Entity().AddComponentOf<BattleHintText>([](auto& text) { text.Text = "hint"; });
  Entity().AddComponentOf<HudTextComponent>([](auto& text) { text.Text = "text"; });
  Run(0.5f);
  const auto lines = LinesOf(feed);
  EXPECT_EQ(std::vector(lines.begin() + static_cast<int>(before), lines.end()),
            (std::vector<std::string>{"hint", "text"}));
}

TEST_F(BattlePanels, ScoresAreTimesWherePlayersCollectTime) {
  // The mode is changed while no map is there, and EnterMap() then sets up the display for it. The
  // widgets are therefore fetched only afterwards.
  World().DeleteEntity(*Map);
  Frame();
  battle.RemoveComponentOf<TeamBattleMarker>();
  battle.AddComponentOf<FreeForAllMarker>();
  battle.AddComponentOf<SurvivalModeMarker>();
  EnterMap();
  Frame();
  RatioText& ratio = Widget<RatioText>();
  ratio.SetLeft(65);
  ratio.SetRight(130);
  // 65 s are 1:05 and 130 s are 2:10.
  EXPECT_EQ(ratio.SecondText->Content(), "1:05/2:10");
  Widget<FormattedValueLabel>().SetValue(61);
  EXPECT_EQ(Widget<FormattedValueLabel>().Label->Content(), "1:01");
  EXPECT_FALSE(Widget<RemainderView>().GetGameObject()->ActiveSelf());
}

TEST_F(BattlePanels, LastSecondsOfTheTimeLimitAreCountedAloud) {
  const CountdownPanel& panel = *Widget<TimeLimitCountdown>().GetComponent<CountdownPanel>();
  battle.AddComponentOf<TimerStart>();
  // The timer has run for 0.5 s of 13, so 12.5 s are left. After 2.2 s it is 10.3 and the panel is
  // still hidden; one second later it is 9.3, the panel is open and its label holds 10.
  battle.AddComponentOf<TimerRunning>().Start.StartedAt = GameTime::Now() - 0.5f;
  battle.AddComponentOf<TimeLimit>().Seconds = 13;
  battle.AddComponentOf<BattleStartedComponent>();
  Run(2.2f);
  EXPECT_FALSE(panel.Holder->GetBool(ShownFlag));
  Run(1);
  EXPECT_TRUE(panel.Holder->GetBool(ShownFlag));
  EXPECT_EQ(panel.Label->Seconds, 10);
  EXPECT_EQ(panel.Caption->Content(), "hudCountdownEnd");
  // An outcome closes the countdown although the time limit has not run out.
  battle.AddComponentOf<OutcomeRecord>();
  Run(2);
  EXPECT_FALSE(panel.Holder->GetBool(ShownFlag));
}

TEST_F(BattlePanels, AnnouncedCountdownStopsAtOne) {
  const CountdownPanel& panel = *Widget<AnnouncedCountdown>().GetComponent<CountdownPanel>();
  CountdownAnnouncedEvent announcement;
  announcement.Seconds = 5;
  Send(battle, announcement);
  // The label starts one above the announced number.
  EXPECT_EQ(panel.Label->Seconds, 6);
  Run(7);
  // Seven seconds are more than the count needs, so this shows that it rests just at 1 and does
  // not run on to zero.
  EXPECT_NEAR(panel.Label->Seconds, 1.01, 0.011);
  Send<CountdownCancelledEvent>(battle);
  EXPECT_FALSE(panel.Holder->GetBool(ShownFlag));
}

TEST_F(BattlePanels, StandingCountsThoseWhoAreStillThere) {
  for (auto [player, score] : {std::pair(&me, 3), std::pair(&enemy, 4)}) {
    player->AddComponentOf<ParticipantCountComponent>([&](auto& count) { count.Present = 2, count.Score = score; });
  }
  const RatioText& ratio = Widget<RatioText>();
  // The second text sets the player's own score against the sum of both, 3 + 4 = 7, as long as
  // there is no limit.
  EXPECT_EQ(ratio.FirstText->Content() + " " + ratio.SecondText->Content(), "2/2 3/7");
  battle.AddComponentOf<ScoreLimitComponent>().Score = 20;
  World().DeleteEntity(enemy);
  Frame();
  // The score limit of 20 takes the place of the sum, and deleting the opponent lowers the
  // right-hand count from 2 to 1.
  EXPECT_EQ(ratio.FirstText->Content() + " " + ratio.SecondText->Content(), "2/1 3/20");
}

// A test gives the weapon the components that decide its kind of gauge and then calls Enter(),
// which shows the vehicle with the weapon already in its group. The gauge is read by Shown(), and
// its signals of being ready or not by States().
class AmmunitionGauges : public HudTest {
 protected:
  void Enter() {
    vehicle = &OwnVehicle();
    // The marker is taken away and added again so that whatever reacts to it finds the weapon in
    // the vehicle's group.
    vehicle->RemoveComponentOf<PartsShownMarker>();
    weapon.JoinGroup<VehicleGroupComponent>(*vehicle);
    vehicle->AddComponentOf<PartsShownMarker>();
    vehicle->AddComponentOf<ControlEnabledComponent>();
  }
  float Shown() { return Widget<BattleHudPanel>().SegmentValue(); }
  /// What the gauge has told since the last question: "+" ready, "-" not ready.
  std::string States() {
    std::string states;
    const auto& writes = Widget<BattleHudPanel>().SegmentGauge->GetComponent<Animator>()->Writes();
    for (; seen < writes.size(); ++seen) {
      if (writes[seen].Name == HudGauge::ReadyFlag) states += writes[seen].Value != 0 ? '+' : '-';
    }
    return states;
  }

  // The first write that States() has not yet read. Calling States() and ignoring the result skips
  // everything told so far.
  std::size_t seen = 0;
  IEntity& weapon = Entity<ShotCooldown>();
  IEntity* vehicle = nullptr;
};

TEST_F(AmmunitionGauges, MagazineEmptiesByShotsAndFillsShellByShell) {
  weapon.AddComponentOf<MagazineSettings>([](auto& magazine) { magazine.Capacity = 4, magazine.ReloadTime = 8; });
  weapon.AddComponentOf<ShellCount>().Count = 3;
  Enter();
  // On entry the gauge shows the full capacity. The shot then sets it to one less than the shell
  // count, 3 - 1 = 2.
  EXPECT_EQ(Shown(), 4);
  Send<FireEvent>(weapon);
  EXPECT_EQ(Shown(), 2);
  Send<ReloadStartedEvent>(weapon);
  Frame(3);
  Frame();
  // Four shells in 8 s are 2 s each, so 3 s make one whole shell and half of the next. The half
  // shows as a quarter, which gives 1.25.
  EXPECT_EQ(Shown(), 1.25f);
  Send<MagazineFullEvent>(weapon);
  Frame();
  EXPECT_EQ(Shown(), 4);
}

TEST_F(AmmunitionGauges, DrainFallsAlongACurve) {
  weapon.AddComponentOf<DrainDuration>().Seconds = 4;
  Enter();
  Send<DrainStartedEvent>(weapon);
  Frame(2);
  Frame();
  // Half of the 4 s have passed. A straight fall would show 0.5; the curve is slow at first and
  // gives 1 - 0.5 * 0.5 = 0.75.
  EXPECT_EQ(Shown(), 0.75f);
  Send<DrainEndedEvent>(weapon);
  DrainValueEvent refill;
  refill.Value = 0.5f;
  // After the drain has ended the gauge takes its value from this event directly.
  Send(weapon, refill);
  Frame();
  EXPECT_EQ(Shown(), 0.5f);
}

TEST_F(AmmunitionGauges, WeaponIsReadyWithChargeAndWithoutCooldown) {
  weapon.AddComponentOf<WeaponGaugeValue>().Value = 0.5f;
  float& charge = weapon.AddComponentOf<WeaponGaugeLimit>().Value;
  Enter();
  // The gauge follows WeaponGaugeLimit, and WeaponGaugeValue is the amount needed. Reaching 0.5
  // exactly is enough, while a running cooldown holds the weapon back even at 0.9.
  for (auto [value, cooldown, isReady] : {std::tuple(0.4f, 0.0f, false), {0.5f, 0.0f, true}, {0.9f, 1.0f, false}}) {
    charge = value;
    weapon.GetComponentOf<ShotCooldown>().Value = cooldown;
    Frame();
    EXPECT_EQ(Shown(), value);
    EXPECT_EQ(weapon.HasComponentOf<WeaponReadyMarker>(), isReady);
  }
}

TEST_F(AmmunitionGauges, ChargeIsCopiedAndFireWithoutItRefused) {
  for (bool isStream : {false, true}) {
    IEntity& gun = Entity<WeaponCharge>();
    // The two calls return references to different types, so both are cast to void to fit one
    // conditional expression.
    isStream ? void(gun.AddComponentOf<StreamChargeRates>()) : void(gun.AddComponentOf<ChargeFillRate>());
    IEntity& owner = OwnVehicle();
    gun.JoinGroup<VehicleGroupComponent>(owner);
    owner.RemoveComponentOf<PartsShownMarker>();
    owner.AddComponentOf<PartsShownMarker>();
    gun.GetComponentOf<WeaponCharge>().Value = 0.4f;
    // Drops the signals from showing the vehicle, so that the next answer covers the key press
    // alone.
    States();
    Frame();
    EXPECT_EQ(Shown(), 0.4f) << isStream;
    Tap(KeyCode::Space);
    EXPECT_EQ(States(), "-");
    gun.AddComponentOf<TriggerFiringState>();
    Tap(KeyCode::Space);
    // While the weapon is firing, the same key is no refused attempt, so nothing is signalled.
    EXPECT_EQ(States(), "");
    // Both entities go, so that the second pass finds only its own weapon and vehicle.
    World().DeleteEntity(gun);
    World().DeleteEntity(owner);
  }
  OwnVehicle().AddComponentOf<ChargeFullMarker>();
  Run(0.2f);
  EXPECT_EQ(LinesOf(*Widget<HudChargedText>().GetComponent<HudMessageFeed>()).back(), "hudCharged");
}

TEST_F(AmmunitionGauges, AbilityTellsOnceThatItIsReady) {
  float& charge = weapon.AddComponentOf<WeaponCharge>().Value;
  weapon.AddComponentOf<NeedsCharge>().Threshold = 0.5f;
  Enter();
  for (float value : {0.4f, 0.8f, 1.0f, 1.0f}) {
    charge = value;
    Frame();
    EXPECT_EQ(Shown(), value);
  }
  // Four frames, the last two at full charge, must yield a single signal.
  EXPECT_EQ(States(), "+");
  charge = 0.3f;
  Tap(KeyCode::Space);
  EXPECT_EQ(Shown(), 1) << "the ability is not available, and its gauge rests";
  weapon.AddComponentOf<AvailableMarker>();
  Tap(KeyCode::Space);
  EXPECT_EQ(Shown(), 0.3f);
  // Two presses were made since the last reading, one before and one after the ability became
  // available, and the charge of 0.3 is below the 0.5 needed in both.
  EXPECT_EQ(States(), "--");
}

TEST_F(AmmunitionGauges, SharesMoveTheSliderAndIncrementsPulse) {
  const Ref<Slider>& bar = Widget<RatioSliderView>().Bar;
  weapon.AddComponentOf<WeaponKindComponent>();
  weapon.AddComponentOf<MagazineSettings>().Capacity = 4;
  Enter();
  auto& ratio = weapon.AddComponentOf<RatioComponent>([](auto& share) { share.Value = 1, share.Full = 4; });
  EXPECT_EQ(bar->Value(), 0.25f);
  EXPECT_TRUE(bar->IsActiveAndEnabled());
  ratio.Value = 3;
  // The slider does not watch the component, so a changed value shows only after this event.
  Send<RatioChangedEvent>(weapon);
  EXPECT_EQ(bar->Value(), 0.75f);
  weapon.RemoveComponentOf<RatioComponent>();
  EXPECT_FALSE(bar->IsActiveAndEnabled());
  AmountIncrementEvent increment;
  increment.Value = 1.5f;
  States();
  Send(weapon, increment);
  Send(weapon, increment);
  // Increments are summed up, 1.5 + 1.5 = 3, and each one gives a pulse of its own.
  EXPECT_EQ(weapon.GetComponentOf<AccumulatedAmount>().Value, 3);
  EXPECT_EQ(States(), "++");
}

TEST_F(AmmunitionGauges, ReadinessFillsDrainsAndCounts) {
  float& readiness = weapon.AddComponentOf<WeaponReadiness>().Value;
  Enter();
  EXPECT_EQ(Widget<BattleHudPanel>().SegmentMax(), 2);
  readiness = 1.6f;
  Frame();
  EXPECT_EQ(Shown(), 1.6f);
  weapon.AddComponentOf<DrainingState>();
  readiness = 0.5f;
  States();
  Tap(KeyCode::Space);
  // While draining, readiness is a share of the value shown when the state began: 0.5 * 1.6 = 0.8.
  EXPECT_EQ(Shown(), 0.8f) << "half of what it was";
  EXPECT_EQ(States(), "-");
  weapon.RemoveComponentOf<DrainingState>();
  weapon.AddComponentOf<ResetState>();
  // The reset shows at once, without a frame.
  EXPECT_EQ(Shown(), 0);

  weapon.AddComponentOf<GaugeCountdownComponent>([](auto& countdown) {
    countdown.Duration = 10;
    countdown.Start = GameTime::Now() - 7;
  });
  Frame(0.001f);
  // 7 of the 10 s have passed. After another 3.1 s the countdown is past its end, and the gauge
  // stops at 1.
  EXPECT_NEAR(Shown(), 0.7f, 0.01f);
  Run(3.1f);
  EXPECT_EQ(Shown(), 1);
}

}  // namespace

TEST_F(HudTest, SmallWidgetsFitTheScreen) {
  // A width of 1280 still counts as narrow and halves the widget; 1281 leaves it at full size. The
  // square takes its side from the smaller dimension, here the height of 400, in both cases.
  for (auto [width, side, scale] : {std::tuple(1280, 400.0f, 0.5f), {1281, 400.0f, 1.0f}}) {
    Resize(width, 400);
    auto object = GameObject::Create("Widget", [](GameObject& widget) {
      widget.AddComponent<RectTransform>();
      widget.AddComponent<ScreenFitSquare>();
      auto scaler = widget.AddComponent<NarrowScreenScaler>();
      scaler->Targets = {&widget};
      scaler->Scale = Vector3::One * 0.5f;
    });
    Frame();
    EXPECT_EQ(object->GetComponent<RectTransform>()->SizeDelta(), Vector2(side, side));
    EXPECT_EQ(object->GetTransform()->LocalScale().X, scale);
  }
}

}  // namespace game
