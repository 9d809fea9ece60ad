#include "menus/rewards/level_rewards.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/extras/part_of.h"
#include "framework/system.h"
#include "menus/navigation/link_kind.h"
#include "menus/navigation/popup_backgrounds.h"
#include "menus/results/result_tables.h"
#include "menus/rewards/reward_popups.h"
#include "model/items/item_components.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_rect.h"
#include "platform/ui/text.h"
#include "ui/looks/entity_looks.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/animated_counter_text.h"
#include "ui/popups/popup_events.h"

namespace game {

REGISTER(LevelRewardsComponent);
REGISTER(BoostRewardMarker);
REGISTER(HiddenRewardMarker);

namespace {

enum class RewardKind { HullPaint, WeaponPaint, Container, Boost, Plain };

RewardKind KindOf(const IEntity& reward) {
  if (reward.HasComponentOf<CategoryMarker3>()) {
    return reward.HasComponentOf<LinkRouteBComponent>() ? RewardKind::HullPaint : RewardKind::WeaponPaint;
  }
  if (reward.HasComponentOf<CategoryMarker5>()) return RewardKind::Container;
  return reward.HasComponentOf<BoostRewardMarker>() ? RewardKind::Boost : RewardKind::Plain;
}

const std::string& NameOfItem(const IEntity& reward) { return PartOf<ItemTextComponent>(reward).Name; }

/// None for an id that leads to no item, and for one that is not to be shown.
IEntity* FindShown(EntityId item) {
  IEntity* reward = EntityLooks::Find(item);
  const bool isItem =
      reward && reward->HasComponentOf<ItemTextComponent>() && reward->HasComponentOf<ItemIconComponent>();
  return isItem && !reward->HasComponentOf<HiddenRewardMarker>() ? reward : nullptr;
}

}  // namespace

void LevelRowDecor::SetState(RewardRowState state) {
  const Color& before = state == RewardRowState::Pending ? PendingColour : ReachedColour;
  First->SetColor(before);
  Second->SetColor(before);
  Third->SetColor(state == RewardRowState::Reached ? ReachedColour : PendingColour);
}

void LevelRewardRow::SetTitle(int level) {
  Title->SetContent(FormatNumber(level) + std::string(TitleSeparator) + ToUpper(LevelKey.Text()));
}

void LevelRewardRow::AddReward(std::string_view iconKey, std::string_view text) {
  auto icon = Instantiate(IconPrefab, IconParent);
  icon->SetKey(iconKey);
  icon->GetGameObject()->SetActive(true);
  const std::string& before = Description->Content();
  Description->SetContent(before.empty() ? std::string(text) : before + "\n" + std::string(text));
}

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

void LevelRewardList::Fill(const std::vector<LevelReward>& rewards, int currentLevel) {
  CurrentLevel = currentLevel;
  OrderedMap<int, std::vector<LevelReward>> levels;
  for (const LevelReward& reward : rewards) levels[reward.Level].push_back(reward);
  for (auto& [level, entries] : levels) {
    auto row = AddRow(level);
    for (const LevelReward& entry : entries) {
      if (IEntity* item = FindShown(entry.Item)) {
        row->AddReward(PartOf<ItemIconComponent>(*item).Key, Popup->RewardText(*item, entry.Count));
      }
    }
    row->SetState(level == currentLevel  ? RewardRowState::Current
                  : level < currentLevel ? RewardRowState::Reached
                                         : RewardRowState::Pending);
    row->GetGameObject()->SetActive(true);
  }
  HideEndConnectors();
}

void LevelRewardList::HideEndConnectors() {
  auto rows = GetComponentsInChildren<LevelRewardRow>(true);
  if (rows.empty()) return;
  rows.front()->HideConnectors(true, false);
  rows.back()->HideConnectors(false, true);
}

void LevelRewardList::ScrollToCurrent() {
  Canvas::ForceUpdateCanvases();  // the rows are new
  auto scroll = GetComponent<ScrollRect>();
  int levels = scroll->Content->ChildCount();
  float share = levels == 0 ? 0 : static_cast<float>(CurrentLevel - 2) / static_cast<float>(levels);
  scroll->SetHorizontalNormalizedPosition(std::fmax(0, share));
}

void LevelRewardList::LogValue(int value) { Debug::Log(FormatText("The list of levels: {0}", value)); }

void LevelRewardList::ClearRows() {
  for (auto& row : GetComponentsInChildren<LevelRewardRow>(true)) {
    row->GetTransform()->SetParent({});
    Destroy(row->GetGameObject());
  }
}

std::string LevelRewardsPopup::RewardName(const IEntity& reward) const {
  switch (KindOf(reward)) {
    case RewardKind::HullPaint:
      return HullPaintKey.Text() + " " + NameOfItem(reward);
    case RewardKind::WeaponPaint:
      return WeaponPaintKey.Text() + " " + NameOfItem(reward);
    case RewardKind::Container:
      return ContainerKey.Text() + " " + NameOfItem(reward);
    case RewardKind::Boost:
      return BoostKey.Text() + " {0} " + BoostEndKey.Text();
    case RewardKind::Plain:
      break;
  }
  return NameOfItem(reward);
}

std::string LevelRewardsPopup::RewardText(const IEntity& reward, int count) const {
  switch (KindOf(reward)) {
    case RewardKind::HullPaint:
    case RewardKind::WeaponPaint:
      return RewardName(reward);
    case RewardKind::Boost:
      return FormatText(RewardName(reward), count);
    default:
      return FormatText("{0} x {1}", RewardName(reward), count);
  }
}

void LevelRewardsPopup::ShowRewards(const std::vector<LevelReward>& rewards) {
  ShownRewards.clear();
  for (auto& view : RewardStrip->GetComponentsInChildren<LevelRewardView>(true)) Destroy(view->GetGameObject());
  for (const LevelReward& gained : rewards) {
    IEntity* item = FindShown(gained.Item);
    if (!item) continue;
    ShownRewards.push_back(item->Share());
    RewardStrip->SetAspectRatio(StripSizeStep * static_cast<float>(ShownRewards.size()));
    auto view = Instantiate(RewardPrefab, RewardStrip->GetTransform());
    view->Icon->SetKey(PartOf<ItemIconComponent>(*item).Key);
    const bool isBoost = KindOf(*item) == RewardKind::Boost;
    view->Caption->SetContent(isBoost ? FormatText(RewardName(*item), gained.Count) : RewardName(*item));
    view->GetGameObject()->SetActive(true);
    if (!isBoost && gained.Count > 1) {
      view->Counter->AnimateTo(gained.Count);
    } else {
      view->Counter->GetGameObject()->SetActive(false);
    }
  }
}

namespace {

class LevelRewardsSystem : public EntityLookup {
 public:
  using RewardsNode = ReadyUserWith<LevelRewardsComponent>;
  struct FreeNode : RewardsNode {
    Lacks<ResultComponent> Result;  // the player sees that of his battle first
  };
  struct PopupNode : Node {
    Has<LevelRewardsPopup> Popup;
  };
  struct MenuNode : Node {
    Has<ScreenStateManager> Manager;
  };

  LevelRewardsSystem() {
    On<&LevelRewardsSystem::OnMenu>();
    On<&LevelRewardsSystem::OnShowRewards>();
    OnLate<&LevelRewardsSystem::OnResultClosed>();  // when the menu has gone home
    On<&LevelRewardsSystem::OnCloseRewards>();
    On<&LevelRewardsSystem::Forget>();
  }

  /// The level was reached in a battle.
  void OnMenu(ComponentAddedEvent&, MenuNode&, All<FreeNode> user, PopupBackgrounds backgrounds) {
    Show(*user->Its, backgrounds);
  }
  void OnShowRewards(ComponentAddedEvent&, FreeNode& user, PopupBackgrounds backgrounds) {
    Show(*user.Its, backgrounds);
  }
  void OnResultClosed(ComponentRemovedEvent&, NodeWith<ResultComponent>&, Self<RewardsNode> user,
                      PopupBackgrounds backgrounds) {
    Show(*user->Its, backgrounds);
  }

  /// The player goes on to the first reward that can be looked at.
  void OnCloseRewards(PopupClosedEvent&, PopupNode& closed, All<NodeList<RewardsNode>> users) {
    closed.Popup->Close();
    for (auto& reward : closed.Popup->ShownRewards) {
      const RewardKind kind = KindOf(*reward);
      if (kind > RewardKind::Container) continue;
      const int paint = 2, variant = 6, container = 7;
      OpenLinkEvent link;
      link.Kind = &LinkKind::Of(kind != RewardKind::Container             ? paint
                                : reward->HasComponentOf<VariantMarker>() ? variant
                                                                          : container);
      link.Entity = reward;
      ScheduleEvent(link, *reward);
      break;
    }
    for (auto& user : users) ScheduleEventOfTypeOnNode<RewardsClosedEvent>(user);
  }

  void Forget(RewardsClosedEvent&, RewardsNode& user) { user.Entity->RemoveComponentOf<LevelRewardsComponent>(); }

 private:
  static void Show(const LevelRewardsComponent& rewards, const PopupBackgrounds& backgrounds) {
    auto popup = Object::FindObjectOfType<LevelRewardsPopup>(true);
    if (!popup || rewards.Level < popup->LevelList->CurrentLevel) return;
    popup->LevelList->ClearRows();
    popup->ShowRewards(rewards.Gained);
    popup->LevelList->Fill(rewards.All, rewards.Level);
    popup->Show(AnimatorsOf(backgrounds));
    popup->ScrollToCurrent();
    BackOverride::Take(popup.Pointer(), &LevelRewardsPopup::CloseAndNotify);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, LevelRewardsSystem);

}  // namespace
}  // namespace game
