/*
 * Builds the store's cards in code and fills them from the components of offers, items and gifts.
 * The Prefab functions create the parts and keep references to them, and the Show, Fill and Bind
 * methods later write into these. Offer and item cards are filled when their entity changes. Gift
 * cells instead follow ClaimCellSystem, which creates one when a gift and a row are both present.
 * It ties the cell to the gift's entity as a component, so that removing the component also
 * destroys the cell.
 */
#include "menus/store/store_cards.h"

#include "framework/nodes/part_of.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_text_format.h"
#include "menus/navigation/store_tabs.h"
#include "menus/store/card_frame.h"
#include "menus/store/store_screen.h"
#include "model/items/item_components.h"
#include "platform/ui/linear_layout_group.h"
#include "services/boot/engine_access.h"
#include "services/math/math_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/lists/growing_scroll.h"
#include "ui/looks/ui_surface.h"
#include "ui/numbers/countdown_badge.h"
#include "ui/numbers/number_text.h"
#include "ui/numbers/prices.h"

namespace game {

namespace {

/// Adds the frame of a card with the remaining time. Returns the field for the picture.
GameObject& AddCardFrame(EntityBoundView& card, GameObject& root) {
  CardFrame::Add(root);
  GameObject& field = CardFrame::AddField(root);
  card.Badge = root.AddComponent<ValueBadge>();
  card.Badge->Text = CardFrame::AddTime(field);
  card.Badge->Text->SetFontSize(TextSize::Note);
  // The badge and the line with its text start switched off, so a card without an end shows no
  // time. ShowEnd switches both on.
  card.Badge->SetEnabled(false);
  const Ref<Transform> line = card.Badge->Text->GetTransform()->Parent();
  CardFrame::PlaceAlong(RectTransform::Edge::Top, *line->GetGameObject());
  UiExt::SetActive(*line, false);
  return field;
}

// Adds a label along one edge of the picture field. It starts hidden, and the card activates it
// once an offer needs it.
Ref<Text> AddMark(GameObject& field, RectTransform::Edge edge, TextAnchor side, std::string_view name,
                  const Color& color, std::string_view key = {}) {
  const Ref<Text> mark = Ui::HiddenLabel(field, name, key);
  mark->SetColor(color);
  mark->SetAlignment(side);
  CardFrame::PlaceAlong(edge, *mark->GetGameObject());
  return mark;
}

class ClaimCellSystem : public EntityLookup {
 public:
  struct CellNode : Node {
    Has<ClaimableOfferCell> Cell;
  };
  // Needs both the cell and the marker, so the handlers for claimed gifts always have a cell to
  // work on.
  struct ClaimedNode : CellNode {
    Has<ClaimedMarker> Claimed;
  };

  using GiftNode = NodeWith<GiftCountsComponent>;
  using RowNode = NodeWith<GiftRow>;

  ClaimCellSystem() {
    On<&ClaimCellSystem::ResetView>();
    // A gift that is already claimed when its cell appears matches both ResetView and MarkClaimed.
    // This one must run last, or the reset would wipe out the claimed look.
    OnLate<&ClaimCellSystem::MarkClaimed>();
    On<&ClaimCellSystem::Renew>();
    On<&ClaimCellSystem::AddCell>();
    On<&ClaimCellSystem::AddAllCells>();
    On<&ClaimCellSystem::RemoveCell>();
    On<&ClaimCellSystem::RemoveAllCells>();
    On<&ClaimCellSystem::Discard>();
  }
  void ResetView(ComponentAddedEvent&, CellNode& gift) { gift.Cell->ResetView(); }
  void MarkClaimed(ComponentAddedEvent&, ClaimedNode& gift) { gift.Cell->MarkClaimed(); }
  void Renew(ComponentRemovedEvent&, ClaimedNode& gift) {
    // The node also falls apart when the cell itself goes. The button may then be destroyed
    // already, and there is nothing left to reset.
    if (gift.Cell->ClaimButton) gift.Cell->ResetView();
  }

  // Together with AddAllCells this covers both orders of arrival: a gift that comes while the row
  // exists, and a row that is built when gifts are already there.
  void AddCell(ComponentAddedEvent&, GiftNode& gift, All<RowNode> row) { Add(gift, *row->Its); }
  void AddAllCells(ComponentAddedEvent&, RowNode& row, All<NodeList<GiftNode>> gifts) {
    for (GiftNode& gift : gifts) Add(gift, *row.Its);
  }
  // Only takes the component off the entity. Discard reacts to that and destroys the object, so
  // cells are cleaned up in one place.
  void RemoveCell(ComponentRemovedEvent&, GiftNode& gift) {
    gift.Entity->RemoveComponentIfPresent<ClaimableOfferCell>();
  }
  void RemoveAllCells(ComponentRemovedEvent&, RowNode&, All<NodeList<GiftNode>> gifts) {
    for (GiftNode& gift : gifts) gift.Entity->RemoveComponentIfPresent<ClaimableOfferCell>();
  }
  /// Destroys the cell when its component is removed, also if the server removes the whole gift.
  void Discard(ComponentRemovedEvent&, CellNode& gift) {
    const Ref<ClaimableOfferCell> cell(&*gift.Cell);
    if (!cell) return;  // the menu was destroyed
    // Lets go of the entity while the behaviour still exists. The gift may live on without a cell,
    // as it does when only the row is removed.
    cell->GetComponent<EntityBehaviour>()->DetachEntity();
    Object::Destroy(cell->GetGameObject());
  }

 private:
  // Bind makes the new cell a component of the gift, which in turn sets off ResetView and, for a
  // claimed gift, MarkClaimed.
  static void Add(const GiftNode& gift, const GiftRow& row) {
    Object::Instantiate(row.CellPrefab, row.Cells)->Bind(*gift.Entity);
  }
};
INSTALL("StoreInstaller.Install", 14, ClaimCellSystem);

void BuildGifts(MenuScene& scene) { GiftRow::Build(StoreScreen::Page(scene, StoreTab::Featured)); }
MENU_PART(620, BuildGifts);

}  // namespace

// Relies on the handler filling in the names before SendEvent returns, as the table is read right
// after it. An empty list of ids also gives the fallback.
std::string KeyedTable::ListNames(IEntity& asked, const std::vector<EntityId>& ids, std::string_view fallback) {
  KeyedTable table;
  table.Ids = ids;
  EngineAccess::SendEvent(table, asked);
  std::string names;
  // Goes through the ids and not the map, so the names keep the caller's order. Ids without a name
  // leave no gap: if 3 is unknown, 5 is "Tent" and 8 is "Lamp", the ids 3, 5, 8 give "Tent, Lamp".
  for (EntityId id : ids) {
    if (const std::string* name = table.Names.Find(id)) names += (names.empty() ? "" : ", ") + *name;
  }
  return names.empty() ? std::string(fallback) : names;
}

// Creates the parts shared by the cards, so a prefab must call it before it touches them.
// StoreOfferCard and CaptionedStatList also find their places through the parents of Icon and
// DetailText, so moving either part to another parent changes those cards too.
void ItemInfoView::AddParts(GameObject& root) {
  Icon = CardFrame::AddPicture(AddCardFrame(*this, root));
  GameObject& words = CardFrame::AddWords(root);
  TitleText = Ui::Heading(words, "Title");
  SubText = Ui::Label(words, "Text");
  SubText->SetColor(UiSurface::QuietText);
  DetailText = CardFrame::AddPrice(CardFrame::AddTag(words), "Price");
}

void ItemInfoView::ShowIconOf(const IEntity& item) const {
  // An item without an icon component leaves the picture as it was.
  if (const auto* icon = item.TryGetComponentOf<ItemIconComponent>()) Icon->SetKey(icon->Key);
}

// Reverses the hiding done in AddCardFrame. The badge gets its value before it is enabled, so it
// never runs without one.
void ItemInfoView::ShowEnd(GameTime end) {
  Value = end.Seconds;
  Badge->SetValue(Value);
  Badge->SetEnabled(true);
  UiExt::SetActive(*Badge->Text->GetTransform()->Parent(), true);
}

Ref<StoreOfferCard> StoreOfferCard::Prefab() {
  return Ui::Prefab<StoreOfferCard>("OfferCard", [](StoreOfferCard& card, GameObject& root) {
    card.AddParts(root);
    card.Featured = true;
    card.DetailTemplate = {"store.cardPrice"};
    // The parent of the price is its tag, and the parent of the tag is the column of words. The
    // regular price goes into the former, the contents into the latter.
    const Ref<Transform> tag = card.DetailText->GetTransform()->Parent();
    card.RegularPriceText = CardFrame::AddPrice(*tag->GetGameObject(), "RegularPrice");
    card.ContentsLabel = Ui::Label(*tag->Parent()->GetGameObject(), "Contents");
    // The contents label was added after the tag, so the tag moves to the end to keep the price at
    // the bottom.
    tag->SetAsLastSibling();
    GameObject& field = *card.Icon->GetTransform()->Parent()->GetGameObject();
    using Edge = RectTransform::Edge;
    card.PercentText = AddMark(field, Edge::Top, TextAnchor::MiddleRight, "Percent", UiSurface::Text);
    card.PercentBadge = card.PercentText->GetGameObject();
    card.HighlightBadge =
        AddMark(field, Edge::Bottom, TextAnchor::MiddleLeft, "Highlight", UiSurface::Main, "store.best")
            ->GetGameObject();
  });
}

// Without an entity the card keeps what it showed last.
void StoreOfferCard::OnEntityChanged(const std::shared_ptr<IEntity>& offer) {
  if (offer) Show(*offer);
}

void StoreOfferCard::Show(IEntity& offer) {
  const auto& price = PartOf<OfferPrice>(offer);
  // The currency is an optional that starts empty and so equals no real currency. The first call
  // therefore always draws, even for an amount of 0, which equals the initial lastAmount.
  if (price.Currency == lastCurrency && price.Amount == lastAmount) return;
  lastCurrency = price.Currency;
  lastAmount = price.Amount;

  const auto& description = PartOf<OfferDescription>(offer);
  SubText->SetContent(description.Text);
  TitleText->SetContent(description.Title);
  CardFrame::ShowPicture(*Icon, description.Icon);
  SortOrder = PartOf<OfferBadgeNumber>(offer).Value;
  const auto& badges = PartOf<OfferBadges>(offer);
  ShowPrice(badges.Percent);
  if (badges.Highlighted) {
    TitleText->SetColor(Color32(255, 188, 9, 255));
    HighlightBadge->SetActive(true);
  }
  ShowEnd(PartOf<OfferEndTime>(offer).End);
  ShowContents(offer, badges.ShowContents);
}

// Needs lastCurrency, so Show must have stored it before. The percentage is only displayed and
// never taken off the amount: 20 shows "-20%" beside lastAmount as it stands. With 0, the regular
// price is shown instead, rounded to cents, and the badge is hidden.
void StoreOfferCard::ShowPrice(int percent) const {
  const std::string price = PriceText(percent == 0 ? MathUtil::RoundToCents(lastAmount) : lastAmount, *lastCurrency);
  UiExt::SetActive(*RegularPriceText, percent == 0);
  UiExt::SetActive(*DetailText, percent != 0);
  PercentBadge->SetActive(percent != 0);
  percent == 0 ? RegularPriceText->SetContent(price) : PercentText->SetContent(FormatText("-{0}%", percent));
  DetailText->SetContent(price);
}

// Both the offer's flag and its contents component are needed. If either is missing, the label
// stays hidden.
void StoreOfferCard::ShowContents(IEntity& offer, bool isShown) const {
  const auto* contents = offer.TryGetComponentOf<OfferContents>();
  UiExt::SetActive(*ContentsLabel, isShown && contents);  // inactive, so that the parts below move up
  if (isShown && contents) ContentsLabel->SetContent(ContentsText(offer, *contents));
}

// Placeholders let each translation put the amount and the currency in its own order. One that is
// absent from the template is simply not shown.
std::string StoreOfferCard::PriceText(double amount, std::string_view currency) const {
  return ReplaceAll(ReplaceAll(DetailTemplate.Text(), "{amount}", NumberText::FormatDouble(amount)), "{currency}",
                    currency);
}

// No ids give an empty text without the plus sign. The fallback is thus kept for contents that
// exist but whose names are all unknown.
std::string StoreOfferCard::ContentsText(IEntity& offer, const OfferContents& contents) const {
  return contents.Ids.empty() ? "" : "+ " + KeyedTable::ListNames(offer, contents.Ids, ContentsFallback.Text());
}

Ref<ItemCountView> ItemCountView::Prefab() {
  return Ui::Prefab<ItemCountView>("StoreItemCard", [](ItemCountView& card, GameObject& root) {
    card.AddParts(root);
    card.DetailTemplate = {"store.itemPrice"};
    card.LimitColour = StoreColour(UiSurface::QuietText);
  });
}

void ItemCountView::OnEntityChanged(const std::shared_ptr<IEntity>& item) {
  if (item) Show(*item);
}

void ItemCountView::Show(IEntity& item) {
  ShowIconOf(item);
  // The source may not be set. The name then comes from the item's text component, and without
  // that it stays empty.
  const auto model = ItemTextFormat::ViewModelSource ? ItemTextFormat::ViewModelSource->Find(item.Id()) : nullptr;
  const auto* texts = item.TryGetComponentOf<ItemTextComponent>();
  const std::string category = ItemTextFormat::CategoryName(&item);
  const std::string name = model ? ItemTextFormat::DisplayName(*model) : texts ? texts->Name : "";
  // The category stands above the name in the quiet colour. If both are the same, it is shown
  // once, so that the title doesn't repeat itself. The second line of the card is then not needed
  // and is hidden below.
  TitleText->SetContent(name == category ? name : FormatText("{0}\n{1}", Coloured(LimitColour, category), name));
  UiExt::SetActive(*SubText, false);

  const auto& sale = PartOf<ItemSaleComponent>(item);
  std::string count = NumberText::FormatInt(sale.Current);
  // The full price is added only for a real reduction: 80 of 100 shows both numbers, while 100 of
  // 100 shows just the price.
  if (sale.Current < sale.Limit) count += Coloured(LimitColour, UsualPrice(NumberText::FormatInt(sale.Limit)));
  SetDetail(count, AmountSuffix());
  // An end of 0 means that the sale is unlimited, so the time stays hidden.
  if (sale.End.Seconds != 0) ShowEnd(sale.End);
}

std::string ItemCountView::FormatDetail(std::string_view count, std::string_view suffix) const {
  return ReplaceAll(ReplaceAll(DetailTemplate.Text(), CountPlaceholder, count), SuffixPlaceholder, suffix);
}

Ref<ItemTableView> ItemTableView::Prefab() {
  return Ui::Prefab<ItemTableView>("PackCard", [](ItemTableView& card, GameObject& root) {
    card.AddParts(root);
    card.DetailTemplate = {"store.packSize"};
    card.SecondTemplate = {"store.packPrice"};
    card.SubTextValue = {"store.pack"};
  });
}

void ItemTableView::OnEntityChanged(const std::shared_ptr<IEntity>& item) {
  if (item) Show(*item);
}

void ItemTableView::Show(const IEntity& item) const {
  ShowIconOf(item);
  const auto& prices = PartOf<ItemPacksComponent>(item).Prices;
  // Without this check the index below would be -1.
  if (prices.empty()) return;
  // The largest pack comes last, so sizes 1, 10 and 50 give index 2 and the size 50. Its price is
  // looked up by that size further down.
  const std::int32_t size = At(prices.Keys(), std::ssize(prices) - 1);
  TitleText->SetContent(FormatText(DetailTemplate.Text(), size));
  const auto* texts = item.TryGetComponentOf<ItemTextComponent>();
  // An item without a text component gets the general pack label instead of its name.
  SubText->SetContent(texts ? texts->Name : SubTextValue.Text());
  DetailText->SetContent(FormatText(SecondTemplate.Text(), prices.At(size), AmountSuffix()));
}

Ref<CaptionedStatList> CaptionedStatList::Prefab() {
  return Ui::Prefab<CaptionedStatList>("BundleCard", [](CaptionedStatList& list, GameObject& root) {
    // The root carries two components: the plain card supplies the frame and the title, and the
    // list borrows that title as its caption.
    const Ref<ItemInfoView> card = root.AddComponent<ItemInfoView>();
    card->AddParts(root);
    list.CaptionText = card->TitleText;
    // The list of items replaces the picture.
    GameObject& field = *card->Icon->GetTransform()->Parent()->GetGameObject();
    list.ListRoot = Ui::Column(field, "Rows", [](GameObject& rows) { BoxLayout::Stack(rows); });
    list.RowPrefab =
        Ui::Prefab<StatEntryRow>("GoodsRow", [](StatEntryRow& row, GameObject&) { row.AddParts(24); })->GetGameObject();
  });
}

// The number in the caption comes from the caller and is not the count of lines, which may be
// smaller if LinesOf left items out.
void CaptionedStatList::Fill(const std::vector<StatLine>& lines, std::int32_t value) {
  StatEntryListBuilder::Fill(lines);
  CaptionText->SetContent(FormatText(CaptionKey.Text(), value));
}

std::vector<StatLine> CaptionedStatList::LinesOf(const OfferItemCounts& contents) {
  std::vector<StatLine> lines;
  for (const auto& [id, count] : contents.Counts) {
    // Checks that the entity exists before fetching it. For an unknown id, item, icon and text are
    // all null, so the single test below covers a missing entity as well as a missing component.
    const IEntity* item = EntityLookup::HasEntity(id) ? &EntityLookup::GetEntityById(id) : nullptr;
    const auto* icon = item ? item->TryGetComponentOf<ItemIconComponent>() : nullptr;
    const auto* text = item ? item->TryGetComponentOf<ItemTextComponent>() : nullptr;
    if (!icon || !text) {
      Debug::LogWarning(FormatText("An offer contains the unknown item {0}, which is not shown", id));
      continue;
    }
    lines.push_back({static_cast<std::int32_t>(count), icon->Key, text->Name});
  }
  return lines;
}

Ref<ClaimableOfferCell> ClaimableOfferCell::Prefab() {
  constexpr int insideGift = static_cast<int>(Gap::Groups);
  return Ui::Prefab<ClaimableOfferCell>("GiftCard", [](ClaimableOfferCell& cell, GameObject& root) {
    UiSurface::Window(root);
    BoxLayout::Line(root)->SetPadding({insideGift, insideGift, 8, 8});
    BoxLayout::KeepWidth(root, GiftRow::CellWidth);
    // Bind and Discard look this component up on the cell's root to attach and detach the gift.
    root.AddComponent<EntityBehaviour>();
    cell.Group = root.AddComponent<CanvasGroup>();
    cell.Picture = Ui::Icon(root, "Icon");
    BoxLayout::KeepSize(*cell.Picture->GetGameObject(), Vector2::One * CardFrame::PictureSize);
    Ui::Column(root, "Words", [&](GameObject& words) {
      BoxLayout::Stack(words);
      BoxLayout::TakeRest(words);
      cell.CaptionLabel = Ui::Heading(words, "Caption");
      cell.CountLabel = Ui::Label(words, "Count");
      cell.CountLabel->SetColor(UiSurface::QuietText);
    });
    Ui::Child(root, "Action", [&](GameObject& action) {
      BoxLayout::KeepSize(action, {144, 56});
      cell.ClaimButton = EntityEvents::AddButton<ClaimOfferEvent>(action, "Claim", "store.claim");
      // Shares its parent with the button and starts inactive. ShowState switches it on when it
      // disables the button.
      cell.ClaimedOverlay = Ui::Row(action, "Claimed", [&](GameObject& claimed) {
        claimed.SetActive(false);
        UiSurface::Page(claimed);
        claimed.AddComponent<CanvasGroup>()->IgnoreParentGroups = true;  // not dimmed with the rest of the cell
        BoxLayout::Line(claimed)->SetChildAlignment(TextAnchor::MiddleCenter);
        CardFrame::AddSign(claimed, "check", UiSurface::Own);
        cell.ClaimedLabel = Ui::Heading(claimed, "Count");
        CardFrame::AddSign(claimed, "gem", UiSurface::Gems);
      });
    });
  });
}

void ClaimableOfferCell::Bind(IEntity& gift) {
  SetEntity(gift.Share());
  if (gift.HasComponentOf<OfferHighlightMarker>()) Picture->SetKey(NormalSprite);
  const auto& counts = PartOf<GiftCountsComponent>(gift);
  // With First 5 and Second 8, a Mode of 0 shows 5, and 1 or any other value shows 8.
  CountLabel->SetContent(FormatText(CountFormat.Text(), Mode != 0 ? counts.Second : counts.First));
  CaptionLabel->SetContent(CaptionKey.Text());
  // Comes last, since attaching lets ClaimCellSystem act on the cell. By then the entity that
  // MarkClaimed reads and the labels are set.
  GetComponent<EntityBehaviour>()->AttachEntity(gift);
}

// Sets each part that differs between the two states, so a cell can switch either way without
// leftovers. The group dims the whole cell to 0.2, except the overlay, which ignores parent
// groups.
void ClaimableOfferCell::ShowState(bool isClaimed) const {
  ClaimButton->SetInteractable(!isClaimed);
  ClaimedOverlay->SetActive(isClaimed);
  Group->Alpha = isClaimed ? 0.2f : 1;
  Picture->SetKey(isClaimed ? ClaimedSprite : NormalSprite);
}

void ClaimableOfferCell::ResetView() const { ShowState(false); }

void ClaimableOfferCell::MarkClaimed() const {
  ShowState(true);
  // Needs the marker on the entity. ClaimedNode ensures this for the call from the system.
  ClaimedLabel->SetContent(FormatNumber(PartOf<ClaimedMarker>(*Entity).Count));
}

Ref<GiftRow> GiftRow::Build(GameObject& parent) {
  // Four cells of 456 make 1824. The gaps between them come on top, so four cells never fit
  // completely.
  constexpr float mostWidth = 4 * CellWidth;  // a part of the fourth cell shows that the row scrolls
  const Ref<GameObject> row = Ui::Row(parent, "Gifts", [](GameObject& object) {
    object.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
    object.GetComponent<HorizontalLayoutGroup>()->SetChildAlignment(TextAnchor::MiddleCenter);
    FeaturedPage().Gifts.Place(object);
    // The row needs an entity for GiftRow to be a component of. ClaimCellSystem finds the row
    // through it.
    Ui::OwnEntity(object);
    const Ref<GiftRow> gifts = object.AddComponent<GiftRow>();
    gifts->CellPrefab = ClaimableOfferCell::Prefab();
    const Ref<GameObject> view = Ui::Child(object, "Cells");
    GameObject& cells = GrowingScroll::BuildLine(*view, mostWidth);
    view->GetComponent<Image>()->SetColor(UiSurface::Ground);
    cells.GetComponent<HorizontalLayoutGroup>()->SetSpacing(Gap::Inside);
    gifts->Cells = cells.GetTransform();
  });
  return row->GetComponent<GiftRow>();
}

// Builds two layouts of the same facts: the large one has a label for each part, the small one
// joins them into two lines. AttachTo decides which one is visible.
Ref<DiscountLabel> DiscountLabel::Prefab() {
  return Ui::Prefab<DiscountLabel>("DiscountCard", [](DiscountLabel& tile, GameObject& root) {
    CardFrame::AddPicture(AddCardFrame(tile, root))->Key = "special";
    tile.Picture = root.GetComponent<Image>();
    GameObject& words = CardFrame::AddWords(root);
    const auto stack = [](GameObject& lines) { BoxLayout::Stack(lines, 0); };
    tile.FirstMarker = Ui::Column(words, "Large", stack);
    tile.SecondMarker = Ui::Column(words, "Small", stack);
    tile.CaptionLabel = Ui::Label(*tile.FirstMarker, "Caption");
    tile.PercentLabel = Ui::Label(*tile.FirstMarker, "Percent");
    tile.FirstNameLabel = Ui::Label(*tile.FirstMarker, "FirstName");
    tile.SecondNameLabel = Ui::Label(*tile.FirstMarker, "SecondName");
    tile.CaptionWithPercentLabel = Ui::Label(*tile.SecondMarker, "Caption");
    tile.FullNameLabel = Ui::Label(*tile.SecondMarker, "Name");
  });
}

void DiscountLabel::SetDiscount(float fraction) const {
  const std::string percent = FormatText("{0}{1}", Mathf::RoundToInt(fraction * 100), PercentSuffix);
  PercentLabel->SetContent(percent);
  CaptionWithPercentLabel->SetContent(FormatText("{0}{1}{2}", CaptionText.Text(), CardNumberSeparator, percent));
}

// Copies the name fields into the labels and leaves the percentage alone. Start calls it once, so
// names that change later need another call.
void DiscountLabel::Refresh() const {
  FullNameLabel->SetContent(FormatText("{0}{1}{2}", FirstName, CardNumberSeparator, SecondName));
  CaptionLabel->SetContent(CaptionText.Text());
  FirstNameLabel->SetContent(FirstName);
  SecondNameLabel->SetContent(SecondName);
}

// The name of the new parent picks the layout and the background, so renaming that column means
// changing FeaturedColumn too. The parent must not be null.
void DiscountLabel::AttachTo(const Ref<Transform>& parent) {
  EntityBoundView::AttachTo(parent);
  const bool isFeatured = parent->Name() == FeaturedColumn;
  Picture->SetSprite(isFeatured ? FirstSprite : SecondSprite);
  FirstMarker->SetActive(isFeatured);
  SecondMarker->SetActive(!isFeatured);
}

// Registers the types of the header that carry SharedMarker. KeyedTable has no such marker and is
// left out.
REGISTER(ItemSaleComponent);
REGISTER(ItemPacksComponent);
REGISTER(GiftCountsComponent);
REGISTER(OfferHighlightMarker);
REGISTER(ClaimedMarker);
REGISTER(ClaimOfferEvent);

}  // namespace game
