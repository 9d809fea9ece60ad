/*
 * Builds the earnings panel of the battle result screen and fills it with numbers. `Build` creates
 * the objects and keeps references to them, which the Show methods write to later. Rings work in
 * two steps: `FillRing` sets their targets and `ResumeRings` sets them going, and the level icon
 * changes to the new level only when its ring completes. `SetStatus` chooses the sections that
 * `HasSectionTwo` reads, so the status has to be set before the league section is decided on. The
 * panel is also a button whose click goes out as an event.
 */
#include "menus/results/battle_earnings.h"

#include <algorithm>
#include <cmath>

#include "battle/hud/score/count_up.h"
#include "content/pictures/number_icons.h"
#include "content/pictures/sprite_by_key_image.h"
#include "menus/items/item_ui.h"
#include "menus/items/item_use.h"
#include "menus/results/battle_outcome.h"
#include "menus/results/item_stat_chart_view.h"
#include "menus/results/progress_ring.h"
#include "menus/results/value_delta_panel.h"
#include "menus/upgrades/module_nodes.h"
#include "model/battle/mode_rules.h"
#include "platform/animation/animator.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "ui/animation/screen_badge.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/gauges/radial_progress_view.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/numbers/number_text.h"
#include "ui/text/color_tags.h"
#include "ui/text/plural_forms.h"
#include "ui/tooltips/tooltip.h"

namespace game {
namespace {

constexpr int LevelIcons = 100;
constexpr float RingSize = ProgressRing::Size;
constexpr std::int64_t MostRounds = 10;  // full turns of a ring; limited, because each turn takes time

// Divides as floating point, so a `whole` of 0 gives infinity or NaN instead of a crash.
// `FillRing` returns early for such values, and `ShowOverflow` tests for them.
float Ratio(std::int64_t part, std::int64_t whole) { return static_cast<float>(part) / static_cast<float>(whole); }

std::string Of(std::int64_t part, std::int64_t whole) {
  return NumberText::FormatLong(part) + " / " + NumberText::FormatLong(whole);
}

std::string Coloured(const Color& colour, std::string_view text) {
  return FormatText("<color=#{0}>{1}</color>", UiColorUtil::ToHex(colour), text);
}

Ref<TooltipSource> Explain(const Component& part) {
  // Only a raycast target receives the pointer, so without this a text or icon could not show its
  // tooltip.
  if (auto graphic = part.GetComponent<Graphic>()) graphic->RaycastTarget = true;
  return part.GetGameObject()->AddComponent<TooltipSource>();
}

void LineUp(GameObject& row) {
  BoxLayout::Line(row)->SetSpacing(Gap::Inside);
  BoxLayout::KeepHeight(row, RingSize);
}

// Builds one row with a ring, a chart in the remaining width and a column of texts at the right.
// The chart is handed back through `chart`, because it is a field of the screen and not part of
// the group.
ItemDetailsScreen::Group AddGroup(GameObject& parent, std::string_view name, std::uint8_t kind,
                                  Ref<ItemStatChartView>& chart) {
  GameObject& row = *Ui::Row(parent, name);
  ItemDetailsScreen::Group group{.Ring = ProgressRing::Add(row)};
  GameObject& place = *Ui::Child(row, "Chart");
  chart = ItemStatChartView::Build(place, kind);
  BoxLayout::KeepHeight(place, ItemStatChartView::Height);
  BoxLayout::TakeRest(place);
  GameObject& reached = *Ui::Column(row, "Reached");
  const auto lines = BoxLayout::Stack(reached, 0);
  lines->SetSpacing(0);
  // Without forced expansion the lines keep their own width, so the alignment can push them to the
  // right edge.
  lines->SetChildForceExpandWidth(false);
  lines->SetChildAlignment(TextAnchor::UpperRight);
  group.Text = Ui::Heading(reached, "Gained");
  group.Label = Explain(*group.Text);
  group.LevelText = Ui::Note(reached, "Level");
  LineUp(row);
  return group;
}

void AddLevel(ItemDetailsScreen& screen, GameObject& row) {
  screen.LevelRing = ProgressRing::Add(row);
  screen.LevelIcon = Ui::Icon(row, "Icon");
  // The bound is inclusive: 101 pairs are added, from `level0` to `level100`. Names and keys are
  // pushed together, so a level is also the index of its entry in both lists.
  for (int level = 0; level <= LevelIcons; ++level) {
    screen.LevelIcon->Names.push_back(FormatNumber(level));
    screen.LevelIcon->Keys.push_back(FormatText("level{0}", level));
  }
  GameObject& points = *Ui::Column(row, "Points");
  BoxLayout::Stack(points, 0);
  BoxLayout::TakeRest(points);
  screen.LevelOverflowText = Ui::Heading(points, "Gained");
  screen.NextLevelText = Ui::Note(points, "NextLevel");
  const Ref<Image> bonus = Ui::Picture(row, "Bonus");
  bonus->SetColor(UiSurface::Main);
  BoxLayout::KeepSize(*bonus->GetGameObject(), {8, 8});
  // `ShowOverflow` enables this small dot only when the gained points exceed the score. The
  // container line passes no markers, so the dot speaks for experience alone.
  screen.OverflowMarkers.push_back(bonus);
  BoxLayout::KeepSize(*screen.LevelIcon->GetGameObject(), {48, 48});
  LineUp(row);
  screen.PointsLabel = Explain(*screen.LevelOverflowText);
  screen.LevelNamesLabel = Explain(*screen.LevelIcon);
}

void AddCoins(ItemDetailsScreen& screen, GameObject& row) {
  const Ref<SpriteByKeyImage> sign = WidgetTree::Sign(row, "Icon", "coin", UiSurface::Coins);
  Ui::Heading(row, "Paid", "store.coins");
  screen.Coins = Ui::Add<AmountCountUp>(row, "Count", [&](AmountCountUp& count) {
    GameObject& object = *count.GetGameObject();
    Controller clips;
    clips.State("Count", 1).On(AnimatedResultView::PlayTrigger).Write(&AnimatedValue::Value, 0, 1);
    // The animator starts with the state "Count", so the coins also count up whenever the page opens.
    object.GetComponent<Animator>()->Controller = clips;
    count.Counter = object.AddComponent<DeltaCounterView>();
    count.Counter->Label = Ui::HiddenLabel(object, "Rest");
    count.PlusText = Ui::Heading(object, "Number");
    count.PlusText->SetColor(screen.ValueColour);
    BoxLayout::KeepHeight(object, 24);
    BoxLayout::TakeRest(object);
  });
  BoxLayout::Line(row)->SetSpacing(Gap::Inside);
  // The coin sign is as wide as a ring, so the coin texts line up with those of the rows that have
  // rings.
  BoxLayout::KeepSize(*sign->GetGameObject(), {RingSize, 24});
}

void AddContainer(ItemDetailsScreen& screen, GameObject& row) {
  screen.SecondRing = ProgressRing::Add(row);
  screen.SecondIcon = Ui::Icon(row, "Icon");
  screen.SecondCountLabel = Explain(*screen.SecondIcon);
  GameObject& points = *Ui::Column(row, "Points");
  BoxLayout::Stack(points, 0);
  BoxLayout::TakeRest(points);
  screen.SecondOverflowText = Ui::Heading(points, "Gained");
  screen.SecondCaptionText = Ui::Label(points, "Won");
  screen.SecondMissingText = Ui::Note(points, "Missing");
  // The button only sends the event; the system hides the button and uses the containers when the
  // event arrives.
  screen.OpenButton = EntityEvents::AddButton<ItemDetailsForwardFlagEvent>(row, "Open", "detailsOpen")->GetGameObject();
  BoxLayout::KeepSize(*screen.SecondIcon->GetGameObject(), {48, 48});
  BoxLayout::KeepWidth(*screen.OpenButton, 112);
  LineUp(row);
}

void BuildDetailsScreen(MenuScene& scene) {
  ItemDetailsScreen::Build(Ui::Area(scene.Screen(ScreenState::BattleResult), "Earnings", {0.66f, 0.15f}, {1, 1}));
}
MENU_PART(500, BuildDetailsScreen);

}  // namespace

REGISTER(FinalStepMarker);

Ref<ItemDetailsScreen> ItemDetailsScreen::Build(GameObject& object) {
  Ui::OwnEntity(object);
  BoxLayout::Stack(object, Gap::Groups);
  object.AddComponent<Animator>()->Controller = ItemUi::SwitchClips(ScreenBadge::BadgeFlag, "Rewards");
  object.AddComponent<ScreenBadge>();
  Ui::Hidden(object, "Rewards", [](GameObject& badge) {  // visible while rewards wait for the player
    badge.AddComponent<LayoutElement>()->SetIgnoreLayout(true);
    Ui::Place(badge, {1, 1}, {-40, -40}, {32, 32});
    const Ref<SpriteByKeyImage> icon = WidgetTree::Sign(badge, "Icon", "gift", UiSurface::Main);
  });
  UiSurface::Window(object);
  // A click anywhere on the panel sends a `PanelClickEvent`, which starts the rings without
  // waiting for the delay.
  object.AddComponent<Button>()->OnClick.Wire(object.AddComponent<PanelClickSender>(), &PanelClickSender::Send);
  auto screen = object.AddComponent<ItemDetailsScreen>();
  screen->HeaderColours = {UiSurface::Own, UiSurface::Foe, UiSurface::Text};
  // The colours must be set before the rows are built, because `AddCoins` copies `ValueColour`
  // into its text at once.
  screen->ValueColour = UiSurface::Own;
  screen->OverflowColour = UiSurface::Main;
  BattleOutcome::Build(*Ui::Child(object, "Outcome"), screen);
  Ui::Column(object, "Level", [&](GameObject& level) {
    BoxLayout::Stack(level, 0);
    AddLevel(*screen, *Ui::Row(level, "Experience"));
    AddCoins(*screen, *Ui::Row(level, "Coins"));
  });
  AddContainer(*screen, *Ui::Row(object, "Container"));
  screen->GroupA = AddGroup(object, "Hull", 0, screen->FirstChart);
  screen->GroupB = AddGroup(object, "Weapon", 1, screen->SecondChart);
  screen->SectionTwoObject = Ui::Heading(object, "LeagueTitle", "detailsLeague")->GetGameObject();
  GameObject& league = *Ui::Child(object, "League");
  BoxLayout::KeepHeight(league, 48);
  screen->SectionView = ValueDeltaPanel::Build(*Ui::Child(league, "Standing"));
  // Both lines can grow by a bonus percentage, which must not wrap and change the height of the
  // row.
  for (const Ref<Text>& text : {screen->LevelOverflowText, screen->SecondOverflowText}) text->SetLineBreaks(false);
  // Runs last, because it needs both the title object and the section view. The league stays
  // hidden until a result asks for it.
  screen->HideSectionTwo();
  return screen;
}

void ItemDetailsScreen::SetStatus(std::int32_t status) {
  Status = status;
  Sections = SectionTable.At(status);
}

// Depends on the last `SetStatus`. With the default table only status 1 lists section 2, so the
// other statuses show no league.
bool ItemDetailsScreen::HasSectionTwo() const { return std::ranges::count(Sections, SectionTwo) > 0; }

void ItemDetailsScreen::SetSectionTwo(bool shown) {
  SectionTwoObject->SetActive(shown);
  // The parent holds the reserved height of 48. Hiding only the view would leave an empty strip in
  // the stack.
  UiExt::SetActive(*SectionView->GetTransform()->Parent(), shown);
}

// Shows the place in modes without sides and the outcome in modes with sides. `index` selects the
// colour in both cases. An index beyond the colours gives white, one beyond the keys an empty
// title, and an unknown `type` an empty first part of the line below.
void ItemDetailsScreen::SetHeader(BattleModeKind kind, std::int32_t type, std::uint8_t index, std::string_view name,
                                  std::int32_t value) {
  HeaderText->SetColor(index < HeaderColours.size() ? HeaderColours[index] : Color::White);
  const bool showsPlace = !ModeRules::HasSides(kind);
  HeaderText->SetContent(showsPlace                       ? FormatText(HeaderValueKey.Text(), value)
                         : index < HeaderIndexKeys.size() ? HeaderIndexKeys[index].Text()
                                                          : "");
  const std::string typeText = type >= 0 && type < std::ssize(TypeKeys) ? TypeKeys[type].Text() : "";
  HeaderSubText->SetContent(
      FormatText("{0} · {1} · {2}", typeText, Localization::Get(FormatText("room{0}", kind)), name));
}

void ItemDetailsScreen::ResetRing(RadialProgressView& ring) {
  ring.ClearFlag();
  ring.Reset();
  ring.Init();
}

// Resumes all four rings, including one that `FillRing` left untouched because its `End` was not
// positive.
void ItemDetailsScreen::ResumeRings() {
  for (const auto& ring : {LevelRing, SecondRing, GroupA.Ring, GroupB.Ring}) ring->Resume();
}

// Sets the targets of a ring without starting it. Fractions are measured against `End`, not
// against the span from `Start` to `End`. If `End` is not positive, the ring keeps its old state
// and `onComplete` is dropped, so callers must handle that case themselves.
void ItemDetailsScreen::FillRing(RadialProgressView& ring, const RingProgress& progress,
                                 std::function<void()> onComplete) {
  const auto [start, end, points, score, gained] = progress;
  if (end <= 0) return;
  ResetRing(ring);
  const std::int64_t bonus = gained - score;
  // `points - gained` is the total before the battle. If it lies below the start of the current
  // level, a boundary was crossed.
  if (points - gained < start) {  // the ring has filled at least once
    ring.SetFirstTarget(1);
    const std::int64_t rounds = std::min((gained - points) / end, MostRounds);
    for (std::int64_t round = 1; round < rounds; ++round) ring.AddMark(1, 0, 0);
    const std::int64_t rest = points;  // the ring ends with these points, after its full turns
    // Splits the remainder into a normal part and a bonus part. With an end of 100 and a bonus of
    // 50, 80 points give 0.3 and 0.5. With only 30 points, the bonus covers them all, giving 0 and
    // 0.3.
    ring.AddMark(0, rest < bonus ? 0 : Ratio(rest - bonus, end), Ratio(rest < bonus ? rest : bonus, end));
  } else {
    // With an end of 1000, 600 points, 300 gained and a score of 200, the ring has 0.3 from before
    // the battle, then 0.2 for the score and 0.1 for the bonus.
    ring.SetFirstTarget(Ratio(points - gained, end));
    ring.Target2 = Ratio(score, end);
    ring.Target3 = Ratio(bonus, end);
  }
  if (onComplete) ring.OnComplete = std::move(onComplete);
}

// Fills the experience row. `index` is the level after the battle, and `names` is indexed by
// level.
void ItemDetailsScreen::ShowLevel(const RingProgress& progress, std::int32_t index,
                                  const std::vector<std::string>& names) {
  const auto showIndex = [icon = LevelIcon, index] { ShowNumberIcon(*icon, index); };
  FillRing(*LevelRing, progress, showIndex);
  // `FillRing` has done nothing in this case, so the ring is reset here, filled completely and
  // given the callback that sets the final icon.
  if (progress.End <= 0) {  // there is no next level
    ResetRing(*LevelRing);
    LevelRing->SetFirstTarget(1);
    LevelRing->OnComplete = showIndex;
  }
  ShowOverflow(*LevelOverflowText, LevelOverflowKey, progress.Score, progress.Gained, OverflowMarkers);
  // After a rise the icon begins one level lower, and the ring's callback replaces it on
  // completion. The step is one level, however many were gained.
  ShowNumberIcon(*LevelIcon, progress.Points - progress.Gained < progress.Start ? std::int64_t{index} - 1 : index);
  // The text needs the name of the next level as well, so the last level takes the other branch.
  // It shows its bare points and its own name, or just the number if `names` does not reach that
  // far.
  if (index >= 0 && index + 1 < std::ssize(names)) {
    PointsLabel->Text = Of(progress.Points, progress.End);
    LevelNamesLabel->Text = FormatText(Culture::Current(), LevelProgressKey.Text(), At(names, index),
                                       progress.End - progress.Points, names[index + 1]);
  } else {
    PointsLabel->Text = FormatNumber(progress.Points);
    LevelNamesLabel->Text = index + 1 == std::ssize(names) ? names.back() : FormatNumber(index);
  }
  NextLevelText->SetContent(LevelNamesLabel->Text);
}

// Fills the container row, which is hidden altogether when `End` is not positive. Either the
// number of containers won or the points still missing are shown, not both.
void ItemDetailsScreen::ShowSecondProgress(const RingProgress& progress, std::string_view key) {
  UiExt::SetActive(*SecondRing->GetTransform()->Parent(), progress.End > 0);
  SecondCountLabel->Text = Of(progress.Points, progress.End);
  SecondIcon->SetKey(key);
  FillRing(*SecondRing, progress);
  ShowOverflow(*SecondOverflowText, SecondOverflowKey, progress.Score, progress.Gained, {});
  // More points gained than are left means that the counter passed its limit and started again.
  // Testing `End` here also keeps the division below from dividing by zero.
  const bool hasWon = progress.Points < progress.Gained && progress.End > 0;
  // Rounds up. With a limit of 100, 250 gained and 30 left, (250 - 30 - 1) / 100 + 1 gives 3.
  // Subtracting 1 keeps an exact 200 at 2 instead of 3.
  const std::int64_t count = hasWon ? (progress.Gained - progress.Points - 1) / progress.End + 1 : 0;
  SecondCaptionText->SetContent(hasWon ? "+" + ToLower(PluralCaption(count), Culture::Current()) : "");
  SecondMissingText->SetContent(
      FormatText(Culture::Current(), Localization::Get("detailsNextContainer"), progress.End - progress.Points));
  UiExt::SetActive(*SecondCaptionText, hasWon);
  UiExt::SetActive(*SecondMissingText, !hasWon);
}

// Used for both hull and weapon. The level has risen when the points before the battle lie below
// the start of the present level.
void ItemDetailsScreen::ShowGroup(const Group& group, const RingProgress& progress, std::int32_t level) {
  group.Label->Text = FormatText("{0} {1}", GroupCaptionKey.Text(), level);
  const bool hasRisen = progress.Points - progress.Gained < progress.Start;
  group.LevelText->SetContent(group.Label->Text);
  group.LevelText->SetColor(hasRisen ? UiSurface::Main : UiSurface::QuietText);
  FillRing(*group.Ring, progress);
  group.Text->SetContent(FormatText("{0} {1}", Coloured(ValueColour, "+" + NumberText::FormatLong(progress.Gained)),
                                    Localization::Get("result.points")));
}

void ItemDetailsScreen::ShowCoins(std::int64_t coins) {
  // The row is shown before `Play`, so that the count does not start on a hidden object.
  UiExt::SetActive(*Coins->GetTransform()->Parent(), coins > 0);
  if (coins > 0) Coins->Play(nullptr, coins);
}

void ItemDetailsScreen::ShowCharts(EntityId first, EntityId second, const std::vector<UpgradeEntry>& modules,
                                   const SlotLevelTable& table) {
  FirstChart->Show(first, modules, table);
  SecondChart->Show(second, modules, table);
}

void ItemDetailsScreen::ShowOverflow(Text& text, const LocalizedKey& caption, std::int64_t target, std::int64_t amount,
                                     const std::vector<Ref<Behaviour>>& markers) {
  // 150 gained for a score of 100 gives 1.5 and the text " (+50%)". Without a gain the factor is
  // 1, which means no bonus. A score of 0 makes it infinite: the markers go on, but the percentage
  // is left out.
  const float factor = amount > 0 ? Ratio(amount, target) : 1;
  for (const Ref<Behaviour>& marker : markers) marker->SetEnabled(factor > 1);
  const std::string bonus =
      factor > 1 && std::isfinite(factor) ? Coloured(OverflowColour, FormatText(" (+{0:0}%)", factor * 100 - 100)) : "";
  text.SetContent(
      FormatText("{0} {1}{2}", caption.Text(), Coloured(ValueColour, "+" + NumberText::FormatLong(amount)), bonus));
}

std::string ItemDetailsScreen::PluralCaption(std::int64_t count) const {
  // The count is limited before the cast so that a huge value cannot wrap around. The text still
  // shows the full number.
  const PluralForm form = PluralForms::FormFor(static_cast<std::int32_t>(std::min<std::int64_t>(count, INT32_MAX)));
  return FormatText((form == PluralForm::One   ? PluralKeyOne
                     : form == PluralForm::Few ? PluralKeyFew
                                               : PluralKeyMany)
                        .Text(),
                    count);
}

void PanelClickSender::Send() { EntityEvents::SendToBoundEntity<PanelClickEvent>(*this); }

// Schedules one event that carries the whole quantity. If the item has no quantity component, the
// record keeps its default value. True means that the event was scheduled, not that the items are
// already used up.
bool NodeFlagForwarder::UseAll(EntityId itemId) {
  const auto item = Modules::ItemModels->Find(itemId);
  if (!item || !item->IsOwnedAvailable()) return false;
  UnitRecord record;
  if (auto* owned = item->Owned().TryGetComponentOf<OwnedQuantityComponent>()) record.Value = owned->Quantity;
  item->Owned().ScheduleEvent(record);
  return true;
}

void NodeFlagForwarder::Forward() {
  // The items are used even without a callback; the callback is skipped when there was nothing to
  // use.
  if (UseAll(ItemId) && Callback) Callback();
}

}  // namespace game
