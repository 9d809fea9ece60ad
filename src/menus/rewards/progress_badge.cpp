/*
 * Shows the user's series of victories on badges, and the remaining time of an entry on a bar.
 * When a badge or a series is added, the system reads the current user's SeriesComponent and
 * passes level, progress and bonus to the badge, which turns them into texts, colours and an icon.
 * On frame events it also sets the fill and label of a FillBarHolder from the
 * EntryDurationComponent on the same entity. SizeFillBar is a separate bar that draws its share by
 * changing its own width.
 */
#include "menus/rewards/progress_badge.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "platform/ui/graphic.h"
#include "platform/ui/image.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "services/loop/game_time.h"
#include "services/loop/time_format.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/lists/entity_marks.h"
#include "ui/numbers/numerals.h"
#include "ui/text/color_tags.h"
#include "ui/text/plural_forms.h"

namespace game {

REGISTER(EntryDurationComponent);
REGISTER(SeriesComponent);

// Positive levels are a running series, and zero or less is a pause whose length is the negated
// value. A Penalty of 3 arrives as -3 and is shown with the plural text for 3. The pause returns
// before the numeral is set, which leaves the old numeral in place; ShowProgress(0) hides it.
void ProgressBadgeView::ShowLevel(std::int32_t level) {
  LevelText->SetColor(level > 0 ? PositiveColor : ProgressColor);
  if (level <= 0) return LevelText->SetContent(FormatText(NegativeFormatKey.Text(), PluralText(WrapMul(level, -1))));
  LevelText->SetContent(FormatText(LevelFormatKey.Text(), level));
  RomanText->SetColor(PositiveColor);
  RomanText->SetContent(RomanNumerals::ToRoman(level));
}

void ProgressBadgeView::ShowProgress(float share) {
  const bool hasBegun = share > 0;
  // The numeral shows only between the start and the end of a series, so it is gone at a share of
  // exactly 1.
  RomanText->GetGameObject()->SetActive(hasBegun && share < 1);
  StatusText->SetContent((hasBegun ? At(StatusKeys, share >= 1 ? 1 : 0) : EmptyStatusKey).Text());
  // Converted to float before the subtraction, because the size is unsigned.
  const auto last = static_cast<float>(IconKeys.size()) - 1;
  // Truncation keeps the last icon for a complete series. With five icons, a share of 0.5 gives
  // index 2, 0.99 gives 3.96 and so index 3, and 1 gives index 4. The minimum keeps a series
  // beyond its goal on the last icon.
  Icon->SetKey(hasBegun ? At(IconKeys, TruncToInt32(last * std::min(share, 1.0f))) : EmptyIconKey);
  Icon->GetComponent<Graphic>()->SetColor(hasBegun ? ProgressColor : EmptyColor);
}

void ProgressBadgeView::ShowBonus(Text& label, const LocalizedKey& format, float factor) const {
  label.GetGameObject()->SetActive(factor > 1);
  // Written as a negation so that a factor that is not a number also hides the label. Factors up
  // to 1 mean no bonus.
  if (!(factor > 1)) return;
  // Turns the factor into a percentage with at most one decimal: 1.125 becomes 12.5, and 1.5
  // becomes 50. The coloured number is formatted first and then inserted into the localized text.
  label.SetContent(FormatText(format.Text(), FormatText(Culture::Current(), "<color=#{0}>{1:0.#}%</color>",
                                                        UiColorUtil::ToHex(PositiveColor), factor * 100 - 100)));
}

std::string ProgressBadgeView::PluralText(std::int32_t count) const {
  const PluralForm form = PluralForms::FormFor(count);
  return FormatText((form == PluralForm::One   ? FormOneKey
                     : form == PluralForm::Few ? FormFewKey
                                               : FormManyKey)
                        .Text(),
                    count);
}

Ref<ProgressBadgeView> ProgressBadgeView::Build(GameObject& object) {
  object.AddComponent<VerticalLayoutGroup>();
  auto view = object.AddComponent<ProgressBadgeView>();
  view->Icon = Ui::Icon(object, "Icon");
  view->RomanText = Ui::Label(object, "Numeral");
  view->LevelText = Ui::Label(object, "Level");
  view->StatusText = Ui::Label(object, "Status");
  view->BonusAText = Ui::Label(object, "Bonus");
  view->BonusBText = Ui::Label(object, "SecondBonus");
  view->FormOneKey = {"seriesBattle"};
  // Few and many share one text here, though PluralText keeps them apart for languages that need
  // both.
  view->FormFewKey = view->FormManyKey = {"seriesBattles"};
  view->LevelFormatKey = {"seriesLevel"};
  view->NegativeFormatKey = {"seriesPause"};
  view->BonusAFormatKey = view->BonusBFormatKey = {"seriesBonus"};
  // The order matters, since ShowProgress takes index 0 for a running series and index 1 for a
  // complete one.
  view->StatusKeys = {{"seriesRunning"}, {"seriesComplete"}};
  view->EmptyStatusKey = {"seriesBroken"};
  view->IconKeys = {"series1", "series2", "series3", "series4", "series5"};
  view->EmptyIconKey = "series0";
  return view;
}

float FillBarHolder::Fill() const { return Bar->Fill(); }
void FillBarHolder::SetFill(float value) { Bar->SetFill(value); }

// Finds the two rectangles that SetFill works on, so SetFill must not be called earlier. The bar
// needs a parent, whose width counts as the full length.
void SizeFillBar::Awake() {
  if (!Source) Source = GetComponentInChildren<Image>()->GetGameObject();
  Bar = Source->GetComponent<RectTransform>();
  Track = Bar->Parent()->GetComponent<RectTransform>();
}

void SizeFillBar::SetFill(float share) {
  // The negated test also rejects a value that is not a number, which two separate comparisons
  // would let through.
  if (!(share >= 0 && share <= 1))
    throw ArgumentError(FormatText("the fill of a bar must be between 0 and 1, not {0}", share));
  Fill = share;
  // The size delta is relative to the anchors, so this expects anchors that span the track's
  // width. On a track 400 wide, a share of 0.25 gives -300, which leaves a bar of 100. The width
  // is read only here, so a resized track needs another call.
  Bar->SetSizeDelta({(share - 1) * Track->Rect().Width, Bar->SizeDelta().Y});
}

namespace {

class ProgressBadgeSystem : public EntityLookup {
 public:
  using BadgeNode = NodeWith<ProgressBadgeView>;
  struct SeriesNode : NodeWith<SeriesComponent> {
    Has<CurrentUserComponent> User;
  };

  ProgressBadgeSystem() {
    On<&ProgressBadgeSystem::ShowSeries>();
    On<&ProgressBadgeSystem::ShowCountdown>();
  }

  void ShowSeries(ComponentAddedEvent&, AnyOf<BadgeNode, SeriesNode>, Each<All<BadgeNode>> badge,
                  All<Optional<SeriesNode>> user) {
    // Without a user the default series applies, whose zeros hide the badge.
    const SeriesComponent series = user ? *user->Its : SeriesComponent();
    // A pause wins over any progress. Otherwise Needed must not be zero, which also protects the
    // division below.
    const bool isPaused = series.Penalty > 0, isShown = isPaused || (series.Needed != 0 && series.Reached != 0);
    ProgressBadgeView& view = *badge->Its;
    view.GetGameObject()->SetActive(isShown);
    if (!isShown) return;
    view.ShowLevel(isPaused ? -series.Penalty : series.Reached);
    view.ShowProgress(isPaused ? 0 : static_cast<float>(series.Reached) / static_cast<float>(series.Needed));
    view.ShowBonusA(isPaused ? 0 : series.Bonus);
    view.ShowBonusB(0);
  }

  void ShowCountdown(FrameEvent&, NodeWith<FillBarHolder>& widget, Self<NodeWith<EntryDurationComponent>> timer,
                     TheMenu menu) {
    const EntryDurationComponent& time = *timer->Its;
    const bool runs =
        timer->Entity->HasComponentOf<ProgressStartedMarker>() && !menu->Entity->HasComponentOf<MarkedComponent>();
    // While the time does not run, the start stands in for the current time, so the label shows
    // the full duration and the bar stays full.
    const GameTime now = runs ? GameTime::Now() : time.Start;
    // The bar empties as time passes. With 60 seconds, 15 of them gone, the fill is 0.75 and the
    // label gets 45 seconds. Clamping keeps the fill at 0 after the end.
    widget.Its->SetFill(runs ? 1 - Mathf::Clamp01(now.Progress(time.Start, time.Start + time.Seconds)) : 1);
    widget.Its->Label->SetContent(TimeFormat::FormatDuration(time.Seconds - (now - time.Start)));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ProgressBadgeSystem);

}  // namespace
}  // namespace game
