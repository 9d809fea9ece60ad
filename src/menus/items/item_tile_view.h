/*
 * Declares the tile for one item: Bind supplies the item and its selector, Update keeps the
 * display current, and a click goes back to the selector.
 */
#pragma once

#include "framework/entity.h"
#include "ui/text/localization.h"

namespace platform {
class RectTransform;
class Text;
}  // namespace platform

namespace game {

class ItemViewModel;
class SnapItemSelector;
class SpriteByKeyImage;

/// Shows an item in a SnapItemSelector.
class ItemTileView : public Behaviour {
 public:
  // The animator's clips in the prefab are built for this flag, and RefreshAnimator sets it.
  static constexpr std::string_view SelectedFlag = "Selected";

  Ref<SpriteByKeyImage> IconImage, IconImageAlt;
  Ref<Text> NameText, StateText;  // StateText: mounted, owned, number of items, or required level
  Ref<GameObject> PriceHolder;
  Ref<Text> PriceText;
  LocalizedKey MountedKey{"items.mounted"}, OwnedKey{"items.owned"}, CountKey{"items.contents.count"},
      LevelKey{"upgradeLevel"};
  FIELDS(Behaviour, IconImage, IconImageAlt, NameText, StateText, PriceHolder, PriceText, MountedKey, OwnedKey,
         CountKey, LevelKey)
  Ref<SnapItemSelector> Owner;
  // Kept here as well as in the animator, so that a change made while the object is inactive is
  // not lost.
  bool Selected = false;
  // Null until Bind is called; Update skips a tile without an item.
  std::shared_ptr<ItemViewModel> Item;

  void Bind(std::shared_ptr<ItemViewModel> item, const Ref<SnapItemSelector>& owner);
  void Select();
  void Deselect();
  void RefreshAnimator();
  void OnClick();
  static Ref<RectTransform> RectOf(const Ref<Component>& component);

  void OnEnable() override { RefreshAnimator(); }
  void Update() override {
    if (Item) ShowState();
  }

 private:
  void ShowState();
  std::string StateOf(const IEntity& owned) const;
};

Ref<ItemTileView> ItemTilePrefab();

}  // namespace game
