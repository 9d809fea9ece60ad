/*
 * Builds the popup for a new level from code, together with the prefabs for one gained reward and
 * for one level in the list. BuildLevelRewardsPopup creates the window and hands the list object
 * to BuildLevelList, which makes it a strip that scrolls sideways. The builders only create
 * objects and connect them to the fields of their views; texts, icons and counts of actual rewards
 * are set later through those fields.
 */
#include "menus/rewards/level_rewards.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/scroll_rect.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/numbers/animated_counter_text.h"
#include "ui/popups/popup_window.h"

namespace game {
namespace {

constexpr Vector2 WindowSize{1200, 680};

Ref<LevelRewardView> RewardPrefab() {
  return Ui::Prefab<LevelRewardView>("Reward", [](LevelRewardView& view, GameObject& object) {
    object.AddComponent<VerticalLayoutGroup>();
    view.Icon = Ui::Icon(object, "Icon");
    view.Caption = Ui::Label(object, "Caption");
    const Ref<Text> count = Ui::Label(object, "Count");
    // The counter is on the same object as its text, so switching off the counter's object hides
    // the whole count.
    view.Counter = count->GetGameObject()->AddComponent<AnimatedCounterText>();
    view.Counter->Text = count;
  });
}

Ref<LevelRewardRow> LevelPrefab() {
  return Ui::Prefab<LevelRewardRow>("Level", [](LevelRewardRow& row, GameObject& object) {
    // A fifth of the window's width, 1200 / 5 = 240, so at most five levels fit side by side and
    // further ones are reached by scrolling.
    object.AddComponent<LayoutElement>()->SetMinWidth(WindowSize.X / 5);
    row.LevelKey = {"levelWord"};
    row.Title = Ui::Heading(object, "Title");
    BoxLayout::Stack(object);
    // The decor has to exist before the line below is built, because the line's callback stores
    // its images in it.
    row.Decor = object.AddComponent<LevelRowDecor>();
    row.Decor->ReachedColour = UiSurface::Main;
    row.Decor->PendingColour = UiSurface::Line;
    Ui::Row(object, "Line", [&](GameObject& line) {
      BoxLayout::KeepHeight(line, 8);
      // The images are created in the order in which they stand in the row, but the fields are
      // numbered differently: First is the mark in the middle, Second the part before it and Third
      // the part after it.
      row.Decor->Second = Ui::Add<Image>(line, "Before");
      row.Decor->First = Ui::Add<Image>(line, "Mark");
      row.Decor->Third = Ui::Add<Image>(line, "After");
    });
    const Ref<GameObject> icons = Ui::Row(object, "Icons");
    BoxLayout::KeepHeight(*icons, 64);
    row.IconParent = icons->GetTransform();
    row.IconPrefab = Ui::Prefab<SpriteByKeyImage>("Icon", [](auto&, GameObject& icon) { icon.AddComponent<Image>(); });
    row.Description = Ui::Label(object, "Description");
  });
}

void BuildLevelList(LevelRewardList& list) {
  GameObject& object = *list.GetGameObject();
  list.RowPrefab = LevelPrefab();
  const Ref<GameObject> content = Ui::Row(object, "Content");
  // The content takes the sum of its columns' minimum widths, so it grows with the number of
  // levels. Without the fitter the minimum width set in LevelPrefab would not widen the area to
  // scroll.
  content->AddComponent<ContentSizeFitter>()->SetHorizontalFit(FitMode::MinSize);
  UiSurface::Window(object);
  // Clips the columns that reach beyond the list's own rectangle.
  object.AddComponent<Mask>();
  auto scroll = object.AddComponent<ScrollRect>();
  scroll->Content = content->GetComponent<RectTransform>();
  scroll->Vertical = false;
}

void AddLevelRewards(MenuScene& scene) { BuildLevelRewardsPopup(*scene.Popups); }
MENU_PART(640, AddLevelRewards);

}  // namespace

Ref<LevelRewardsPopup> BuildLevelRewardsPopup(GameObject& parent) {
  return AddPopupWindow<LevelRewardsPopup>(
      parent, "NewLevel", WindowSize, [](LevelRewardsPopup& popup, GameObject& window) {
        // RewardName and RewardText read these keys whenever they make a text, so they must be set
        // before rewards are shown.
        popup.HullPaintKey = {"levelHullPaint"};
        popup.WeaponPaintKey = {"levelWeaponPaint"};
        popup.ContainerKey = {"levelContainer"};
        popup.BoostKey = {"levelBoost"};
        popup.BoostEndKey = {"levelBoostEnd"};
        popup.RewardPrefab = RewardPrefab();
        Ui::Title(window, "Title", "levelReached");
        popup.RewardStrip = Ui::Row(*Ui::Child(window, "Gained"), "Strip")->AddComponent<AspectRatioFitter>();
        popup.RewardStrip->SetAspectMode(AspectMode::HeightControlsWidth);
        popup.LevelList = Ui::Add<LevelRewardList>(window, "Levels", &BuildLevelList);
        // Gives the list a way back to the popup that contains it.
        popup.LevelList->Popup = &popup;
        Ui::MakeMain(Ui::Action(window, "Close", "levelClose", Ref<PopupBase>(&popup), &PopupBase::CloseAndNotify));
      });
}

}  // namespace game
