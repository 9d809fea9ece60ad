/*
 * Builds the tables of a battle result and fills them from the user's `ResultComponent`.
 * `ResultTable::Build` makes two hidden pages: one with a score comparison and a single ranked
 * list, the other with a list for each side. `ChooseTable` activates the page that fits the mode;
 * this gives the views on it their entities, and the handlers of `ResultListSystem` then fill
 * them. What differs between modes, such as points or seconds, comes from `ModeRulesTable::For`.
 * Heads and rows share their columns through `LineUp`.
 */
#include "menus/results/result_lists.h"

#include <algorithm>

#include "battle/hud/score/score_feed.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/items/item_entry_view.h"
#include "menus/players/friend_relations.h"
#include "menus/results/result_tables.h"
#include "menus/results/team_colours.h"
#include "menus/results/team_scores.h"
#include "model/battle/team.h"
#include "model/items/entity_looks.h"
#include "model/rooms/battle_room_settings.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/mesh_text.h"
#include "platform/ui/scroll_rect.h"
#include "services/loop/time_format.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/numbers/number_text.h"
#include "ui/text/link_text.h"

namespace game {
namespace {

constexpr float StandingHeight = 56, HeadHeight = 40, RowHeight = 48;

/// Gives every row the same column widths, no matter how long its texts are.
void LineUp(GameObject& row, float height) {
  constexpr float widths[] = {28, 28, 240, 180, 180, 200, 80};
  constexpr int numbers = 5;  // first column with numbers
  constexpr int inside = static_cast<int>(Gap::Inside);
  const auto line = row.AddComponent<HorizontalLayoutGroup>();
  line->SetSpacing(Gap::Small);
  line->SetPadding({inside, inside, 0, 0});
  line->SetChildForceExpandWidth(false);
  BoxLayout::KeepHeight(row, height);
  for (int i = 0; i < std::ssize(widths); ++i) {
    GameObject& cell = *row.GetTransform()->GetChild(i)->GetGameObject();
    BoxLayout::KeepWidth(cell, widths[i]);
    // The name takes the width that is left, so the columns after it end at the same place in the
    // head and in the rows.
    if (i == 2) BoxLayout::TakeRest(cell);
    for (const auto& text : cell.GetComponentsInChildren<Text>(true)) text->SetLineBreaks(false);
    const auto text = cell.GetComponent<Text>();
    if (i >= numbers && text) text->SetAlignment(TextAnchor::MiddleRight);
  }
}

// Creates the cells in the column order that `LineUp` expects. The button comes eighth, after the
// last column.
Ref<ItemEntryView> ResultEntryPrefab() {
  return Ui::Prefab<ItemEntryView>("ResultEntry", [](ItemEntryView& entry, GameObject& row) {
    entry.Icon = Ui::Icon(row, "Avatar");
    entry.KindIcon = WidgetTree::RankIcon(row);
    entry.Title = Ui::Label(row, "Name");
    entry.Title->SetRichText(false);  // players choose their own names
    entry.BonusTextA = Ui::Label(row, "Hull");
    entry.BonusTextB = Ui::Label(row, "Weapon");
    entry.ValueText = Ui::Label(row, "Kills");
    entry.GroupedNumberText = Ui::Label(row, "Score");
    entry.ActionButton = Ui::AddButton(row, "Menu");
    entry.ActionButton->GetGameObject()->SetActive(false);  // results offer no actions for players
    LineUp(row, RowHeight);
    TeamMarkerView::Add(row, Gap::Small);  // next to the colour of the side
    Ui::OwnEntity(row);
  });
}

// Fills a view when its component is added, which happens each time the view becomes active. The
// handlers read the result from the user's entity, so it must be there before a table is shown.
class ResultListSystem : public EntityLookup {
 public:
  struct UserNode : NodeWith<ResultComponent> {
    Has<CurrentUserComponent> User;
  };
  using ListNode = NodeWith<ResultListView>;

  ResultListSystem() {
    On<&ResultListSystem::ChooseTable>();
    On<&ResultListSystem::FillList>();
    On<&ResultListSystem::FillProgress>();
    On<&ResultListSystem::FillScoreRow>();
  }

  void ChooseTable(ComponentAddedEvent&, NodeWith<ResultTable>& table, All<UserNode> user) {
    const bool hasSides = user->Its->Tables.HasSides();
    table.Its->Ranked->SetActive(!hasSides);
    table.Its->Sides->SetActive(hasSides);
  }

  // Runs again each time the list is shown, so it first removes the old rows, which would
  // otherwise pile up, and scrolls back to the top.
  void FillList(ComponentAddedEvent&, ListNode& list, All<UserNode> user) {
    list.Its->ClearHolderChildren();
    list.Its->Content->SetAnchoredPosition({});
    list.Its->Side == ResultListView::Everybody ? FillRankedList(*list.Its, *user) : FillSideList(*list.Its, *user);
  }

  void FillProgress(ComponentAddedEvent&, NodeWith<ResultProgressView>& view, All<UserNode> user) {
    const IdLookupTables& result = user->Its->Tables;
    const ResultRules& rules = ModeRulesTable::For(result.KindCode);
    view.Its->SetExtraVisible(rules.ShowsExtra);
    view.Its->FormatLinks([&](const std::string& text) { return rules.FormatLink(text); });
    // A user without a record in `ListC` keeps 0, and `best` does not fall below 0. With scores of
    // 120, 80 and 30, where 30 is the user's, the view gets 30 and 120.
    std::int32_t local = 0, best = 0;
    for (const ResultRecord& record : result.ListC) {
      if (record.RecordId == user->Entity->Id()) local = record.Priority;
      best = std::max(best, record.Priority);
    }
    view.Its->SetProgress(local, best, MapName(result));
  }

  void FillScoreRow(ComponentAddedEvent&, NodeWith<ScoreRowView>& row, All<UserNode> user) {
    const IdLookupTables& result = user->Its->Tables;
    if (!result.HasSides()) return;
    // The near side's score goes first, and `ScoreB` belongs to `ListA`. For a player with
    // `OwnSide` 2, `ScoreA` 3 and `ScoreB` 5, the row gets 5 and then 3; with `OwnSide` 1 it gets
    // 3 and then 5.
    const bool isFirst = SeesFromFirstList(result);
    row.Its->Set(isFirst ? result.ScoreB : result.ScoreA, isFirst ? result.ScoreA : result.ScoreB, result.Closed);
  }

 private:
  // A spectator has no side, so the side of `ListA` takes that place. The lists and the score row
  // both ask this method, which keeps each score with the right players.
  static bool SeesFromFirstList(const IdLookupTables& result) { return result.Closed || result.OwnSide == 2; }

  static std::string MapName(const IdLookupTables& result) {
    const auto* name = EntityLooks::Find<NameTextComponent>(result.MapId);
    return name ? name->Text : "";
  }

  static void FillRankedList(ResultListView& list, UserNode& user) {
    const ResultRules& rules = ModeRulesTable::For(user.Its->Tables.KindCode);
    // Finds the heading by the names given in `ResultListView::Build`, so both places must change
    // together.
    list.GetTransform()
        ->Find("Head/Score")
        ->GetComponent<Text>()
        ->SetContent(Localization::Get(rules.CountsTime ? "resultColumnTime" : "resultColumnScore"));
    for (const ResultRecord& record : user.Its->Tables.ListC) {
      AddEntry(list, record, user)->SetTitleAndValue(rules.TitleOf(record), rules.ValueOf(record));
    }
    list.FitRows(user.Its->Tables.ListC.size());
  }

  static void FillSideList(ResultListView& list, UserNode& user) {
    const IdLookupTables& result = user.Its->Tables;
    // `ListA` is chosen if both comparisons are true or both are false. With `OwnSide` 1, list 1
    // shows `ListB` and list 2 shows `ListA`. This must stay a reference, because the team below
    // is found by comparing addresses.
    const auto& players = (list.Side == 1) == SeesFromFirstList(result) ? result.ListA : result.ListB;
    const auto mates = std::ranges::count_if(result.ListA, IsInParty) + std::ranges::count_if(result.ListB, IsInParty);
    for (const ResultRecord& record : players) {
      IEntity& entity = *AddEntry(list, record, user)->GetComponent<EntityBehaviour>()->Entity;
      // A party is marked only if at least two of its members are among the players of both sides.
      // The user's own id is the key that they share, and 0 means no party.
      const EntityId party = mates > 1 && IsInParty(record) ? user.Entity->Id() : 0;
      TeamMarkerView::Join(entity, party, record.RecordId == user.Entity->Id());
      // Uses the numbering of `OwnSide`, where 2 means `ListA`, so the team follows the list and
      // not whether it is shown as the user's side.
      entity.AddComponentOf<TeamComponent>([&](auto& side) { side.Team = &players == &result.ListA ? 2 : 1; });
    }
    list.FitRows(players.size());
  }

  /// Returns whether a player is in the user's party. The server does not share other parties.
  static bool IsInParty(const ResultRecord& record) {
    return HasEntity(record.RecordId) && GetEntityById(record.RecordId).HasComponentOf<PartyMemberMarker>();
  }

  // Makes one row under `Content` with what both kinds of list share; callers complete the
  // returned entry. If the user has no `EntryListsComponent`, nobody counts as a friend.
  static Ref<ItemEntryView> AddEntry(ResultListView& list, const ResultRecord& record, UserNode& user) {
    const bool isLocal = record.RecordId == user.Entity->Id();
    const auto* relations = user.Entity->TryGetComponentOf<EntryListsComponent>();
    const bool isFriend = relations && relations->AcceptedIds.Contains(record.RecordId);
    auto entry = Object::Instantiate(list.EntryPrefab, list.Content);
    entry->Setup({.KindIndex = record.Level,
                  .Title = HudScoreFeed::StripName(record.Name),
                  .TitleColor = isLocal ? list.HighlightColour : Color::White,
                  .Emphasise = isFriend,
                  .IconKey = record.IconKey,
                  .A = record.Kills,
                  .B = record.Deaths,
                  .C = record.Assists,
                  .TwoValues = list.Side == ResultListView::Everybody},
                 {.Number = record.Priority,
                  .BonusA = record.ItemIdC,
                  .BonusB = record.ItemIdD,
                  .Primary = record.RecordId,
                  .Secondary = MapName(user.Its->Tables),
                  .Locked = isLocal});
    // The image sits on the row object itself, so it is drawn behind the cells, which are its
    // children.
    if (isLocal) entry->GetGameObject()->AddComponent<Image>()->SetColor(UiSurface::Hovered);
    entry->Icon->GetComponent<Image>()->SetColor(isFriend ? UiSurface::Friend : UiSurface::QuietText);
    entry->BonusTextA->SetContent(NameOf(record.ItemIdC));
    entry->BonusTextB->SetContent(NameOf(record.ItemIdD));
    return entry;
  }
  // An id without an entity gives an empty text, because the entity is fetched only after the
  // check.
  static std::string NameOf(EntityId item) { return HasEntity(item) ? EntityLooks::NameOf(GetEntityById(item)) : ""; }
};
INSTALL("MenuScreensInstaller.Install", 500, ResultListSystem);

}  // namespace

// The mode that counts time hides the heading for deaths, so the text has only kills there: 7
// kills and 3 deaths give "7", but "7 / 3" in other modes.
std::string ResultRules::TitleOf(const ResultRecord& record) const {
  return CountsTime ? ToText(record.Kills) : FormatText("{0} / {1}", record.Kills, record.Deaths);
}

// The same number is read in two ways: 95 is one minute and 35 seconds if the mode counts time,
// and 95 points otherwise.
std::string ResultRules::ValueOf(const ResultRecord& record) const {
  return CountsTime ? TimeText::MinutesSeconds(record.Priority) : NumberText::FormatInt(record.Priority);
}

std::string ResultRules::FormatLink(const std::string& text) const {
  return ReplaceAll(text, GoalPlaceholder, Localization::Get(GoalKey));
}

// Any mode other than last standing, even an unknown number, gets the standard rules. Both sets
// are static, so the returned reference stays valid.
const ResultRules& ModeRulesTable::For(std::uint8_t mode) {
  static constexpr ResultRules standard{true, "result.points", false};
  static constexpr ResultRules lastStanding{false, "result.time", true};
  return static_cast<BattleModeKind>(mode) == BattleModeKind::LastStanding ? lastStanding : standard;
}

// The order of the numbers matters to the result: mode 2 gives 1, 3, 2, 4. Modes 0 and 5 are known
// but empty, unlike an unknown mode. The span points into the static table and stays valid after
// the call.
std::span<const int> ModeRulesTable::SubPanelsOf(int mode) {
  static const OrderedMap<int, std::vector<int>> table{{0, {}},  {1, {1, 2, 4}}, {2, {1, 3, 2, 4}}, {3, {1, 3}},
                                                       {4, {1}}, {5, {}},        {6, {1}}};
  return table.At(mode);
}

void ResultProgressView::SetProgress(std::int32_t local, std::int32_t max, std::string_view title) {
  if (!Bar) return;
  // If nobody has scored, `max` is 0 and the bar is full, which avoids a division by zero.
  // Otherwise 30 of 120 fills a quarter, and a negative score leaves the bar empty.
  Bar->SetFill(max == 0 ? 1 : Mathf::Clamp01(static_cast<float>(local) / static_cast<float>(max)));
  LocalText->SetContent(NumberText::FormatInt(local));
  MaxText->SetContent(NumberText::FormatInt(max));
  TitleText->SetContent(ToUpper(title, Culture::Current()));
}

void ResultProgressView::FormatLinks(const std::function<std::string(const std::string&)>& formatter) {
  for (auto& link : Links) link->SetText(formatter(link->LocalizedText()));
}

void ResultProgressView::SetExtraVisible(bool visible) { ExtraObject->SetActive(visible); }

/// Builds the comparison of two scores. Their captions name what the mode counts, such as points or time.
Ref<ResultProgressView> ResultProgressView::Build(GameObject& object) {
  auto view = object.AddComponent<ResultProgressView>();
  UiSurface::Window(object);
  const auto line = BoxLayout::Line(object);
  constexpr int inside = static_cast<int>(Gap::Inside);
  line->SetPadding({inside, inside, 0, 0});
  // Each caption is also kept in `Links`, so that `FormatLinks` can put the mode's goal into its
  // text.
  const auto addCaption = [&](std::string_view key) {
    GameObject& caption = *Ui::Child(object, key);
    const Ref<MeshText> text = caption.AddComponent<MeshText>();
    text->RaycastTarget = false;
    text->SetFontSize(TextSize::Plain);
    text->SetColor(UiSurface::QuietText);
    text->SetAlignment(TextAnchor::MiddleLeft);
    view->Links.push_back(caption.AddComponent<LinkText>());
    view->Links.back()->Key = key;
  };
  addCaption("resultOwnGoal");
  view->LocalText = Ui::Label(object, "Own");
  const Ref<Image> fill = FillBar::AddThinBar(object, "Bar");
  view->Bar = fill->GetGameObject()->AddComponent<FillBar>();
  view->Bar->Image = fill;
  GameObject& bar = *object.GetTransform()->Find("Bar")->GetGameObject();
  BoxLayout::KeepHeight(bar, StandingHeight);
  BoxLayout::TakeRest(bar);
  addCaption("resultBestGoal");
  view->MaxText = Ui::Label(object, "Best");
  view->TitleText = Ui::HiddenLabel(object, "Map");  // hidden, because the header above the table has the map's name
  BoxLayout::KeepHeight(object, StandingHeight);
  Ui::OwnEntity(object);
  return view;
}

Ref<ResultTable> ResultTable::Build(GameObject& object) {
  auto table = object.AddComponent<ResultTable>();
  const auto addPage = [&](std::string_view name, const Ui::Build& build) {
    return Ui::Hidden(object, name, [&](GameObject& page) {
      BoxLayout::Stack(page, 0)->SetSpacing(Gap::Groups);
      build(page);
    });
  };
  table->Ranked = addPage("Ranked", [](GameObject& page) {
    const auto standing = ResultProgressView::Build(*Ui::Child(page, "Standing"));
    const auto everybody = ResultListView::Build(*Ui::Child(page, "Everybody"), ResultListView::Everybody);
    // The heading for deaths exists only once the list has been built, so the list comes first.
    // `SetExtraVisible` needs this object by the time `FillProgress` runs.
    standing->ExtraObject = everybody->GetTransform()->Find("Head/Kills/Deaths")->GetGameObject();
  });
  table->Sides = addPage("Sides", [](GameObject& page) {
    ResultListView::Build(*Ui::Child(page, "Own"), 1);
    ResultListView::Build(*Ui::Child(page, "Others"), 2);
  });
  Ui::OwnEntity(object);
  return table;
}

Ref<ResultListView> ResultListView::Build(GameObject& object, std::uint8_t side) {
  auto list = object.AddComponent<ResultListView>();
  list->Side = side;
  list->EntryPrefab = ResultEntryPrefab();
  list->HighlightColour = UiSurface::Own;
  UiSurface::Window(object);
  // The head needs the same seven cells in the same order as `ResultEntryPrefab`, because `LineUp`
  // assigns widths by position.
  GameObject& head = *Ui::Child(object, "Head");
  Ui::Icon(head, "Avatar");
  WidgetTree::RankIcon(head);
  for (const char* column : {"Name", "Hull", "Weapon"}) Ui::Note(head, column, FormatText("resultColumn{0}", column));
  Ui::Row(head, "Kills", [&](GameObject& cell) {
    BoxLayout::Line(cell)->SetChildAlignment(TextAnchor::MiddleRight);
    Ui::Note(cell, "Kills", "resultColumnKills");
    if (side != Everybody) Ui::Note(cell, "Assists", "resultAndAssists");
    Ui::Note(cell, "Deaths", "resultAndDeaths");
  });
  Ui::Note(head, "Score", "resultColumnScore");
  LineUp(head, HeadHeight);
  // Gives the top 40 units to the head and the rest to the rows, so the head stays in place while
  // the rows scroll.
  UiArea rest;
  rest.CutTop(HeadHeight).Place(head);
  list->Content = WidgetTree::BuildScrollView(rest.Add(object, "Rows"))->Content;
  // Rows keep their own height instead of stretching, and the fitter makes the content as tall as
  // all rows together, which sets how far the list can scroll.
  const auto column = list->Content->GetGameObject()->AddComponent<VerticalLayoutGroup>();
  column->SetChildForceExpandHeight(false);
  list->Content->GetGameObject()->AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
  if (side != Everybody) {
    const Ref<Image> edge = Ui::Picture(object, "Side");
    edge->SetColor(side == 1 ? UiSurface::Friend : UiSurface::Foe);
    edge->GetRectTransform()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Left, 0, 4);
  }
  Ui::OwnEntity(object);
  return list;
}

void ResultListView::ClearHolderChildren() {
  if (Content) SceneObjectUtil::DestroyChildren(Content);
}

// Ten rows need 40 + 10 * 48 = 520 units. Without rows, the height of the head remains.
void ResultListView::FitRows(std::size_t rows) {
  BoxLayout::KeepHeight(*GetGameObject(), HeadHeight + RowHeight * static_cast<float>(rows));
}

}  // namespace game
