#pragma once

#include "menus/store/store_panel.h"
#include "platform/ui/event_handlers.h"
#include "ui/cards/entity_bound_view.h"

namespace platform {
class Button;
class RectTransform;
class ScrollRect;
}  // namespace platform

namespace game {

class ItemModelProvider;

struct CardBadgeMarker : PlainComponent, SharedMarker {};  // on an offer: its card has a badge

struct KeyedPrefab {
  std::string Key;
  Ref<GameObject> Prefab;
  RECORD(Key, Prefab)
};

/// Several pieces of an item for one price in the second currency.
struct ItemBundle {
  std::shared_ptr<IEntity> Item;
  std::int32_t Quantity = 1, Price = 0;
};

/// Shows the store's offers as cards: a featured card with two cards below, then pages with all other cards.
class PagedItemCarousel : public StorePanelBase, public IBeginDragHandler, public IEndDragHandler {
 public:
  Ref<GameObject> FeaturedLayout;
  std::vector<Ref<Transform>> Columns;  // at least three; the last column is the strip of pages
  Ref<GameObject> DefaultTemplate, EntityTemplate, DiscountTemplate, OfferTemplate, DataTemplate, BundleTemplate;
  std::vector<KeyedPrefab> ExtraPrefabs;
  Ref<ScrollRect> ScrollBehaviour;
  Ref<GameObject> ScrollBar;  // optional
  Ref<RectTransform> Content;
  float EaseSpeed = 1, PageWidth = 304;
  Ref<Button> LeftArrow, RightArrow;  // each with a CanvasGroup
  Ref<GameObject> EmptyState;
  FIELDS(StorePanelBase, FeaturedLayout, Columns, DefaultTemplate, EntityTemplate, DiscountTemplate, OfferTemplate,
         DataTemplate, BundleTemplate, ExtraPrefabs, ScrollBehaviour, ScrollBar, Content, EaseSpeed, PageWidth,
         LeftArrow, RightArrow, EmptyState)

  // Other classes only read these fields.
  Ref<GameObject> ExtraItem;
  int ItemCount = 0, PageCount = 0, CurrentPage = 1;
  bool PagingActive = false;

  static inline Injected<ItemModelProvider> ViewModels;

  /// Makes the object a carousel without templates. A template needs an EntityBoundView that has a button on the same
  /// object or a child.
  static Ref<PagedItemCarousel> Build(GameObject& object);

  void AddEntity(IEntity& item);  // a market item; ignored if the item was already added
  Ref<EntityBoundView> SetItem(IEntity& offer, const Ref<GameObject>& cardTemplate = {});
  void AddOffer(IEntity& offer, const IEntity& source);
  void AddDiscount(float fraction);
  void AddData(const ItemBundle& bundle);
  void ShowExtraItem(std::string_view key);
  void HideExtraItem();
  void RemoveEntity(const IEntity& entity);
  void RemoveData(const IEntity& item);
  void RemoveDiscount();
  void Redraw(IEntity& item);  // call after a change of the item's price
  void Clear();
  void ClearIds() { entityIds.clear(); }

  Ref<GameObject> CreateItem(const Ref<GameObject>& cardTemplate);
  Ref<GameObject> FindItem(const IEntity& entity) const;
  void Relayout();

  void PreviousPage() { TurnTo(CurrentPage - 1); }
  void NextPage() { TurnTo(CurrentPage + 1); }
  void StopDragging() { dragging = false; }

  void OnBeginDrag(PointerEventData*) override { BeginDragging(); }
  void OnEndDrag(PointerEventData*) override { EndDragging(); }
  void Awake() override;
  void Update() override;
  void OnDisable() override { StopDragging(); }

 private:
  Ref<EntityBoundView> AddCard(const Ref<GameObject>& cardTemplate, std::function<void(PagedItemCarousel&)> onClick);
  static void RemoveCard(const Ref<GameObject>& card);
  void OfferItem(IEntity& item);

  static bool IsLeftOut(const EntityBoundView& view);
  bool DealToColumns();  // returns whether the first card is featured
  void FitCards();
  void UpdateScroll();
  void SetPaging(bool active);
  void CenterContent();
  void UpdateArrows();
  void ShowPage(int page);
  void PlaceHandle();  // the handle of the scroll bar
  void ScrollTo(float place);
  void TurnTo(int page);
  void BeginDragging();
  void EndDragging();
  bool IsPointerOverControl() const;

  OrderedSet<EntityId> entityIds;
  float nextEnd = Mathf::Infinity;  // when the next visible offer ends
  bool dragging = false;
  bool compactSkip = false;  // a wide card takes the place of the two cards below the featured card
};

}  // namespace game
