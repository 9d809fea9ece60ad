/*
 * Keeps the list of regular offers in step with the offer entities and draws a cell for each of
 * them. The system listens for offers, their goods, promotions and gifts, and forwards each change
 * to the panel, which holds its cells in a map by offer id. Changes caused by a removed component
 * are handled through an event with zero delay, since the component is still there during the
 * removal event. A cell reads its offer again on each refresh and keeps no copy of the values. The
 * same system also opens the store tabs when the player lacks currency and keeps the exchange rate
 * current.
 */
#include "menus/store/offers/offer_list.h"

#include "framework/nodes/part_of.h"
#include "menus/navigation/store_tabs.h"
#include "menus/store/card_frame.h"
#include "menus/store/currency_exchange.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/offers/offer_notice.h"
#include "menus/store/payment/purchase_popup.h"
#include "menus/store/store_catalogue.h"
#include "menus/store/store_panels_system.h"
#include "menus/store/store_screen.h"
#include "menus/upgrades/upgrade_events.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/rooms/battle_room_settings.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/grid_layout_group.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/scroll_rect.h"
#include "ui/building/box_layout.h"
#include "ui/building/widget_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/numbers/number_text.h"
#include "ui/numbers/prices.h"
#include "ui/tooltips/tooltip.h"

namespace game {

namespace {

struct OfferCellDueEvent : EcsEvent {};

class OfferListSystem : public StorePanelsSystem {
 public:
  using ListNode = NodeWith<OfferListPanel>;
  // An offer belongs to the list only with a price, multipliers and a description, and only
  // without the special marker. Gaining or losing the marker therefore moves an offer out of the
  // list or into it.
  struct OfferNode : Node {
    Has<OfferPrice> Price;
    Has<OfferMultipliers> Multipliers;
    Has<OfferDescription> Description;
    Lacks<SpecialOfferMarker> Regular;
  };
  struct RateNode : UserNode {
    Has<CurrencyRateComponent> Exchange;
  };

  OfferListSystem() {
    On<&OfferListSystem::AttachAll>();
    On<&OfferListSystem::ClearList>();
    On<&OfferListSystem::AddOffer>();
    On<&OfferListSystem::RemoveOffer>();
    On<&OfferListSystem::RemoveSpecialOffer>();
    On<&OfferListSystem::AwaitCell>();
    On<&OfferListSystem::UpdateCell>();
    On<&OfferListSystem::RefreshOne>();
    On<&OfferListSystem::RefreshAll>();
    On<&OfferListSystem::RefreshStoreSoon>();
    On<&OfferListSystem::OpenStoreTab>();
    On<&OfferListSystem::OpenExchangeTab>();
    On<&OfferListSystem::TakeRate>();
    On<&OfferListSystem::RecomputeExchange>();
    On<&OfferListSystem::ShowNoticeAmount>();
  }

  // Catches up with the offers that existed before the list. Later ones come through AddOffer.
  void AttachAll(ComponentAddedEvent&, ListNode& list, All<NodeList<OfferNode>> offers) {
    BindPopup(*list.Its);
    for (OfferNode& offer : offers) Add(offer, *list.Its);
  }

  void ClearList(ComponentRemovedEvent&, ListNode& list) {
    // A popup that is waiting stays open even though the cells below it go away.
    list.Its->ClosePopupUnlessWaiting();
    list.Its->ClearCells();
  }

  void AddOffer(ComponentAddedEvent&, OfferNode& offer, All<ListNode> list) { Add(offer, *list->Its); }
  void RemoveOffer(ComponentRemovedEvent&, OfferNode& offer, All<ListNode> list) {
    list->Its->RemoveCell(offer.Entity->Id());
  }
  // An offer that becomes special loses its cell. RemoveCell accepts an id without a cell, so it
  // does no harm if RemoveOffer handles the same offer.
  void RemoveSpecialOffer(ComponentAddedEvent&, NodeWith<SpecialOfferMarker>& offer, All<ListNode> list) {
    list->Its->RemoveCell(offer.Entity->Id());
  }

  using GoodsChange =
      AnyOf<When<ComponentAddedEvent, NodeWith<OfferItem>>, When<ComponentRemovedEvent, NodeWith<OfferItem>>,
            When<ComponentAddedEvent, NodeWith<OfferAmount>>, When<ComponentRemovedEvent, NodeWith<OfferAmount>>,
            When<ComponentRemovedEvent, NodeWith<SpecialOfferMarker>>>;
  /// Updates the cell later, because a removed component still exists during this event.
  void AwaitCell(GoodsChange offer, All<ListNode>) {
    NewEventOfType<OfferCellDueEvent>().AttachNode(offer).ScheduleDelayed(0);
  }
  void UpdateCell(OfferCellDueEvent&, OfferNode& offer, All<ListNode> list) {
    const Ref<OfferCell>* cell = list->Its->Cells.Find(offer.Entity->Id());
    // There is no cell yet when, for example, the special marker has just been removed and the
    // offer has become a regular one.
    if (!cell) return Add(offer, *list->Its);
    (*cell)->Refresh();
    // The amount is the sort key and may have been added or removed, so the order is renewed as
    // well.
    list->Its->SortCells();
  }

  void RefreshOne(AnyOf<OfferMultipliersChangedEvent, SaleTermsChangedEvent>, OfferNode& offer, All<ListNode> list) {
    list->Its->RefreshOffer(*offer.Entity);
  }

  void RefreshAll(RefreshStoreEvent&, All<NodeList<OfferNode>> offers, All<ListNode> list) {
    for (OfferNode& offer : offers) {
      // The attachment must be renewed before the refresh, because the cell reads its additional
      // item from it.
      Attach(*offer.Entity);
      list->Its->RefreshOffer(*offer.Entity);
    }
  }

  /// Refreshes the store later, because a removed component still exists during this event.
  void RefreshStoreSoon(AnyOf<ComponentAddedEvent, ComponentRemovedEvent>,
                        AnyOf<NodeWith<OfferGiftsComponent>, NodeWith<FirstPurchaseMarker>>, All<UserNode> user) {
    // The event goes to the user and not to a single offer, since gifts and the first purchase
    // marker can affect the whole list. RefreshAll then handles it.
    NewEventOfType<RefreshStoreEvent>().AttachNode(*user).ScheduleDelayed(0);
  }

  void OpenStoreTab(AnyOf<OfferListOpenStoreTabEvent, PurchaseDialogBackEvent, SecondaryShortfallEvent>) {
    StoreTabs::Open(StoreTab::Money);
  }

  void OpenExchangeTab(AnyOf<CurrencyShortfallEvent, ShortfallEvent> shortfall) {
    StoreTabs::Open(StoreTab::Exchange);
    double missing = 0;
    shortfall.Visit([&](auto& event) { missing = static_cast<double>(event.Amount); });
    // Rounded up, because the exchange would otherwise bring less than the player needs.
    const std::int64_t spend = TruncToInt64(std::ceil(missing / ExchangeRate()));
    // With 250 missing and a rate of 100, the quotient 2.5 is rounded up and the player is offered
    // to spend 3. A negative amount becomes 0. The search includes inactive objects, so the panel
    // is found even while it is hidden.
    ScreenStateManager::Instance()->GetComponentInChildren<CurrencyExchangePanel>(true)->SetSpend(
        std::max<std::int64_t>(spend, 0));
  }

  void TakeRate(AnyOf<ComponentAddedEvent, CurrencyRateChangedEvent>, RateNode& user,
                All<NodeList<NodeWith<CurrencyExchangePanel>>> forms) {
    // The rate is shared state that OpenExchangeTab also divides by. It is stored before the forms
    // are told to follow it, and it is stored even if there is no form yet.
    ExchangeRate() = user.Exchange->Rate;
    for (auto& form : forms) form.Its->FollowRate();
  }
  void RecomputeExchange(BalanceChangedEvent&, UserNode&, All<NodeWith<CurrencyExchangePanel>> exchange) {
    exchange->Its->Recompute();
  }
  void ShowNoticeAmount(OfferAmountEvent& event, UserNode&, All<NodeWith<OfferNoticePopup>> notice) {
    // Fills in the amount that OfferNoticePopup::Show leaves empty.
    notice->Its->SetAmount(event.Amount);
  }

 private:
  PanelList Panels() const override { return ShownPanels<OfferListPanel>(); }

  // Copies the user's gift for this offer onto the offer itself, where the cell can find it. The
  // old attachment is removed first, so an offer that has left the gift map ends up without one.
  // Without a user that has gifts, nothing is attached.
  static void Attach(IEntity& offer) {
    offer.RemoveComponentIfPresent<OfferAttachment>();
    const auto* user = NodesOfType<NodeWith<OfferGiftsComponent>>().First();
    const EntityId* item = user ? user->Its->Items.Find(offer.Id()) : nullptr;
    if (item) offer.AddComponentOf<OfferAttachment>([&](auto& attachment) { attachment.Item = *item; });
  }

  static void Add(OfferNode& offer, OfferListPanel& list) {
    // Attached before the cell is made, because AddCell refreshes the new cell at once.
    Attach(*offer.Entity);
    // One key is enough here, since the prefab has a single entry in Icons.
    list.AddCell(*offer.Entity, {offer.Description->Icon});
    list.SortCells();
  }
};
INSTALL("StoreInstaller.Install", 11, OfferListSystem);

void BuildOfferList(MenuScene& scene) { OfferListPanel::Build(StoreScreen::Page(scene, StoreTab::Money)); }
MENU_PART(610, BuildOfferList);

}  // namespace

Ref<OfferCell> OfferCell::Prefab() {
  return Ui::Prefab<OfferCell>("Offer", [](OfferCell& cell, GameObject& root) {
    CardFrame::Add(root);
    cell.HighlightColour = StoreColour(UiSurface::Main);
    cell.Size = static_cast<int>(TextSize::Plain);
    GameObject& field = CardFrame::AddField(root);
    cell.Icons = {CardFrame::AddPicture(field)};
    cell.Icons[0]->GetComponent<Image>()->SetColor(UiSurface::Gems);
    cell.ItemBlock = Ui::Hidden(field, "Item");  // next to the picture
    cell.ItemIcon = Ui::Icon(*cell.ItemBlock, "Icon");
    Ui::Place(*cell.ItemIcon->GetGameObject(), {0.5f, 0.5f}, {80, 0}, {48, 48});
    // The picture has to receive pointer hits, or the tooltip on it would not open.
    cell.ItemIcon->GetComponent<Image>()->RaycastTarget = true;
    cell.ItemIcon->GetGameObject()->AddComponent<TooltipSource>();
    GameObject& words = CardFrame::AddWords(root);
    cell.AmountText = Ui::Title(words, "Amount");
    cell.CountText = Ui::Label(words, "Count");
    cell.CountText->SetColor(UiSurface::QuietText);
    BoxLayout::KeepHeight(*cell.CountText->GetGameObject(), 48);  // two lines, because the second line shows the bonus
    cell.PriceText = CardFrame::AddPrice(CardFrame::AddTag(words), "Price");
  });
}

// Must run before Refresh, which uses Offer without a null check. An empty key list leaves the
// icons as they are; otherwise there must be a key for each icon.
void OfferCell::Bind(IEntity& offer, const std::vector<std::string>& iconKeys) {
  Offer = offer.Share();
  for (int i = 0; !iconKeys.empty() && i < std::ssize(Icons); ++i) Icons[i]->SetKey(At(iconKeys, i));
}

void OfferCell::Refresh() const {
  ShowItem();
  if (Offer->HasComponentOf<OfferAmount>()) {
    ShowAmount();
  } else {
    // An offer without an amount describes its goods in words instead. The count line is cleared,
    // because the cell may have shown an amount earlier.
    AmountText->SetContent(PurchasePopup::DescribeGoods(*Offer));
    CountText->SetContent("");
  }
  // ShowPrice needs both components, so the old price text stays if one of them is missing.
  if (Offer->HasComponentOf<OfferMultipliers>() && Offer->HasComponentOf<OfferPrice>()) ShowPrice();
}

void OfferCell::ShowItem() const {
  const auto* own = Offer->TryGetComponentOf<OfferItem>();
  const auto* attached = Offer->TryGetComponentOf<OfferAttachment>();
  ItemBlock->SetActive(own || attached);
  if (!own && !attached) return;
  // The offer's own item takes precedence over an attached gift.
  const EntityId id = own ? own->Id : attached->Item;
  // The id may refer to an entity that is not loaded. The block is then hidden below, as it is for
  // an item without an icon or a text.
  IEntity* gift = EntityLookup::HasEntity(id) ? &EntityLookup::GetEntityById(id) : nullptr;
  const auto* icon = gift ? gift->TryGetComponentOf<ItemIconComponent>() : nullptr;
  if (!icon || !gift->HasComponentOf<ItemTextComponent>()) return ItemBlock->SetActive(false);
  IEntity& item = *gift;
  ItemIcon->SetKey(icon->Key);
  ItemIcon->GetComponent<TooltipSource>()->Text = ItemTextFormat::NameWithGradeByKind(item, GradeCaptions.Texts());
}

void OfferCell::ShowAmount() const {
  const auto& amount = PartOf<OfferAmount>(*Offer);
  const bool isRaised = PartOf<OfferMultipliers>(*Offer).Factors.AmountFactor > 1;
  // Only a factor above 1 counts as raised; with any other factor the plain count is shown.
  const std::int64_t count = isRaised ? OfferRules::MultipliedCount(*Offer) : amount.Count;
  // Formats a value with the currency sign and, during a raise, puts the usual value in the
  // highlight colour between the two.
  auto withSign = [&](std::int64_t now, std::int64_t usual) {
    return FormatText("{0}{1}<size={2}>{3}</size>", NumberText::FormatLong(now),
                      isRaised ? Coloured(HighlightColour, UsualPrice(NumberText::FormatLong(usual))) : "", Size,
                      AmountSuffix());
  };
  // The headline includes the bonus, while the smaller line below starts from the count alone.
  // With a multiplied count of 200 and a bonus of 20, the headline shows 220 and the line below
  // shows 200, followed by a second line with +20.
  AmountText->SetContent(withSign(count + amount.Bonus, amount.Total()));
  const std::string bonus = FormatText("+{0} {1}", NumberText::FormatLong(amount.Bonus), BonusCaption.Text());
  CountText->SetContent(withSign(count, amount.Count) +
                        (amount.Bonus > 0 ? "\n" + Coloured(HighlightColour, bonus) : ""));
}

void OfferCell::ShowPrice() const {
  const auto& price = PartOf<OfferPrice>(*Offer);
  // The usual price is added only for a factor below 1. With a factor of 1 or more, the result of
  // MultipliedPrice stands alone.
  const bool isReduced = PartOf<OfferMultipliers>(*Offer).Factors.PriceFactor < 1;
  PriceText->SetContent(FormatText(
      "{0}{1} {2}", NumberText::FormatDouble(OfferRules::MultipliedPrice(*Offer)),
      isReduced ? Coloured(HighlightColour, UsualPrice(NumberText::FormatDouble(price.Amount))) : "", price.Currency));
}

Ref<OfferListPanel> OfferListPanel::Build(GameObject& parent) {
  const Ref<GameObject> page = Ui::Child(parent, "OfferList", [](GameObject& object) {
    MoneyPage().Offers.Place(object);
    GameObject& cells = *WidgetTree::BuildScrollView(object)->Content->GetGameObject();
    object.GetComponent<Image>()->SetColor(Color::Clear);
    cells.SetName("Offers");
    const Ref<GridLayoutGroup> grid = cells.AddComponent<GridLayoutGroup>();
    grid->SetCellSize({284, 272});  // five columns in a small window, six in a large window
    grid->SetSpacing({Gap::Inside, Gap::Inside});
    // Lets the content grow with the number of rows, which gives the scroll view its scrolling
    // range.
    cells.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
    Ui::OwnEntity(object);
    const Ref<OfferListPanel> list = object.AddComponent<OfferListPanel>();
    list->CellPrefab = OfferCell::Prefab();
    list->Content = cells.GetTransform();
  });
  return page->GetComponent<OfferListPanel>();
}

void OfferListPanel::AddCell(IEntity& offer, const std::vector<std::string>& iconKeys) {
  // Keeps to one cell per offer. Without this, a second call would leave the first cell on screen
  // with no entry in the map.
  RemoveCell(offer.Id());
  const Ref<OfferCell> cell = Instantiate(CellPrefab, Content);
  cell->SetName(FormatText("Offer{0}", offer.Id()));
  // The listener shares ownership of the offer, so the entity object outlives its removal for as
  // long as the button can still be clicked.
  cell->GetComponent<Button>()->OnClick.AddListener(
      [self = Ref(this), offer = offer.Share()] { self->OpenPurchase(*offer); });
  Cells[offer.Id()] = cell;
  cell->Bind(offer, iconKeys);
  cell->Refresh();
}

void OfferListPanel::RemoveCell(EntityId offer) {
  // The cell's object may already be gone while the map still has its entry, so both are tested.
  // The entry is removed in either case.
  if (const Ref<OfferCell>* cell = Cells.Find(offer); cell && *cell) Destroy((*cell)->GetGameObject());
  Cells.Remove(offer);
}

// Sorts by the plain count, without bonus or multiplier, so a promotion does not reorder the list.
// An empty optional compares less than any number: cells with 500, no amount and 100 end up as no
// amount, 100, 500. The order on screen follows the sibling index.
int OfferListPanel::SortCells() const {
  std::vector<Ref<OfferCell>> cells = Cells.Values();
  auto countOf = [](const Ref<OfferCell>& cell) {
    const auto* amount = cell->Offer->TryGetComponentOf<OfferAmount>();
    return amount ? std::optional(amount->Count) : std::nullopt;  // offers without an amount come first
  };
  SafeSort(cells, [&](const auto& a, const auto& b) { return countOf(a) < countOf(b); });
  for (int i = 0; i < std::ssize(cells); ++i) cells[i]->GetTransform()->SetSiblingIndex(i);
  return static_cast<int>(cells.size());
}

void OfferListPanel::ClearCells() {
  for (EntityId offer : Cells.Keys()) RemoveCell(offer);
  // The payment methods go with the cells, so a list that is filled again does not start with old
  // ones.
  PaymentMethods.clear();
}

void OfferListPanel::RefreshOffer(const IEntity& offer) {
  // Concerns only a popup for this very offer. One that already has a receipt stays open, so the
  // player can still see the result of the purchase.
  if (IsPopupOpen() && Popup->Offer.get() == &offer && !Popup->Receipt) Popup->CloseUnlessWaiting();
  if (const Ref<OfferCell>* cell = Cells.Find(offer.Id())) (*cell)->Refresh();
}

REGISTER(OfferGiftsComponent);

}  // namespace game
