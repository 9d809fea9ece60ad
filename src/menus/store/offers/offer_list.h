#pragma once

#include "menus/items/item_text_format.h"
#include "menus/store/store_dialog.h"
#include "menus/store/store_panel.h"

namespace game {

/// Shows an offer in the list. During a promotion, the usual price and amount appear next to the changed values.
class OfferCell : public Behaviour {
 public:
  std::vector<Ref<SpriteByKeyImage>> Icons;
  Ref<Text> CountText, PriceText, AmountText;
  LocalizedKey BonusCaption{"store.bonus"};
  PaletteColorRef HighlightColour;
  Ref<GameObject> ItemBlock;
  Ref<SpriteByKeyImage> ItemIcon;  // its tooltip shows the item's name
  int Size = 9;                    // text size of the currency's sign
  GradeSuffixKeys GradeCaptions;
  FIELDS(Behaviour, Icons, CountText, PriceText, AmountText, BonusCaption, HighlightColour, ItemBlock, ItemIcon, Size,
         GradeCaptions)
  std::shared_ptr<IEntity> Offer;

  static Ref<OfferCell> Prefab();
  void Bind(IEntity& offer, const std::vector<std::string>& iconKeys);  // iconKeys: empty, or a key for each icon
  void Refresh() const;

 private:
  void ShowItem() const;
  void ShowAmount() const;
  void ShowPrice() const;
};

/// Lists the offers of the secondary currency, the smallest amount first.
class OfferListPanel : public StorePanelBase {
 public:
  Ref<OfferCell> CellPrefab;
  Ref<Transform> Content;
  FIELDS(StorePanelBase, CellPrefab, Content)
  OrderedMap<EntityId, Ref<OfferCell>> Cells;

  static Ref<OfferListPanel> Build(GameObject& parent);                    // adds a list with its own entity
  void AddCell(IEntity& offer, const std::vector<std::string>& iconKeys);  // replaces an earlier cell of the offer
  void RemoveCell(EntityId offer);
  int SortCells() const;  // returns the number of cells
  void ClearCells();
  void RefreshOffer(const IEntity& offer);  // also closes the purchase popup, unless the player pays or has paid
};

/// On the user: items that the player gets in addition to an offer, by the id of the offer.
struct OfferGiftsComponent : PlainComponent, SharedMarker {
  OrderedMap<EntityId, EntityId> Items;
  FIELDS(PlainComponent, Items)
};
/// On an offer: the additional item from OfferGiftsComponent.
struct OfferAttachment : PlainComponent {
  EntityId Item = 0;
};

struct OfferListOpenStoreTabEvent : EcsEvent {};  // from a button that opens the list of offers

}  // namespace game
