/*
 * Opens one shared window for two kinds of reward components on the user and a second popup for
 * the items of a RewardsReceivedEvent, and builds both. A new component, the home screen and the
 * event sent after a close each make the reward handlers try to open the window. They do so only
 * while it is inactive, so rewards wait on the user until it is free. Closing removes the shown
 * component, sends RewardsSeenEvent and asks for the next rewards, which leads back to the same
 * handlers. The window's Shown pointer links opening to closing.
 */
#include "menus/rewards/reward_window.h"

#include <algorithm>

#include "content/pictures/sprite_by_key_image.h"
#include "framework/system.h"
#include "menus/competitions/score_rows.h"
#include "menus/daily/daily_entry_views.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/rewards/reward_popups.h"
#include "model/items/entity_looks.h"
#include "model/items/item_events.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "services/scene/scene_object_util.h"
#include "ui/animation/animator_switches.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/input/click_anywhere.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/lists/growing_scroll.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_events.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/animated_counter_text.h"
#include "ui/popups/popup_window.h"
#include "ui/text/localization.h"

namespace game {

REGISTER(RewardListComponent);
REGISTER(BonusItemMarker);
REGISTER(ParticipantRewardsComponent);
REGISTER(RewardsSeenEvent);

void RewardWindowView::ShowTexts(const WindowTexts& texts) {
  TextA->SetContent(texts.Title);
  TextB->SetContent(texts.Subtitle);
  TextC->SetContent(texts.LineA);
  TextD->SetContent(texts.LineB);
  Icon->SetKey(texts.IconKey);
  Icon->GetComponent<Image>()->SetEnabled(true);
  SceneObjectUtil::DestroyChildren(Container);
}

Ref<RewardRowView> RewardWindowView::AddRow() {
  return Instantiate(RowPrefab, Container)->GetComponent<RewardRowView>();
}

// The first row already waits one step: with a RowStep of 0.2, turns 0, 1 and 2 start after 0.2,
// 0.4 and 0.6 seconds. Moving the row to the end keeps the visible order equal to the order of the
// calls.
void RewardWindowView::SetTurn(RewardRowView& row, int turn) const {
  row.GetComponent<DelayedTrigger>()->Delay = static_cast<float>(turn + 1) * RowStep;
  row.GetTransform()->SetAsLastSibling();
}

namespace {

struct NextRewardsEvent : EcsEvent {};  // to the user, after the window has closed

/// Shows the two kinds of rewards that can wait on the user, one after the other.
class RewardWindowSystem : public EntityLookup {
 public:
  using ResultNode = ReadyUserWith<RewardListComponent>;
  using RewardsNode = ReadyUserWith<ParticipantRewardsComponent>;
  using WindowNode = NodeWith<RewardWindowView>;

  RewardWindowSystem() {
    On<&RewardWindowSystem::ShowResult>();
    OnLate<&RewardWindowSystem::ShowRewards>();  // late, because a result comes first
    On<&RewardWindowSystem::CloseAndNotifyA>();
    On<&RewardWindowSystem::CloseAndNotifyB>();
  }

  // Rewards can arrive during a battle, so both handlers also run when the home screen opens.
  void ShowResult(
      AnyOf<When<ComponentAddedEvent, ResultNode>, When<HomeScreenShownEvent, Node>, When<NextRewardsEvent, Node>>,
      TheMenu menu, All<ResultNode> result) {
    if (IsFree(*menu)) OpenResult(*result, *menu);
  }
  // For the same event, ShowResult has already run and may have opened the window, so IsFree then
  // fails here. The rewards stay on the user until NextRewardsEvent brings both handlers round
  // again.
  void ShowRewards(
      AnyOf<When<ComponentAddedEvent, RewardsNode>, When<HomeScreenShownEvent, Node>, When<NextRewardsEvent, Node>>,
      TheMenu menu, All<RewardsNode> rewards) {
    if (IsFree(*menu)) OpenRewards(*rewards, *menu);
  }

  void CloseAndNotifyA(RewardWindowCloseEvent&, WindowNode& window) { window.Its->Close(); }
  /// Handles every way to close the window: its button, the back action, or a click next to it.
  void CloseAndNotifyB(ComponentRemovedEvent&, WindowNode& window, TheUser user) {
    if (window.Its->IsOpen && ScreenStateManager::Instance()) window.Its->Close();
    // The class comes from the shown object itself, so this one handler serves both kinds of
    // component.
    const ClassInfo& type = ClassOf(*window.Its->Shown);
    // Only the very object that was shown is removed. If another one of the same class has taken
    // its place meanwhile, it stays on the user and NextRewardsEvent leads to its own window.
    if (user->Entity->TryGetComponent(type) == &*window.Its->Shown) user->Entity->RemoveComponent(type);
    ScheduleEventOfTypeOnNode<RewardsSeenEvent>(*user);
    // Sent with a delay, because IsFree turns the handlers away as long as the window object is
    // active.
    NewEventOfType<NextRewardsEvent>().AttachNode(*user).ScheduleDelayed(0);
  }

 private:
  static void OpenResult(const ResultNode& user, const MenuEntity& menu) {
    const RewardListComponent& result = *user.Its;
    // A copy, because the line and the icon may be replaced below without changing the user's
    // component.
    WindowTexts texts = result.Texts;
    if (result.Bonus < 1) texts.LineB = result.LineWithoutBonus;
    // A giver of 0, or one without a ParticipantInfoComponent, leaves the icon of the texts in
    // place.
    if (const auto* giver = result.Giver != 0 ? EntityLooks::Find<ParticipantInfoComponent>(result.Giver) : nullptr)
      texts.IconKey = giver->IconKey;
    std::vector<std::pair<IEntity*, std::int64_t>> items;
    // Items whose entity is not found are left out. An amount of 10 with a Bonus of 5 gives 15 on
    // a marked item and 10 on another; the sum is kept in 64 bits, as Bonus is.
    for (auto [id, amount] : result.Items) {
      if (IEntity* item = EntityLooks::Find(id))
        items.emplace_back(item, amount + (item->HasComponentOf<BonusItemMarker>() ? result.Bonus : 0));
    }
    // The smallest amounts come first. Amounts below 1 count as 1, and equal ones keep their
    // order, so 5, 1, 0 becomes 1, 0, 5.
    std::ranges::stable_sort(items, {}, [](const auto& item) { return std::max<std::int64_t>(item.second, 1); });

    RewardWindowView& window = Open<RewardListComponent>(user, menu, texts, false);
    for (int turn = 0; auto [item, amount] : items) {
      auto row = window.AddRow();
      window.SetTurn(*row, turn++);
      // Amounts above the range of int are shown as its maximum instead of wrapping in the cast.
      row->Show(*item, static_cast<int>(std::min<std::int64_t>(amount, std::numeric_limits<int>::max())));
    }
  }
  static void OpenRewards(const RewardsNode& user, const MenuEntity& menu) {
    const ParticipantRewardsComponent& rewards = *user.Its;
    RewardWindowView& window = Open<ParticipantRewardsComponent>(user, menu, rewards.Texts, true);
    for (int turn = 0; EntityId id : rewards.Participants) {
      const auto* participant = EntityLooks::Find<ParticipantInfoComponent>(id);
      // Skipped before a turn is taken, so a participant that is not found leaves no gap in the
      // delays.
      if (!participant) continue;
      auto row = window.AddRow();
      window.SetTurn(*row, turn++);
      row->Icon->SetKey(participant->IconKey);
      row->Name->SetContent(participant->Name);
      row->Counter->GetGameObject()->SetActive(false);
      row->GetGameObject()->SetActive(true);
    }
  }
  static bool IsFree(const MenuEntity& menu) { return !menu.Find<RewardWindowView>()->GetGameObject()->ActiveSelf(); }
  // Rewards must be the class of the component that the caller shows, because the closing handler
  // works from Shown. Callers add their rows afterwards, since ShowTexts empties the container.
  template <class Rewards>
  static RewardWindowView& Open(const Node& user, const MenuEntity& menu, const WindowTexts& texts, bool isPinned) {
    RewardWindowView& window = *menu.Find<RewardWindowView>();
    window.Shown = Internal(*user.Entity).ShareComponent(ClassOf<Rewards>());
    window.ShowTexts(texts);
    // Set on each opening, because the window is shared and would otherwise keep the value from
    // the rewards before.
    window.GetComponent<ClickAwayCloser>()->Pinned = isPinned;
    window.Show(menu.Background());
    return window;
  }
};
INSTALL("MenuPanelsInstaller.Install", 27, RewardWindowSystem);

class RewardItemsSystem : public EntityLookup {
 public:
  using PopupNode = NodeWith<RewardItemsPopup>;

  RewardItemsSystem() {
    On<&RewardItemsSystem::Fill>();
    On<&RewardItemsSystem::Close>();
    On<&RewardItemsSystem::Mark>();
  }

  void Fill(RewardsReceivedEvent& rewards, UserEntity&, TheMenu menu) {
    auto popup = menu->Find<RewardItemsPopup>();
    if (!popup || rewards.Items.empty()) return;
    SceneObjectUtil::DestroyChildren(popup->Content);
    popup->Show(menu->Background());  // first, because counters only run while visible
    // The turn starts at 1 and moves on only for items that are found: with a Stagger of 0.2 the
    // first two rows wait 0.2 and 0.4 seconds.
    for (float turn = 1; const RewardItem& item : rewards.Items) {
      const IEntity* entity = EntityLooks::Find(item.EntityId);
      if (!entity) continue;
      auto row = Object::Instantiate(popup->RowPrefab, popup->Content);
      row->GetComponent<DelayedTrigger>()->Delay = turn++ * popup->Stagger;
      row->Show(*entity, item.Count);
      if (item.Count == 0)  // the player already owns the item; the next row shows what replaces it
        row->Name->SetContent(FormatText(Localization::Get("rewardOwned"), row->Name->Content()));
    }
  }
  void Close(RewardItemsCloseEvent&, PopupNode& popup) { popup.Its->CloseAndNotify(); }
  void Mark(ComponentAddedEvent&, PopupNode& popup) { CaptionTextComponent::Set(*popup.Entity, ""); }
};
INSTALL("MenuScreensInstaller.Install", 500, RewardItemsSystem);

void AddRewardWindows(MenuScene& scene) { BuildRewardWindows(*scene.Popups); }
MENU_PART(650, AddRewardWindows);

}  // namespace

void BuildRewardWindows(GameObject& parent) {
  // With steps of 64, a limit of 8 rows gives 64 * 8.45 = 540.8 and one of 11 gives 64 * 11.45 =
  // 732.8.
  const auto addRows = [](GameObject& window, int most) {
    constexpr float step = 64;
    const float height = step * (static_cast<float>(most) + 0.45f);  // half a row shows that the list continues
    return GrowingScroll::BuildColumn(*Ui::Child(window, "Rows"), height).GetTransform();
  };
  const auto rewards = AddPopupWindow<RewardWindowView>(
      parent, "RewardWindow", {600, 600}, [&](RewardWindowView& view, GameObject& window) {
        window.AddComponent<ClickAwayCloser>();
        view.TextA = Ui::Title(window, "Title");
        view.TextB = Ui::Label(window, "Subtitle");
        view.Icon = Ui::Icon(window, "Icon");
        BoxLayout::KeepHeight(*view.Icon->GetGameObject(), 96);
        view.TextC = Ui::Label(window, "FirstLine");
        view.TextD = Ui::Label(window, "SecondLine");
        view.Container = addRows(window, 8);
        view.RowPrefab = RewardRowView::Prefab()->GetGameObject();
        EntityEvents::AddButton<RewardWindowCloseEvent>(window, "Close", "panelsClose");
      });
  const auto received = AddPopupWindow<RewardItemsPopup>(
      parent, "Received", {560, 300}, [&](RewardItemsPopup& popup, GameObject& window) {
        Ui::Heading(window, "Title", "panelsReceived");
        popup.Content = addRows(window, 11);
        popup.RowPrefab = RewardRowView::Prefab();
        EntryListOpener::AddTo(Ref<PopupBase>(&popup));
        EntityEvents::AddButton<RewardItemsCloseEvent>(window, "Close", "panelsClose");
      });
  for (const Ref<PopupBase>& popup : std::initializer_list<Ref<PopupBase>>{rewards, received})
    FitHeight(*popup->GetGameObject());
}

}  // namespace game
