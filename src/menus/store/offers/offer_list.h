#pragma once

#include "menus/items/item_text_format.h"
#include "menus/store/store_dialog.h"
#include "menus/store/store_panel.h"

namespace game {

/// One offer of the list. What a promotion changes has its usual value beside it.
class OfferCell : public Behaviour {
 public:
  std::vector<Ref<SpriteByKeyImage>> Icons;
  Ref<Text> CountText, PriceText, AmountText;
  LocalizedKey BonusCaption{"store.bonus"};
  PaletteColorRef HighlightColour;
  Ref<GameObject> ItemBlock;
  Ref<SpriteByKeyImage> ItemIcon;  // with a tooltip for the item's name
  int Size = 9;                    // of the currency's sign
  GradeSuffixKeys GradeCaptions;
  FIELDS(Behaviour, Icons, CountText, PriceText, AmountText, BonusCaption, HighlightColour, ItemBlock, ItemIcon, Size,
         GradeCaptions)
  std::shared_ptr<IEntity> Offer;

  static Ref<OfferCell> Prefab();
  void Bind(IEntity& offer, const std::vector<std::string>& iconKeys);  // none, or one for each icon
  void Refresh() const;

 private:
  void ShowItem() const;
  void ShowAmount() const;
  void ShowPrice() const;
};

/// The offers of the secondary currency, the smallest first.
class OfferListPanel : public StorePanelBase {
 public:
  Ref<OfferCell> CellPrefab;
  Ref<Transform> Content;
  FIELDS(StorePanelBase, CellPrefab, Content)
  OrderedMap<EntityId, Ref<OfferCell>> Cells;

  static Ref<OfferListPanel> Build(GameObject& parent);                    // with an entity of its own
  void AddCell(IEntity& offer, const std::vector<std::string>& iconKeys);  // in place of an earlier one
  void RemoveCell(EntityId offer);
  int SortCells() const;  // gives their number
  void ClearCells();
  void RefreshOffer(const IEntity& offer);  // its open popup closes, unless he has paid
};

/// On the user: an item that comes with some offers, by the offer.
struct OfferGiftsComponent : PlainComponent, SharedMarker {
  OrderedMap<EntityId, EntityId> Items;
  FIELDS(PlainComponent, Items)
};
/// The same on one of those offers.
struct OfferAttachment : PlainComponent {
  EntityId Item = 0;
};

struct OfferListOpenStoreTabEvent : EcsEvent {};  // a button that leads to the list

}  // namespace game
