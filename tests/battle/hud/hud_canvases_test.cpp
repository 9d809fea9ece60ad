/*
 * Checks that a display created in the middle of a battle looks the same as one that was there
 * from the start. Each case is shown twice: first on a display that exists when the entities
 * appear, then on a new one made by leaving and entering the map. Both are reduced to sets of text
 * lines, and the differences between them must be empty. A last test checks that the canvases go
 * away together with the map.
 */
#include <algorithm>

#include "account/chat/battle_chat.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/hud/battle_status.h"
#include "battle/hud/gauges/ammunition_gauges.h"
#include "battle/hud/gauges/value_gauge.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/hud_test.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/markers/marker_test.h"
#include "battle/hud/markers/objective_markers.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/messages/player_news.h"
#include "battle/hud/messages/team_event_banner.h"
#include "battle/hud/score/objective_threshold.h"
#include "battle/hud/score/participant_standing.h"
#include "battle/hud/timers/element_countdown.h"
#include "battle/world/battle_progress.h"
#include "model/battle/battle.h"
#include "platform/machine/screen.h"
#include "platform/ui/canvas_group.h"

namespace game {
namespace {

/// Compares a display that exists from the start with one that is created later.
class LateDisplay : public HudTest {
 protected:
  /// Returns everything visible on the display, with its path.
  std::multiset<std::string> Shown() const {
    // A multiset keeps equal lines apart, so two widgets with the same path and text count as two
    // and a lost duplicate is noticed.
    std::multiset<std::string> shown;
    for (const auto& canvas : {Display, InWorld}) {
      for (const auto& place : canvas->GetComponentsInChildren<Transform>(true)) {
        std::string text;
        float alpha = 1;
        // The walk up to the root builds the path and multiplies the alpha of all groups on the
        // way, because a faded parent also hides its children.
        for (Ref<Transform> part = place; part; part = part->Parent()) {
          text = part->Name() + "/" + text;
          if (auto group = part->GetComponent<CanvasGroup>()) alpha *= group->Alpha;
        }
        // The limit is above 0 so that an element at the very end of its fade already counts as
        // invisible.
        if (alpha < 0.05f) continue;
        if (auto label = place->GetComponent<Text>()) text += ": " + label->Content();
        // Only the object's own flag is read. Children of an inactive object carry no mark, but
        // the line of the parent does.
        if (!place->GetGameObject()->ActiveSelf()) text += " (hidden)";
        shown.insert(text);
      }
    }
    return shown;
  }
  // Replaces the display while the battle's entities stay. The frame between deleting and entering
  // lets the old display go, and the 3 s give fades time to settle before the next comparison.
  void Reenter() {
    World().DeleteEntity(*Map);
    Frame();
    EnterMap();
    Run(3);
  }
  // Needs battle, which is set anew in each round.
  void End(std::uint8_t state, std::uint8_t kind) const {
    battle->AddComponentOf<OutcomeRecord>([&](auto& outcome) {
      outcome.State = state;
      outcome.Detail = OutcomeDetail{kind};
    });
  }
  // Creates an entity with one component and notes it in made, so that it is deleted at the end of
  // the round. Components added to it later need no entry of their own.
  template <class T>
  IEntity& With(const std::function<void(T&)>& fill = [](T&) {}) {
    IEntity& entity = Entity();
    entity.AddComponentOf<T>(fill);
    made.push_back(&entity);
    return entity;
  }
  // Both point to entities of the current round and are invalid once made has been cleared.
  IEntity *battle = nullptr, *me = nullptr;
  std::vector<IEntity*> made;
};

TEST_F(LateDisplay, ShowsEntitiesThatExistedBefore) {
  // The functions read battle and me only when they are called. Both are still null here and are
  // set by the loop before it calls make.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"end without a winner", [&] { End(0, 0); }},
      {"the second side won", [&] { End(1, 2); }},
      {"free camera", [&] { With<FreeModeMarker>(); }},
      {"reached objective", [&] { With<ObjectiveReachedMarker>(); }},
      {"two gauges",
       [&] {
         for (float value : {0.5f, 1.0f}) With<GaugeValueComponent>([&](auto& source) { source.Value = value; });
       }},
      {"texts",
       [&] {
         With<HudTextComponent>([](auto& source) { source.Text = "text"; });
         With<BattleNoticeText>([](auto& source) { source.Text = "notice"; });
         With<BattleWarningText>([](auto& source) { source.Text = "warning"; });
         With<BattleHintText>([](auto& source) { source.Text = "hint"; });
       }},
      {"ratio", [&] { With<RatioComponent>([](auto& ratio) { ratio.Value = 0.5f; }); }},
      {"status", [&] { With<StatusTextComponent>([](auto& source) { source.Text = "status"; }); }},
      {"participants",
       [&] { me->AddComponentOf<ParticipantCountComponent>([](auto& count) { count.Present = 2, count.Score = 7; }); }},
      {"chat",
       [&] {
         With<ChatChannelType>();
         With<ChatChannelType>([](auto& channel) { channel.Mode = 1; });
         With<ChatLimit>([](auto& limit) { limit.Characters = 20; });
       }},
      {"effect on the vehicle",
       [&] {
         IEntity& element = With<ElementDurationComponent>([](auto& whole) { whole.Duration = 60000; });
         element.AddComponentOf<ElementStartComponent>([](auto& start) { start.Held = 1; });
         element.AddComponentOf<HudElementComponent>();
       }},
      {"objective",
       [&] {
         IEntity& flag = With<ObjectivePositionComponent>();
         flag.AddComponentOf<BasePositionComponent>();
         flag.JoinGroup<TeamGroupComponent>(2);
       }},
      {"action of a side",
       [&] {
         IEntity& side = With<TeamComponent>([](auto& team) { team.Team = 1; });
         side.AddComponentOf<TeamActionComponent>([](auto& action) { action.ActingTeam = 2; });
       }},
  };
  for (auto& [name, make] : cases) {
    SCOPED_TRACE(name);
    battle = &With<BattleComponent>();
    battle->AddComponentOf<FreeForAllMarker>();
    battle->AddComponentOf<BattleStartedComponent>().Time = GameTime::Now();
    me = made.emplace_back(&Player("Me", 1));
    me->AddComponentOf<LocalPlayerComponent>();
    made.push_back(&OwnVehicle());
    Reenter();
    const std::multiset<std::string> before = Shown();
    make();
    Run(3);
    const std::multiset<std::string> there = Shown();
    // A case that changes nothing on the display would pass the comparison below without testing
    // anything.
    EXPECT_TRUE(there != before);
    Reenter();
    const std::multiset<std::string> late = Shown();
    std::vector<std::string> missing, added;
    // set_difference needs sorted ranges, which a multiset provides. Taking it in both directions
    // names the lines that the late display lacks and those it has in excess.
    std::set_difference(there.begin(), there.end(), late.begin(), late.end(), std::back_inserter(missing));
    std::set_difference(late.begin(), late.end(), there.begin(), there.end(), std::back_inserter(added));
    EXPECT_EQ(missing, std::vector<std::string>());
    EXPECT_EQ(added, std::vector<std::string>());
    // The exchange empties made before the deletions, so the next round starts with a new list and
    // no pointers to deleted entities.
    for (IEntity* entity : std::exchange(made, {})) World().DeleteEntity(*entity);
  }
}

using HudCanvasesTest = Markers;

TEST_F(HudCanvasesTest, DisplayIsDestroyedWithTheMap) {
  // The vehicle stays in the world; deleting the map alone must destroy both canvases.
  Vehicle(2, {0, 0, 20});
  World().DeleteEntity(*Map);
  Run(0.1f);
  EXPECT_FALSE(Display);
  EXPECT_FALSE(InWorld);
}

}  // namespace
}  // namespace game
