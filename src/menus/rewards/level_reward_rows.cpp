/*
 * Fills the player's profile popup with level, rating, battle statistics and top scorers, and
 * builds its objects. The handlers of LevelRewardSystem react to the arrival of either the view or
 * the data, so the order in which they appear does not matter. Level progress and the kill balance
 * come from query events: the handler sends the event and reads the answer from the same object.
 * BuildProfilePopup creates the rows, and BuildLevelRow wires the labels that LevelRewardRowView
 * writes to.
 */
#include "menus/rewards/level_reward_rows.h"

#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/players/copy_popup.h"
#include "menus/players/player_actions_popup.h"
#include "menus/players/player_search.h"
#include "menus/players/shared_players.h"
#include "menus/results/team_scores.h"
#include "menus/rewards/progress_badge.h"
#include "model/items/entity_looks.h"
#include "model/user/battle_statistics.h"
#include "model/user/level_progress.h"
#include "model/user/level_progress_request.h"
#include "model/user/user_components.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/moving_bars.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/input/right_click.h"
#include "ui/looks/number_pictures.h"
#include "ui/numbers/number_labels.h"
#include "ui/numbers/value_rows.h"
#include "ui/popups/popup_window.h"
#include "ui/text/color_tags.h"
#include "ui/text/server_text.h"

namespace game {

REGISTER(LevelRewardTextsComponent);

// Level counts from 0, so Level 4 is shown as 5 with 6 as the next one. At the maximum there is no
// next level: its number and the reward row are hidden, and the progress text has only the points
// without a span.
void LevelRewardRowView::Set(const LevelProgress& progress, std::string_view rewardText) {
  NextLevelText->GetGameObject()->SetActive(!progress.IsMax);
  FillTween->AnimateTo(progress.Fraction());
  LevelText->SetContent(DecimalText(progress.Level + 1));
  NextLevelText->SetContent(DecimalText(progress.Level + 2));
  ProgressText->SetContent(progress.IsMax
                               ? DecimalText(progress.InLevel)
                               : FormatText(Culture::Current(), ProgressKey.Text(), progress.InLevel, progress.Span));
  RewardRow->Set(progress.Level, rewardText);
  RewardRow->GetGameObject()->SetActive(!progress.IsMax);
}

void LevelRewardRowView::SetStats(std::int64_t first, std::int64_t second, std::int64_t balance) {
  // The format already contains the "#" of the colour tag, so ToHex has to supply the digits
  // alone.
  StatsText->SetContent(FormatText("<color=#{0}>{1}</color> / <color=#{2}>{3}</color>", UiColorUtil::ToHex(FirstColour),
                                   first, UiColorUtil::ToHex(SecondColour), second));
  CaptionText->SetContent(FormatText("{0}: {1}", CaptionKey.Text(), balance));
}

namespace {

class LevelRewardSystem : public EntityLookup {
 public:
  // Narrows a node to the current user, so that the same component on other players' entities does
  // not change the profile.
  template <class T>
  struct OwnNode : NodeWith<T> {
    Has<CurrentUserComponent> User;
  };
  using RowNode = NodeWith<LevelRewardRowView>;
  using TextsNode = NodeWith<LevelRewardTextsComponent>;
  using StatisticsNode = NodeWith<NamedStatisticsComponent>;
  using OwnStatisticsNode = OwnNode<NamedStatisticsComponent>;
  using ScorersNode = NodeWith<TopScorersPanel>;
  using OwnScoresNode = OwnNode<SideScoresComponent>;
  using Statistics = NamedStatisticsComponent;
  struct ProfileNode : Node {
    Has<ProfilePopup> Popup;
    Has<RatingRow> Rating;
    Has<CountLabel> Battles;
  };

  LevelRewardSystem() {
    On<&LevelRewardSystem::ShowLevel>();
    On<&LevelRewardSystem::ShowRating>();
    On<&LevelRewardSystem::HideCount>();
    On<&LevelRewardSystem::ShowCount>();
    On<&LevelRewardSystem::ShowStats>();
    On<&LevelRewardSystem::AnswerDifference>();
    On<&LevelRewardSystem::ShowTopScorers>();
    On<&LevelRewardSystem::NameTopScorer>();
    On<&LevelRewardSystem::ShowPopup>();
  }

  // Each of these events can be the last piece to arrive or a later change, and each redraws the
  // whole row from fresh progress.
  void ShowLevel(AnyOf<When<ComponentAddedEvent, RowNode>, When<ComponentAddedEvent, TextsNode>,
                       When<ComponentAddedEvent, OwnNode<PointsComponent>>, When<LevelChangedEvent, UserEntity>>,
                 All<RowNode> row, All<TextsNode> rewards, TheUser user) {
    LevelProgressRequestEvent query;
    // The answer is read on the next line, so whoever handles this query has to fill in Progress
    // before the call returns. A delayed answer would be lost.
    ScheduleEventOnNode(query, *user);
    // The text is that of the next level, which is why 1 is added. At the maximum there is no such
    // level, so the lookup is skipped.
    row->Its->Set(query.Progress,
                  query.Progress.IsMax ? "" : ServerText::At(rewards->Its->Texts, query.Progress.Level + 1));
  }
  void ShowRating(ComponentAddedEvent&, AnyOf<ProfileNode, OwnNode<RatingComponent>>, All<ProfileNode> profile,
                  All<OwnNode<RatingComponent>> user) {
    profile->Rating->Set(DecimalText(user->Its->Place), user->Its->IconKey, user->Its->Rating);
    profile->Rating->GetGameObject()->SetActive(true);
    profile->Popup->TopFlag->SetActive(user->Entity->HasComponentOf<TopRatedMarker>());
  }

  /// Hides the number of battles until the server has sent it. Requests the number.
  void HideCount(ComponentAddedEvent&, ProfileNode& profile, TheUser user) {
    profile.Battles->Hide();
    const std::string& name = PartOf<NameTextComponent>(*user->Entity).Text;
    // The number is the entity id, so a player with id 42 appears as the name followed by ":#42".
    profile.Popup->NameAndNumber->SetContent(FormatText("{0}:#{1}", name, user->Entity->Id()));
    EntitySelfIdEvent question;
    question.Id = user->Entity->Id();
    ScheduleEventOnNode(question, *user);
  }
  void ShowCount(BattleCountEvent& count, UserEntity& user, All<ProfileNode> profile) {
    // The event carries the id it was counted for; a count for another id must not appear in this
    // profile.
    if (count.Id == user.Entity->Id()) profile->Battles->SetCount(count.Value);
  }

  void ShowStats(ComponentAddedEvent&, AnyOf<RowNode, OwnStatisticsNode>, All<RowNode> row,
                 All<OwnStatisticsNode> user) {
    StatDifferenceQueryEvent balance;
    // AnswerDifference writes the balance into this object during the call, so SetStats can use it
    // straight away.
    ScheduleEventOnNode(balance, *user);
    row->Its->SetStats((*user->Its)[Statistics::Victories], (*user->Its)[Statistics::Defeats], balance.Value);
  }
  // Accepts any entity with statistics, not just the current user. 120 kills and 150 deaths give
  // -30, so callers must expect negative values.
  void AnswerDifference(StatDifferenceQueryEvent& query, StatisticsNode& user) {
    query.Value = (*user.Its)[Statistics::Kills] - (*user.Its)[Statistics::Deaths];
  }

  // The scores are optional so that the panel is also handled, and hidden, for a user who has
  // none. One side with scores is enough to show it.
  void ShowTopScorers(ComponentAddedEvent&, AnyOf<ScorersNode, OwnScoresNode>, All<ScorersNode> panel,
                      All<Optional<OwnScoresNode>> sides) {
    const bool hasScorers = sides && !(sides->Its->First.empty() && sides->Its->Second.empty());
    panel->Its->SetVisible(hasScorers);
    // The old ids go first, even when no scorers are left. Adding the component anew, instead of
    // changing its list, also makes the addition visible to handlers of ComponentAddedEvent.
    panel->Entity->RemoveComponentIfPresent<EntityIdsComponent>();
    if (!hasScorers) return;
    panel->Entity->AddComponentOf<EntityIdsComponent>([&](EntityIdsComponent& named) {
      for (auto* side : {&sides->Its->First, &sides->Its->Second}) {
        // An empty side has no scorer to name, so the list holds one or two ids.
        if (!side->empty()) named.Ids.push_back(EntryListStats::Aggregate(*side));
      }
    });
    ShowNames(*panel->Its, *sides->Its);
  }
  /// Shows the name of a top scorer once the server has shared the player, whom the panel requested.
  void NameTopScorer(ComponentAddedEvent&, NodeWith<NameTextComponent>& player, All<ScorersNode> panel,
                     All<OwnScoresNode> sides) {
    // This matches every player in the scores, not just the two on display. The extra redraws do
    // no harm, because ShowNames works everything out again from the scores.
    if (sides->Its->First.Contains(player.Entity->Id()) || sides->Its->Second.Contains(player.Entity->Id()))
      ShowNames(*panel->Its, *sides->Its);
  }
  void ShowPopup(AnyOf<LevelRewardShowPopupEvent, EntityActionAlternativeEvent>, TheMenu menu) {
    menu->Find<ProfilePopup>()->Show(menu->Background());
  }

 private:
  static void ShowNames(TopScorersPanel& panel, const SideScoresComponent& sides) {
    const Scorer first = BestOf(sides.First), second = BestOf(sides.Second);
    // SetScorers takes the second side before the first. Keep this order, or the two sides trade
    // places in the panel.
    panel.SetScorers(second.Score, second.Name, first.Score, first.Name);
  }

  struct Scorer {
    // These defaults are what a side without scores shows: a dash and no name.
    std::string Score = "-", Name;
  };
  static Scorer BestOf(const OrderedMap<EntityId, std::int64_t>& scores) {
    if (scores.empty()) return {};
    // The id must be a key of `scores`, since At looks it up next. The score can be shown before
    // the player's entity exists; the name then stays empty until NameTopScorer redraws the panel.
    const EntityId id = EntryListStats::Aggregate(scores);
    return {DecimalText(scores.At(id)), HasEntity(id) ? EntityLooks::NameOf(GetEntityById(id)) : ""};
  }
};
INSTALL("MenuScreensInstaller.Install", 500, LevelRewardSystem);

/// Adds a row that starts with a caption.
GameObject& AddLine(GameObject& window, std::string_view name, std::string_view caption) {
  GameObject& line = *Ui::Row(window, name);
  BoxLayout::Line(line);
  const Ref<Text> label = Ui::Label(line, "Caption", caption);
  label->SetColor(UiSurface::QuietText);
  // All captions have the same width, so the values after them line up from row to row.
  BoxLayout::KeepWidth(*label->GetGameObject(), 240);
  return line;
}

void BuildLevelRow(GameObject& window) {
  auto view = window.AddComponent<LevelRewardRowView>();
  view->ProgressKey = {"profileProgress"};
  view->CaptionKey = {"profileBalance"};
  GameObject& level = AddLine(window, "Level", "profileLevel");
  view->LevelText = Ui::Heading(level, "Now");
  view->FillTween =
      Ui::Add<RevealPairTween>(level, "Bar", [](RevealPairTween& tween) { tween.AddParts(*tween.GetGameObject()); });
  BoxLayout::KeepSize(*view->FillTween->GetGameObject(), {160, 32});
  view->NextLevelText = Ui::Heading(level, "Next");
  view->ProgressText = Ui::Label(level, "Points");
  GameObject& reward = AddLine(window, "Reward", "profileReward");
  view->RewardRow = reward.AddComponent<NumberedIconRow>();
  view->RewardRow->Icon = Ui::Icon(reward, "Icon");
  BoxLayout::KeepSize(*view->RewardRow->Icon->GetGameObject(), {32, 32});
  // Names and Keys are parallel lists: an entry in one belongs to the entry at the same index in
  // the other. Step 7 adds "7" and "level7", so both must be extended together.
  for (int step = 1; step <= 100; ++step) {
    view->RewardRow->Icon->Names.push_back(ToText(step));
    view->RewardRow->Icon->Keys.push_back(FormatText("level{0}", step));
  }
  view->RewardRow->Label = Ui::Label(reward, "Text");
  GameObject& stats = AddLine(window, "StatsLine", "profileStats");
  view->StatsText = Ui::Label(stats, "Stats");
  // This label is a child of the window, not of the statistics line, so the balance gets a line of
  // its own below.
  view->CaptionText = Ui::Label(window, "Balance");
}

}  // namespace

Ref<ProfilePopup> BuildProfilePopup(GameObject& parent) {
  return AddPopupWindow<ProfilePopup>(parent, "Profile", {700, 680}, [](ProfilePopup& popup, GameObject& window) {
    FitHeight(window);
    Ui::Heading(window, "Title", "profileTitle");
    GameObject& person = AddLine(window, "Person", "profilePerson");
    popup.NameAndNumber = Ui::Label(person, "Name");
    // Player names are free text. With rich text off, a name that contains tags is displayed
    // literally and cannot change the look of the label.
    popup.NameAndNumber->SetRichText(false);
    const auto source = person.AddComponent<CopyMenuSource>();
    // The source refers to the label itself, whose text HideCount fills in later, after the popup
    // has been built.
    source->Label = popup.NameAndNumber;
    source->PopupPrefab = CopyPopup::Prefab();
    BoxLayout::KeepWidth(*EntityEvents::AddButton<EntryMenuEvent>(person, "Copy", "copy")->GetGameObject(), 144);
    BuildLevelRow(window);
    GameObject& place = AddLine(window, "Rating", "profilePlace");
    place.SetActive(false);  // until the server has rated the player
    auto rating = place.AddComponent<RatingRow>();
    rating->Icon = Ui::Icon(place, "League");
    BoxLayout::KeepSize(*rating->Icon->GetGameObject(), {32, 32});
    rating->Name = Ui::Heading(place, "Place");
    rating->Value = Ui::Label(place, "Value");
    rating->Caption = {"profileRating"};
    // Starts hidden; ShowRating switches it on for users with a TopRatedMarker.
    popup.TopFlag = Ui::HiddenLabel(place, "Top", "profileTop")->GetGameObject();
    auto battles = window.AddComponent<CountLabel>();
    battles->Text = Ui::Label(window, "Battles");
    battles->Caption = {"profileBattles"};
    battles->Decorations = {battles->Text->GetGameObject()};
    Ui::Child(window, "Series", &ProgressBadgeView::Build);
    Ui::Child(window, "TopScorers", &TopScorersPanel::Build);
    Ui::AddButton(window, "Close", "panelsClose")->OnClick.Wire(Ref<PopupBase>(&popup), &PopupBase::Close);
  });
}

}  // namespace game
