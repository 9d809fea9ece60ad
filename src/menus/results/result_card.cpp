/*
 * Builds the card of one player and fills it from a ResultRecord: name and icons, kills, assists
 * and deaths, up to four feats, charts for hull and weapon, module tiles and a bonus. Build
 * creates the rows once, and Fill can then run for each new record, because it updates the parts
 * and replaces the tiles. SetSource has to come before Fill, or the charts are left as they are.
 * PlayReveal then raises the flag of one tile after another.
 */
#include "menus/results/result_card.h"

#include <algorithm>

#include "battle/hud/score/score_feed.h"
#include "content/pictures/number_icons.h"
#include "content/pictures/sprite_by_key_image.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/upgradable_item.h"
#include "menus/results/item_stat_chart_view.h"
#include "menus/results/reveal_panels.h"
#include "menus/upgrades/upgrade_item_view.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/linear_layout_group.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/component_util.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/looks/number_pictures.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

constexpr int LastLeague = 9;
constexpr float TileHeight = 96;

struct Feat {
  std::string_view Name;
  StatRowsPanel::Selector Value;
};
// The order here is the order of the rows: Build adds one StatRow per entry, and
// StatRowsPanel::Show pairs them by index. Each name also forms a text key, so "Damage" leads to
// "result.damage".
constexpr Feat Feats[] = {{"Damage", &ResultRecord::Damage},
                          {"Repairs", &ResultRecord::Repairs},
                          {"Objectives", &ResultRecord::Objectives},
                          {"Streak", &ResultRecord::Streak},
                          {"Bonuses", &ResultRecord::Bonuses}};

Ref<StatRow> AddStatRow(GameObject& parent, std::string_view name) {
  GameObject& line = *Ui::Row(parent, name);
  BoxLayout::Line(line);
  BoxLayout::KeepHeight(line, 24);
  auto row = line.AddComponent<StatRow>();
  const Ref<Text> caption = Ui::Label(line, "Caption", FormatText("result.{0}", ToLower(name)));
  caption->SetColor(UiSurface::QuietText);
  BoxLayout::KeepWidth(*caption->GetGameObject(), 192);
  const Ref<Text> best = Ui::HiddenLabel(line, "Best", "result.best");
  best->SetColor(UiSurface::Main);
  row->BestMarker = best->GetGameObject();
  for (const auto& text : {caption, best}) text->SetLineBreaks(false);
  row->Text = Ui::Label(line, "Value");
  row->Text->SetAlignment(TextAnchor::MiddleRight);
  BoxLayout::TakeRest(*row->Text->GetGameObject());
  return row;
}

Ref<Text> AddFigure(GameObject& parent, std::string_view name) {
  GameObject& cell = *Ui::Column(parent, name);
  BoxLayout::Stack(cell, 0)->SetSpacing(0);
  const Ref<Text> figure = Ui::Figure(cell, "Value");
  Ui::Note(cell, "Caption", FormatText("resultColumn{0}", name));
  return figure;
}

Ref<GameObject> ResultTilePrefab() {
  return Ui::Prefab<ItemTile>("ResultTile",
                              [](ItemTile& tile, GameObject& object) {
                                // MakeStage gets the same flag that Reveal later sets on the
                                // tile's animator.
                                StagedRevealPanel::MakeStage(object, ItemTile::RevealedFlag);
                                tile.Model = Object::Instantiate(UpgradeItemView::Prefab(), object.GetTransform());
                                // Hidden, because the caption has name and level.
                                for (const char* part : {"Texts", "Edge"})
                                  tile.Model->GetTransform()->Find(part)->GetGameObject()->SetActive(false);
                                const auto icon = tile.Model->GetComponent<UpgradeItemView>()->IconImages[0];
                                Ui::Span(*icon->GetGameObject(), {0, 0.1f}, {1, 0.9f});
                                tile.Caption = Ui::Note(object, "Caption");
                                tile.Caption->SetAlignment(TextAnchor::MiddleCenter);
                                tile.Caption->SetLineBreaks(false);
                                // Model and caption share the tile without overlap: of a height of
                                // 96, the model takes the upper 57.6 and the caption the lower
                                // 38.4.
                                Ui::Span(*tile.Model, {0, 0.4f}, {1, 1});
                                Ui::Span(*tile.Caption->GetGameObject(), {0, 0}, {1, 0.4f});
                              })
      ->GetGameObject();
}

}  // namespace

void NameIconView::Show(const ResultRecord& record) {
  NameText->SetContent(HudScoreFeed::StripName(record.Name));
  ShowLevelIcon(*RankIcon, record.Level);
  Badge->Show(record.League);
  // Without a league, which is a value of 0 or less, the badge disappears.
  Badge->Image->GetGameObject()->SetActive(record.League > 0);
  KindIcon->SetKey(record.IconKey);
}

void StatTripleView::Show(const ResultRecord& record, const IdLookupTables& summary) {
  ModeObject->SetActive(summary.HasSides());
  First->SetContent(FormatNumber(record.Kills));
  Second->SetContent(FormatNumber(record.Assists));
  Third->SetContent(FormatNumber(record.Deaths));
}

void StatRow::SetValue(std::int32_t value) {
  Value = value;
  Text->SetContent(FormatNumber(value));
}

void StatRow::SetMarker(bool isBest) { BestMarker->SetActive(isBest); }

bool StatRow::UpdateVisibility() {
  GetGameObject()->SetActive(Value > 0);
  return Value > 0;
}

// Looks for the highest value in all three lists. Players with equal values all count as best:
// with 30, 30 and 10, both 30s get the marker. As `best` starts at 0, a feat that nobody achieved
// has no best player.
bool StatRowsPanel::IsBest(const ResultRecord& record, const IdLookupTables& summary, Selector selector) {
  std::int32_t best = 0;
  for (auto* list : {&summary.ListA, &summary.ListB, &summary.ListC}) {
    for (const ResultRecord& other : *list) best = std::max(best, other.*selector);
  }
  return best > 0 && record.*selector == best;
}

void StatRowsPanel::Show(const ResultRecord& record, const IdLookupTables& summary) {
  int shown = 0;
  for (int i = 0; i < std::ssize(Feats); ++i) {
    StatRow& row = *At(Rows, i);
    // Once four rows are visible, the rest get 0 and so hide themselves. With all five feats above
    // 0, the bonuses are dropped. SetValue has to come first, since UpdateVisibility decides by
    // the stored value.
    row.SetValue(shown < MaxShown ? record.*Feats[i].Value : 0);
    row.SetMarker(IsBest(record, summary, Feats[i].Value));
    shown += row.UpdateVisibility() ? 1 : 0;
  }
}

void ChartPair::Show(const ResultRecord& record) {
  if (!Source) return;
  ChartA->Show(record.ItemIdC, record.Items, *Source);
  ChartB->Show(record.ItemIdD, record.Items, *Source);
}

void ItemTile::Setup(const UpgradeEntry& entry, float scale) {
  // The tile's model lets the pointer through to what lies behind it.
  ComponentUtil::GetOrAdd<CanvasGroup>(Model)->BlocksRaycasts = false;
  Model->GetComponent<UpgradeItemView>()->Show(entry.ItemId, entry.Level, false, false);
  // Levels are stored from 0 but shown from 1, so a Level of 4 reads as 5.
  Caption->SetContent(FormatText("{0}\n{1} {2}", Model->Name(), CaptionKey.Text(), entry.Level + 1));
  Model->GetTransform()->SetLocalScale(Vector3::One * scale);
}

void ItemTileGrid::Build(const std::vector<UpgradeEntry>& items) {
  Revealed = false;
  SceneObjectUtil::DestroyChildren(GetTransform());
  auto sorted = items;
  const auto modelOf = [&](const UpgradeEntry& entry) {
    return std::dynamic_pointer_cast<UpgradableItemViewModel>(ItemModels->Find(entry.ItemId));
  };
  // Modules of kind 1 move to the front, and the order within both groups is kept. The loops below
  // run over this list once per grade, which gives grade 0 with kind 1 first, then the rest of
  // grade 0, then grade 1 in the same way.
  std::stable_partition(sorted.begin(), sorted.end(), [&](const UpgradeEntry& entry) {
    const auto model = modelOf(entry);
    return model && model->KindCode() == 1;
  });
  for (int grade : {0, 1}) {
    for (const UpgradeEntry& entry : sorted) {
      const auto model = modelOf(entry);
      // Entries without a model, with another grade or with a flag get no tile.
      if (!model || model->GradeCode() != grade || !model->NotFlagged()) continue;
      Instantiate(TilePrefab, GetTransform())->GetComponent<ItemTile>()->Setup(entry, TileScale);
    }
  }
  BoxLayout::KeepHeight(*GetGameObject(), items.empty() ? 0 : TileHeight);
}

Routine ItemTileGrid::Reveal() {
  Revealed = true;
  for (auto& tile : GetComponentsInChildren<ItemTile>()) {
    // A new Build can destroy the tiles while the coroutine waits between two of them. The reveal
    // of the old tiles then ends here.
    if (!tile) co_return;
    tile->GetComponent<Animator>()->SetBool(ItemTile::RevealedFlag, true);
    // With a delay of 0.2, the third tile follows about 0.4 seconds after the first.
    co_await Seconds(RevealDelay);
  }
}

Ref<IndexedInfoRow> IndexedInfoRow::Build(GameObject& object) {
  auto card = object.AddComponent<IndexedInfoRow>();
  GameObject& body = *Ui::Column(object, "Body");
  BoxLayout::Stack(body);  // four feats and the modules must fit above the buttons of a small window
  Ui::Row(body, "Name", [&](GameObject& line) {
    BoxLayout::KeepHeight(line, 48);
    auto view = card->NameIcons = line.AddComponent<NameIconView>();
    view->RankIcon = WidgetTree::RankIcon(line);
    view->NameText = Ui::Title(line, "Text");
    view->NameText->SetRichText(false);  // players choose their own names
    view->KindIcon = Ui::Icon(line, "Avatar");
    view->Badge = line.AddComponent<NumberSpriteView>();
    view->Badge->Image = WidgetTree::NumberedIcon(line, "League", "league_", LastLeague);
    BoxLayout::Line(line);
    for (const auto& icon : {view->KindIcon, view->RankIcon, view->Badge->Image})
      BoxLayout::KeepSize(*icon->GetGameObject(), {40, 40});
    BoxLayout::TakeRest(*view->NameText->GetGameObject());
  });
  Ui::Row(body, "Headline", [&](GameObject& line) {
    auto view = card->Headline = line.AddComponent<StatTripleView>();
    BoxLayout::KeepHeight(line, 88);
    view->First = AddFigure(line, "Kills");
    view->Second = AddFigure(line, "Assists");
    view->Third = AddFigure(line, "Deaths");
    // AddFigure returns the text, so its parent is the whole column with the caption.
    // StatTripleView::Show hides that column in modes without sides.
    view->ModeObject = view->Second->GetTransform()->Parent()->GetGameObject();
  });
  Ui::Column(body, "Feats", [&](GameObject& feats) {
    BoxLayout::Stack(feats, 0)->SetSpacing(4);
    card->Highlights = feats.AddComponent<StatRowsPanel>();
    for (const Feat& feat : Feats) card->Highlights->Rows.push_back(AddStatRow(feats, feat.Name));
  });
  Ui::Row(body, "Charts", [&](GameObject& charts) {
    BoxLayout::KeepHeight(charts, ItemStatChartView::Height);
    charts.GetComponent<HorizontalLayoutGroup>()->SetSpacing(Gap::Groups);
    card->Charts = charts.AddComponent<ChartPair>();
    // The last argument is the kind of modules that the chart counts: 0 for the hull, 1 for the
    // weapon.
    card->Charts->ChartA = ItemStatChartView::Build(*Ui::Child(charts, "Hull"), 0);
    card->Charts->ChartB = ItemStatChartView::Build(*Ui::Child(charts, "Weapon"), 1);
  });
  card->Tiles = Ui::Row(body, "Modules")->AddComponent<ItemTileGrid>();
  card->Tiles->TilePrefab = ResultTilePrefab();
  card->Extra = AddStatRow(body, "Bonus");
  return card;
}

void IndexedInfoRow::Fill(const ResultRecord& record, const IdLookupTables& summary, std::uint8_t index) {
  // With the two PlaceValues 100 and 50, cards 0 and 1 show a bonus and card 2 does not. The size
  // check also keeps the access below within the list. UpdateVisibility is not called here, so a
  // bonus of 0 stays visible.
  const bool hasBonus = *SuppressExtra <= 0 && index < PlaceValues.size();
  UiExt::SetActive(Extra, hasBonus);
  if (hasBonus) Extra->SetValue(PlaceValues[index]);
  NameIcons->Show(record);
  Headline->Show(record, summary);
  Highlights->Show(record, summary);
  Charts->Show(record);
  Tiles->Build(record.Items);
}

}  // namespace game
