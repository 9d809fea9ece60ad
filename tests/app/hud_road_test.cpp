/*
 * Plays battles against a practice server in the same process and checks what the battle display
 * shows. Each test builds a PracticeMachine with a GameRun on it, reaches a battle, changes
 * entities through the ServerClient or presses keys, and then reads texts, nodes or the display
 * panel. Changes reach the display only as time passes, so the order is change, Run or Until,
 * check. Entities are addressed by their distance from the id of the player's vehicle, such as own
 * + 100 for its weapon and own - 190 for its side.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "account/chat/battle_chat.h"
#include "account/chat/chat_rows.h"
#include "app/autopilot/self_drive.h"
#include "app/battle_run.h"
#include "battle/hud/gauges/ammunition_gauges.h"
#include "battle/hud/gauges/value_gauge.h"
#include "battle/hud/gauges/weapon_gauges.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/markers/screen_follower.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/messages/message_popup.h"
#include "battle/hud/messages/notification_queue.h"
#include "battle/hud/messages/player_news.h"
#include "battle/hud/messages/team_event_banner.h"
#include "battle/hud/score/score_feed.h"
#include "battle/hud/slots/slot_indicator.h"
#include "battle/hud/timers/element_countdown.h"
#include "battle/teams/team_relations.h"
#include "content/assets/asset_request.h"
#include "framework/engine/iengine.h"
#include "framework/make.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/slot_state.h"
#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "platform/machine/screen.h"
#include "platform/machine/testing.h"
#include "platform/ui/canvas_group.h"
#include "practice/practice_items.h"
#include "practice/practice_player.h"
#include "services/boot/engine_state.h"

namespace game {
namespace {

/// Lists texts of the display that are outside the screen or overlap. Texts that follow vehicles are ignored.
std::string BadlyPlacedTexts() {
  // Holds the texts accepted so far with their areas. A new text is compared only with earlier
  // ones, so an overlapping pair is reported once.
  std::vector<std::pair<Ref<Text>, Rect>> seen;
  std::string bad;
  for (const auto& text : test::GameRun::Shown("Hud")->GetComponentsInChildren<Text>()) {
    float alpha = 1;
    // The factors of nested groups multiply: 0.2 inside 0.2 gives 0.04, which the next check skips
    // as invisible. A text without a group keeps 1.
    for (const auto& group : text->GetComponentsInParent<CanvasGroup>()) alpha *= group->Alpha;
    if (alpha < 0.05f || text->Content().empty() || text->GetComponentInParent<EdgeMarkerView>()) continue;
    // Corner 0 is the lower left and corner 2 the upper right of the rectangle given to the text.
    // The text itself can be smaller, so its preferred size is placed inside this room.
    const auto corners = text->GetRectTransform()->GetWorldCorners();
    const float width = text->PreferredWidth(), height = text->PreferredHeight(), room = corners[2].X - corners[0].X;
    // The alignment counts row by row from the upper left: the remainder by 3 selects left, centre
    // or right, the quotient selects top, middle or bottom. A text 40 wide in a room of 100 that
    // begins at X = 10 starts at 10, 40 or 70.
    const int alignment = static_cast<int>(text->Alignment());
    // One unit is taken off the width and the height, so that texts that merely touch do not count
    // as overlapping.
    const Rect area{
        corners[0].X + (room - width) * 0.5f * static_cast<float>(alignment % 3),
        corners[2].Y - height - (corners[2].Y - corners[0].Y - height) * 0.5f * static_cast<float>(alignment / 3),
        width - 1, height - 1};
    if (area.XMin() < 0 || area.YMin() < 0 || area.XMax() > static_cast<float>(Screen::Width()) ||
        area.YMax() > static_cast<float>(Screen::Height()))
      bad += text->Content() + " is outside\n";
    // A text that is outside the screen still takes part here, so one text can add several lines.
    for (auto& [other, place] : seen) {
      if (area.Overlaps(place)) bad += text->Content() + " covers " + other->Content() + "\n";
    }
    seen.emplace_back(text, area);
  }
  return bad;
}

// Goes through a single battle in one run, so each step starts from what the step before left open
// or closed. A chat line or window left open by mistake would change what the next key does.
TEST(HudRoad, PlayerChatsAndLeavesTheBattle) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  // This flag gets the game into a battle, since the test itself presses nothing before it waits
  // for the vehicle.
  SelfDrive::PressesPlay() = true;
  // The argument only passes its type. IsRunning is asked first, so that no nodes are selected
  // before the engine runs.
  const auto isThere = []<class N>(N) { return EngineState::IsRunning() && !IEngine::Select<N>().empty(); };
  ASSERT_TRUE(run.Until([&] { return isThere(HudNodes::OwnVehicle()); }));
  run.Run(1);
  EXPECT_EQ(run.TextOf("StartCountdown/Caption"), "The battle begins in");
  EXPECT_EQ(run.TextOf("Scores/First"), "0");
  EXPECT_EQ(BadlyPlacedTexts(), "");
  const auto followers = Object::FindObjectsOfType<ScreenFollower>();
  EXPECT_EQ(followers.size(), 5u);
  EXPECT_EQ(std::ranges::count_if(followers, [](auto& follower) { return follower->Pinned; }), 2)
      << "two other vehicles of the own side";

  // The vehicle exists during the countdown already. The keys are tried only once it can also be
  // selected as a driving vehicle.
  ASSERT_TRUE(run.Until([&] { return isThere(HudNodes::DrivingVehicle()); }));
  // The first Tab opens the list of keys and the second closes it, which the check after the loop
  // of presses confirms.
  Tap(KeyCode::Tab);
  run.Run(0.1f);
  EXPECT_TRUE(run.TextOf("Lines/hudKeysWeapon").ends_with("</b> set off your mines"));
  EXPECT_FALSE(run.Shown("Lines/hudKeysTilt")) << "this gun cannot be tilted";
  EXPECT_TRUE(run.Shown("Lines/hudKeysSight"));
  Tap(KeyCode::Tab);
  // Five presses begin and end with visible scores, so the key is tried in both directions more
  // than once.
  for (bool showsScores : {true, false, true, false, true}) {
    Tap(KeyCode::Backslash);
    run.Run(0.1f);
    EXPECT_EQ(static_cast<bool>(run.Shown("Scores/First")), showsScores);
  }
  EXPECT_FALSE(run.Shown("Lines/hudKeysWeapon"));

  // Alt is held while Return opens the chat and is released before the typing. The pointer has to
  // stay visible after the release.
  Press(KeyCode::LeftAlt);
  run.Run(0.1f);
  Tap(KeyCode::Return);
  run.Run(0.1f);
  Release(KeyCode::LeftAlt);
  run.Run(0.1f);
  EXPECT_TRUE(*Cursor::Visible) << "the mouse can choose a chat channel";
  EXPECT_EQ(BadlyPlacedTexts(), "");
  Type("luck");
  run.Run(0.1f);
  Tap(KeyCode::UpArrow);  // moves the caret to the start of the line, and does not select another control
  run.Run(0.1f);
  Type("good \r");
  // The caret stood at the start of the line, so "good " went in front of "luck". The carriage
  // return sent the line, and its row is waited for instead of being expected at once.
  EXPECT_TRUE(run.Until([&] { return run.TextOf("Rows/BattleChatRow (copy)/Message") == "good luck"; }, 300));

  Tap(KeyCode::Return);
  run.Run(0.1f);
  // The channel is found by its caption. No click into the input field follows, so the typed word
  // arrives only if the field takes up the writing again by itself.
  for (const auto& channel : Object::FindObjectsOfType<ChatEntityButton>()) {
    if (channel->GetComponentInChildren<Text>()->Content() == "Team") Click(channel);
  }
  run.Run(0.1f);
  Type("north\r");
  const auto isNorth = [](const Ref<Text>& text) { return text->Content() == "north"; };
  EXPECT_TRUE(
      run.Until([&] { return std::ranges::any_of(run.Shown("Hud")->GetComponentsInChildren<Text>(), isNorth); }, 300))
      << "the player can write on after choosing a channel";

  Tap(KeyCode::Mouse0);  // the player shoots, then opens and closes the question about leaving
  // Time passes before each key, so that the shot, the opening and the closing are handled one
  // after the other. Escape opens the question, and Return closes it without leaving the battle.
  for (auto key : {KeyCode::Escape, KeyCode::Return}) {
    run.Run(0.1f);
    Tap(key);
  }
  run.Run(0.5f);
  EXPECT_FALSE(run.Shown("Buttons/Leave"));

  Tap(KeyCode::Escape);
  run.Run(0.1f);
  for (bool hasFocus : {false, true}) {  // the player switches to another window and back; the pointer must still work
    Focus(hasFocus);
    run.Run(0.1f);
  }
  run.Click("Buttons/Leave");
  // Both conditions are needed: the battle has to be gone from the engine, and the display from
  // the screen.
  EXPECT_TRUE(run.Until([&] { return !isThere(HudNodes::Battle()) && !run.Shown("Hud"); }, 300));
}

// Builds a score event of type T worth 25 points, the number in expected texts such as "+25 hit".
// T needs an Amount and must derive from EcsEvent.
template <class T>
std::shared_ptr<EcsEvent> Award() {
  return Make<T>([](auto& award) { award.Amount = 25; });
}

/// Shares everything that the display can show about the player's vehicle and the battle.
void FillDisplay(ServerClient& server, EntityId own) {
  // New entities get consecutive ids from here on, far from the ids close to own that the tests
  // look up.
  EntityId id = own + 5000;
  // The same group component goes into each slot and ties it to the player's vehicle.
  const auto group = std::make_shared<VehicleGroupComponent>(own);
  // The rows cover a slot that cools down, one with some of its charges, full ones and an empty
  // one. They are not sorted by Index, and 5 is left out.
  const struct {
    int Index, Charges, Max;
    float Left;  // seconds left of the cooldown
    const char* Icon;
  } slots[] = {{3, 1, 1, 8.4f, "shield"},
               {1, 1, 2, 19, "boost"},
               {4, 3, 3, 0, "mine"},
               {2, 0, 1, 0, "target"},
               {6, 1, 1, 0, "strike"}};
  for (const auto& slot : slots) {
    std::vector<ComponentPointer> parts{
        group, std::make_shared<SlotUsableComponent>(),
        Make<SlotIndexComponent>([&](auto& place) { place.Index = static_cast<std::uint8_t>(slot.Index); }),
        Make<SlotIconComponent>([&](auto& icon) { icon.Key = slot.Icon; }),
        Make<SlotChargesComponent>([&](auto& charges) {
          charges.Max = slot.Max;
          charges.Charges = slot.Charges;
        })};
    // A slot with no time left gets no cooldown component at all, rather than one that has run
    // out.
    if (slot.Left > 0) {
      parts.push_back(Make<SlotCooldownComponent>([&](auto& cooldown) {
        // Duration is in milliseconds and Start in seconds. With 8.4 s left, the start lies 20 -
        // 8.4 = 11.6 s back.
        cooldown.Duration = 20000;
        cooldown.Start = GameTime::Now() - (20 - slot.Left);
      }));
    }
    if (slot.Charges == 0) parts.push_back(std::make_shared<SlotOverlayMarker>());
    server.Share(id++, parts, "slot");
  }
  for (std::uint8_t mode : {0, 1}) {
    server.Share(id++, {Make<ChatChannelType>([=](auto& channel) { channel.Mode = mode; })});
  }
  for (const char* kind : {"boost", "shield"}) {
    // Both elements are of the kind Boost and differ only in their icon. They started 12 s ago, so
    // they are not shown as new.
    server.Share(id++, {Make<HudElementComponent>([](auto& element) { element.Kind = HudElementKind::Boost; }),
                        Make<ElementIconComponent>([&](auto& icon) { icon.Key = kind; }),
                        Make<ElementDurationComponent>([](auto& duration) { duration.Duration = 30000; }),
                        Make<ElementStartComponent>([](auto& start) { start.Start = GameTime::Now() - 12; })});
  }
  server.Share(id++, {Make<GaugeValueComponent>([](auto& gauge) { gauge.Value = 0.4f; })});
  server.Share(id++, {Make<RatioComponent>([](auto& ratio) { ratio.Value = 0.7f; })});
  server.Share(id++, {Make<MarkerPointComponent>([](auto& point) { point.X = -200; })});
  ServerEntity& weapon = server.Get(own + 100);
  server.Add(weapon, Make<ShellCount>([](auto& shells) { shells.Count = 4; }));
  // The weapon already has magazine settings, so the old component is removed before the new one
  // is added. With 4 shells in a magazine for 5, one place stays empty.
  server.Remove<MagazineSettings>(weapon);
  server.Add(weapon, Make<MagazineSettings>([](auto& magazine) { magazine.Capacity = 5; }));
  server.Add(server.Get(own - 190), Make<TeamActionComponent>([](auto& action) {
               action.ActingTeam = 1;
               action.End = GameTime::Now() + 60;
             }));
}

// Gives the display one state after another, and checks that it returns to the usual one when the
// cause is removed.
TEST(HudRoad, DisplayShowsTheStateThatTheServerLeaves) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  const EntityId own = test::EnterBattle(run).Id();
  ServerClient& server = machine.Server.Player().Client;
  run.Run(1);
  // The panel is held by reference while the display is hidden and shown again below, so it has to
  // remain the same object.
  const BattleHudPanel& panel = *IEngine::NodesOfType<HudNodes::Display>()[0].Panel;
  // Remembers the segments of the loaded gun for the comparison after the countdown.
  const float whole = panel.SegmentMax();

  ServerEntity& gun = server.Get(own + 100);
  // A countdown switches the gauge to 2 segments. In the second pass the old component is removed
  // and the new one added with no time in between, so the display has to handle both together.
  for (int i = 0; i < 2; ++i) {  // the second countdown replaces the first
    if (i > 0) server.Remove<GaugeCountdownComponent>(gun);
    server.Add(gun, Make<GaugeCountdownComponent>([](auto& countdown) { countdown.Duration = 5; }));
    run.Run(0.1f);
    EXPECT_EQ(panel.SegmentMax(), 2);
  }
  server.Remove<GaugeCountdownComponent>(gun);
  run.Run(0.1f);
  EXPECT_EQ(panel.SegmentMax(), whole);
  EXPECT_EQ(panel.SegmentValue(), whole) << "the gun is loaded";

  const auto group = std::make_shared<VehicleGroupComponent>(own);
  EntityId id = own + 5000;
  // The first gun goes away, and the reference to it is not used after this line. A new entity in
  // the same vehicle group takes its place with 2 of 4 shells.
  server.Unshare(gun.Id());
  server.Share(id++, {group, Make<MagazineSettings>([](auto& magazine) { magazine.Capacity = 4; }),
                      Make<ShellCount>([](auto& shells) { shells.Count = 2; })});
  run.Run(0.1f);
  EXPECT_EQ(panel.SegmentMax(), 4);
  EXPECT_EQ(panel.SegmentValue(), 2);

  server.Share(id, {group, std::make_shared<SlotUsableComponent>(), std::make_shared<SlotIconComponent>(),
                    Make<SlotIndexComponent>([](auto& place) { place.Index = 6; }),
                    Make<SlotChargesComponent>([](auto& charges) { charges.Max = charges.Charges = 1; }),
                    Make<SlotRateComponent>([](auto& rate) { rate.Factor = 2; }),
                    Make<SlotCooldownComponent>([](auto& cooldown) {
                      cooldown.Duration = 4000;
                      cooldown.Start = GameTime::Now();
                    })});
  run.Run(1);
  const HudSlotIndicator& slot = EntityLookup::GetEntityById(id).GetComponentOf<HudSlotIndicator>();
  // At a factor of 2 the cooldown of 4000 ms lasts 2 s, so the fill stands at 0.5 after the run of
  // 1 s. The tolerance leaves room for the length of a frame.
  EXPECT_NEAR(slot.TimerFill->FillAmount(), 0.5f, 0.05f);
  // The component is changed before the event is sent. The event is built without a rate, so the
  // new factor has to be in place when it is handled.
  server.Change<SlotRateComponent>(server.Get(id), [](auto& rate) { rate.Factor = 1; });
  server.Send(std::make_shared<SlotRateChangedEvent>(), {&server.Get(id)});
  run.Run(0.1f);
  EXPECT_FALSE(slot.ScaledMode);

  server.Share(++id, {Make<StatusTextComponent>([](auto& status) { status.Text = "Look out"; })});
  run.Run(0.1f);
  // Alt is held during both taps of Slash. The status text has to survive while the display is
  // hidden.
  Press(KeyCode::LeftAlt);
  for (int i = 0; i < 2; ++i) {  // hides and shows the display
    Tap(KeyCode::Slash);
    run.Run(1);
  }
  Release(KeyCode::LeftAlt);
  ASSERT_EQ(panel.StatusLabel->CurrentText, "Look out");
  server.Unshare(id);
  run.Run(0.1f);
  EXPECT_EQ(panel.StatusLabel->CurrentText, "Fight!");

  // own + 1 is another vehicle of the player's side, and own + 101 is its weapon. Both are taken
  // away, weapon first, while the entity that links to the vehicle stays and has to keep its
  // marker.
  const EntityId friendly = own + 1;
  server.Share(++id, {Make<ContactLinkComponent>([&](auto& link) { link.Entity = server.Get(friendly).Share(); })});
  run.Run(0.1f);
  for (EntityId part : {friendly + 100, friendly}) server.Unshare(part);
  run.Run(0.1f);
  EXPECT_TRUE(EntityLookup::GetEntityById(id).HasComponentOf<FriendlyContactMarker>())
      << "the object still belongs to the player's side";
}

// Sets up many states at once for the calls of Look. The text of the tooltip is the one thing
// compared here.
TEST(HudRoad, FullDisplayIsReadable) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  const EntityId own = test::EnterBattle(run).Id();
  ServerClient& server = machine.Server.Player().Client;
  FillDisplay(server, own);
  run.Run(0.3f);
  Tap(KeyCode::Space);
  // The target is relative to own. The run after each event lets it reach the display before the
  // next one is sent.
  const auto tell = [&](const std::shared_ptr<EcsEvent>& event, EntityId target) {
    server.Send(event, {&server.Get(own + target)});
    run.Run(0.2f);
  };
  // The players have the ids own - 100 to own - 95, so the target number - 101 and the sender own
  // - 101 + number are the same player. Odd and even numbers write different lines.
  for (int number = 1; number <= 6; ++number) {
    tell(std::make_shared<PlayerAwayEvent>(), number - 101);
    tell(Make<BattleChatMessageEvent>([&](auto& message) {
           message.Text = number % 2 == 0 ? "same to you" : "I take the left side";
           message.Sender = own - 101 + number;
         }),
         -200);
  }
  Press(KeyCode::LeftAlt);  // shows the pointer
  run.Run(0.1f);
  MoveTo(run.Shown("Slot0/SlotIndicator (copy)"));
  run.Run(0.5f);
  EXPECT_EQ(run.TextOf("Tooltip/View"), "Repair kit: repairs the hull");
  run.Look("battle-tooltip");
  Release(KeyCode::LeftAlt);
  // Both passes send the same events. H is tapped at the end of a pass, so the second picture
  // shows what the key has changed. The chat line is sent before that, so that H does not end up
  // in the open text.
  for (int layout : {1, 2}) {
    server.Change<HealthComponent>(server.Get(own), [](auto& health) { health.Value = 640; });  // the vehicle is hit
    tell(std::make_shared<HealthChangedEvent>(), 0);
    tell(Make<HudTextAnnouncementEvent>([](auto& news) { news.Text = "The bridge is open"; }), -200);
    tell(Award<HitScoreEvent>(), -100);
    tell(Award<AssistScoreEvent>(), -100);
    tell(Make<NotificationEvent>([](auto& notice) { notice.Code = 1; }), -100);
    Tap(KeyCode::Return);
    run.Run(0.2f);
    Type("go for it");
    run.Look(FormatText("battle-full-{0}", layout), 0.1f);
    Type("\r");
    Tap(KeyCode::H);
    run.Run(0.3f);
  }
}

TEST(HudRoad, DisplayIsTheSameOnTheNextMap) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  test::EnterBattle(run);
  // The strength comes from the practice stock, so the expected text follows the item. The format
  // separates thousands: 1500 would read 1,500.
  const std::string health = FormatNumber(PracticeItem::Get(PracticeStock::Hull).Strength, "#,##0");
  // Used before and after the change of map. The count of followers fails if a marker is lost as
  // well as if one is created twice.
  const auto expectAll = [&] {
    run.Run(3);
    EXPECT_EQ(run.TextOf("Status/Line"), "Fight!");
    EXPECT_TRUE(run.TextOf("Gauge/Value").ends_with(" / " + health)) << health;
    EXPECT_TRUE(run.Shown("AimMarker (copy)/Pointer"));
    EXPECT_EQ(Object::FindObjectsOfType<ScreenFollower>().size(), 5u);
  };
  expectAll();
  using MapNode = NodeWith<MapRootComponent>;
  const EntityId map = IEngine::Select<MapNode>().First().Id();
  ServerClient& server = machine.Server.Player().Client;
  // The map comes back under the same id. The time in between lets the game handle its removal
  // first, and the wait afterwards ends only when a map root exists again.
  server.Unshare(map);
  run.Run(0.5f);
  server.Share(map, {Make<AssetRequestComponent>(
                         [](auto& content) { content.Reference = std::make_shared<AssetReference>("PracticeMap"); }),
                     Make<SceneRequestComponent>([](auto& scene) { scene.ScenePath = "PracticeMap"; })});
  ASSERT_TRUE(run.Until([] { return !IEngine::Select<MapNode>().empty(); }));
  expectAll();
}

// Looks for each text anywhere in the display, so the test does not depend on which part shows it.
TEST(HudRoad, MessagesOfTheServerAppearOnTheDisplay) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  const EntityId own = test::EnterBattle(run).Id();
  ServerClient& server = machine.Server.Player().Client;
  // Fetches the texts again on each attempt, because labels can come and go while time passes. A
  // part of a label is enough for a match.
  const auto reads = [&](const std::string& text) {
    return run.Until(
        [&] {
          return std::ranges::any_of(run.Shown("Hud")->GetComponentsInChildren<Text>(),
                                     [&](auto& label) { return label->Content().find(text) != std::string::npos; });
        },
        300);
  };
  // The scores go to own - 100, the last two events to the player own - 96. The texts are
  // fragments, since the lines around them can hold more.
  const struct {
    std::shared_ptr<EcsEvent> Event;
    EntityId Target;  // relative to the id of the player's vehicle
    const char* Text;
  } news[] = {{Award<HitScoreEvent>(), -100, "+25 hit"},
              {Award<AssistScoreEvent>(), -100, "+25 assist"},
              {Award<ObjectiveScoreEvent>(), -100, "+25 objective"},
              {Award<SurvivalScoreEvent>(), -100, "+25 survived"},
              {std::make_shared<PlayerAwayEvent>(), -96, "is away"},
              {std::make_shared<SideNoticeEvent>(), -96, "their"}};
  for (auto& [event, target, text] : news) {
    server.Send(event, {&server.Get(own + target)});
    EXPECT_TRUE(reads(text)) << text;
  }

  ServerEntity& side = server.Get(own - 190);
  // The acting side decides the wording: 1 asks the player to take the flag, 2 to save it. The
  // action is removed before the next is added, and 2 s pass so that its banner can go.
  for (int acting : {1, 2}) {
    server.Add(side, Make<TeamActionComponent>([&](auto& action) {
                 action.ActingTeam = static_cast<std::uint8_t>(acting);
                 action.End = GameTime::Now() + 20;
               }));
    EXPECT_TRUE(reads(acting == 1 ? "Take the blue flag" : "Save the blue flag"));
    server.Send(std::make_shared<TeamActionMovedEvent>(), {&side});
    run.Run(0.3f);
    server.Remove<TeamActionComponent>(side);
    run.Run(2);
  }
  server.Add(side, Make<BattleNoticeText>([](auto& notice) { notice.Text = "The bridge is open"; }));
  EXPECT_TRUE(reads("The bridge is open"));
}

}  // namespace
}  // namespace game
