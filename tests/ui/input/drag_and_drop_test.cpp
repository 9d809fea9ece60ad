/*
 * Drives drag and drop between module slots with simulated mouse input and compares what the
 * controller reports with what the slots then hold. The Equipment fixture builds two panels of
 * three slots and one controller, and each test adds the cards it needs. PickUp starts a drag and
 * leaves the button held, Drop releases it, and Move does both. Results arrive in two ways: the
 * controller's Moved callback fills Moves, and ItemPlaced messages fill Log. The helpers run
 * frames after the input so that its effects are there to check.
 */
#include "menus/items/item_model_provider.h"
#include "menus/upgrades/module_fixture.h"
#include "menus/upgrades/upgrade_item_view.h"
#include "menus/upgrades/window/slot_drop_controller.h"
#include "menus/upgrades/window/upgradable_item_list.h"
#include "menus/upgrades/window/window_triple.h"
#include "model/items/item_components.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace {

// Keeps placed items in the order of the messages, so a test can see which of two swapped modules
// was placed first.
class PlacementLog : public Behaviour, public Receives<ItemPlaced> {
 public:
  FIELDS(Behaviour)
  std::vector<Ref<DragItem>> Items;
  void On(const ItemPlaced& message) override { Items.push_back(message.Item); }
};

struct Equipment : ModuleFixture {
  Ref<PlacementLog> Log = World.Canvas->AddComponent<PlacementLog>();
  Ref<WindowTriple> Weapon = MakePanel(200), Hull = MakePanel(0);
  // Members are initialised in declaration order, so the panels must stand above the controller,
  // whose builder already reads Weapon and Hull.
  Ref<SlotDropController> Controller = World.Make<SlotDropController>([&](auto& made, GameObject& object) {
    made.PanelA = Weapon, made.PanelB = Hull;
    made.List = object.AddComponent<UpgradableItemList>();
    for (auto* group : {&made.List->KindOne, &made.List->OtherKinds}) {
      const Ref<GameObject> section = Ui::Child(object, "Section");
      group->GradeZero = Ui::Child(*Ui::Child(*section, "Passive"), "Cards")->GetTransform();
      group->OtherGrades = Ui::Child(*Ui::Child(*section, "Active"), "Cards")->GetTransform();
      group->EmptyNote = Ui::Child(*section, "Empty");
    }
    made.DragOverlay = SlotDropController::BuildOverlay(object);
  });
  std::vector<SlotMove> Moves;

  template <class Slot>
  Ref<Slot> MakeSlot(Vector2 place) {
    return World.Make(
        {100, 100},
        [](GameObject& object) {
          object.AddComponent<Image>();
          object.AddComponent<DropSlot>();
          auto slot = object.AddComponent<Slot>();
          slot->EmptyPlaceholder = Ui::Child(object, "Empty");
          return slot;
        },
        place);
  }
  Ref<WindowTriple> MakePanel(float y) {
    auto panel = World.Make<WindowTriple>();
    panel->SlotA = MakeSlot<UpgradeSlot>({0, y}), panel->SlotB = MakeSlot<UpgradeSlot>({200, y}),
    panel->SlotC = MakeSlot<UpgradeSlot>({400, y});
    return panel;
  }
  Ref<UpgradableItemRow> MakeCard(float x) {
    auto card = MakeSlot<UpgradableItemRow>({x, -300});
    card->Model = Module("module", 1, 0);
    // The row is entered under its model, the same key that RemoveRow takes.
    Controller->List->Rows.Add(card->Model, card);
    auto view = Object::Instantiate(ItemSlotView::Prefab());
    view->Bind(card->Model);
    card->AttachView(view);
    World.Frames(2);
    return card;
  }

  void SetUp() override {
    // Each report replaces the earlier pair: first the move of the dragged item, then that of the
    // item it pushed out.
    Controller->Moved.AddListener([this](const SlotMove& before, const SlotMove& after) { Moves = {before, after}; });
  }
  void PickUp(const Ref<WindowSlot>& from, const Ref<WindowSlot>& over) {
    MoveTo(from);
    PressMouse(0);
    // The press gets a frame of its own before the pointer moves, so the movement counts as a
    // drag.
    World.Frame();
    MoveTo(over);
    World.Frames(3);
  }
  void Drop() {
    ReleaseMouse(0);
    World.Frames(2);
  }
  void Move(const Ref<WindowSlot>& from, const Ref<WindowSlot>& to) {
    // An empty Moves after the drop then means that this attempt reported nothing.
    Moves.clear();
    PickUp(from, to);
    Drop();
  }
};

TEST_F(Equipment, MountingAModuleReturnsTheOldOneToItsCard) {
  auto oldCard = MakeCard(0), card = MakeCard(200);
  auto old = oldCard->Slot->Item(), item = card->Slot->Item();
  auto slot = Weapon->SlotA;
  Move(oldCard, slot);
  // SlotA was empty, so the second entry names only the slot and carries no item.
  EXPECT_THAT(Moves, ElementsAre(SlotMove{oldCard->Slot, slot->Slot, old}, SlotMove{slot->Slot}));
  Log->Items.clear();

  PickUp(card, slot);
  Ref<GameObject> ghost = *DragItem::Ghost;
  // The ghost stands at the centre of SlotA, which MakePanel(200) put at (0, 200).
  EXPECT_EQ(PlaceOf(ghost), Vector2(0, 200));
  EXPECT_FLOAT_EQ(WidgetTree::RectOf(ghost)->AnchoredPosition3D().Z, -7.054f);
  EXPECT_FLOAT_EQ(WidgetTree::RectOf(Controller->DragOverlay)->AnchoredPosition3D().Z, -0.037f);
  EXPECT_GE(ghost->GetComponent<CanvasGroup>()->Alpha, 0.9f);
  EXPECT_EQ(item->GetComponentInChildren<CanvasGroup>()->Alpha, 0);
  EXPECT_TRUE(ghost->GetComponent<Animator>()->GetBool(SlotDropController::CardDropFlag));
  EXPECT_EQ(slot->GetComponent<Canvas>()->SortingOrder, 30);
  PressMouse(2);  // another button, over the mounted module
  World.Frame();
  MoveTo(card);
  World.Frames(3);
  ReleaseMouse(2);
  World.Frame();
  // Pressing, moving and releasing button 2 must neither replace the source nor end the drag held
  // by button 0.
  EXPECT_EQ(*DragItem::Source, item);
  MoveTo(slot);
  World.Frames(3);
  Drop();
  EXPECT_FALSE(ghost);
  EXPECT_EQ(old->GetComponentInChildren<CanvasGroup>()->Alpha, 1);

  // The old module returns to its own card, not to the card that the new one has just left.
  EXPECT_THAT(Moves, ElementsAre(SlotMove{card->Slot, slot->Slot, item}, SlotMove{slot->Slot, oldCard->Slot, old}));
  EXPECT_THAT(Log->Items, ElementsAre(item, old));
  EXPECT_EQ(oldCard->Slot->Item(), old);
  World.Run(0.3f);
  EXPECT_FALSE(ghost || slot->GetComponent<Canvas>() || IsShown(Controller->DragOverlay));
  EXPECT_TRUE(Hull->SlotA->Slot->Enabled() && oldCard->Slot->Enabled());
}

TEST_F(Equipment, AModuleCanOnlyBeDroppedOnMatchingSlots) {
  auto card = MakeCard(0), other = MakeCard(200);
  auto item = card->Slot->Item(), second = other->Slot->Item();
  // The targets are a slot of the other panel, the third slot of the right panel and an occupied
  // card. A refused module stays on its card, so the next pass can drag it again.
  for (Ref<WindowSlot> target : std::vector<Ref<WindowSlot>>{Hull->SlotA, Weapon->SlotC, other}) {
    Move(card, target);
    EXPECT_THAT(Moves, IsEmpty());
  }
  Move(card, Weapon->SlotA);
  Move(other, Weapon->SlotB);
  Move(Weapon->SlotA, Weapon->SlotB);
  // Both slots are full, so the drop swaps them.
  EXPECT_EQ(std::pair(Weapon->SlotA->Slot->Item(), Weapon->SlotB->Slot->Item()), std::pair(second, item));
  Move(Weapon->SlotB, card);
  // The card has been empty since its module was mounted, so nothing comes back and the second
  // entry is blank.
  EXPECT_THAT(Moves, ElementsAre(SlotMove{Weapon->SlotB->Slot, card->Slot, item}, SlotMove{}));
}

TEST_F(Equipment, ClosingTheScreenEndsTheDrag) {
  auto card = MakeCard(0);
  TutorialOverlay::HoldLayout = true;
  PickUp(card, Weapon->SlotA);
  // With HoldLayout set, the drag shows no overlay and gives the target no Canvas, but it still
  // disables the Hull slot.
  EXPECT_FALSE(IsShown(Controller->DragOverlay) || Weapon->SlotA->GetComponent<Canvas>() ||
               Hull->SlotA->Slot->Enabled());
  int ended = 0;
  DragItem::DragEnded->AddListener([&](auto, auto) { ++ended; });
  Controller->SetEnabled(false);
  EXPECT_TRUE(Hull->SlotA->Slot->Enabled());
  // The button is still held here, and its release comes after the cancel.
  Drop();
  EXPECT_THAT(Moves, IsEmpty());
  EXPECT_EQ(ended, 1) << "a cancelled drag ends only once";
}

TEST_F(Equipment, HidingOrRemovingAModuleEndsItsDrag) {
  auto card = MakeCard(0);
  // Hiding comes first because a hidden card can be shown again for the next pass, while a removed
  // row is gone.
  for (bool isHidden : {true, false}) {
    PickUp(card, Weapon->SlotA);
    Ref<GameObject> ghost = *DragItem::Ghost;
    ASSERT_TRUE(ghost && IsShown(Controller->DragOverlay) && !Hull->SlotA->Slot->Enabled());
    isHidden ? card->GetGameObject()->SetActive(false) : Controller->List->RemoveRow(card->Model);
    World.Run(0.3f);
    EXPECT_FALSE(ghost || IsShown(Controller->DragOverlay));
    EXPECT_TRUE(Hull->SlotA->Slot->Enabled());
    // The release frees the button for the next pass and must not place the module, whose drag has
    // already ended.
    Drop();
    EXPECT_THAT(Moves, IsEmpty());
    if (!isHidden) continue;
    card->GetGameObject()->SetActive(true);
    World.Frame();
  }
}

TEST_F(Equipment, AViewShowsItsStateAndReportsClicks) {
  auto view = MakeCard(0)->Content();
  std::string clicks;
  view->Clicked.AddListener([&](auto) { clicks += "1"; });
  view->DoubleClicked.AddListener([&](auto) { clicks += "2"; });
  // The checks expect 2 with the pointer on the view, 1 when selected, 3 after the selection is
  // cleared and 0 when unavailable. The last two are read without running a frame.
  auto state = [&] { return view->Animator->GetInteger(ItemSlotView::StateParameter); };
  World.ClickOn(view, 1);
  EXPECT_EQ(state(), 2);
  World.ClickOn(view, 0, 2);
  EXPECT_EQ(clicks, "12");
  view->SetSelected();
  MovePointer(0, 0);
  World.Frame();
  EXPECT_EQ(state(), 1);
  view->ClearSelected();
  EXPECT_EQ(state(), 3);
  view->SetAvailable(false);
  EXPECT_EQ(state(), 0);
}

TEST_F(Equipment, SlotsSwapAndClearWithoutAController) {
  auto first = MakeCard(0)->Slot, second = MakeCard(200)->Slot;
  auto a = first->Item(), b = second->Item();
  first->PlaceSwapping(second, b);
  EXPECT_EQ(second->Item(), a);
  // The first slot now holds b, so clearing it destroys b, and a Ref to a destroyed object tests
  // false.
  first->Clear();
  World.Frame();
  EXPECT_FALSE(b);
}

}  // namespace
