#pragma once

#include "menus/store/offers/offer_components.h"
#include "menus/store/store_dialog.h"
#include "menus/upgrades/stats/item_stats_panel.h"
#include "platform/ui/image.h"
#include "ui/cards/entity_bound_view.h"

namespace game {

// The cards of the store's carousel. Each prefab has a button and a `ValueBadge` on its root.

/// Asks for the names of market items. The sender fills in the ids, and the handler adds the names of existing items.
struct KeyedTable : EcsEvent {
  std::vector<EntityId> Ids;
  OrderedMap<EntityId, std::string> Names;

  /// Returns the names, separated by commas. Returns the fallback if no name is known.
  static std::string ListNames(IEntity& asked, const std::vector<EntityId>& ids, std::string_view fallback);
};

/// A card with a picture, a title and two lines.
class ItemInfoView : public EntityBoundView {
 public:
  Ref<Text> TitleText, SubText, DetailText;
  Ref<SpriteByKeyImage> Icon;
  LocalizedKey DetailTemplate, SecondTemplate, SubTextValue;
  FIELDS(EntityBoundView, TitleText, SubText, DetailText, Icon, DetailTemplate, SecondTemplate, SubTextValue)

  void AddParts(GameObject& root);

 protected:
  void ShowIconOf(const IEntity& item) const;
  void ShowEnd(GameTime end);
};

/// The large card of an offer. It is only redrawn when the price changes.
class StoreOfferCard : public ItemInfoView {
 public:
  Ref<Text> RegularPriceText, ContentsLabel, PercentText;
  LocalizedKey ContentsFallback{"store.surprise"};
  Ref<GameObject> PercentBadge, HighlightBadge;
  FIELDS(ItemInfoView, RegularPriceText, ContentsLabel, PercentText, ContentsFallback, PercentBadge, HighlightBadge)

  static Ref<StoreOfferCard> Prefab();
  void Show(IEntity& offer);
  std::string PriceText(double amount, std::string_view currency) const;
  std::string ContentsText(IEntity& offer, const OfferContents& contents) const;

 private:
  void OnEntityChanged(const std::shared_ptr<IEntity>& offer) override;
  void ShowPrice(int percent) const;
  void ShowContents(IEntity& offer, bool isShown) const;

  std::optional<std::string> lastCurrency;
  double lastAmount = 0;
};

/// On an item with a reduced price, usually for a limited time.
struct ItemSaleComponent : PlainComponent, SharedMarker, SaleTerms {
  std::int32_t Limit = 0, Current = 0;  // full price, and price to pay
  GameTime End;                         // 0 if the sale has no end
  FIELDS(PlainComponent, Limit, Current, End)
};

/// Shows an item with its category, its price and the full price.
class ItemCountView : public ItemInfoView {
 public:
  static constexpr std::string_view CountPlaceholder = "{count}", SuffixPlaceholder = "{suffix}";
  PaletteColorRef LimitColour;
  FIELDS(ItemInfoView, LimitColour)

  static Ref<ItemCountView> Prefab();
  void Show(IEntity& item);
  std::string FormatDetail(std::string_view count, std::string_view suffix) const;
  void SetDetail(std::string_view count, std::string_view suffix) const {
    DetailText->SetContent(FormatDetail(count, suffix));
  }

 private:
  void OnEntityChanged(const std::shared_ptr<IEntity>& item) override;
};

/// On an item that is sold in packs: the price of each pack size, with the largest pack last.
struct ItemPacksComponent : PlainComponent, SharedMarker {
  OrderedMap<std::int32_t, std::int32_t> Prices;
  FIELDS(PlainComponent, Prices)
};

/// Shows the largest pack of an item.
class ItemTableView : public ItemInfoView {
 public:
  FIELDS(ItemInfoView)

  static Ref<ItemTableView> Prefab();
  void Show(const IEntity& item) const;  // shows only the icon if the item has no packs

 private:
  void OnEntityChanged(const std::shared_ptr<IEntity>& item) override;
};

/// Lists the items of a bundle below a caption with a number.
class CaptionedStatList : public StatEntryListBuilder {
 public:
  Ref<Text> CaptionText;
  LocalizedKey CaptionKey{"store.bundle"};
  FIELDS(StatEntryListBuilder, CaptionText, CaptionKey)

  static Ref<CaptionedStatList> Prefab();  // a card with the list
  void Fill(const std::vector<StatLine>& lines, std::int32_t value);
  static std::vector<StatLine> LinesOf(const OfferItemCounts& contents);  // leaves out unknown items
};

/// On a gift that the player can claim. `ClaimableOfferCell::Mode` says whether a cell shows `First` or `Second`.
struct GiftCountsComponent : PlainComponent, SharedMarker {
  std::int32_t First = 0, Second = 0;
  FIELDS(PlainComponent, First, Second)
};
struct OfferHighlightMarker : PlainComponent, SharedMarker {};
struct ClaimedMarker : PlainComponent, SharedMarker {
  std::int32_t Count = 0;
  FIELDS(PlainComponent, Count)
};
struct ClaimOfferEvent : EcsEvent, SharedMarker {};  // to the server, on the gift

/// Shows a gift with a button, dimmed after the player has claimed the gift. The cell is a component of the gift's
/// entity.
class ClaimableOfferCell : public EntityBoundView, public IComponent {
 public:
  Ref<Text> CountLabel, CaptionLabel, ClaimedLabel;
  LocalizedKey CountFormat{"store.giftCount"}, CaptionKey{"store.gift"};
  Ref<Button> ClaimButton;
  Ref<GameObject> ClaimedOverlay;
  Ref<CanvasGroup> Group;
  std::string NormalSprite = "gift", ClaimedSprite = "check";
  Ref<SpriteByKeyImage> Picture;
  std::int32_t Mode = 0;  // 0 shows GiftCountsComponent::First, other values show Second
  FIELDS(EntityBoundView, CountLabel, CaptionLabel, ClaimedLabel, CountFormat, CaptionKey, ClaimButton, ClaimedOverlay,
         Group, NormalSprite, ClaimedSprite, Picture, Mode)

  static Ref<ClaimableOfferCell> Prefab();
  void Bind(IEntity& gift);
  void ResetView() const;
  void MarkClaimed() const;

 private:
  void ShowState(bool isClaimed) const;
};

/// Shows a cell for each gift. The object also needs an EntityBehaviour.
struct GiftRow : Behaviour, IComponent {
  static constexpr float CellWidth = 456;  // three cells fit into a small window
  Ref<ClaimableOfferCell> CellPrefab;
  Ref<Transform> Cells;
  FIELDS(Behaviour, CellPrefab, Cells)

  static Ref<GiftRow> Build(GameObject& parent);
};

/// Shows a discount on all offers. The card is larger in the featured column.
class DiscountLabel : public EntityBoundView {
 public:
  static constexpr std::string_view PercentSuffix = "%", FeaturedColumn = "Wide";
  Ref<Image> Picture;
  Ref<Sprite> FirstSprite, SecondSprite;
  Ref<GameObject> FirstMarker, SecondMarker;
  Ref<Text> CaptionLabel, FirstNameLabel, SecondNameLabel, PercentLabel, CaptionWithPercentLabel, FullNameLabel;
  LocalizedKey CaptionText{"store.discount"};
  std::string FirstName, SecondName;
  FIELDS(EntityBoundView, Picture, FirstSprite, SecondSprite, FirstMarker, SecondMarker, CaptionLabel, FirstNameLabel,
         SecondNameLabel, PercentLabel, CaptionWithPercentLabel, FullNameLabel, CaptionText, FirstName, SecondName)

  static Ref<DiscountLabel> Prefab();
  void SetDiscount(float fraction) const;
  void Refresh() const;
  void AttachTo(const Ref<Transform>& parent) override;
  void Start() override { Refresh(); }
};

}  // namespace game
