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

/// A place for a module on the hull or the weapon.
class UpgradeSlot : public WindowSlot {
 public:
  static constexpr std::string_view NumberPlaceholder = "{level}";

  Ref<TooltipSource> HoverText;
  Ref<GameObject> LockMarker;
  LocalizedKey EmptyHintKey{"upgradeSlotEmpty"};
  Ref<GameObject> EmptyMarker;
  Ref<Text> HintText;  // says the same as the tooltip
  FIELDS(WindowSlot, HoverText, LockMarker, EmptyHintKey, EmptyMarker, HintText)
  bool Locked = false;
  std::shared_ptr<IEntity> SlotEntity;

  void Refresh();
  void RefreshText();
  static std::string LockTextOf(const IEntity& slot);  // when it opens
  void PlaceView(const Ref<ItemSlotView>& view);       // ArgumentError for a module that is in another slot
};

/// Passes the clicks on its object to one callback.
class ClickRelay : public Behaviour, public IPointerClickHandler {
 public:
  FIELDS(Behaviour)
  std::function<void()> Clicked;

  void OnPointerClick(PointerEventData*) override {
    if (Clicked) Clicked();
  }
};

/// The three slots of the hull or the weapon, and what their modules add to its main stat.
class WindowTriple : public Behaviour {
 public:
  Ref<UpgradeSlot> SlotA, SlotB, SlotC;  // the third one is for modules of grade 1
  Ref<SpriteByKeyImage> HeaderIcon;
  Ref<Text> NameText;
  std::vector<Ref<GameObject>> Markers;  // one for each slot, shown while it is filled
  Ref<CanvasGroup> GroupCanvas;
  Ref<SegmentedBar> UpgradeBar;
  Ref<Text> DeltaLabel, ValueText, CaptionText;
  LocalizedKey CaptionKey;
  FIELDS(Behaviour, SlotA, SlotB, SlotC, HeaderIcon, NameText, Markers, GroupCanvas, UpgradeBar, DeltaLabel, ValueText,
         CaptionText, CaptionKey)

  std::array<Ref<UpgradeSlot>, 3> Slots() const { return {SlotA, SlotB, SlotC}; }
  Ref<UpgradeSlot> FindAccepting(const std::shared_ptr<IEntity>& slotEntity) const;
  Ref<UpgradeSlot> FindTarget(bool thirdSlot) const;  // none while all that fit are locked

  // During a drag.
  void SetMode(bool thirdSlot);  // the slots that fit take drops, and those that are meant show it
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
