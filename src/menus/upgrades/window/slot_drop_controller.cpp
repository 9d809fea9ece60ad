/*
 * Runs the drag and drop of module cards between the list rows and the equipment slots of the two
 * panels. The static state of `DragItem` (source, ghost, origin slot) is shared by the whole drag.
 * Its start event shades the window and narrows the possible targets, and its end event undoes
 * both. A drop reaches `ResolveDrop` directly through the slot's handler, or one frame later
 * through `PendingMove` and `CommitPending`. `ResolveDrop` places the dragged card, sends a
 * replaced card elsewhere and reports both moves in `Moved`.
 */
#include "menus/upgrades/window/slot_drop_controller.h"

#include "menus/upgrades/window/upgradable_item_list.h"
#include "menus/upgrades/window/window_triple.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {
namespace {

// The item must have an `ItemSlotView`. `OnDragStarted` checks this before it calls
// `HighlightTargets`.
UpgradableItem ModelOf(const Ref<DragItem>& item) { return item->GetComponent<ItemSlotView>()->Model; }

}  // namespace

/// Returns the rows that still exist. At the end of a scene, rows can be destroyed before the controller.
std::vector<Ref<UpgradableItemRow>> SlotDropController::Cards() const {
  auto cards = List->Rows.Values();
  std::erase(cards, nullptr);
  return cards;
}

bool SlotDropController::HasEquipmentSlot(const Ref<GameObject>& object) {
  return static_cast<bool>(object->GetComponent<UpgradeSlot>());
}

bool SlotDropController::IsInOriginSlot(const Component& component) {
  return component.GetComponentInParent<DropSlot>() == *DragItem::OriginSlot;
}

// Runs in `Awake` and again at the start of each module drag, so rows that were added in between
// also get the handler.
void SlotDropController::RegisterSlots() {
  const Ref<SlotDropController> self = this;
  for (auto& panel : {PanelA, PanelB}) {
    for (auto& slot : panel->Slots()) slot->GetComponent<DropSlot>()->DropHandler = self;
  }
  for (auto& card : Cards()) card->GetComponent<DropSlot>()->DropHandler = self;
}

Ref<GameObject> SlotDropController::BuildOverlay(GameObject& window) {
  const Ref<Image> overlay = Ui::Picture(window, "DragOverlay");
  overlay->SetColor(UiSurface::Shade);
  overlay->GetGameObject()->AddComponent<CanvasGroup>();
  overlay->GetGameObject()->AddComponent<Animator>()->Controller.State("Open", 0.2f).Write(&CanvasGroup::Alpha, 0, 1);
  return overlay->GetGameObject();
}

void SlotDropController::OnEnable() {
  DragOverlay->SetActive(false);
  DragItem::DragStarted->AddListener(this, &SlotDropController::OnDragStarted);
  DragItem::DragEnded->AddListener(this, &SlotDropController::OnDragEnded);
}

void SlotDropController::OnDisable() {
  DragItem::DragStarted->RemoveListener(this, &SlotDropController::OnDragStarted);
  DragItem::DragEnded->RemoveListener(this, &SlotDropController::OnDragEnded);
  CancelDrag();
}

void SlotDropController::CancelDrag() {
  Ref<DragItem> item = *DragItem::Source;
  if (!item) return;
  item->OnEndDrag(nullptr);
  // `OnDisable` has already removed the listeners when it cancels, so the clean-up is called here
  // and doesn't depend on the event.
  OnDragEnded();
}

void SlotDropController::CancelDragOf(EntityId module) {
  const Ref<DragItem> item = *DragItem::Source;
  const auto view = item ? item->GetComponent<ItemSlotView>() : nullptr;
  if (view && view->Model->Market().Id() == module) CancelDrag();
}

void SlotDropController::OnDragStarted() {
  if (!(*DragItem::Source)->GetComponent<ItemSlotView>()) return;  // ignores drags on other screens
  RegisterSlots();
  if (!TutorialOverlay::HoldLayout) {
    DragOverlay->SetActive(true);
    DragOverlay->GetTransform()->SetAsLastSibling();
    // The depth is -0.054 * 0.5 - 0.01 = -0.037, which lies between the window at 0 and
    // `LiftDepth`. The ghost gets -0.054 - 7 = -7.054.
    WidgetTree::SetZ(WidgetTree::RectOf(DragOverlay), WindowSlot::LiftDepth * 0.5f - 0.01f);
  }
  HighlightTargets();
  RaiseGhost(WindowSlot::LiftDepth + GhostDepthOffset);
  (*DragItem::Ghost)->GetTransform()->GetChild(0)->GetComponent<Animator>()->SetInteger(GhostStateParameter, 1);
  // Stored for the next `CommitPending`, which passes it on to the ghost's animator.
  startedFromCard = static_cast<bool>((*DragItem::OriginSlot)->GetComponent<UpgradableItemRow>());
}

void SlotDropController::HighlightTargets() {
  auto model = ModelOf(*DragItem::Source);
  // Both panels are switched off first, so only the panel that matches the module's kind gets a
  // mode. In the list, only the module's own row is lifted, and the other rows stop accepting
  // drops.
  PanelB->DisableHighlights();
  PanelA->DisableHighlights();
  (model->KindCode() == 1 ? PanelA : PanelB)->SetMode(model->GradeCode() == 1);
  for (auto& card : Cards())
    card->Model == model ? card->StartIntro() : card->GetComponent<DropSlot>()->SetEnabled(false);
}

void SlotDropController::RaiseGhost(float depth) {
  WidgetTree::SetZ(WidgetTree::RectOf(*DragItem::Ghost), depth);
  WindowSlot::MakeTopCanvas(*DragItem::Ghost);
}

void SlotDropController::OnDragEnded() {
  DragOverlay->SetActive(false);
  PanelA->EnableAll();
  PanelB->EnableAll();
  for (auto& card : Cards()) {
    card->GetComponent<DropSlot>()->SetEnabled(true);
    card->ResetPlacement();
  }
}

void SlotDropController::ResolveDrop(const Ref<DropSlot>& fromSlot, const Ref<DropSlot>& toSlot,
                                     const Ref<DragItem>& item) {
  if (!item || fromSlot == toSlot) return;
  const SlotMove before{fromSlot, toSlot, item};
  SlotMove after;
  if (HasEquipmentSlot(toSlot->GetGameObject())) {
    // The old content of the target must be read before `Place` puts the dragged card there.
    // Dropping on a list row skips this block, so `after` stays empty.
    after = {.From = toSlot, .Item = toSlot->Item()};
    if (HasEquipmentSlot(fromSlot->GetGameObject())) {
      after.To = fromSlot;
    } else if (after.Item) {
      // A card from the list can't swap with the replaced card, because `fromSlot` is the row of
      // another module. The replaced card goes back to its own row instead.
      after.To = List->Rows.At(ModelOf(after.Item))->GetComponent<DropSlot>();
    }
  }
  before.To->Place(before.Item);
  if (after.Item) after.To->Place(after.Item);
  Moved.Invoke(before, after);
}

void SlotDropController::CommitPending() {
  Ref<GameObject> ghost = *DragItem::Ghost;
  if (std::exchange(startedFromCard, false) && ghost) ghost->GetComponent<Animator>()->SetBool(CardDropFlag, true);
  if (!PendingMove.Item) return;
  // Emptied before the move runs, so that a listener of `Moved` can queue a new move without
  // losing it.
  const SlotMove move = std::exchange(PendingMove, {});
  ResolveDrop(move.From, move.To, move.Item);
}

}  // namespace game
