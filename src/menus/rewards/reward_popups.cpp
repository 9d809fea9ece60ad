/*
 * Builds four popups under one RewardPopupHost and opens each when the data for it is added to the
 * user. Every popup has a system with two late handlers, one for data that arrives while the host
 * exists and one for a host that is added while the data is waiting. A handler fills the popup,
 * shows it and hands it to NotifyWhenClosed, in that order. Closing hides the popup and sends
 * ItemPopupClosedEvent to the user. The rows of the list and the grid are copies of one kind of
 * prefab, and each waits a little longer than the one before it.
 */
#include "menus/rewards/reward_popups.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/system.h"
#include "menus/items/item_ui.h"
#include "menus/navigation/popup_backgrounds.h"
#include "model/items/entity_looks.h"
#include "model/user/current_user.h"
#include "platform/animation/animator.h"
#include "platform/ui/grid_layout_group.h"
#include "platform/ui/image.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/mesh_text.h"
#include "services/scene/scene_object_util.h"
#include "ui/animation/animator_switches.h"
#include "ui/animation/clips.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/lists/growing_scroll.h"
#include "ui/menu/back_override.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/animated_counter_text.h"
#include "ui/popups/popup_events.h"
#include "ui/popups/popup_window.h"
#include "ui/popups/text_document.h"
#include "ui/tooltips/tooltip.h"

namespace game {

REGISTER(CounterPopupData);
REGISTER(TextPopupData);
REGISTER(RewardPopupData);
REGISTER(RewardPopupHeader);

static constexpr float RowHeight = 56, GridCellWidth = 320;

Ref<RewardRowView> RewardRowView::Prefab() {
  return Ui::Prefab<RewardRowView>("RewardRow", [](RewardRowView& row, GameObject& object) {
    // Transparent instead of hidden, so a waiting row already takes its place in the layout and
    // the others do not jump when it fades in.
    object.AddComponent<CanvasGroup>()->Alpha = 0;
    auto start = object.AddComponent<DelayedTrigger>();
    start->Animator = object.AddComponent<Animator>();
    start->Animator->Controller = PanelClips();
    start->TriggerName = ShowTrigger;
    row.Icon = Ui::Icon(object, "Icon");
    row.Name = Ui::Heading(object, "Name");
    const Ref<Text> count = Ui::Heading(object, "Count");
    BoxLayout::Line(object);
    BoxLayout::KeepHeight(object, RowHeight);
    BoxLayout::KeepSize(*row.Icon->GetGameObject(), {48, 48});
    row.Counter = count->GetGameObject()->AddComponent<AnimatedCounterText>();
    row.Counter->Text = count;
    // The template itself is never shown. Show activates a copy once its icon and name are set.
    object.SetActive(false);
  });
}

void RewardRowView::Show(const IEntity& item, int count) {
  Icon->SetKey(EntityLooks::IconOf(item));
  // The suffix is added only above 1, where the counter follows it: a count of 3 reads as the
  // name, " x" and an animated 3, while a count of 1 reads as the name alone.
  Name->SetContent(EntityLooks::NameOf(item) + std::string(count > 1 ? CountSuffix : ""));
  GetGameObject()->SetActive(true);
  // Kept for CountWhenVisible, which runs later as a coroutine and has no access to the argument.
  amount = count;
  UiExt::SetActive(*Counter, count > 1);
}

Routine RewardRowView::CountWhenVisible() {
  // Waits as long as the row's own trigger does, so that the number counts up while the row
  // appears and not while it is still transparent.
  co_await Seconds(GetComponent<DelayedTrigger>()->Delay);
  Counter->AnimateTo(amount);
}

// Replaces all rows, so a popup can be filled again for the next reward without keeping rows of
// the last one.
void RewardPopupView::Fill(std::string_view iconKey, const OrderedMap<EntityId, std::int32_t>& items) {
  SceneObjectUtil::DestroyChildren(RowsContainer->GetTransform());
  TitleIcon->SetKey(iconKey);
  TitleIcon->GetComponent<Image>()->SetPreserveAspect(true);
  // Starts at 1, so that the first row waits too. With the default step of 0.15 the rows wait
  // 0.15, 0.30 and 0.45 seconds. An item that is not found is skipped before the place goes up, so
  // it leaves no gap in this rhythm.
  for (float place = 1; const auto& [id, count] : items) {
    const IEntity* item = EntityLooks::Find(id);
    if (!item) continue;
    // The delay is written to the shared prefab just before it is copied, because the copy takes
    // the value over. After Instantiate it would reach only the next row.
    RowPrefab->GetComponent<DelayedTrigger>()->Delay = place++ * RowDelayStep;
    Instantiate(RowPrefab, RowsContainer->GetTransform())->Show(*item, count);
  }
}

void CounterRefreshView::Refresh() {
  // Starting from -1 makes the target differ from the start value even when there are no rows and
  // the target is 0.
  Counter->SetImmediate(-1);
  Counter->AnimateTo(std::ssize(Source->GetComponentsInChildren<RewardRowView>()));
}

namespace {

// Creates the frame that the four popups share. The Close button is made here, before the caller
// adds any content, so BuildRewardPopups has to move it behind that content at the end.
template <class Popup>
Ref<Popup> AddPopup(GameObject& parent, std::string_view name) {
  return AddPopupWindow<Popup>(parent, name, {700, 600}, [](Popup& popup, GameObject& window) {
    window.AddComponent<PopupTargetComponent>();
    Ui::Action(window, "Close", "navClose", Ref<PopupBase>(&popup), &PopupBase::CloseAndNotify);
  });
}

/// Notifies the server when the popup closes, even if the player uses the back action.
void NotifyWhenClosed(PopupBase& popup) {
  popup.GetTransform()->SetAsLastSibling();  // the back action closes the last popup first
  // The sibling order above counts only inside the parent, so the parent has to come forward as
  // well.
  PopupBase::BringToFront(*popup.GetTransform()->Parent());
  // The back action runs the same method as the Close button, so the two ways of closing take one
  // path.
  BackOverride::Take(&popup, &PopupBase::CloseAndNotify);
}

// Adds what the list and the grid have in common. The title is empty by default because
// FillRewardList sets it from the header each time; the grid passes a fixed one.
Ref<RewardPopupView> WithRows(const Ref<RewardPopupView>& popup, std::string_view title = {}) {
  GameObject& object = *popup->GetGameObject();
  popup->TitleText = Ui::Title(object, "Title", title);
  popup->TitleText->SetRichText(false);  // may be the name of another player
  popup->SubtitleText = Ui::Label(object, "Subtitle");
  popup->SubtitleText->SetColor(UiSurface::QuietText);
  popup->TitleIcon = Ui::Icon(object, "Icon");
  BoxLayout::KeepHeight(*popup->TitleIcon->GetGameObject(), 96);
  constexpr float mostHeight = 560;  // height of ten rows, so that title and button stay on the screen
  popup->RowsContainer = Ref(&GrowingScroll::BuildColumn(*Ui::Child(object, "Rows"), mostHeight));
  popup->RowPrefab = RewardRowView::Prefab();
  return popup;
}

Ref<CounterLabels> AddCounters(GameObject& parent) {
  const Ref<CounterLabels> popup = AddPopup<CounterLabels>(parent, "Counters");
  GameObject& object = *popup->GetGameObject();
  // CloseCounterPopup recognises its popup by this tag. Without it the popup would stay open and
  // the user would not get ItemPopupClosedEvent.
  object.AddComponent<CounterPopupTag>();
  Ui::Title(object, "Title", "statsPanelRewards");
  const auto addLine = [&](std::string_view name, std::string_view icon, const Color& color, std::string_view key) {
    // Assigned inside the callback and returned after it, which works because Ui::Row runs the
    // callback before it returns.
    Ref<Text> amount;
    Ui::Row(object, name, [&](GameObject& line) {
      const Ref<SpriteByKeyImage> picture = WidgetTree::Sign(line, "Currency", icon, color);
      amount = Ui::Figure(line, "Amount");
      Ui::Label(line, "Name", key);
      BoxLayout::Line(line)->SetSpacing(Gap::Inside);
      BoxLayout::KeepSize(*picture->GetGameObject(), {48, 48});
    });
    return amount;
  };
  popup->FirstText = addLine("First", "coin", UiSurface::Coins, "statusCredits");
  popup->SecondText = addLine("Second", "gem", UiSurface::Gems, "statusGems");
  return popup;
}

Ref<WebTextPopup> AddRules(GameObject& parent) {
  const Ref<WebTextPopup> popup = AddPopup<WebTextPopup>(parent, "NewRules");
  GameObject& object = *popup->GetGameObject();
  // Replaces the size given by AddPopup. The rules keep a set height, and the text fills what the
  // title-less frame, the pager and the Close button leave of it.
  object.GetComponent<RectTransform>()->SetSizeDelta({700, 760});
  object.AddComponent<TextPopupTag>();
  popup->FileNameKey = {"rulesFile"};
  popup->PagerFormatKey = {"page"};
  popup->LoadingIndicator = Ui::Child(object, "Loading");
  popup->Text = Ui::Add<MeshText>(object, "Text", [](MeshText& text) {
    text.SetFontSize(TextSize::Plain);
    text.SetColor(UiSurface::Text);
    const auto size = text.GetGameObject()->AddComponent<LayoutElement>();
    size->SetPreferredHeight(0);  // the text takes the height that the buttons leave, and continues on the next page
    size->SetFlexibleHeight(1);
  });
  popup->FirstContent = popup->Text->GetGameObject();
  popup->SecondContent = Ui::Row(object, "Pager");
  BoxLayout::KeepHeight(*popup->SecondContent, 48);
  auto addTurn = [&](std::string_view name, std::string_view key, void (WebTextPopup::*turn)()) {
    const Ref<Button> button = Ui::AddButton(*popup->SecondContent, name, key);
    button->OnClick.Wire(popup, turn);
    return button->GetGameObject();
  };
  popup->PreviousButton = addTurn("Previous", "back", &WebTextPopup::PreviousPage);
  popup->PagerLabel = Ui::Label(*popup->SecondContent, "Page");
  popup->NextButton = addTurn("Next", "navNext", &WebTextPopup::NextPage);
  return popup;
}

void AddRewardPopups(MenuScene& scene) { BuildRewardPopups(*scene.Popups); }
MENU_PART(655, AddRewardPopups);  // in front of the windows that show the profiles of players

using UserNode = NodeWith<CurrentUserComponent>;
using HostNode = NodeWith<RewardPopupHost>;
using Host = All<HostNode>;

// Popups open in the late phase, after `PopupSequenceSystem` has checked whether another popup is open. If the data for
// a popup arrives during a battle, the popup opens in the next menu.

class CounterPopupSystem : public EntityLookup {
 public:
  CounterPopupSystem() {
    // This handler needs a host, so data that is added without a menu opens nothing. OpenInNewMenu
    // then catches up when the next host is added.
    OnLate<&CounterPopupSystem::OpenCounterPopup>();
    OnLate<&CounterPopupSystem::OpenInNewMenu>();
    On<&CounterPopupSystem::CloseCounterPopup>();
  }

  void OpenInNewMenu(ComponentAddedEvent& event, HostNode&, All<ReadyUserWith<CounterPopupData>> user, Host host,
                     PopupBackgrounds backgrounds) {
    OpenCounterPopup(event, *user, host, backgrounds);
  }

  void OpenCounterPopup(ComponentAddedEvent&, ReadyUserWith<CounterPopupData>& user, Host host,
                        PopupBackgrounds backgrounds) {
    // The query is answered while it is being sent, since Blocked is read right after it. If it is
    // set, the popup is skipped, but ItemPopupClosedEvent is still sent as if the player had
    // closed it, so that whatever waits for the event can go on.
    PointerBlockQuery skip;
    ScheduleEventOnNode(skip, user);
    if (skip.Blocked) return ScheduleEventOfTypeOnNode<ItemPopupClosedEvent>(user);
    // SetValues also shows the popup, so no separate call to Show is needed here.
    host->Its->Counters->SetValues(user.Its->First, user.Its->Second, AnimatorsOf(backgrounds));
    NotifyWhenClosed(*host->Its->Counters);
  }

  void CloseCounterPopup(PopupClosedEvent&, NodeWith<CounterPopupTag>& popup, All<UserNode> user) {
    popup.Its->GetComponent<PopupBase>()->Hide();
    ScheduleEventOfTypeOnNode<ItemPopupClosedEvent>(*user);
  }
};
INSTALL("PopupFeatureInstaller.Install", 11, CounterPopupSystem);

class TextPopupSystem : public EntityLookup {
 public:
  TextPopupSystem() {
    OnLate<&TextPopupSystem::OpenTextPopup>();
    OnLate<&TextPopupSystem::OpenInNewMenu>();
    On<&TextPopupSystem::CloseTextPopup>();
  }

  void OpenInNewMenu(ComponentAddedEvent& event, HostNode&, All<ReadyUserWith<TextPopupData>> user, Host host,
                     PopupBackgrounds backgrounds) {
    OpenTextPopup(event, *user, host, backgrounds);
  }

  // Nothing is read from the data. That TextPopupData was added is enough to open the rules.
  void OpenTextPopup(ComponentAddedEvent&, ReadyUserWith<TextPopupData>&, Host host, PopupBackgrounds backgrounds) {
    host->Its->Rules->Show(AnimatorsOf(backgrounds));
    NotifyWhenClosed(*host->Its->Rules);
  }

  void CloseTextPopup(PopupClosedEvent&, NodeWith<TextPopupTag>& popup, All<UserNode> user) {
    popup.Its->GetComponent<WebTextPopup>()->Close();
    ScheduleEventOfTypeOnNode<ItemPopupClosedEvent>(*user);
  }
};
INSTALL("PopupFeatureInstaller.Install", 12, TextPopupSystem);

class RewardListPopupSystem : public EntityLookup {
 public:
  // Differs from GridNode only in the header: with one the rewards open as a list, without one as
  // a grid, so a user never matches both at the same time.
  struct ListNode : Node {
    Has<AccountReadyMarker> Ready;
    Has<RewardPopupData> Rewards;
    Has<RewardPopupHeader> Header;
  };

  RewardListPopupSystem() {
    OnLate<&RewardListPopupSystem::FillRewardList>();
    OnLate<&RewardListPopupSystem::OpenInNewMenu>();
    On<&RewardListPopupSystem::CloseRewardList>();
    On<&RewardListPopupSystem::AddEmptyCaption>();
  }

  void OpenInNewMenu(ComponentAddedEvent& event, HostNode&, All<ListNode> user, Host host,
                     PopupBackgrounds backgrounds) {
    FillRewardList(event, *user, host, backgrounds);
  }

  void FillRewardList(ComponentAddedEvent&, ListNode& user, Host host, PopupBackgrounds backgrounds) {
    RewardPopupView& popup = *host->Its->List;
    // The popup is reused, so title, subtitle and rows are all replaced before it is shown.
    // Otherwise the texts of the previous reward would appear.
    popup.TitleText->SetContent(user.Header->Title);
    popup.SubtitleText->SetContent(user.Header->Subtitle);
    popup.Fill(user.Header->IconKey, user.Rewards->Items);
    popup.Show(AnimatorsOf(backgrounds));
    NotifyWhenClosed(popup);
  }

  void CloseRewardList(PopupClosedEvent&, NodeWith<RewardListPopup>& popup, All<UserNode> user) {
    popup.Its->Hide();
    ScheduleEventOfTypeOnNode<ItemPopupClosedEvent>(*user);
  }

  void AddEmptyCaption(ComponentAddedEvent&, NodeWith<RewardListPopup>& popup) {
    CaptionTextComponent::Set(*popup.Entity, "");
  }
};
INSTALL("PopupFeatureInstaller.Install", 9, RewardListPopupSystem);

class RewardGridPopupSystem : public EntityLookup {
 public:
  struct GridNode : Node {
    Has<AccountReadyMarker> Ready;
    Has<RewardPopupData> Rewards;
    // A reward whose header arrives after its data matches this node for a moment. The check for
    // Item in FillRewardGrid keeps the grid closed in that case.
    Lacks<RewardPopupHeader> Headless;
  };

  RewardGridPopupSystem() {
    OnLate<&RewardGridPopupSystem::FillRewardGrid>();
    OnLate<&RewardGridPopupSystem::OpenInNewMenu>();
    On<&RewardGridPopupSystem::CloseRewardGrid>();
  }

  void OpenInNewMenu(ComponentAddedEvent& event, HostNode&, All<GridNode> user, Host host,
                     PopupBackgrounds backgrounds) {
    FillRewardGrid(event, *user, host, backgrounds);
  }

  void FillRewardGrid(ComponentAddedEvent&, GridNode& user, Host host, PopupBackgrounds backgrounds) {
    if (user.Rewards->Item == 0) return;  // the header of this reward has not arrived yet
    const IEntity* item = EntityLooks::Find(user.Rewards->Item);
    // Item only supplies the icon at the top, and the cells come from SecondItems, not from Items
    // as in the list. If the item is not found, the key is empty and the cells are filled all the
    // same.
    host->Its->Grid->Fill(item ? EntityLooks::IconOf(*item) : "", user.Rewards->SecondItems);
    host->Its->Grid->Show(AnimatorsOf(backgrounds));
    NotifyWhenClosed(*host->Its->Grid);
  }

  void CloseRewardGrid(PopupClosedEvent&, NodeWith<RewardGridPopup>& popup, All<UserNode> user) {
    popup.Its->Hide();
    ScheduleEventOfTypeOnNode<ItemPopupClosedEvent>(*user);
  }
};
INSTALL("PopupFeatureInstaller.Install", 10, RewardGridPopupSystem);

}  // namespace

Ref<RewardPopupHost> BuildRewardPopups(GameObject& parent) {
  return Ui::Add<RewardPopupHost>(parent, "RewardPopups", [](RewardPopupHost& host) {
    GameObject& object = *host.GetGameObject();
    host.Counters = AddCounters(object);
    host.Rules = AddRules(object);
    host.List = WithRows(AddPopup<RewardListPopup>(object, "RewardList"));
    host.Grid = WithRows(AddPopup<RewardGridPopup>(object, "RewardGrid"), "panelsReceived");
    // From here on Fill works on the cells inside the scrolling column. If RowsContainer stayed
    // the column, Fill would destroy the grid along with the old rows. Two cells of 320 take 640
    // of the popup's width of 700.
    host.Grid->RowsContainer = Ui::Child(*host.Grid->RowsContainer, "Cells");
    host.Grid->RowsContainer->AddComponent<GridLayoutGroup>()->SetCellSize({GridCellWidth, RowHeight});
    // The argument includes inactive objects, so popups that are already hidden are laid out too.
    for (const Ref<PopupBase>& popup : object.GetComponentsInChildren<PopupBase>(true)) {
      // Close was created first, so without this step it would stand above the title.
      popup->GetTransform()->Find("Close")->SetAsLastSibling();
      // Only the rules have a text with flexible height, which needs a given height to share out.
      // The others take their height from their content.
      popup == host.Rules ? ShareHeight(*popup->GetGameObject()) : FitHeight(*popup->GetGameObject());
    }
  });
}

void CounterLabels::SetValues(std::int64_t first, std::int64_t second, std::vector<Ref<Animator>> background) {
  // Adds the sign to the amount: 250 is shown as "+250".
  FirstText->SetContent(FormatText("+{0}", first));
  SecondText->SetContent(FormatText("+{0}", second));
  // Runs after the amounts are set, because it takes the current content of each label. Inactive
  // labels are included, since the popup is not shown until the next step.
  for (auto& label : GetComponentsInChildren<Text>(true)) ItemUi::SetCapitals(label, label->Content());
  Show(std::move(background));
}

}  // namespace game
