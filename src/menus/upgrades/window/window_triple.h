#pragma once

#include "framework/entity.h"
#include "menus/upgrades/window/item_slot_view.h"
#include "platform/ui/event_handlers.h"
#include "ui/text/localization.h"

namespace platform {
class CanvasGroup;
class Text;
}  // namespace platform

namespace game {

class ItemModelAccessors;
class SegmentedBar;
class SpriteByKeyImage;
class TooltipSource;

/// A slot for a module on the hull or the weapon.
class UpgradeSlot : public WindowSlot {
 public:
  static constexpr std::string_view NumberPlaceholder = "{level}";

  Ref<TooltipSource> HoverText;
  Ref<GameObject> LockMarker;
  LocalizedKey EmptyHintKey{"upgradeSlotEmpty"}, NothingFitsKey{"upgradeSlotNothing"};
  LocalizedKey LockPrefixKey{"upgradeSlotLocked"};
  LocalizedKey LockTextKeyA{"upgradeSlotWeaponLevel"}, LockTextKeyB{"upgradeSlotHullLevel"};
  Ref<GameObject> EmptyMarker;
  Ref<Text> HintText;  // shows the text of the tooltip
  FIELDS(WindowSlot, HoverText, LockMarker, EmptyHintKey, NothingFitsKey, LockPrefixKey, LockTextKeyA, LockTextKeyB,
         EmptyMarker, HintText)
  bool Locked = false;
  std::shared_ptr<IEntity> SlotEntity;

  void Refresh();
  void RefreshText();
  std::string LockTextOf(const IEntity& slot) const;  // says when the slot opens
  void PlaceView(const Ref<ItemSlotView>& view);      // throws ArgumentError if the module is in another slot
};

/// Calls `Clicked` when the player clicks its object.
class ClickRelay : public Behaviour, public IPointerClickHandler {
 public:
  FIELDS(Behaviour)
  std::function<void()> Clicked;

  void OnPointerClick(PointerEventData*) override {
    if (Clicked) Clicked();
  }
};

/// Shows the three slots of the hull or the weapon, and what their modules add to its main stat.
class WindowTriple : public Behaviour {
 public:
  Ref<UpgradeSlot> SlotA, SlotB, SlotC;  // `SlotC` is for modules of grade 1, the others for grade 0
  Ref<SpriteByKeyImage> HeaderIcon;
  Ref<Text> NameText;
  std::vector<Ref<GameObject>> Markers;  // one for each slot, visible while the slot is filled
  Ref<CanvasGroup> GroupCanvas;
  Ref<SegmentedBar> UpgradeBar;
  Ref<Text> DeltaLabel, ValueText, CaptionText;
  LocalizedKey CaptionKey;
  FIELDS(Behaviour, SlotA, SlotB, SlotC, HeaderIcon, NameText, Markers, GroupCanvas, UpgradeBar, DeltaLabel, ValueText,
         CaptionText, CaptionKey)

  std::array<Ref<UpgradeSlot>, 3> Slots() const { return {SlotA, SlotB, SlotC}; }
  Ref<UpgradeSlot> FindAccepting(const std::shared_ptr<IEntity>& slotEntity) const;
  Ref<UpgradeSlot> FindTarget(bool thirdSlot) const;  // null if all suitable slots are locked

  // Show during a drag where the module can be dropped.
  void SetMode(bool thirdSlot);  // enables all suitable slots; marks only the free ones, if there are any
  static void ShowSlot(UpgradeSlot& slot);
  static void Highlight(UpgradeSlot& slot);
  void DisableHighlights();
  void EnableAll();
  static void ResetSlot(UpgradeSlot& slot);

  void ShowUpgrade(const ItemModelAccessors& model);
  void UpdateMarkers();
  void SetBar(float fraction);
  void SetValueText(const Boxed& value);
  void SetDelta(float delta);
  void SetCaption(std::string_view text);
};

}  // namespace game
