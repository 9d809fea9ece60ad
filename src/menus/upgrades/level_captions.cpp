/*
 * Fills captions, badges and two tooltips that describe the level of a module. Each tooltip has a
 * Prefab method that builds its objects and stores the references, and SetContent later unpacks a
 * boxed value and passes it to Show. Levels count from 0 in the data and from 1 on the screen,
 * which is why 1 is added so often here.
 */
#include "menus/upgrades/level_captions.h"

#include "menus/items/upgradable_item.h"
#include "menus/upgrades/stats/stat_bars.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/selectable.h"
#include "platform/ui/text.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/numbers/number_text.h"

namespace game {

void LevelCaptionView::SetLevel(std::int32_t level, bool alternative) {
  ShowsFirst = !alternative;
  const LocalizedKey& caption = alternative ? CaptionB : CaptionA;
  GetComponentInChildren<Text>(true)->SetContent(ReplaceAll(caption.Text(), LevelPlaceholder, FormatNumber(level + 1)));
}

void LevelCaptionView::SetEnabled(bool on) {
  // Both steps are needed: this one blocks the clicks, while the alpha only dims the object and
  // its children.
  GetComponent<Selectable>()->SetInteractable(on);
  GetComponent<CanvasGroup>()->Alpha = on ? 1 : 0.2f;
}

void LevelBadgeView::SetLevel(std::int64_t level) {
  NumberText->SetContent("+" + NumberText::FormatLong(level));
  Badge->SetActive(true);
  // Converts the text that is already there, so further calls leave it as it is.
  SecondText->SetContent(ToUpper(SecondText->Content(), Culture::Current()));
}

/// Places the parts of the tooltip below each other. The tooltip is as high as its parts.
static void MakeTooltip(GameObject& object) {
  constexpr float width = 480;
  const auto place = Ui::Place(object, {0, 1}, {}, {width, 0});
  // With the pivot in the top left corner, the tooltip grows downwards as its parts get higher.
  place->SetPivot({0, 1});
  BoxLayout::Stack(object);
  object.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
}

Ref<GameObject> UpgradeInfoView::Prefab() {
  return Ui::Prefab("UpgradeInfoView", [](GameObject& object) {
    MakeTooltip(object);
    auto view = object.AddComponent<UpgradeInfoView>();
    view->TitleText = Ui::Heading(object, "Title");
    view->DescriptionText = Ui::Label(object, "Description");
    view->ProgressText = Ui::Note(object, "Progress");
    view->ProgressBar = FillBar::AddThinBar(object, "Bar");
    BoxLayout::KeepHeight(*object.GetTransform()->Find("Bar")->GetGameObject(), FillBar::Thickness);
  });
}

void UpgradeInfoView::SetContent(const Boxed& content) {
  // The box has to hold one of these two pointers, and not a null one, since it is dereferenced at
  // once.
  Show(content.Is<UpgradableItem>() ? *content.As<UpgradableItem>() : *content.As<std::shared_ptr<ItemViewModel>>());
}

void UpgradeInfoView::Show(const ItemViewModel& item) {
  auto* module = dynamic_cast<const UpgradableItemViewModel*>(&item);
  if (!module) throw ArgumentError(FormatText("only modules have upgrades, not {0}", FindClass(typeid(item)).Name));
  TitleText->SetContent(FormatText("{0} ({1} {2})", module->Name(), LevelCaption.Text(), module->Level() + 1));
  DescriptionText->SetContent(module->DescriptionViaInterface());
  const std::int64_t points = module->ProgressPoints();
  const std::int32_t required = module->RequiredPoints();
  ProgressText->SetContent(module->PointsText());
  // No points are needed at the last level, so the bar is full there, which also avoids a division
  // by zero. Otherwise 30 of 120 points give 0.25; without the casts, the integer division would
  // give 0.
  ProgressBar->SetFillAmount(required == 0 ? 1 : static_cast<float>(points) / static_cast<float>(required));
}

Ref<GameObject> UpgradeTooltipView::Prefab() {
  return Ui::Prefab("UpgradeTooltipView", [](GameObject& object) {
    MakeTooltip(object);
    auto view = object.AddComponent<UpgradeTooltipView>();
    view->NameText = Ui::Heading(object, "Name");
    view->LevelCaption = Ui::Note(object, "Level");
    view->DescriptionText = Ui::Label(object, "Description");
    const auto heads = StatBarHeads::AddTo(object, "Columns");
    view->CurrentColumn = heads.Current;
    view->NextColumn = heads.Next;
    // Added after the heads, so that the stack places the bars below them.
    AddStatBars(object);
  });
}

void UpgradeTooltipView::Show(const Boxed& data) {
  if (!data.Is<UpgradeTooltipContent>()) ThrowNullReference("content of an upgrade tooltip");
  const auto& content = data.As<UpgradeTooltipContent>();
  NameText->SetContent(content.Name);
  DescriptionText->SetContent(content.Description);
  SetLevelCaption(content.Level + 1);
  // Columns compare this level with the next. Level 2 of 10 gives the caption 3 and the columns 3
  // and 4. At level 10 of 10 there is no next one, so both columns get -1 and are hidden. Level
  // -1, a module that is not owned, hides them too, and its caption becomes 0, which hides that as
  // well.
  const bool hasNext = content.Level != -1 && content.Level != content.LevelCount;
  SetCurrentColumn(hasNext ? content.Level + 1 : -1);
  SetNextColumn(hasNext ? content.Level + 2 : -1);
  GetComponent<StatBarList>()->ShowStats(content.Stats, content.Level, content.LevelCount);
}

void UpgradeTooltipView::ShowLevel(const Ref<Text>& label, std::int32_t level, bool isShown) const {
  label->GetGameObject()->SetActive(isShown);
  // The text is set on a hidden label too, so it can read -1 there; a label has to be shown
  // through this method to get a proper number.
  label->SetContent(FormatText("{0} {1}", LevelWord.Text(), level));
}

}  // namespace game
