/*
 * Builds and fills a horizontal strip with one row for each level that has rewards. Build makes
 * the row prefab and the scroll area; Fill then groups the rewards by level, creates the rows
 * through AddRow and hides the connector lines at both ends. Fill only appends, so ClearRows has
 * to run before the list is filled again. ScrollToCurrent belongs after Fill, because it uses the
 * stored CurrentLevel and the number of rows.
 */
#include "menus/rewards/level_reward_list.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/nodes/part_of.h"
#include "menus/rewards/level_rewards_popup.h"
#include "model/items/item_components.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/ui/canvas.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/scroll_rect.h"
#include "platform/ui/text.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {

// The line before the mark shares the mark's colour, while the line after it is coloured only once
// the level is passed. With current level 5, row 4 is fully in ReachedColour, row 5 has its mark
// and left line in it, and row 6 is fully in PendingColour.
void LevelRowDecor::SetState(RewardRowState state) {
  const Color& before = state == RewardRowState::Pending ? PendingColour : ReachedColour;
  First->SetColor(before);
  Second->SetColor(before);
  Third->SetColor(state == RewardRowState::Reached ? ReachedColour : PendingColour);
}

void LevelRewardRow::SetTitle(int level) { Title->SetContent(FormatNumber(level) + ToUpper(LevelKey.Text())); }

void LevelRewardRow::AddReward(std::string_view iconKey, std::string_view text) {
  auto icon = Instantiate(IconPrefab, IconParent);
  icon->SetKey(iconKey);
  icon->GetGameObject()->SetActive(true);
  // The first text stands alone and later ones go on new lines, so "A" and then "B" give "A\nB"
  // with no empty line at the start.
  const std::string& before = Description->Content();
  Description->SetContent(before.empty() ? std::string(text) : before + "\n" + std::string(text));
}

// True hides a line and false leaves it as it is. Nothing here shows a line again, so a row that
// stops being the first or last must be replaced.
void LevelRewardRow::HideConnectors(bool leading, bool trailing) {
  if (leading) Decor->Second->GetGameObject()->SetActive(false);
  if (trailing) Decor->Third->GetGameObject()->SetActive(false);
}
void LevelRewardRow::Highlight(bool value) { GetComponent<Animator>()->SetBool(HighlightFlag, value); }

Ref<LevelRewardRow> LevelRewardList::AddRow(int level) {
  auto row = Instantiate(RowPrefab, GetComponent<ScrollRect>()->Content);
  row->SetTitle(level);
  return row;
}

// Popup must be set before this call, because it supplies the reward texts.
void LevelRewardList::Fill(const std::vector<LevelReward>& rewards, int currentLevel) {
  CurrentLevel = currentLevel;
  OrderedMap<int, std::vector<LevelReward>> levels;
  for (const LevelReward& reward : rewards) levels[reward.Level].push_back(reward);
  for (auto& [level, entries] : levels) {
    auto row = AddRow(level);
    for (const LevelReward& entry : entries) {
      // An item that is not shown is skipped, but its level still gets a row, even if that row
      // ends up without icons and text.
      if (IEntity* item = LevelRewardItems::FindShown(entry.Item)) {
        row->AddReward(PartOf<ItemIconComponent>(*item).Key, Popup->RewardText(*item, entry.Count));
      }
    }
    row->Highlight(level == currentLevel);
    row->SetState(level == currentLevel  ? RewardRowState::Current
                  : level < currentLevel ? RewardRowState::Reached
                                         : RewardRowState::Pending);
    row->GetGameObject()->SetActive(true);
  }
  HideEndConnectors();
}

void LevelRewardList::HideEndConnectors() {
  auto rows = GetComponentsInChildren<LevelRewardRow>(true);
  // Guards front() and back(), which need at least one row. A single row is both first and last
  // and loses both lines.
  if (rows.empty()) return;
  rows.front()->HideConnectors(true, false);
  rows.back()->HideConnectors(false, true);
}

void LevelRewardList::ScrollToCurrent() {
  Canvas::ForceUpdateCanvases();  // the new rows have no layout yet
  auto scroll = GetComponent<ScrollRect>();
  int levels = scroll->Content->ChildCount();
  // The position runs from 0 at the left to 1 at the right. Level 7 of 20 gives 5 / 20 = 0.25;
  // level 1 gives a negative share, which is raised to 0 below. An empty list would otherwise
  // divide by zero.
  float share = levels == 0 ? 0 : static_cast<float>(CurrentLevel - 2) / static_cast<float>(levels);
  scroll->SetHorizontalNormalizedPosition(std::fmax(0, share));
}

void LevelRewardList::LogValue(int value) {
  Debug::Log(FormatText("The list of level rewards has logged the number {0}", value));
}

void LevelRewardList::ClearRows() {
  for (auto& row : GetComponentsInChildren<LevelRewardRow>(true)) {
    // Detaching takes the row out of the content at once, so that a following Fill and
    // ScrollToCurrent do not count it even if the object itself is destroyed later.
    row->GetTransform()->SetParent({});
    Destroy(row->GetGameObject());
  }
}

namespace {

constexpr float RowWidth = 224;  // five rows fill the window

Controller HighlightClips() {
  const auto paint = [](const Color& color) {
    // The colour is captured by value, because the clips use this function after `paint` has
    // returned.
    return [=](GameObject& row, float) { row.GetComponent<LevelRewardRow>()->Title->SetColor(color); };
  };
  Controller clips;
  clips.State("Rest").Unless(LevelRewardRow::HighlightFlag).Write(paint(UiSurface::Text));
  clips.State("Highlighted").When(LevelRewardRow::HighlightFlag).Write(paint(UiSurface::Main));
  return clips;
}

Ref<LevelRewardRow> LevelPrefab() {
  return Ui::Prefab<LevelRewardRow>("Level", [](LevelRewardRow& row, GameObject& object) {
    object.AddComponent<LayoutElement>()->SetMinWidth(RowWidth);
    row.LevelKey = {"levelWord"};
    row.Title = Ui::Heading(object, "Title");
    BoxLayout::Stack(object);
    object.AddComponent<Animator>()->Controller = HighlightClips();
    row.Decor = object.AddComponent<LevelRowDecor>();
    row.Decor->ReachedColour = UiSurface::Main;
    row.Decor->PendingColour = UiSurface::Line;
    Ui::Row(object, "Line", [&](GameObject& line) {
      BoxLayout::KeepHeight(line, 8);
      // The order of creation is the order from left to right, so Second, the line to the previous
      // level, comes before the mark in First.
      row.Decor->Second = Ui::Add<Image>(line, "Before");
      row.Decor->First = Ui::Add<Image>(line, "Mark");
      row.Decor->Third = Ui::Add<Image>(line, "After");
    });
    const Ref<GameObject> icons = Ui::Row(object, "Icons");
    BoxLayout::Line(*icons);
    row.IconParent = icons->GetTransform();
    row.IconPrefab = Ui::Prefab<SpriteByKeyImage>("Icon", [](auto&, GameObject& icon) {
      icon.AddComponent<Image>()->SetPreserveAspect(true);
      BoxLayout::KeepSize(icon, {64, 64});
    });
    row.Description = Ui::Label(object, "Description");
  });
}

}  // namespace

void LevelRewardList::Build(LevelRewardList& list) {
  GameObject& object = *list.GetGameObject();
  list.RowPrefab = LevelPrefab();
  const Ref<GameObject> content = Ui::Row(object, "Content");
  // The content grows with the minimum widths of its rows, which is what makes it wider than the
  // window and gives the scroll area something to scroll.
  content->AddComponent<ContentSizeFitter>()->SetHorizontalFit(FitMode::MinSize);
  UiSurface::Window(object);
  object.AddComponent<Mask>();
  auto scroll = object.AddComponent<ScrollRect>();
  scroll->Content = content->GetComponent<RectTransform>();
  scroll->Vertical = false;
  // One step of the wheel moves the list by about one row.
  scroll->ScrollSensitivity = RowWidth;
}

}  // namespace game
