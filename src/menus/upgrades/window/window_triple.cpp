/*
 * Shows the state of three module slots and the stat gain they give, and guides a drag to a
 * suitable slot. The slots take their lock state from their entities in `Refresh`, and the target
 * search and highlighting rely on that stored `Locked` flag, so a refresh has to come first.
 */
#include "menus/upgrades/window/window_triple.h"

#include "framework/nodes/part_of.h"
#include "menus/items/upgradable_item.h"
#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/stats/stat_bars.h"
#include "menus/upgrades/upgrade_events.h"
#include "model/items/item_components.h"
#include "platform/ui/text.h"
#include "ui/building/ui_ext.h"
#include "ui/input/drag_and_drop.h"
#include "ui/tooltips/tooltip.h"

namespace game {

// The order matters: `RefreshText` reads `Locked`, and `HintText` copies the text that
// `RefreshText` has just written.
void UpgradeSlot::Refresh() {
  if (!SlotEntity) ThrowNullReference("record of a slot");
  Locked = SlotEntity->HasComponentOf<SlotLockComponent>();
  LockMarker->SetActive(Locked);
  RefreshText();
  HintText->SetContent(HoverText->Text);
  EmptyMarker->SetActive(!HasContent() && !Locked);
}

// A lock takes precedence over content. A filled slot gets an empty text, and an empty one tells
// whether a spare module would fit.
void UpgradeSlot::RefreshText() {
  const LocalizedKey& hint = Modules::HasSpareFor(*SlotEntity) ? EmptyHintKey : NothingFitsKey;
  HoverText->Text = Locked ? LockTextOf(*SlotEntity) : HasContent() ? "" : hint.Text();
}

std::string UpgradeSlot::LockTextOf(const IEntity& slot) const {
  const LocalizedKey& reason = PartOf<ItemKindComponent>(slot).Kind != 0 ? LockTextKeyA : LockTextKeyB;
  const std::string number = FormatNumber(PartOf<SlotComponent>(slot).Value);
  return LockPrefixKey.Text() + " " + ReplaceAll(reason.Text(), NumberPlaceholder, number);
}

// Checks before attaching, so a refused view leaves the slot unchanged.
void UpgradeSlot::PlaceView(const Ref<ItemSlotView>& view) {
  if (view->Model->AttachedObject != SlotEntity) {
    throw ArgumentError(
        FormatText("the slot {0} does not hold the module {1}", SlotEntity->Id(), view->Model->Market().Id()));
  }
  AttachView(view);
}

Ref<UpgradeSlot> WindowTriple::FindAccepting(const std::shared_ptr<IEntity>& slotEntity) const {
  for (const Ref<UpgradeSlot>& slot : Slots()) {
    if (slot->SlotEntity == slotEntity) return slot;
  }
  return nullptr;
}

// Slot A is the default, even when both A and B are filled. B is chosen if A is locked, or if A is
// filled and B is free.
Ref<UpgradeSlot> WindowTriple::FindTarget(bool thirdSlot) const {
  if (thirdSlot) return SlotC->Locked ? nullptr : SlotC;
  if (SlotA->Locked) return SlotB->Locked ? nullptr : SlotB;
  return !SlotB->Locked && SlotA->HasContent() && !SlotB->HasContent() ? SlotB : SlotA;
}

void WindowTriple::SetMode(bool thirdSlot) {
  if (thirdSlot) {
    if (!SlotC->Locked) ShowSlot(*SlotC);
    return;
  }
  for (auto [slot, other] : {std::pair(SlotA, SlotB), std::pair(SlotB, SlotA)}) {
    if (slot->Locked) continue;
    Highlight(*slot);
    // With A filled and B free, both are enabled but only B is shown. With both filled or both
    // free, both are shown.
    if (other->Locked || !slot->HasContent() || other->HasContent()) slot->Show();
  }
}

void WindowTriple::ShowSlot(UpgradeSlot& slot) {
  Highlight(slot);
  slot.Show();
}

void WindowTriple::Highlight(UpgradeSlot& slot) {
  slot.Slot->SetEnabled(true);
  slot.StartIntro();
}

void WindowTriple::DisableHighlights() {
  for (const Ref<UpgradeSlot>& slot : Slots()) slot->Slot->SetEnabled(false);
}

void WindowTriple::EnableAll() {
  for (const Ref<UpgradeSlot>& slot : Slots()) slot->Slot->SetEnabled(true);
  for (const Ref<UpgradeSlot>& slot : Slots()) ResetSlot(*slot);
}

void WindowTriple::ResetSlot(UpgradeSlot& slot) {
  slot.ResetPlacement();
  slot.Clear();
}

void WindowTriple::ShowUpgrade(const ItemModelAccessors& model) {
  for (const Ref<UpgradeSlot>& slot : Slots()) slot->Refresh();
  UpgradeFractionRequest request;
  // The fraction is read right after this call, so a handler must fill it in before the call
  // returns.
  model.Market().ScheduleEvent(request);
  SetBar(request.Fraction);
  const StatRange& range = At(model.ListB(), 0);
  SetValueText(FormatNumber(range.Minimum, "0.#", Culture::Current()));
  // Truncates the gain: a minimum of 100 and a value of 112.7 give 12. A gain below 1 becomes 0,
  // which hides the label in `SetDelta`.
  SetDelta(std::trunc(range.ValueAt(request.Fraction) - range.Minimum));
}

void WindowTriple::UpdateMarkers() {
  // Pairs markers with slots by position, so `Markers` must follow the order A, B, C.
  for (int i = 0; const Ref<UpgradeSlot>& slot : Slots()) At(Markers, i++)->SetActive(slot->HasContent());
}

void WindowTriple::SetBar(float fraction) { UpgradeBar->SetValue(fraction); }
void WindowTriple::SetValueText(const Boxed& value) {
  ValueText->SetContent(FormatText("{0}: {1}", CaptionKey.Text(), value));
}
void WindowTriple::SetCaption(std::string_view text) { CaptionText->SetContent(text); }

void WindowTriple::SetDelta(float delta) {
  UiExt::SetActive(*DeltaLabel, delta > 0);
  DeltaLabel->SetContent("+" + FormatNumber(delta, {}, Culture::Current()));
}

}  // namespace game
