/*
 * Fills one selectable item tile and builds the prefab that such tiles are made from. The prefab
 * function creates the children and stores them in the tile's fields; Bind then supplies the item
 * and its selector, and has to run before a selection or a click, because both use those pointers
 * unchecked. While an item is bound, state text, lock and price are computed again on every
 * update, so changes of the entities show up without events.
 */
#include "menus/items/item_tile_view.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/items/item_ui.h"
#include "menus/items/item_view_model.h"
#include "menus/items/snap_item_selector.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "platform/animation/animator.h"
#include "platform/ui/ui.h"
#include "ui/building/clicked_controls.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_area.h"
#include "ui/looks/ui_surface.h"
#include "ui/numbers/number_text.h"
#include "ui/numbers/prices.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {

void ItemTileView::Bind(std::shared_ptr<ItemViewModel> item, const Ref<SnapItemSelector>& owner) {
  Item = std::move(item);
  IconImage->SetKey(Item->IconKey);
  IconImageAlt->SetKey(Item->IconKey);
  NameText->SetContent(Item->Name());
  ShowState();
  // Clears the selection left by an earlier item, so that a reused tile starts unselected.
  Deselect();
  Owner = owner;
}

std::string ItemTileView::StateOf(const IEntity& owned) const {
  // The mounted text wins over a quantity: a mounted stack shows no count. An item that has a
  // quantity shows it even if it is 0.
  if (owned.HasComponentOf<FlaggedMarker>()) return MountedKey.Text();
  const auto* count = owned.TryGetComponentOf<OwnedQuantityComponent>();
  return count ? FormatText("{0} {1}", CountKey.Text(), count->Quantity) : OwnedKey.Text();
}

void ItemTileView::ShowState() {
  const auto market = Item->MarketEntity();
  // The entity can disappear while the tile still exists. The tile then keeps what it showed last.
  if (!market || !market->IsAlive()) return;
  const auto* need = market->TryGetComponentOf<RequirementComponent>();
  const auto* progress = CurrentUser::Required().TryGetComponentOf<UserProgressComponent>();
  // A missing requirement or missing progress leaves the item unlocked. With a required value of
  // 5, progress 4 locks the item and progress 5 does not.
  const bool isLocked = !Item->OwnedItem && need && progress && progress->Value < need->RequiredValue;
  StateText->SetContent(Item->OwnedItem ? StateOf(*Item->OwnedItem)
                        : isLocked      ? FormatText("{0} {1}", LevelKey.Text(), need->RequiredValue)
                                        : "");
  StateText->SetColor(Item->IsFlaggedOwned() ? UiSurface::Own : UiSurface::QuietText);
  GetComponent<ControlLook>()->IsLocked = isLocked;
  const auto* price = market->TryGetComponentOf<PrimaryPriceComponent>();
  // The raw price decides whether a price is shown, while the text below uses the price with extra
  // and discount.
  PriceHolder->SetActive(!Item->OwnedItem && price && price->Price > 0);
  if (PriceHolder->ActiveSelf()) PriceText->SetContent(NumberText::FormatInt(Item->PrimaryPrice()));
}

void ItemTileView::Select() {
  Selected = true;
  RefreshAnimator();
  Item->QueryServiceForItem();
}

void ItemTileView::Deselect() {
  Selected = false;
  // An inactive tile just keeps the flag; OnEnable passes it to the animator later.
  if (GetGameObject()->ActiveInHierarchy()) RefreshAnimator();
}

void ItemTileView::RefreshAnimator() { GetComponent<Animator>()->SetBool(SelectedFlag, Selected); }

void ItemTileView::OnClick() {
  // The tile does not select itself. It asks the selector, which can then deselect another tile.
  if (!TutorialOverlay::IsActive()) Owner->SelectEntity(Item, false);
}

Ref<RectTransform> ItemTileView::RectOf(const Ref<Component>& component) {
  return component->GetComponent<RectTransform>();
}

static void BuildTile(GameObject& object, ItemTileView& tile) {
  constexpr float iconSize = 64, left = iconSize + 2 * Gap::Inside;
  auto addIcon = [&](std::string_view name, const Color& color, float offset) {
    const Ref<SpriteByKeyImage> icon = Ui::Icon(object, name);
    icon->GetComponent<Image>()->SetColor(color);
    // The icon is centred in the strip of width `left`; the offset moves it right and down by the
    // same amount.
    Ui::Place(*icon->GetGameObject(), {0, 0.5f}, {left / 2 + offset, -offset}, {iconSize, iconSize});
    return icon;
  };
  // The shadow is added first, so that the icon is drawn over it.
  tile.IconImageAlt = addIcon("Shadow", UiSurface::Ground, 2);
  tile.IconImage = addIcon("Icon", UiSurface::Text, 0);
  UiArea rest = UiArea().Inset(Gap::Inside);
  rest.CutLeft(iconSize, Gap::Inside);
  GameObject& texts = rest.Add(object, "Texts");
  tile.NameText = Ui::Heading(texts, "Name");
  Ui::Span(*tile.NameText->GetGameObject(), {0, 0.5f}, {1, 1});
  tile.StateText = Ui::Label(texts, "State");
  Ui::Span(*tile.StateText->GetGameObject(), {0, 0}, {1, 0.5f});
  for (const auto& text : {tile.NameText, tile.StateText}) text->SetLineBreaks(false);
  const Ref<AmountLabel> price = ItemUi::Price(texts, "Price", false);
  price->SetEnabled(false);  // the tile sets the text, and the colour does not depend on the balance
  tile.PriceHolder = price->GetGameObject();
  tile.PriceText = price->Text;
  // Price and state share the lower half. A locked item can show both, the level at the left and
  // the price at the right.
  Ui::Span(*tile.PriceHolder, {0, 0}, {1, 0.5f});
  tile.PriceHolder->GetComponent<HorizontalLayoutGroup>()->SetChildAlignment(TextAnchor::MiddleRight);
}

Ref<ItemTileView> ItemTilePrefab() {
  return GameObject::Prefab("ItemTile",
                            [](GameObject& object) {
                              constexpr Vector2 size{320, 96};
                              Ui::Place(object, {0, 0.5f}, {}, size);
                              auto room = object.AddComponent<LayoutElement>();
                              room->SetMinWidth(size.X);
                              room->SetMinHeight(size.Y);
                              UiSurface::Control(object);
                              auto tile = object.AddComponent<ItemTileView>();
                              ClickedControls::Add<Button>(object)->OnClick.Wire(tile, &ItemTileView::OnClick);
                              object.AddComponent<Animator>()->Controller =
                                  ControlLook::ClipsFor(ItemTileView::SelectedFlag);
                              // This must come before AddTo, which needs the icon and the name
                              // that BuildTile stores.
                              BuildTile(object, *tile);
                              ControlLook::AddTo(object, {tile->IconImage->GetComponent<Image>(), tile->NameText});
                            })
      ->GetComponent<ItemTileView>();
}

}  // namespace game
