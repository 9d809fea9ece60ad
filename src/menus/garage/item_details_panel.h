#pragma once

#include "menus/items/item_text_format.h"
#include "menus/items/item_view_model.h"
#include "ui/dropdowns/dropdown.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class ItemPriceView;
class SpriteByKeyImage;

/// A row sends this message to its parent objects when the player mounts or removes the highlighted item of the row.
struct MarkedItemChanged {
  std::shared_ptr<ItemViewModel> Item;
};

/// Shows a skin, paint, spray or ammunition in a row. Needs an `Animator` on the same object.
class ItemDetailsPanel : public Behaviour, public IListRowContent {
 public:
  static constexpr std::string_view ActiveFlag = "Active", ChangedFlag = "Changed";

  Ref<Text> NameText;
  Ref<SpriteByKeyImage> Picture;
  Ref<ItemPriceView> PriceView;
  Ref<Component> MarkerObject;  // shown if the item is only found in containers
  Ref<Text> CountText;
  LocalizedKey CountTemplate{"items.stack_count"};
  GradeSuffixKeys Grades;
  FIELDS(Behaviour, NameText, Picture, PriceView, MarkerObject, CountText, CountTemplate, Grades)
  std::shared_ptr<LinkedItemViewModel> Current;

  void Show(const std::shared_ptr<LinkedItemViewModel>& item);
  void RequestDetails();
  static int ParentLevel(const LinkedItemViewModel& item);

  void SetData(const Boxed& data) override;
  void OnSelected() override { RequestDetails(); }

 private:
  void RefreshName();
  void UpdateCounts(int parentLevel);
  void SetActiveState(bool isAnotherItem);
};
Ref<GameObject> ItemDetailsPanelPrefab();

/// A dropdown of items, labelled with the name of the highlighted item.
class ItemListHeader : public DropdownPopup {
 public:
  static constexpr std::string_view DefaultLabel = "-";
  FIELDS(DropdownPopup)
  void ShowMarked(const ItemList& items);
  void OnRowSelected(const Ref<VirtualListRow>& row) override;
};

}  // namespace game
