/*
 * Builds the window for a new level and fills it with the gained rewards. Build sets up the text
 * keys, the reward prefab, the strip and the level list, and ShowRewards replaces the strip's
 * content on each call. ShowRewards also records the entities it shows in ShownRewards, which is
 * read after closing to choose a screen to open. The wording of a reward depends on
 * LevelRewardItems::KindOf, so texts and links follow the same kinds.
 */
#include "menus/rewards/level_rewards_popup.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/nodes/part_of.h"
#include "menus/items/item_text_format.h"
#include "menus/rewards/level_reward_list.h"
#include "model/items/item_components.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/text.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/menu/menu_scene.h"
#include "ui/numbers/animated_counter_text.h"
#include "ui/popups/popup_window.h"

namespace game {
namespace {

constexpr Vector2 WindowSize{1200, 680};
constexpr float StripHeight = 224, ListHeight = 240;

const std::string& NameOfItem(const IEntity& reward) { return PartOf<ItemTextComponent>(reward).Name; }

}  // namespace

std::string LevelRewardsPopup::RewardName(const IEntity& reward) const {
  switch (LevelRewardItems::KindOf(reward)) {
    case LevelRewardKind::HullPaint:
      return ItemTextFormat::InCategory(HullPaintKey.Text(), NameOfItem(reward));
    case LevelRewardKind::WeaponPaint:
      return ItemTextFormat::InCategory(WeaponPaintKey.Text(), NameOfItem(reward));
    case LevelRewardKind::Container:
      return ItemTextFormat::InCategory(ContainerKey.Text(), NameOfItem(reward));
    case LevelRewardKind::Boost:
      // Leaves {0} unfilled, so the caller has to pass the result through FormatText with the
      // count. With the texts "Get" and "more places", this returns "Get {0} more places", and a
      // count of 10 makes it "Get 10 more places".
      return BoostKey.Text() + " {0} " + BoostEndKey.Text();
    case LevelRewardKind::Plain:
      break;
  }
  return NameOfItem(reward);
}

// Puts the reward and its count in one text. Paints leave the count out. Containers and plain
// rewards share the default case, so a plain "Medal" with a count of 3 becomes "Medal x 3". Boosts
// need a case of their own, because RewardName returns only a format for them.
std::string LevelRewardsPopup::RewardText(const IEntity& reward, int count) const {
  const std::string between = " ";
  switch (LevelRewardItems::KindOf(reward)) {
    case LevelRewardKind::HullPaint:
      return HullPaintKey.Text() + between + NameOfItem(reward);
    case LevelRewardKind::WeaponPaint:
      return WeaponPaintKey.Text() + between + NameOfItem(reward);
    case LevelRewardKind::Boost:
      return BoostKey.Text() + between + FormatNumber(count) + between + BoostEndKey.Text();
    default:
      return FormatText("{0} x {1}", RewardName(reward), count);
  }
}

void LevelRewardsPopup::ShowRewards(const std::vector<LevelReward>& rewards) {
  ShownRewards.clear();
  // Inactive views are included, so nothing of an earlier call stays in the strip when the popup
  // is filled again.
  for (auto& view : RewardStrip->GetComponentsInChildren<LevelRewardView>(true)) Destroy(view->GetGameObject());
  for (const LevelReward& gained : rewards) {
    IEntity* item = LevelRewardItems::FindShown(gained.Item);
    // A skipped reward gets no view and no place in ShownRewards, so it adds nothing to the
    // strip's width and cannot be linked to on closing.
    if (!item) continue;
    // The shared pointer keeps the entity alive after this call, since the list is read again when
    // the popup closes.
    ShownRewards.push_back(item->Share());
    // Adds 0.6 of the strip's height to its width for each reward. Three rewards give a ratio of
    // 1.8, so a strip 200 high becomes 360 wide.
    RewardStrip->SetAspectRatio(StripSizeStep * static_cast<float>(ShownRewards.size()));
    auto view = Instantiate(RewardPrefab, RewardStrip->GetTransform());
    view->Icon->SetKey(PartOf<ItemIconComponent>(*item).Key);
    const bool isBoost = LevelRewardItems::KindOf(*item) == LevelRewardKind::Boost;
    // Only boosts go through FormatText. Other names are used as they are, so braces in an item's
    // name are not read as placeholders.
    view->Caption->SetContent(isBoost ? FormatText(RewardName(*item), gained.Count) : RewardName(*item));
    view->GetGameObject()->SetActive(true);
    // A boost has its number in the caption already, and a single item needs none, so the counter
    // appears only from a count of 2 for the other kinds.
    if (!isBoost && gained.Count > 1) {
      view->Counter->AnimateTo(gained.Count);
    } else {
      view->Counter->GetGameObject()->SetActive(false);
    }
  }
  // The strip's parent is the "Gained" object made in Build. It shrinks to height 0 when no reward
  // is shown, so the strip must keep a parent of its own that holds nothing else.
  GameObject& gained = *RewardStrip->GetTransform()->Parent()->GetGameObject();
  BoxLayout::KeepHeight(gained, ShownRewards.empty() ? 0 : StripHeight);
}

void LevelRewardsPopup::ScrollToCurrent() { LevelList->ScrollToCurrent(); }

namespace {

Ref<LevelRewardView> LevelRewardPrefab() {
  return Ui::Prefab<LevelRewardView>("Reward", [](LevelRewardView& view, GameObject& object) {
    BoxLayout::Stack(object, 0);
    view.Icon = Ui::Icon(object, "Icon");
    BoxLayout::KeepHeight(*view.Icon->GetGameObject(), 96);
    view.Caption = Ui::Label(object, "Caption");
    view.Caption->SetAlignment(TextAnchor::UpperCenter);
    Ui::Row(object, "Count", [&](GameObject& line) {
      BoxLayout::Line(line)->SetChildAlignment(TextAnchor::MiddleCenter);
      line.GetComponent<HorizontalLayoutGroup>()->SetSpacing(0);
      Ui::Heading(line, "Times")->SetContent("x");
      // The counter sits on the line and not on the number, so switching off the counter's object
      // in ShowRewards hides the "x" as well.
      view.Counter = line.AddComponent<AnimatedCounterText>();
      view.Counter->Text = Ui::Heading(line, "Number");
    });
  });
}

void AddLevelRewards(MenuScene& scene) { LevelRewardsPopup::Build(*scene.Popups); }
MENU_PART(640, AddLevelRewards);

}  // namespace

Ref<LevelRewardsPopup> LevelRewardsPopup::Build(GameObject& parent) {
  const auto made = AddPopupWindow<LevelRewardsPopup>(
      parent, "NewLevel", WindowSize, [](LevelRewardsPopup& popup, GameObject& window) {
        popup.HullPaintKey = {"levelHullPaint"};
        popup.WeaponPaintKey = {"levelWeaponPaint"};
        popup.ContainerKey = {"levelContainer"};
        popup.BoostKey = {"levelBoost"};
        popup.BoostEndKey = {"levelBoostEnd"};
        popup.RewardPrefab = LevelRewardPrefab();
        Ui::Title(window, "Title", "levelReached");
        popup.RewardStrip = Ui::Row(*Ui::Child(window, "Gained"), "Strip")->AddComponent<AspectRatioFitter>();
        // Makes the width follow from the height, which is what lets ShowRewards widen the strip
        // by changing only the ratio.
        popup.RewardStrip->SetAspectMode(AspectMode::HeightControlsWidth);
        popup.LevelList = Ui::Add<LevelRewardList>(window, "Levels", &LevelRewardList::Build);
        popup.LevelList->Popup = &popup;
        BoxLayout::KeepHeight(*popup.LevelList->GetGameObject(), ListHeight);
        Ui::MakeMain(Ui::Action(window, "Close", "levelClose", Ref<PopupBase>(&popup), &PopupBase::CloseAndNotify));
      });
  FitHeight(*made->GetGameObject());
  return made;
}

}  // namespace game
