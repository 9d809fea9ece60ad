#pragma once

#include "framework/injected.h"
#include "menus/items/upgradable_item.h"
#include "menus/upgrades/window/item_slot_view.h"
#include "platform/ui/event_handlers.h"
#include "ui/looks/ui_surface.h"

namespace platform {
class Graphic;
class Text;
class Toggle;
}  // namespace platform

namespace game {

class ItemCellView;
class ItemModelProvider;
class SpriteByKeyImage;
class TooltipSource;

/// The place of one module in the list. Contains the module's card while the module is not in a slot.
class UpgradableItemRow : public WindowSlot {
 public:
  Ref<TooltipSource> Tooltip;
  Ref<SpriteByKeyImage> Icon;
  Ref<GameObject> UpgradeReadyMarker, ObtainReadyMarker;
  Ref<GameObject> MountedNote;  // visible while the module is in a slot
  Ref<Text> NameText, ProgressText;
  Color HighlightColour = UiSurface::Main;
  Ref<ItemCellView> Cell;
  FIELDS(WindowSlot, Tooltip, Icon, UpgradeReadyMarker, ObtainReadyMarker, MountedNote, NameText, ProgressText,
         HighlightColour, Cell)
  EngineEvent<Ref<UpgradableItemRow>> Clicked, DoubleClicked;
  UpgradableItem Model;

  void Bind(UpgradableItem model);
  void Refresh();
  void Select();
  void Deselect();
  void Place(const Ref<ItemSlotView>& view) { AttachView(view); }
  void RaiseClicked() { Clicked.Invoke(this); }
  void RaiseDoubleClicked() { DoubleClicked.Invoke(this); }
};

/// A position in the list. Hidden until it has a row.
class UpgradableItemPlace : public Behaviour {
 public:
  Ref<Transform> Anchor;  // parent of the rows
  FIELDS(Behaviour, Anchor)
};

/// Lists all modules by kind and grade, in the order of their slot indexes.
class UpgradableItemList : public Behaviour {
 public:
  struct Group {
    Ref<GameObject> Root;
    Ref<Transform> GradeZero, OtherGrades;  // each in a section that is hidden while it has no rows
    Ref<GameObject> EmptyNote;
    RECORD(Root, GradeZero, OtherGrades, EmptyNote)
  };
  using RowTable = OrderedMap<UpgradableItem, Ref<UpgradableItemRow>>;
  static constexpr std::int32_t LastPlace = 99;  // modules with a higher slot index share this place

  Ref<GameObject> GradeZeroSlotPrefab, OtherGradeSlotPrefab, RowPrefab;
  Group KindOne, OtherKinds;
  Ref<Toggle> KindOneTab, OtherKindsTab;
  FIELDS(Behaviour, GradeZeroSlotPrefab, OtherGradeSlotPrefab, RowPrefab, KindOne, OtherKinds, KindOneTab,
         OtherKindsTab)

  RowTable Rows;
  std::function<void(const Ref<UpgradableItemRow>&)> RowAdded;

  static inline Injected<ItemModelProvider> ItemSource;

  static std::vector<UpgradableItem> ListedItems();  // unsorted
  static void Sort(std::vector<UpgradableItem>& items);
  static Ref<GameObject> InstantiateUnder(const Ref<Transform>& parent, const Ref<GameObject>& prefab);

  int Populate();  // adds the missing rows; returns the number of all rows
  void AddRow(const UpgradableItem& model);
  void RemoveRow(const UpgradableItem& model);
  void PlaceInRow(const UpgradableItem& model, const Ref<ItemSlotView>& view) const;  // throws KeyNotFoundError
  void RefreshAll();
  void ShowTab(bool kindOne);

 private:
  void ShowSections() const;
};

/// The frame of a row in the list. Handles the clicks on the row.
class ItemCellView : public Behaviour,
                     public IPointerEnterHandler,
                     public IPointerExitHandler,
                     public IPointerUpHandler,
                     public IPointerClickHandler {
 public:
  Ref<Graphic> MainGraphic, AltGraphic;
  Color HoverTint{1, 1, 1, 0.6f}, NormalTint = Color::White, BaseColour = Color::White;
  FIELDS(Behaviour, MainGraphic, AltGraphic, HoverTint, NormalTint, BaseColour)
  bool Upgradeable = false, Selected = false;
  UpgradableItem Item;
  std::function<void()> ClickCallback, DoubleClickCallback;

  void Refresh();
  void Select();
  void Deselect();
  void SetColor(const Color& colour);
  void ApplyNormalTint();

  void OnPointerEnter(PointerEventData* data) override;
  void OnPointerExit(PointerEventData* data) override;
  void OnPointerUp(PointerEventData* data) override;
  void OnPointerClick(PointerEventData* data) override;
};

}  // namespace game
