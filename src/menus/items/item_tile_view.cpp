#include "menus/items/item_tile_view.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/items/item_view_model.h"
#include "menus/items/snap_item_selector.h"
#include "platform/animation/animator.h"
#include "platform/ui/ui.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {

void ItemTileView::Bind(std::shared_ptr<ItemViewModel> item, const Ref<SnapItemSelector>& owner) {
  Item = std::move(item);
  IconImage->SetKey(Item->IconKey);
  IconImageAlt->SetKey(Item->IconKey);
  Deselect();
  Owner = owner;
}

void ItemTileView::Select() {
  Selected = true;
  RefreshAnimator();
  Item->QueryServiceForItem();
}

void ItemTileView::Deselect() {
  Selected = false;
  if (GetGameObject()->ActiveInHierarchy()) RefreshAnimator();
}

void ItemTileView::RefreshAnimator() { GetComponent<Animator>()->SetBool(SelectedFlag, Selected); }

void ItemTileView::OnClick() {
  if (!TutorialOverlay::IsActive()) Owner->SelectEntity(Item, false);
}

Ref<RectTransform> ItemTileView::RectOf(const Ref<Component>& component) {
  return component->GetComponent<RectTransform>();
}

Ref<ItemTileView> ItemTilePrefab() {
  return GameObject::Prefab(
             "ItemTile",
             [](GameObject& object) {
               Ui::Place(object, {0, 0.5f}, {}, {200, 120});
               auto size = object.AddComponent<LayoutElement>();
               size->SetMinWidth(200);
               size->SetMinHeight(120);
               object.AddComponent<CanvasGroup>();
               auto tile = object.AddComponent<ItemTileView>();
               ButtonLook::Make(object)->OnClick.Wire(tile, &ItemTileView::OnClick);
               Controller& clips = object.AddComponent<Animator>()->Controller;
               clips.State("Resting").Unless(ItemTileView::SelectedFlag).Write(&CanvasGroup::Alpha, 0.5f, 0.5f);
               clips.State("Selected", 0.1f).When(ItemTileView::SelectedFlag).Write(&CanvasGroup::Alpha, 0.5f, 1);
               tile->IconImageAlt = Ui::Icon(object, "Shadow");
               tile->IconImage = Ui::Icon(object, "Icon");
             })
      ->GetComponent<ItemTileView>();
}

}  // namespace game
