#pragma once

#include "framework/framework.h"

namespace platform {
class RectTransform;
}  // namespace platform

namespace game {

class ItemViewModel;
class SnapItemSelector;
class SpriteByKeyImage;

/// One item in the strip of a snapping selector.
class ItemTileView : public Behaviour {
 public:
  static constexpr std::string_view SelectedFlag = "Selected";

  Ref<SpriteByKeyImage> IconImage, IconImageAlt;
  FIELDS(Behaviour, IconImage, IconImageAlt)
  Ref<SnapItemSelector> Owner;
  bool Selected = false;
  std::shared_ptr<ItemViewModel> Item;

  void Bind(std::shared_ptr<ItemViewModel> item, const Ref<SnapItemSelector>& owner);
  void Select();
  void Deselect();
  void RefreshAnimator();
  void OnClick();
  static Ref<RectTransform> RectOf(const Ref<Component>& component);

  void OnEnable() override { RefreshAnimator(); }
};

Ref<ItemTileView> ItemTilePrefab();

}  // namespace game
