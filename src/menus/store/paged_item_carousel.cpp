/*
 * Lays out cards of several kinds in columns, and in pages if they do not fit. After a card is
 * added or removed, Relayout collects the cards from the scene, sorts them, deals them to the
 * columns and measures the result, so a card needs its entity before that call. Update runs in
 * every frame: it lays out again when an offer ends, moves the content towards CurrentPage, and
 * reads dragging and the wheel. Pages count from 1, and one page is as wide as one column of
 * cards.
 */
#include "menus/store/paged_item_carousel.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "menus/items/item_model_provider.h"
#include "menus/items/item_purchase_dialog.h"
#include "menus/navigation/link_kind.h"
#include "menus/navigation/store_tabs.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/store_cards.h"
#include "model/items/item_components.h"
#include "platform/machine/input.h"
#include "platform/ui/ui.h"
#include "services/boot/engine_access.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/lists/selection_events.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/numbers/countdown_badge.h"

namespace game {
namespace {

constexpr int CardsOnFirstPage = 7;
constexpr float CardWidth = 288, CardGap = Gap::Inside;

/// Returns the cards sorted by SortKey, then by the id of the entity. Cards without an entity come last.
std::vector<Ref<EntityBoundView>> SortedCards(const Component& below) {
  const auto placeOf = [](const Ref<EntityBoundView>& view) {
    // The largest id puts a card without an entity behind those with the same SortKey; a lower
    // SortKey still goes first.
    return std::pair(view->SortKey(), view->Entity ? view->Entity->Id() : std::numeric_limits<EntityId>::max());
  };
  // Inactive cards are included, because DealToColumns hides cards that are left out and has to
  // find them again the next time.
  auto views = below.GetComponentsInChildren<EntityBoundView>(true);
  SafeSort(views, [&](auto& a, auto& b) { return placeOf(a) < placeOf(b); });
  return views;
}

Ref<Button> AddArrow(GameObject& panel, std::string_view name, float side) {
  auto arrow = ButtonLook::IconOnly(Ui::AddButton(panel, name), side == 0 ? "back" : "next");
  // The offset is -28 for side 0 and -28 + 56 = 28 for side 1, so the arrows mirror each other
  // outside the left and right edges.
  Ui::Place(*arrow->GetGameObject(), {side, 0.5f}, {-28 + 56 * side, 0}, {40, 80});  // in the margin of the page
  arrow->GetGameObject()->AddComponent<CanvasGroup>()->Alpha = 0;
  return arrow;
}

/// Adds a scroll bar below the cards. It is visible if there is more than one page.
Ref<GameObject> AddScrollBar(GameObject& panel) {
  constexpr float height = 6;
  return Ui::Hidden(panel, "ScrollBar", [](GameObject& bar) {
    // The negative inset puts the bar below the lower edge of the panel.
    bar.GetComponent<RectTransform>()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Bottom,
                                                                     -(Gap::Inside + height) / 2, height);
    bar.AddComponent<Image>()->SetColor(UiSurface::Surface);
    bar.AddComponent<Scrollbar>();
    // PlaceHandle finds this child by its name.
    Ui::Picture(bar, "Handle")->SetColor(UiSurface::Line);
  });
}

/// Lets the place share the free space equally with its neighbours, whatever its content.
void ShareRoom(GameObject& place) {
  BoxLayout::KeepSize(place, {0, 0});
  place.GetComponent<LayoutElement>()->SetFlexibleWidth(1);
  place.GetComponent<LayoutElement>()->SetFlexibleHeight(1);
}

}  // namespace

Ref<PagedItemCarousel> PagedItemCarousel::Build(GameObject& object) {
  auto carousel = object.AddComponent<PagedItemCarousel>();
  Ui::Child(object, "Viewport", [&](GameObject& viewport) {
    auto scroll = carousel->ScrollBehaviour = WidgetTree::BuildScrollView(viewport);
    viewport.GetComponent<Image>()->SetColor(UiSurface::Ground);
    std::swap(scroll->Horizontal, scroll->Vertical);
    scroll->ScrollSensitivity = 0;  // off, because the wheel turns pages
    scroll->SetEnabled(false);
    carousel->Content = scroll->Content;
    GameObject& content = *scroll->Content->GetGameObject();
    content.AddComponent<HorizontalLayoutGroup>()->SetSpacing(CardGap);
    auto fitter = content.AddComponent<ContentSizeFitter>();
    fitter->SetHorizontalFit(FitMode::PreferredSize);
    fitter->SetVerticalFit(FitMode::PreferredSize);
    carousel->FeaturedLayout = Ui::Column(content, "Featured", [&](GameObject& featured) {
      featured.GetComponent<VerticalLayoutGroup>()->SetSpacing(CardGap);
      // The order in Columns is the order of the slots in DealToColumns: 0 is Wide, 1 is Left, 2
      // is Right. The strip must be added last, because Relayout and FitCards take Columns.back()
      // for it.
      carousel->Columns.push_back(Ui::Row(featured, "Wide", &ShareRoom)->GetTransform());
      Ui::Row(featured, "Pair", [&](GameObject& pair) {
        ShareRoom(pair);
        pair.GetComponent<HorizontalLayoutGroup>()->SetSpacing(CardGap);
        for (auto name : {"Left", "Right"})
          carousel->Columns.push_back(Ui::Row(pair, name, &ShareRoom)->GetTransform());
      });
    });
    auto strip = Ui::Add<GridLayoutGroup>(content, "Strip");
    strip->SetConstraint(GridConstraint::FixedRowCount);
    // Only a starting size; FitCards replaces it with one that suits the page.
    strip->SetCellSize({CardWidth, 336});
    strip->SetSpacing({CardGap, CardGap});
    carousel->Columns.push_back(strip->GetTransform());
  });
  carousel->LeftArrow = AddArrow(object, "Previous", 0);
  carousel->RightArrow = AddArrow(object, "Next", 1);
  carousel->ScrollBar = AddScrollBar(object);
  const Ref<Text> empty = Ui::Heading(object, "Empty", "store.nothingOnOffer");
  empty->SetAlignment(TextAnchor::MiddleCenter);
  carousel->EmptyState = empty->GetGameObject();
  return carousel;
}

void PagedItemCarousel::Awake() {
  LeftArrow->OnClick.AddListener(this, &PagedItemCarousel::PreviousPage);
  RightArrow->OnClick.AddListener(this, &PagedItemCarousel::NextPage);
  if (ScrollBar) ScrollBar->GetComponent<Scrollbar>()->OnValueChanged.AddListener(this, &PagedItemCarousel::ScrollTo);
}

Ref<GameObject> PagedItemCarousel::CreateItem(const Ref<GameObject>& cardTemplate) {
  auto card = Instantiate(cardTemplate);
  // A new card hangs directly below the carousel, where the search for cards finds it, until
  // Relayout deals it to a column.
  card->GetComponentInChildren<EntityBoundView>(true)->AttachTo(GetTransform());
  return card;
}

// Does not lay out, because sorting and IsLeftOut read the entity, which the callers set
// afterwards. The click handler receives the carousel as its argument, so callers need not capture
// it.
Ref<EntityBoundView> PagedItemCarousel::AddCard(const Ref<GameObject>& cardTemplate,
                                                std::function<void(PagedItemCarousel&)> onClick) {
  auto view = CreateItem(cardTemplate)->GetComponentInChildren<EntityBoundView>(true);
  view->GetComponentInChildren<Button>(true)->OnClick.AddListener(
      [self = Ref<PagedItemCarousel>(this), onClick = std::move(onClick)] { onClick(*self); });
  return view;
}

void PagedItemCarousel::AddEntity(IEntity& item) {
  // A second call for the same item adds no second card. RemoveEntity frees the id.
  if (!entityIds.Add(item.Id())) return;
  // The handler shares ownership of the item, so the item lives at least as long as the handler.
  AddCard(EntityTemplate, [item = item.Share()](auto& self) { self.OfferItem(*item); })->SetEntity(item.Share());
  Relayout();
}

void PagedItemCarousel::OfferItem(IEntity& item) {
  auto model = ViewModels->GetOrCreateFor(item);
  if (!model || !model->MarketEntity()) return;  // the item is unknown or no longer sold
  // Runs after the purchase, when the carousel may be gone or hidden, so it checks both before it
  // does anything.
  auto bought = [self = Ref<PagedItemCarousel>(this), item = item.Share()] {
    if (!self || !self->IsActiveAndEnabled()) return;  // the player has left the page
    if (item->HasComponentOf<CategoryMarker5>()) {
      OpenLinkEvent link;
      link.Kind = &LinkKind::Of(LinkKind::Container);
      link.Entity = item;
      EngineAccess::SendEvent(link, *item);
    } else {
      // The item now belongs to the player, so IsLeftOut can hide its card. A container stays on
      // sale, and the player is taken to it instead.
      self->Relayout();
    }
  };
  ItemPurchaseDialog::Find()->ShowWithPrice(model, bought, model->SecondaryPrice());
}

Ref<EntityBoundView> PagedItemCarousel::SetItem(IEntity& offer, const Ref<GameObject>& cardTemplate) {
  // Replaces a card that the offer already has. For a new offer FindItem returns null, which
  // RemoveCard ignores.
  RemoveCard(FindItem(offer));
  auto view = AddCard(cardTemplate ? cardTemplate : DefaultTemplate,
                      [offer = offer.Share()](auto& self) { self.OpenPurchase(*offer); });
  view->SetEntity(offer.Share());
  Relayout();
  return view;
}

void PagedItemCarousel::AddOffer(IEntity& offer, const IEntity& source) {
  auto view =
      AddCard(OfferTemplate, [offer = offer.Share()](auto&) { EngineAccess::SendEvent(RowSelectedEvent(), *offer); });
  // The badge depends on the source, not on the offer itself. A template may have no Badge object,
  // hence the check below.
  view->HasBadge = source.HasComponentOf<CardBadgeMarker>();
  if (view->Badge) UiExt::SetActive(view->Badge, view->HasBadge);
  view->SetEntity(offer.Share());
  Relayout();
}

void PagedItemCarousel::AddDiscount(float fraction) {
  // This card gets no entity, so IsLeftOut looks only at its end time.
  auto view =
      AddCard(DiscountTemplate, [](auto&) { MenuTabsPanel::Instance()->SetTab(static_cast<int>(StoreTab::Money)); });
  Cast<DiscountLabel>(*view).SetDiscount(fraction);
  Relayout();
}

void PagedItemCarousel::AddData(const ItemBundle& bundle) {
  // The bundle is copied into the handler, because the caller's reference may be gone by the time
  // of the click. The model is looked up at the click, so an item that is no longer sold opens no
  // dialog.
  auto view = AddCard(DataTemplate, [bundle](auto&) {
    if (auto model = ViewModels->GetOrCreateFor(*bundle.Item); model && model->MarketEntity())
      ItemPurchaseDialog::Find()->ShowWithPrice(model, [] {}, bundle.Price, bundle.Quantity);
  });
  view->SetEntity(bundle.Item);
  Relayout();
}

void PagedItemCarousel::ShowExtraItem(std::string_view key) {
  auto extra = std::ranges::find(ExtraPrefabs, key, &KeyedPrefab::Key);
  // There is one extra item at a time: while it is shown, another key is ignored until
  // HideExtraItem. An unknown key or an entry without a prefab does nothing.
  if (ExtraItem || extra == ExtraPrefabs.end() || !extra->Prefab) return;
  ExtraItem = Instantiate(extra->Prefab, GetTransform());
  Relayout();
}

void PagedItemCarousel::HideExtraItem() {
  if (!ExtraItem) return;
  // The field is emptied as the card goes, so that ShowExtraItem can add another one.
  RemoveCard(std::exchange(ExtraItem, nullptr));
  Relayout();
}

void PagedItemCarousel::RemoveCard(const Ref<GameObject>& card) {
  if (card) SceneObjectUtil::Discard(card);
}

void PagedItemCarousel::RemoveEntity(const IEntity& entity) {
  entityIds.Remove(entity.Id());  // so that the item can be added again
  RemoveCard(FindItem(entity));
  Relayout();
}

void PagedItemCarousel::RemoveData(const IEntity& item) {
  // Looks only at cards made for bundles and does not stop at the first, so every bundle of the
  // item goes, while a card of another kind for the same item stays.
  for (auto& view : GetComponentsInChildren<ItemTableView>(true)) {
    if (view->Entity.get() == &item) RemoveCard(view->GetGameObject());
  }
  Relayout();
}

void PagedItemCarousel::RemoveDiscount() {
  if (const auto tile = GetComponentInChildren<DiscountLabel>(true)) RemoveCard(tile->GetGameObject());
  Relayout();
}

void PagedItemCarousel::Redraw(IEntity& item) {
  for (auto& view : GetComponentsInChildren<EntityBoundView>(true)) {
    if (view->Entity.get() != &item) continue;
    // Takes the item away and gives it back, so that the view goes through a full change of its
    // entity.
    view->SetEntity(nullptr);
    view->SetEntity(item.Share());
  }
  Relayout();
}

void PagedItemCarousel::Clear() {
  SceneObjectUtil::Discard(std::exchange(ExtraItem, nullptr));
  for (auto& view : GetComponentsInChildren<EntityBoundView>(true)) SceneObjectUtil::Discard(view->GetGameObject());
  PaymentMethods.clear();
  // Does not lay out. With a count of 0, the next UpdateScroll switches the paging off.
  ItemCount = 0;
}

Ref<GameObject> PagedItemCarousel::FindItem(const IEntity& entity) const {
  for (auto& view : GetComponentsInChildren<EntityBoundView>(true)) {
    if (view->Entity.get() == &entity) return view->GetGameObject();
  }
  return nullptr;
}

/// Returns true if the offer has ended or is empty, or if the player already owns the item. Containers can be bought
/// again.
bool PagedItemCarousel::IsLeftOut(const EntityBoundView& view) {
  // Value is the end time in seconds, and a value that is not finite means no end. A card that
  // ends exactly now is already left out, which matches the comparison in Update: otherwise Update
  // could lay out for a card that then stays.
  if (std::isfinite(view.Value) && view.Value <= GameTime::Now().Seconds) return true;
  const IEntity* item = view.Entity.get();
  if (!item || !item->HasComponentOf<SecondaryPriceComponent>() || item->HasComponentOf<CategoryMarker5>())
    return false;
  if (auto model = ViewModels->Find(item->Id()); model && model->OwnedItem) return true;
  auto* contents = item->TryGetComponentOf<OfferContents>();
  // Only a list that exists and is empty counts as an empty offer; an item without OfferContents
  // is kept.
  return contents && contents->Ids.empty();
}

// Gives each visible card the next slot. With a featured first card and a second one that is not
// compact, the slots are 0, 1, 3, 4 and so on; with a compact second card they are 0, 1, 2, 3.
// Slots from 3 on all mean the strip. Also counts the cards and finds the next end time. Returns
// whether the featured layout is used.
bool PagedItemCarousel::DealToColumns() {
  auto views = SortedCards(*this);
  compactSkip = false;
  bool isFeatured = false;
  int slot = 0;
  ItemCount = 0;
  // Without any end time it stays infinite, and Update never lays out because of it.
  nextEnd = Mathf::Infinity;
  for (int i = 0; i < std::ssize(views); ++i) {
    EntityBoundView& view = *views[i];
    const bool isLeftOut = IsLeftOut(view);
    // Also shows cards again that an earlier call has hidden.
    view.GetGameObject()->SetActive(!isLeftOut);
    if (isLeftOut) continue;
    ++ItemCount;
    if (std::isfinite(view.Value)) nextEnd = std::min(nextEnd, view.Value);
    // If the first card is left out, this is never reached, so isFeatured stays false and the
    // featured layout is not used.
    if (i == 0) {
      isFeatured = view.IsFeatured();
      slot = isFeatured ? 0 : 1;
    }
    bool takesTwo = isFeatured && i == 1 && !view.IsCompact();
    compactSkip |= takesTwo;
    view.PlaceIn(Columns[std::min<std::size_t>(slot, Columns.size() - 1)]);
    slot += takesTwo ? 2 : 1;
  }
  // A second card that takes two slots sits in Left. Hiding Right gives it the whole width of the
  // pair.
  UiExt::SetActive(At(Columns, 2), !compactSkip);
  return isFeatured;
}

void PagedItemCarousel::Relayout() {
  const bool isFeatured = DealToColumns();
  const Ref<Transform> strip = Columns.back();
  // Sending each card to the end, in sorted order, leaves the whole strip sorted.
  for (auto& view : SortedCards(*strip)) view->GetTransform()->SetAsLastSibling();
  int place = 0;
  // Without a featured card, the cards dealt to the other columns move to the front of the strip.
  // They had the lower slots, so they belong before the cards already there, and place counts them
  // in from 0.
  for (std::size_t i = 0; !isFeatured && i + 1 < Columns.size(); ++i) {
    for (auto& view : SortedCards(*Columns[i])) {
      view->AttachTo(strip);
      view->GetTransform()->SetSiblingIndex(place++);
    }
  }
  FeaturedLayout->SetActive(isFeatured);
  // An empty strip would still be as wide as a card.
  UiExt::SetActive(
      strip, std::ranges::any_of(strip->Children(), [](auto& card) { return card->GetGameObject()->ActiveSelf(); }));
  Canvas::ForceUpdateCanvases();  // UpdateScroll needs the new width of the content
  UpdateScroll();
  CenterContent();
  EmptyState->SetActive(ItemCount == 0);
}

/// Sizes the cards so that two rows fill the height of the page, and whole cards fill its width.
void PagedItemCarousel::FitCards() {
  const platform::Rect page = ScrollBehaviour->GetRectTransform()->Rect();
  // One gap is added to the width because n cards have n - 1 gaps between them. If the gap were
  // 12, a page of 1200 would give 1212 / 300 = 4.04, so 4 columns, each 1212 / 4 - 12 = 291 wide.
  const int columns = std::max(1, Mathf::RoundToInt((page.Width + CardGap) / (CardWidth + CardGap)));
  const Vector2 card{(page.Width + CardGap) / static_cast<float>(columns) - CardGap, (page.Height - CardGap) / 2};
  const Ref<GridLayoutGroup> strip = Columns.back()->GetComponent<GridLayoutGroup>();
  // UpdateScroll calls this in every frame, so an unchanged size must not cause another layout.
  if (strip->CellSize() == card) return;
  strip->SetCellSize(card);
  // One step of paging moves the content by one column, not by the whole visible width.
  PageWidth = card.X + CardGap;
  // Two columns and the gap between them, so the featured cards line up with the width of the
  // strip's cards.
  BoxLayout::KeepSize(*FeaturedLayout, {2 * card.X + CardGap, page.Height});
  CenterContent();
}

void PagedItemCarousel::UpdateScroll() {
  FitCards();
  // The usual limit is 7 cards. It is 6 if the second card takes two slots, since it uses the room
  // of one more.
  const int fitting = CardsOnFirstPage - (compactSkip ? 1 : 0);
  const float beyond = Content->Rect().Width - ScrollBehaviour->GetRectTransform()->Rect().Width;
  // Both are needed: more cards than the limit, and content that is really wider than the view.
  const bool needsPages = ItemCount > fitting && beyond > 0;
  if (needsPages) {
    constexpr float tolerance = 0.01f;  // in pages; a rounded width must not add an empty page
    // If 606.5 is hidden and a page is 303 wide, the quotient is about 2.002. Less the tolerance
    // it rounds up to 2, which gives 3 pages; without the tolerance there would be 4.
    PageCount = TruncToInt32(std::ceil(beyond / PageWidth - tolerance)) + 1;
    // Page 1 is at 0, and each further page lies one PageWidth to the left: page 3 is at -606 for
    // a width of 303. The position comes closer in every frame, except while the player drags the
    // content.
    Vector2 target{(1 - CurrentPage) * PageWidth, 0};
    if (!dragging)
      Content->SetAnchoredPosition(Vector2::Lerp(Content->AnchoredPosition(), target, Time::DeltaTime() * EaseSpeed));
  }
  if (needsPages != PagingActive) SetPaging(!PagingActive);
}

void PagedItemCarousel::SetPaging(bool active) {
  // Set before the calls below, because UpdateArrows and CenterContent read it.
  PagingActive = active;
  ScrollBehaviour->SetEnabled(active);
  if (ScrollBar) ScrollBar->SetActive(active);
  UpdateArrows();
  CenterContent();
}

void PagedItemCarousel::CenterContent() {
  // With paging, UpdateScroll decides the position, and centring would pull the content off its
  // page.
  if (PagingActive) return;
  Canvas::ForceUpdateCanvases();
  // Half of the free width goes before the content: 300 for a view of 1200 and content of 600.
  Content->SetAnchoredPosition({(ScrollBehaviour->GetRectTransform()->Rect().Width - Content->Rect().Width) * 0.5f, 0});
}

void PagedItemCarousel::UpdateArrows() {
  LeftArrow->GetComponent<CanvasGroup>()->Alpha = PagingActive && CurrentPage > 1 ? 1 : 0;
  RightArrow->GetComponent<CanvasGroup>()->Alpha = PagingActive && CurrentPage < PageCount ? 1 : 0;
}

void PagedItemCarousel::ShowPage(int page) {
  // If the pages shrink from 5 to 3, page 5 becomes page 3. The inner max keeps the range valid
  // when PageCount is still 0.
  CurrentPage = Mathf::Clamp(page, 1, std::max(1, PageCount));
  UpdateArrows();
  // PlaceHandle divides by PageCount - 1, so it must not run for a single page.
  if (ScrollBar && PageCount > 1) PlaceHandle();
}

// On page 2 of 4 the size is 0.25 and the value 1/3, so the handle starts at 1/3 * 0.75 = 0.25 and
// ends at 0.5.
void PagedItemCarousel::PlaceHandle() {
  Scrollbar& bar = *ScrollBar->GetComponent<Scrollbar>();
  bar.Size = 1 / static_cast<float>(PageCount);
  bar.SetValue(static_cast<float>(CurrentPage - 1) / static_cast<float>(PageCount - 1));
  const float start = bar.Value() * (1 - bar.Size);
  Ui::Span(*ScrollBar->GetTransform()->Find("Handle")->GetGameObject(), {start, 0}, {start + bar.Size, 1});
}

void PagedItemCarousel::ScrollTo(float place) {
  const int page = Mathf::RoundToInt(place * static_cast<float>(PageCount - 1)) + 1;
  // PlaceHandle sets the bar's value, which can lead back here. The value then rounds to the
  // current page, and this check ends the circle.
  if (page != CurrentPage) TurnTo(page);
}

void PagedItemCarousel::TurnTo(int page) {
  // UpdateScroll does not move the content to a page during a drag, so the drag has to end first.
  StopDragging();
  ShowPage(page);
}

// Called in every frame while the button is held. Once a drag has begun it goes on, even over an
// arrow, and the raycast is skipped.
void PagedItemCarousel::BeginDragging() { dragging = dragging || !IsPointerOverControl(); }

void PagedItemCarousel::EndDragging() {
  // Turns to the page nearest to where the content was dropped: at -400 with a page width of 303,
  // 1.32 rounds to 1, so it is page 2. Called in every frame without the button, but acts only
  // after a drag.
  if (PagingActive && dragging) TurnTo(Mathf::RoundToInt(-Content->AnchoredPosition().X / PageWidth) + 1);
}

bool PagedItemCarousel::IsPointerOverControl() const {
  PointerEventData pointer(EventSystem::Current());
  pointer.Position = {Input::MousePosition().X, Input::MousePosition().Y};
  std::vector<RaycastResult> hits;
  EventSystem::Current()->RaycastAll(pointer, hits);
  return std::ranges::any_of(hits, [&](const RaycastResult& hit) {
    return hit.GameObject == LeftArrow->GetGameObject() || hit.GameObject == RightArrow->GetGameObject() ||
           hit.GameObject == ScrollBar;
  });
}

void PagedItemCarousel::Update() {
  // The layout drops the ended card and finds the next end time, so this runs once per end and not
  // in every frame.
  if (GameTime::Now().Seconds >= nextEnd) Relayout();
  UpdateScroll();
  if (PagingActive) ShowPage(CurrentPage);  // the number of pages may have changed
  Input::GetMouseButton(0) ? BeginDragging() : EndDragging();
  if (BackOverride::IsTaken()) return;  // the wheel scrolls the chat or the window in front of the store
  if (float wheel = Input::GetAxis("MouseWheel"); wheel != 0) wheel > 0 ? PreviousPage() : NextPage();
}

REGISTER(CardBadgeMarker);

}  // namespace game
