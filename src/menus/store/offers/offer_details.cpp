/*
 * Shows the offer for the item on the item screen and passes the player's acceptance on. When the
 * panel's entity appears, it joins the group of the shown item and an attach event goes out. The
 * answer arrives as an offer entity, a message entity or a notice event, and handlers turn each of
 * them into a state of the same panel. An offer fills the list and activates the take button,
 * while a message deactivates that button. The rest of the code builds the popup, the button that
 * opens it and the panel itself.
 */
#include "menus/store/offers/offer_details.h"

#include "framework/system.h"
#include "menus/garage/item_carousel_screen.h"
#include "menus/items/count_check.h"
#include "menus/items/item_tile_view.h"
#include "menus/store/offers/offer_components.h"
#include "menus/upgrades/stats/item_stats_panel.h"
#include "platform/animation/animator.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/menu/menu_scene.h"
#include "ui/popups/notice_popup.h"
#include "ui/popups/popup_base.h"
#include "ui/popups/popup_window.h"

namespace game {
namespace {

// Raised on the panel's own entity by the take button. NotifyItem translates it into an event on
// the market item.
struct OfferDetailsNotifyEvent : EcsEvent {};

class OfferDetailsSystem : public EntityLookup {
 public:
  struct DetailsPanelNode : NodeWith<DetailsScreenComponent> {
    Has<OfferTextTablesComponent> Texts;
  };
  struct OfferNode : NodeWith<OfferAmountComponent> {
    Has<OfferLookComponent> Look;
  };
  using DetailsMessageNode = NodeWith<DetailsMessageComponent>;
  using ThePanel = All<DetailsPanelNode>;

  OfferDetailsSystem() {
    On<&OfferDetailsSystem::Open>();
    On<&OfferDetailsSystem::NotifyItem>();
    On<&OfferDetailsSystem::NotifyChecked>();
    On<&OfferDetailsSystem::ShowOffer>();
    On<&OfferDetailsSystem::ShowMessage>();
    On<&OfferDetailsSystem::ShowNotice>();
    On<&OfferDetailsSystem::RestoreExtra>();
    On<&OfferDetailsSystem::HideExtra>();
  }

  void Open(ComponentAddedEvent&, DetailsPanelNode& panel) {
    const auto item = panel.Its->ShownItem();
    if (!item) return;
    // The link is made before the attach event is scheduled, so the panel is already in the item's
    // group when an answer comes.
    LinkToItem(panel, *item);
    Logger->Format(LogLevel::Debug, "Showing offers for the item {0}", item->Id());
    NewEventOfType<ShownItemAttachEvent>().Attach(*item).AttachNode(panel).Schedule();
  }
  void NotifyItem(OfferDetailsNotifyEvent&, DetailsPanelNode& panel) {
    const auto item = panel.Its->ShownItem();
    if (!item) return;
    // An item with a required count goes to the count check first. Nothing is sent here in that
    // case; NotifyChecked sends the event after a CountProceedEvent.
    if (item->HasComponentOf<RequiredCountComponent>()) return CountCheckScreen::Check(*item);
    ScheduleEventOfType<ShownItemNotifyEvent>(*item);
  }

  void NotifyChecked(CountProceedEvent&, Node& item, ThePanel panel) {
    // The carousel may show another item by now, or none. A confirmation for an item that is no
    // longer shown is dropped.
    if (panel->Its->ShownItem().get() == item.Entity) ScheduleEventOfTypeOnNode<ShownItemNotifyEvent>(item);
  }

  /// Shows the latest offer.
  void ShowOffer(ComponentAddedEvent&, AnyOf<OfferNode, DetailsPanelNode>, ThePanel panel,
                 All<NodeList<OfferNode>> offers) {
    // The handler also runs when the panel appears, so offers that came before it are shown too.
    // At that moment the list may be empty.
    if (!offers.empty()) Show(*panel, offers[offers.size() - 1]);
  }

  void ShowMessage(ComponentAddedEvent&, AnyOf<DetailsMessageNode, DetailsPanelNode>,
                   All<NodeList<DetailsMessageNode>> messages, ThePanel panel) {
    if (messages.empty()) return;
    // The notice and the message exclude each other: a message hides the notice here, and
    // ShowNotice does nothing while the message object is active.
    NoticeOf(*panel).Hide();
    panel->Its->Stats->ShowMessage(messages[messages.size() - 1].Its->Message);
    panel->Its->TakeButton->SetActive(false);
  }
  /// Says that the offer is not available, unless a message already says so. A slow server can answer two clicks.
  void ShowNotice(NoticeShowEvent& event, Node&, ThePanel panel) {
    if (!panel->Its->Stats->MessageObject->ActiveSelf()) NoticeOf(*panel).Show(event.WithDetail);
  }

  void RestoreExtra(AnyOf<ComponentAddedEvent, PromotionChangedEvent>, NodeWith<OfferQuantity>& quantity,
                    ThePanel panel) {
    if (quantity.Its->IsMultiple()) panel->Its->Stats->RestoreExtra();
  }
  void HideExtra(ComponentRemovedEvent&, OfferNode& leaving, ThePanel panel, All<NodeList<OfferNode>> offers) {
    panel->Its->Stats->HideExtra();
    // The leaving offer can still be in the list during this event, so it is skipped by its
    // entity. The last of the others wins: with A, B and C in the list and C leaving, B is shown.
    const OfferNode* other = nullptr;
    for (OfferNode& offer : offers) {
      if (offer.Entity != leaving.Entity) other = &offer;
    }
    if (other) return Show(*panel, *other);
    if (!panel->Its->TakeButton->ActiveSelf()) return;  // a message is shown instead of the button
    panel->Its->Stats->ShowList("", "", {});
    panel->Its->TakeButton->SetActive(false);
  }

 private:
  void Show(const DetailsPanelNode& panel, const OfferNode& offer) {
    // Both tables are keyed by kind, and Build fills them for 0 and 1. A kind that is missing from
    // either table is logged, and the panel stays as it was.
    const LocalizedKey *title = panel.Texts->Titles.Find(offer.Its->Kind),
                       *subtitle = panel.Texts->Subtitles.Find(offer.Its->Kind);
    if (!title || !subtitle)
      return Logger->Format(LogLevel::Warn, "Offer {0} is not shown: its kind is unknown", offer.Entity->Id());
    Logger->Format(LogLevel::Debug, "Showing the offer {0}", offer.Entity->Id());
    const std::string amount = "x" + FormatNumber(offer.Its->Amount, {}, Culture::Current());
    ItemStatsPanel& stats = *panel.Its->Stats;
    stats.ShowList(title->Text(), subtitle->Text(), {{0, offer.Look->IconKey, offer.Look->Name, amount}});
    stats.ShowExtra();
    panel.Its->TakeButton->SetActive(true);
    stats.PlayTrigger();
  }

  // Moves the caller into the item's group. An item that already has a group lends its key;
  // otherwise the item's id serves as the key. The caller's old link is removed first, so the
  // panel does not stay joined with an earlier item.
  static void LinkToItem(const Node& caller, const IEntity& item) {
    const auto* group = item.TryGetComponentOf<ShownItemGroupComponent>();
    caller.Entity->RemoveComponentIfPresent<ShownItemGroupComponent>();
    caller.Entity->AddComponent(std::make_shared<ShownItemGroupComponent>(group ? group->Key : item.Id()));
  }
  static NoticePopup& NoticeOf(const DetailsPanelNode& panel) {
    // The search includes inactive objects, because Build creates the notice hidden.
    return *panel.Its->GetComponentInChildren<NoticePopup>(true);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, OfferDetailsSystem);

class ItemOfferPopup : public PopupBase {
 public:
  // Gives the opening button a method without arguments to bind to.
  void ShowOverMenu() { Show(); }
};

/// Hides the button for the item's offer once the server has told that there are no more offers.
class ItemOfferButton : public Behaviour {
 public:
  // The button that Update shows or hides. This component sits on the item screen's object and not
  // on the button, so it can bring the button back after hiding it.
  Ref<Button> Opener;
  FIELDS(Behaviour, Opener)

  void Update() override { UiExt::SetActive(Opener, IEngine::Select<NodeWith<DetailsMessageComponent>>().empty()); }
};

void AddItemOffer(MenuScene& scene) {
  const Ref<ItemCarouselScreen> items = ItemCarouselScreen::Instance();
  // The popup is built before the button, because the button's action needs a reference to it.
  auto popup =
      AddPopupWindow<ItemOfferPopup>(*scene.Popups, "ItemOffer", {600, 0}, [&](auto& made, GameObject& window) {
        FitHeight(window);
        DetailsScreenComponent::Build(*Ui::Child(window, "Area"), items);
        Ui::Action(window, "Close", "panelsClose", Ref<PopupBase>(&made), &PopupBase::Close);
      });
  auto button = Ui::Action(*items->GetGameObject(), "ShowOffer", "offerForItem", popup, &ItemOfferPopup::ShowOverMenu);
  items->PlaceOffer(ButtonLook::WithIcon(button, "special"));
  items->GetGameObject()->AddComponent<ItemOfferButton>()->Opener = button;
}
MENU_PART(600, AddItemOffer);

}  // namespace

REGISTER(ShownItemAttachEvent);
REGISTER(ShownItemNotifyEvent);
REGISTER(NoticeShowEvent);
REGISTER(DetailsMessageComponent);
REGISTER(OfferAmountComponent);
REGISTER(OfferLookComponent);

Ref<DetailsScreenComponent> DetailsScreenComponent::Build(GameObject& object, const Ref<ItemCarouselScreen>& view) {
  auto details = object.AddComponent<DetailsScreenComponent>();
  details->View = view;
  auto texts = object.AddComponent<OfferTextTablesComponent>();
  texts->Titles = {{0, {"offerSingleTitle"}}, {1, {"offerBundleTitle"}}};
  texts->Subtitles = {{0, {"offerSingleText"}}, {1, {"offerBundleText"}}};
  BoxLayout::Stack(object, 0);
  details->Stats = ItemStatsPanel::Build(*Ui::Child(object, "Stats"));
  details->Stats->MessageObject->GetComponent<Caption>()->Key = {"offerGone"};
  // Hidden until ShowMessage needs it. ShowNotice reads this active state to learn whether a
  // message is on screen.
  details->Stats->MessageObject->SetActive(false);
  Ui::Hidden(object, "Notice", [](GameObject& notice) {
    BoxLayout::Line(notice);
    notice.AddComponent<CanvasGroup>();
    Controller& clips = notice.AddComponent<Animator>()->Controller;
    clips.State("Hidden");
    // Fades the notice in over 0.3 seconds once the shown flag is set.
    clips.State("Open", 0.3f).When(ShownFlag).Write(&CanvasGroup::Alpha, 0, 1);
    Ui::Label(notice, "Text", "offerUnavailable")->SetColor(UiSurface::Warning);
    notice.AddComponent<NoticePopup>()->Detail = Ui::HiddenLabel(notice, "Detail", "offerTryLater");
  });
  details->TakeButton =
      Ui::MakeMain(EntityEvents::AddButton<OfferDetailsNotifyEvent>(object, "Take", "offerTake"))->GetGameObject();
  details->TakeButton->SetActive(false);  // until the server has sent an offer
  // The entity comes last, when View, Stats and TakeButton are set, because the handlers of the
  // system use them without a null check.
  Ui::OwnEntity(object);
  return details;
}

// Null when the carousel has no current card or the card has no item. Callers must check the
// result, as Open and NotifyItem do.
std::shared_ptr<IEntity> DetailsScreenComponent::ShownItem() const {
  const Ref<ItemTileView> card = View->CurrentView;
  return card && card->Item ? card->Item->MarketEntity() : nullptr;
}

}  // namespace game
