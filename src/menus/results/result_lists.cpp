#include "menus/results/result_lists.h"

#include "framework/system.h"
#include "menus/items/item_entry_view.h"
#include "menus/players/friend_relations.h"
#include "menus/results/result_tables.h"
#include "menus/results/team_scores.h"
#include "model/battle/mode_rules.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/mesh_text.h"
#include "services/loop/time_format.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/looks/entity_looks.h"
#include "ui/numbers/number_text.h"
#include "ui/text/link_text.h"

namespace game {
namespace {

constexpr std::uint8_t LastStanding = 4;
constexpr float StandingHeight = 128;

constexpr float RowHeight = 40;

/// The same columns in every line, however long its texts are.
void LineUp(GameObject& row) {
  constexpr float widths[] = {28, 28, 240, 180, 180, 200, 80};
  constexpr int numbers = 5;  // from here on
  constexpr int inside = static_cast<int>(Gap::Inside);
  const auto line = row.AddComponent<HorizontalLayoutGroup>();
  line->SetSpacing(Gap::Small);
  line->SetPadding({inside, inside, 0, 0});
  line->SetChildForceExpandWidth(false);
  BoxLayout::KeepHeight(row, RowHeight);
  for (int i = 0; i < std::ssize(widths); ++i) {
    GameObject& cell = *row.GetTransform()->GetChild(i)->GetGameObject();
    BoxLayout::KeepWidth(cell, widths[i]);
    if (i == 2) BoxLayout::TakeRest(cell);
    if (i >= numbers) cell.GetComponent<Text>()->SetAlignment(TextAnchor::MiddleRight);
  }
}

Ref<ItemEntryView> ResultEntryPrefab() {
  return Ui::Prefab<ItemEntryView>("ResultEntry", [](ItemEntryView& entry, GameObject& row) {
    entry.Icon = Ui::Icon(row, "Avatar");
    entry.KindIcon = WidgetTree::RankIcon(row);
    entry.Title = Ui::Label(row, "Name");
    entry.BonusTextA = Ui::Label(row, "Hull");
    entry.BonusTextB = Ui::Label(row, "Weapon");
    entry.ValueText = Ui::Label(row, "Kills");
    entry.GroupedNumberText = Ui::Label(row, "Score");
    entry.ActionButton = Ui::AddButton(row, "Menu");
    entry.ActionButton->GetGameObject()->SetActive(false);  // nothing can be done about a player from here
    LineUp(row);
  });
}

class ResultListSystem : public EntityLookup {
 public:
  struct UserNode : NodeWith<ResultComponent> {
    Has<CurrentUserComponent> User;
  };
  using ListNode = NodeWith<ResultListView>;
  using NoticeNode = NodeWith<ResultNotice>;

  ResultListSystem() {
    On<&ResultListSystem::ChooseTable>();
    On<&ResultListSystem::FillList>();
    On<&ResultListSystem::FillProgress>();
    On<&ResultListSystem::FillScoreRow>();
    On<&ResultListSystem::SyncNotice>();
    On<&ResultListSystem::ShowNodeObject>();
    On<&ResultListSystem::HideBoth>();
  }

  void ChooseTable(ComponentAddedEvent&, NodeWith<ResultTable>& table, All<UserNode> user) {
    const bool hasSides = !ModeRules::IsZeroOrFour(user->Its->Tables.KindCode);
    table.Its->Ranked->SetActive(!hasSides);
    table.Its->Sides->SetActive(hasSides);
  }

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
    std::int32_t local = 0, best = 0;
    for (const ResultRecord& record : result.ListC) {
      if (record.RecordId == user->Entity->Id()) local = record.Priority;
      best = std::max(best, record.Priority);
    }
    view.Its->SetProgress(local, best, MapName(result));
  }

  void FillScoreRow(ComponentAddedEvent&, NodeWith<ScoreRowView>& row, All<UserNode> user) {
    const IdLookupTables& result = user->Its->Tables;
    if (ModeRules::IsZeroOrFour(result.KindCode)) return;
    const bool isSwapped = SeesFromFirstList(result);
    row.Its->Set(isSwapped ? result.ScoreB : result.ScoreA, isSwapped ? result.ScoreA : result.ScoreB, result.Closed);
  }

  void SyncNotice(ComponentAddedEvent&, NoticeNode& notice, All<Optional<UserNode>> user) {
    Show(*notice.Its, user ? &user->Its->Tables : nullptr);
  }
  void ShowNodeObject(ComponentAddedEvent&, UserNode& user, Each<All<NoticeNode>> notice) {
    Show(*notice->Its, &user.Its->Tables);
  }
  void HideBoth(ComponentRemovedEvent&, UserNode&, Each<All<NoticeNode>> notice) { Show(*notice->Its, nullptr); }

 private:
  static void Show(ResultNotice& notice, const IdLookupTables* result) {
    notice.First->SetActive(result != nullptr);
    notice.Second->SetActive(result && result->Done);
  }

  static bool SeesFromFirstList(const IdLookupTables& result) { return result.Closed || result.OwnSide == 2; }

  static std::string MapName(const IdLookupTables& result) {
    const auto* name = EntityLooks::Find<NameTextComponent>(result.MapId);
    return name ? name->Text : "";
  }

  static void FillRankedList(ResultListView& list, UserNode& user) {
    const ResultRules& rules = ModeRulesTable::For(user.Its->Tables.KindCode);
    for (const ResultRecord& record : user.Its->Tables.ListC) {
      AddEntry(list, record, user)->SetTitleAndValue(rules.TitleOf(record), rules.ValueOf(record));
    }
  }

  static void FillSideList(ResultListView& list, UserNode& user) {
    const IdLookupTables& result = user.Its->Tables;
    for (const ResultRecord& record : (list.Side == 1) == SeesFromFirstList(result) ? result.ListA : result.ListB) {
      AddEntry(list, record, user);
    }
  }

  static Ref<ItemEntryView> AddEntry(ResultListView& list, const ResultRecord& record, UserNode& user) {
    const bool isLocal = record.RecordId == user.Entity->Id();
    auto* relations = user.Entity->TryGetComponentOf<EntryListsComponent>();
    auto entry = Object::Instantiate(list.EntryPrefab, list.Content);
    entry->Setup({.KindIndex = record.Level,
                  .Title = record.Name,
                  .TitleColor = isLocal ? list.HighlightColour : UiSurface::Text,
                  .Emphasise = relations && relations->AcceptedIds.Contains(record.RecordId),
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
    entry->BonusTextA->SetContent(NameOf(record.ItemIdC));
    entry->BonusTextB->SetContent(NameOf(record.ItemIdD));
    return entry;
  }
  static std::string NameOf(EntityId item) { return HasEntity(item) ? EntityLooks::NameOf(GetEntityById(item)) : ""; }
};
INSTALL("MenuScreensInstaller.Install", 500, ResultListSystem);

}  // namespace

std::string ResultRules::TitleOf(const ResultRecord& record) const {
  return CountsTime ? ToText(record.Kills) : FormatText("{0} / {1}", record.Kills, record.Deaths);
}

std::string ResultRules::ValueOf(const ResultRecord& record) const {
  return CountsTime ? TimeText::MinutesSeconds(record.Priority) : NumberText::FormatInt(record.Priority);
}

std::string ResultRules::FormatLink(const std::string& text) const {
  return ReplaceAll(text, GoalPlaceholder, Localization::Get(GoalKey));
}

const ResultRules& ModeRulesTable::For(std::uint8_t mode) {
  static constexpr ResultRules standard{true, "result.points", false};
  static constexpr ResultRules lastStanding{false, "result.time", true};
  return mode == LastStanding ? lastStanding : standard;
}

std::span<const int> ModeRulesTable::SubPanelsOf(int mode) {
  static const OrderedMap<int, std::vector<int>> table{{0, {}},  {1, {1, 2, 4}}, {2, {1, 3, 2, 4}}, {3, {1, 3}},
                                                       {4, {1}}, {5, {}},        {6, {1}}};
  return table.At(mode);
}

void ResultProgressView::SetProgress(std::int32_t local, std::int32_t max, std::string_view title) {
  if (!Bar) return;
  Bar->SetFill(max == 0 ? 1 : Mathf::Clamp01(static_cast<float>(local) / static_cast<float>(max)));
  LocalText->SetContent(FormatNumber(local));
  MaxText->SetContent(FormatNumber(max));
  TitleText->SetContent(ToUpper(title, Culture::Current()));
}

void ResultProgressView::FormatLinks(const std::function<std::string(const std::string&)>& formatter) {
  for (auto& link : Links) link->SetText(formatter(link->LocalizedText()));
}

void ResultProgressView::SetExtraVisible(bool visible) { ExtraObject->SetActive(visible); }

Ref<ResultProgressView> ResultProgressView::Build(GameObject& object) {
  auto view = object.AddComponent<ResultProgressView>();
  BoxLayout::Stack(object);
  UiSurface::Window(object);
  view->TitleText = Ui::Heading(object, "Map");
  Ui::Row(object, "Scores", [&](GameObject& row) {
    BoxLayout::KeepHeight(row, 24);
    view->LocalText = Ui::Label(row, "Own");
    const Ref<Image> fill = FillBar::AddThinBar(row, "Bar");
    view->Bar = fill->GetGameObject()->AddComponent<FillBar>();
    view->Bar->Image = fill;
    view->MaxText = Ui::Label(row, "Best");
    BoxLayout::Line(row)->SetSpacing(Gap::Inside);
    BoxLayout::KeepHeight(*row.GetTransform()->GetChild(1)->GetGameObject(), 24);
    BoxLayout::TakeRest(*row.GetTransform()->GetChild(1)->GetGameObject());
  });
  Ui::Child(object, "Goal", [&](GameObject& goal) {
    const Ref<MeshText> text = goal.AddComponent<MeshText>();
    text->RaycastTarget = false;
    text->SetFontSize(TextSize::Note);
    text->SetColor(UiSurface::QuietText);
    view->Links = {goal.AddComponent<LinkText>()};
    view->Links[0]->Key = "resultGoal";
  });
  view->ExtraObject = Ui::HiddenLabel(object, "Columns", "resultKillsAndDeaths")->GetGameObject();
  Ui::OwnEntity(object);
  return view;
}

Ref<ResultTable> ResultTable::Build(GameObject& object) {
  auto table = object.AddComponent<ResultTable>();
  table->Ranked = Ui::Hidden(object, "Ranked", [](GameObject& page) {
    using Edge = RectTransform::Edge;
    GameObject& standing = *Ui::Column(page, "Standing");
    standing.GetComponent<RectTransform>()->SetInsetAndSizeFromParentEdge(Edge::Top, 0, StandingHeight);
    ResultProgressView::Build(standing);
    GameObject& everybody = *Ui::Child(page, "Everybody");
    everybody.GetComponent<RectTransform>()->SetOffsetMax({0, -StandingHeight - Gap::Groups});
    ResultListView::Build(everybody, ResultListView::Everybody);
  });
  table->Sides = Ui::Hidden(object, "Sides", [](GameObject& page) {
    ScoreRowView::Build(Ui::Area(page, "Score", {0, 0.9f}, {1, 1}));
    ResultListView::Build(Ui::Area(page, "Own", {0, 0.46f}, {1, 0.88f}), 1);
    ResultListView::Build(Ui::Area(page, "Others", {0, 0}, {1, 0.43f}), 2);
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
  if (side != Everybody) {
    const Ref<Image> edge = Ui::Picture(object, "Side");
    edge->SetColor(side == 1 ? UiSurface::Friend : UiSurface::Foe);
    edge->GetRectTransform()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Left, 0, 4);
  }
  GameObject& head = *Ui::Child(object, "Head");
  Ui::Icon(head, "Avatar");
  WidgetTree::RankIcon(head);
  for (const char* column : {"Name", "Hull", "Weapon"}) Ui::Note(head, column, FormatText("resultColumn{0}", column));
  Ui::Note(head, "Kills", side == Everybody ? "resultKillsAndDeaths" : "resultKillsAssistsDeaths");
  Ui::Note(head, "Score", "resultColumnScore");
  LineUp(head);
  head.GetComponent<RectTransform>()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Top, 0, RowHeight);
  list->Content = WidgetTree::RectOf(Ui::Column(object, "Entries"));
  list->Content->SetPivot({0.5f, 0});  // a new result scrolls back to the first line
  list->Content->SetOffsetMax({0, -RowHeight});
  list->Content->GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  Ui::OwnEntity(object);
  return list;
}

void ResultListView::ClearHolderChildren() {
  if (Content) SceneObjectUtil::DestroyChildren(Content);
}

}  // namespace game
