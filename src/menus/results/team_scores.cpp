/*
 * Shows the scores of two sides as numbers with bars, as a final row with captions, and as a panel
 * with the best player of each side. TeamScoreSystem keeps TeamScoreView up to date: when a view,
 * a room with scores or a side appears, or a score changes, it reads the room again and passes the
 * numbers to SetCounts. The scores come from the room itself or, if it has none, from the sides in
 * its group. ScoreRowView and TopScorersPanel are filled by direct calls after their Build.
 */
#include "menus/results/team_scores.h"

#include "battle/world/battle_progress.h"
#include "framework/system.h"
#include "model/battle/team.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/room_components.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/text.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"

namespace game {
namespace {

constexpr float TopScorersHeight = 310;

/// Returns at most 1, because the last hit can exceed the goal.
float Share(int score, int total) {
  // The casts avoid an integer division: 30 of 50 gives 0.6, and 55 of 50 is cut from 1.1 to 1. A
  // total of 0 occurs when there is no goal and neither side has scored; both bars are then empty.
  return total > 0 ? Mathf::Clamp01(static_cast<float>(score) / static_cast<float>(total)) : 0;
}

/// Shows the current scores of a room's battle. Either the room has both scores, or each side has its own.
class TeamScoreSystem : public EntityLookup {
 public:
  using ViewNode = NodeWith<TeamScoreView>;
  struct RoomNode : NodeWith<RoomSettingsComponent> {
    Has<RoomGroupComponent> Group;
  };
  struct ScoredRoomNode : RoomNode {
    Has<TeamScoresComponent> Scores;
  };
  struct SideNode : NodeWith<TeamScoreComponent> {
    Has<TeamComponent> Side;
    Has<RoomGroupComponent> Group;
  };

  TeamScoreSystem() { On<&TeamScoreSystem::Refresh>(); }

  // Reads the present state instead of the event's data and redraws every view, so it does not
  // matter whether the view, the room's scores or the sides appear first.
  void Refresh(AnyOf<When<ComponentAddedEvent, ViewNode>, When<ComponentAddedEvent, ScoredRoomNode>,
                     When<ComponentAddedEvent, SideNode>, When<ScoreChangedEvent, NodeWith<RoomGroupComponent>>>,
               All<RoomNode> room, All<NodeList<ViewNode>> views) {
    const auto* scores = room->Entity->TryGetComponentOf<TeamScoresComponent>();
    const auto* goal = room->Entity->TryGetComponentOf<ScoreGoalComponent>();
    for (ViewNode& view : views) {
      // Scores on the room take precedence; the sides are searched only if the room has none.
      if (scores) {
        goal ? ShowScoresToGoal(*view.Its, *scores, goal->Goal) : ShowScores(*view.Its, *scores);
      } else {
        goal ? ShowMembersToGoal(*view.Its, *room, goal->Goal) : ShowMembers(*view.Its, *room);
      }
    }
  }

 private:
  static void ShowScoresToGoal(TeamScoreView& view, const TeamScoresComponent& scores, int goal) {
    view.SetCounts(scores.FirstScore, scores.SecondScore, goal);
  }
  // Without a goal the higher score serves as the total, so the leading side has a full bar. At 30
  // to 20 the bars show 1 and about 0.67.
  static void ShowScores(TeamScoreView& view, const TeamScoresComponent& scores) {
    ShowScoresToGoal(view, scores, std::max(scores.FirstScore, scores.SecondScore));
  }
  static void ShowMembersToGoal(TeamScoreView& view, RoomNode& room, int goal) {
    ShowScoresToGoal(view, ScoresOfSides(room), goal);
  }
  static void ShowMembers(TeamScoreView& view, RoomNode& room) { ShowScores(view, ScoresOfSides(room)); }

  // Collects the sides' scores in a temporary component, so that both sources use the same display
  // code. A side that does not exist yet counts as 0, and teams other than 1 and 2 are ignored.
  static TeamScoresComponent ScoresOfSides(RoomNode& room) {
    TeamScoresComponent scores;
    for (SideNode& side : GroupNodesOfType<RoomGroupComponent, SideNode>(*room.Entity)) {
      // The order is crossed: team 1 supplies the second score and team 2 the first.
      if (side.Side->Team == 1) scores.SecondScore = side.Its->Score;
      if (side.Side->Team == 2) scores.FirstScore = side.Its->Score;
    }
    return scores;
  }
};
INSTALL("MenuScreensInstaller.Install", 500, TeamScoreSystem);

Ref<FillBar> AddScoreBar(GameObject& parent, std::string_view name) {
  return Ui::Add<FillBar>(parent, name, [](FillBar& bar) { bar.Image = bar.GetGameObject()->AddComponent<Image>(); });
}

/// Adds a card for a player. Returns the texts for the name and the score.
std::pair<Ref<Text>, Ref<Text>> AddScorer(GameObject& sides, std::string_view name) {
  GameObject& card = *Ui::Column(sides, name);
  UiSurface::Control(card);
  BoxLayout::Stack(card)->SetChildAlignment(TextAnchor::MiddleCenter);
  const Ref<SpriteByKeyImage> icon = Ui::Icon(card, "Icon");
  icon->Key = "friend";
  BoxLayout::KeepHeight(*icon->GetGameObject(), 96);
  // The caller unpacks this pair by position, so the name has to stay before the score.
  const auto texts = std::pair(Ui::Heading(card, "Name"), Ui::Label(card, "Score"));
  for (const Ref<Text>& text : {texts.first, texts.second}) text->SetAlignment(TextAnchor::MiddleCenter);
  texts.first->SetRichText(false);  // players choose their own names
  return texts;
}

}  // namespace

REGISTER(TeamScoresComponent);
REGISTER(ScoreGoalComponent);

Ref<TeamScoreView> TeamScoreView::Build(GameObject& object) {
  auto view = object.AddComponent<TeamScoreView>();
  // The children appear in the order of these calls, which puts the two numbers next to each other
  // between the bars.
  Ui::Row(object, "Sides", [&](GameObject& row) {
    view->FirstFill = AddScoreBar(row, "FirstBar");
    view->FirstText = Ui::Label(row, "First");
    view->SecondText = Ui::Label(row, "Second");
    view->SecondFill = AddScoreBar(row, "SecondBar");
  });
  // Comes last because Refresh can run as soon as the view has its entity, and SetCounts uses all
  // four references.
  Ui::OwnEntity(object);
  return view;
}

// The numbers show the scores as they are, even beyond `total`; only the bars are limited.
void TeamScoreView::SetCounts(int first, int second, int total) {
  FirstText->SetContent(platform::ToText(first));
  SecondText->SetContent(platform::ToText(second));
  FirstFill->SetFill(Share(first, total));
  SecondFill->SetFill(Share(second, total));
}

Ref<ScoreRowView> ScoreRowView::Build(GameObject& object, const Ui::Build& between) {
  auto view = object.AddComponent<ScoreRowView>();
  BoxLayout::Line(object)->SetChildAlignment(TextAnchor::MiddleCenter);
  // A caption starts inactive, so none is visible until Set chooses a pair.
  const auto addCaption = [](GameObject& score, std::string_view key) {
    const Ref<Text> caption = Ui::Note(score, key, key);
    caption->SetAlignment(TextAnchor::MiddleCenter);
    caption->GetGameObject()->SetActive(false);
    return caption->GetGameObject();
  };
  const auto addScore = [&](std::string_view name, const Color& color, Ref<Text>& figure) {
    GameObject& score = *Ui::Column(object, name);
    BoxLayout::Stack(score, 0)->SetSpacing(0);
    BoxLayout::KeepWidth(score, 160);
    figure = Ui::Figure(score, "Value");
    figure->SetAlignment(TextAnchor::MiddleCenter);
    figure->SetColor(color);
    return Ref<GameObject>(&score);
  };
  // The position in the row follows the order of creation, so `between` has to run after the first
  // score and before the second.
  const auto first = addScore("First", UiSurface::Friend, view->FirstText);
  between(object);
  const auto second = addScore("Second", UiSurface::Foe, view->SecondText);
  // Despite their names, these four fields do not depend on who won. LostA and LostB are the
  // captions for a player, WonA and WonB those for a spectator.
  view->LostA = addCaption(*first, "resultOwnSide");
  view->LostB = addCaption(*second, "resultOpponents");
  view->WonA = addCaption(*first, "resultFirstSide");
  view->WonB = addCaption(*second, "resultSecondSide");
  Ui::OwnEntity(object);
  return view;
}

// Exactly one pair of captions is active afterwards, so the row can be set again for another kind
// of viewer.
void ScoreRowView::Set(int first, int second, bool watched) {
  FirstText->SetContent(platform::ToText(first));
  SecondText->SetContent(platform::ToText(second));
  for (const auto& part : {WonA, WonB}) part->SetActive(watched);
  for (const auto& part : {LostA, LostB}) part->SetActive(!watched);
}

Ref<TopScorersPanel> TopScorersPanel::Build(GameObject& object) {
  auto panel = object.AddComponent<TopScorersPanel>();
  // The layout element is on the outer object and the content is in Body. SetVisible can therefore
  // hide the content and reduce the height to 0 while the panel itself stays active.
  object.AddComponent<LayoutElement>();
  panel->Body = Ui::Child(object, "Body");
  BoxLayout::Stack(*panel->Body, 0);
  Ui::Label(*panel->Body, "Caption", "profileScorers")->SetColor(UiSurface::QuietText);
  const Ref<GameObject> sides = Ui::Row(*panel->Body, "Sides");
  sides->AddComponent<LayoutElement>()->SetFlexibleHeight(1);
  std::tie(panel->NameA, panel->ScoreA) = AddScorer(*sides, "First");
  std::tie(panel->NameB, panel->ScoreB) = AddScorer(*sides, "Second");
  return panel;
}

void TopScorersPanel::SetVisible(bool visible) {
  Body->SetActive(visible);
  GetComponent<LayoutElement>()->SetPreferredHeight(visible ? TopScorersHeight : 0);
}

// Takes side B before side A, and the score before the name. All four parameters have the same
// type, so the compiler does not notice swapped arguments.
void TopScorersPanel::SetScorers(std::string_view scoreB, std::string_view nameB, std::string_view scoreA,
                                 std::string_view nameA) {
  SetWrapped(*ScoreB, scoreB);
  SetWrapped(*ScoreA, scoreA);
  NameB->SetContent(nameB);
  NameA->SetContent(nameA);
}

// Puts the text in square brackets: "12" becomes "[12]".
void TopScorersPanel::SetWrapped(Text& label, std::string_view text) { label.SetContent(FormatText("[{0}]", text)); }

}  // namespace game
