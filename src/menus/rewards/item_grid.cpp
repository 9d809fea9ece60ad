/*
 * Shows newly arrived items as cards over the menu, one batch at a time. When an item has its
 * source, timing and order, the system schedules a collect, which sends a GridBatchEvent to the
 * waiting item with the lowest priority. If the event stays ready, the waiting items are sorted
 * and get cards up to the grid's capacity. A card starts its animation on its turn or on a click.
 * Confirming removes the sources of the placed items, which destroys their cards and makes room
 * for the next batch. ItemGrid itself counts its cards on each update to switch its buttons,
 * backdrop, title and back action.
 */
#include "menus/rewards/item_grid.h"

#include <algorithm>

#include "content/pictures/sprite_by_key_image.h"
#include "framework/needs/log.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/event_system.h"
#include "platform/ui/execute_events.h"
#include "platform/ui/text.h"
#include "ui/animation/animator_resetter.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/input/pointer_events.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/menu/menu_scene.h"

namespace game {

REGISTER(GridBlockComponent);
REGISTER(GridItemMarker);
REGISTER(GridItemOrder);
REGISTER(GridItemTiming);
REGISTER(GridItemSeenEvent);

namespace {

// The card is invisible until its animation starts: Alpha begins at 0, "Waiting" writes nothing,
// the start state fades to 1 in 0.3 seconds and the rest state holds 1. The Resetter must exist
// before the states are added, because two of them take their names from it.
Ref<GameObject> GridCardPrefab() {
  return Ui::Prefab("GridCard", [](GameObject& object) {
    object.AddComponent<EntityBehaviour>();
    object.AddComponent<UiEventForwarder>();  // a click shows the card before its turn
    auto card = object.AddComponent<GridCard>();
    UiSurface::Control(object);
    BoxLayout::KeepSize(object, {344, 232});
    card->Icon = Ui::Icon(Ui::Area(object, "Picture", {0, 0.3f}, {1, 0.9f}), "Icon");
    card->Label = Ui::Heading(object, "Name");
    card->Label->SetAlignment(TextAnchor::MiddleCenter);
    Ui::Span(*card->Label->GetGameObject(), {0, 0}, {1, 0.3f});
    card->Resetter = object.AddComponent<AnimatorResetter>();
    card->Resetter->Animator = object.AddComponent<Animator>();
    object.AddComponent<CanvasGroup>()->Alpha = 0;
    Controller& clips = card->Resetter->Animator->Controller;
    clips.State("Waiting");
    clips.State(card->Resetter->StartState, 0.3f).Write(&CanvasGroup::Alpha, 0, 1);
    clips.State(card->Resetter->RestState).Write(&CanvasGroup::Alpha, 1, 1);
  });
}

void AddItemGrid(MenuScene& scene) { ItemGrid::Build(*Ui::Child(*scene.Popups, "Batch")); }
MENU_PART(645, AddItemGrid);

class ItemGridSystem : public EntityLookup {
 public:
  // An item that lacks one of these three parts is not collected and gets no card.
  struct ItemNode : Node {
    Has<GridItemSource> Source;
    Has<GridItemTiming> Timing;
    Has<GridItemOrder> Order;
  };
  // Losing the source ends this match too, which is how Confirm leads to DestroyInstance.
  struct PlacedNode : ItemNode {
    Has<GridItemInstance> Card;
  };
  struct NamedNode : NodeWith<ItemTextComponent> {
    Has<GridItemInstance> Card;
  };
  struct LabelNode : NodeWith<GridCard> {
    Has<GridItemValue> Value;
  };
  using GridNode = NodeWith<ItemGrid>;
  using CardNode = NodeWith<GridCard>;
  using BlockNode = NodeWith<GridBlockComponent>;

  ItemGridSystem() {
    On<&ItemGridSystem::ProvideSource>();
    On<&ItemGridSystem::WithdrawSource>();
    On<&ItemGridSystem::Confirm>();
    On<&ItemGridSystem::ForgetCards>();
    On<&ItemGridSystem::AwaitRoom>();
    On<&ItemGridSystem::AwaitItems>();
    On<&ItemGridSystem::AwaitRest>();
    On<&ItemGridSystem::AwaitUnblocked>();
    On<&ItemGridSystem::CollectBatch>();
    // Late, so that another handler of GridBatchEvent can clear `Ready` before PlaceBatch reads
    // it.
    OnLate<&ItemGridSystem::PlaceBatch>();
    On<&ItemGridSystem::DestroyInstance>();
    On<&ItemGridSystem::AttachComponent>();
    On<&ItemGridSystem::CopyValue>();
    On<&ItemGridSystem::SetLabel>();
    On<&ItemGridSystem::NudgeLater>();
    On<&ItemGridSystem::NudgeLaterIfSet>();
    On<&ItemGridSystem::Relay>();
    On<&ItemGridSystem::RelayUnlessSet>();
    On<&ItemGridSystem::PlayAlternate>();
    On<&ItemGridSystem::ResetAnimator>();
    On<&ItemGridSystem::DisableBehaviour>();
  }

  void ProvideSource(ComponentAddedEvent&, NodeWith<GridItemMarker>& item) {
    // A source that the item already has is replaced, so a marked item ends up with the default
    // card and priority 0.
    item.Entity->RemoveComponentIfPresent<GridItemSource>();
    item.Entity->AddComponentOf<GridItemSource>([](GridItemSource& source) { source.Prefab = GridCardPrefab(); });
  }
  void WithdrawSource(ComponentRemovedEvent&, NodeWith<GridItemMarker>& item) {
    item.Entity->RemoveComponentIfPresent<GridItemSource>();
  }
  /// Removes the cards without waiting for the server, because they cover the menu.
  void Confirm(GridConfirmEvent&, GridNode&, Each<All<PlacedNode>> item) {
    // Sent while the item still has its card. Losing the source then triggers DestroyInstance and
    // AwaitRoom, and keeps the item out of later batches.
    ScheduleEventOfTypeOnNode<GridItemSeenEvent>(*item);
    item->Entity->RemoveComponentIfPresent<GridItemSource>();
  }
  /// Removes the items' links to their destroyed cards, so that the next grid shows the items again.
  void ForgetCards(ComponentRemovedEvent&, GridNode&, Each<All<PlacedNode>> item) {
    // The source stays, unlike in Confirm, so Unplaced() can list the item again.
    item->Entity->RemoveComponentOf<GridItemInstance>();
  }

  // All items that arrive within one frame form one batch.
  void AwaitItems(ComponentAddedEvent&, GridNode& grid) {
    // If the flag were still set, CollectSoon would schedule nothing, and items that arrived
    // before the grid would stay without cards.
    grid.Its->Collecting = false;
    CollectSoon(grid);
  }
  void AwaitRest(ComponentAddedEvent&, ItemNode&, All<GridNode> grid) { CollectSoon(*grid); }
  void AwaitRoom(ComponentRemovedEvent&, ItemNode& left, All<GridNode> grid, All<NodeList<PlacedNode>> cards) {
    // The item that leaves may still be among the cards, so its own card is disregarded. Without
    // cards the test is true as well.
    if (std::ranges::all_of(cards, [&](PlacedNode& card) { return card.Entity == left.Entity; })) CollectSoon(*grid);
  }
  // A collect that met a block has placed nothing and does not repeat itself, so the removal of a
  // block starts a new one.
  void AwaitUnblocked(ComponentRemovedEvent&, BlockNode&, All<GridNode> grid) { CollectSoon(*grid); }

  void CollectBatch(GridCollectEvent&, GridNode& grid, All<NodeList<BlockNode>> blocks) {
    // Cleared before the early return, so that a later arrival can schedule a collect even if this
    // one sends no batch.
    grid.Its->Collecting = false;
    auto items = Unplaced();
    Logger->Format(LogLevel::Info, "Item grid: {0} items are waiting, {1} entities can block them", items.size(),
                   blocks.size());
    if (items.empty() || std::any_of(blocks.begin(), blocks.end(), [](BlockNode& block) { return block.Its->Blocks; }))
      return;
    // This order decides who receives the batch first and who is next when it is passed on. The
    // positions in the grid come from GridItemOrder in PlaceBatch.
    SafeSort(items, [](ItemNode* a, ItemNode* b) { return a->Source->Priority < b->Source->Priority; });
    GridBatchEvent batch;
    for (ItemNode* item : items) batch.Entities.push_back(item->Entity->Share());
    ScheduleEventOnNode(batch, *items.front());
  }

  void PlaceBatch(GridBatchEvent& batch, ItemNode& speaker, All<GridNode> grid) {
    Logger->Format(LogLevel::Info, "Item grid: {1} handles a batch of {0} items", batch.Entities.size(), speaker);
    if (!batch.Ready) return PassOn(speaker, batch);
    batch.Entities.clear();
    if (!Select<PlacedNode>().empty()) return;  // the new items wait until all earlier cards are removed
    // Looked up again instead of taken from the event, so items that arrived after the collect are
    // placed too.
    auto items = Unplaced();
    SafeSort(items, [](ItemNode* a, ItemNode* b) { return a->Order->ComesBefore(*b->Order); });
    const int total = static_cast<int>(items.size());
    // With a capacity of 6 and 8 items, indices 0 to 5 get cards and two items wait for AwaitRoom.
    // `total` is still 8 then, so the layout for four does not apply.
    for (int i = 0; i < std::min(total, grid->Its->Capacity()); ++i) PlaceItem(*items[i], *grid->Its, i, total);
  }

  void DestroyInstance(ComponentRemovedEvent&, PlacedNode& item) {
    Object::Destroy(item.Card->Instance);
    item.Entity->RemoveComponentIfPresent<GridItemInstance>();  // the item may get another card later
  }

  void AttachComponent(ComponentAddedEvent&, CardNode& card, All<GridNode> grid) {
    if (!card.Its->GridPart) return;
    Logger->Format(LogLevel::Info, "Item grid: added a component of the card {0}", card);
    WidgetTree::Lend(card.Its->GridPart, *grid->Entity);
  }

  void CopyValue(ComponentAddedEvent&, NamedNode& item) {
    // An item that gets a second card still carries the value from its first one.
    item.Entity->RemoveComponentIfPresent<GridItemValue>();
    item.Entity->AddComponentOf<GridItemValue>([&](GridItemValue& copy) { copy.Value = item.Its->Name; });
  }
  // Needs both the card and the copied name, whichever comes first. The icon is set here too, so
  // it also waits for the name.
  void SetLabel(ComponentAddedEvent&, LabelNode& card) {
    if (card.Its->Label) card.Its->Label->SetContent(card.Value->Value);
    if (card.Its->Icon) card.Its->Icon->SetKey(EntityLooks::IconOf(*card.Entity));
  }

  // The opposite tests here and in NudgeLaterIfSet give a card one nudge: on its turn, or as soon
  // as it is attached.
  void NudgeLater(GridStaggerEvent&, CardNode& card) {
    if (!card.Its->NudgesAtOnce) Nudge(card);
  }
  void NudgeLaterIfSet(ComponentAddedEvent&, CardNode& card) {
    if (card.Its->NudgesAtOnce) Nudge(card);
  }
  void Relay(GridNudgeEvent&, CardNode& card) { ScheduleEventOfTypeOnNode<GridRelayEvent>(card); }
  // A click skips the turn and the nudge. The relay that follows the nudge later does nothing in
  // PlayAlternate while `Started` is set.
  void RelayUnlessSet(PointerClickEvent&, CardNode& card) {
    if (!card.Its->Resetter->Started) ScheduleEventOfTypeOnNode<GridRelayEvent>(card);
  }

  void PlayAlternate(GridRelayEvent&, CardNode& card) {
    if (!card.Its->Resetter->Started) card.Its->Resetter->PlayStart();  // a click may have started the animation
  }
  void ResetAnimator(GridDelayEvent&, CardNode& card) { card.Its->Resetter->ResetState(); }
  void DisableBehaviour(GridDelayEvent&, CardNode& card) {
    if (card.Its->Intro) card.Its->Intro->SetEnabled(false);
  }

 private:
  // ItemNode also matches items that have a card, so those are filtered out. The pointers refer to
  // nodes owned by the lookup, and the callers use them within one handler.
  static std::vector<ItemNode*> Unplaced() {
    std::vector<ItemNode*> items;
    for (ItemNode& item : NodesOfType<ItemNode>()) {
      if (!item.Entity->HasComponentOf<GridItemInstance>()) items.push_back(&item);
    }
    return items;
  }

  // The first call sets the flag and schedules the event; further calls do nothing until
  // CollectBatch clears it. Five items that arrive together cause one collect.
  void CollectSoon(GridNode& grid) {
    if (!std::exchange(grid.Its->Collecting, true))
      NewEventOfType<GridCollectEvent>().AttachNode(grid).ScheduleDelayed(0);
  }

  void Nudge(CardNode& card) { NewEventOfType<GridNudgeEvent>().AttachNode(card).ScheduleDelayed(0.05f); }

  // The new event has `Ready` set again, so the next item decides afresh. From {A, B, C}, A passes
  // {B, C} to B. If the last item declines too, the batch ends without cards.
  void PassOn(ItemNode& speaker, GridBatchEvent& batch) {
    std::erase(batch.Entities, speaker.Entity->Share());
    if (batch.Entities.empty()) return;
    GridBatchEvent next;
    next.Entities = batch.Entities;
    ScheduleEvent(next, *batch.Entities.front());
  }

  void PlaceItem(ItemNode& item, ItemGrid& grid, int index, int total) {
    auto parent = item.Timing->UseSingleParent ? grid.SingleParentTransform() : grid.RowFor(index, total);
    auto card = Object::Instantiate(item.Source->Prefab, parent);
    item.Entity->AddComponentOf<GridItemInstance>([&](GridItemInstance& placed) { placed.Instance = card; });
    // Done before AttachEntity, because attaching brings in the GridCard, and handlers such as
    // NudgeLaterIfSet may then start the animation.
    for (auto& resetter : card->GetComponentsInChildren<AnimatorResetter>(true))
      resetter->Subject = item.Entity->Share();
    card->GetComponent<EntityBehaviour>()->AttachEntity(*item.Entity);
    // With a `Stagger` of 0.2, indices 0, 1 and 2 get their turn after 0, 0.2 and 0.4 seconds.
    // Nudge adds 0.05 to each.
    NewEventOfType<GridStaggerEvent>().AttachNode(item).ScheduleDelayed(index * item.Timing->Stagger);
    // Counted from the placing, not from the card's turn. With a delay of 0 no event is sent, so
    // ResetAnimator and DisableBehaviour do not run.
    if (item.Timing->Delay > 0) NewEventOfType<GridDelayEvent>().AttachNode(item).ScheduleDelayed(item.Timing->Delay);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ItemGridSystem);

}  // namespace

Ref<ItemGrid> ItemGrid::Build(GameObject& object) {
  Ui::OwnEntity(object);
  auto grid = object.AddComponent<ItemGrid>();
  grid->FilledObjectA = Ui::Hidden(object, "Backdrop", &UiSurface::Window);
  const Ref<Text> title = Ui::Title(object, "Title", "gridTitle");
  title->SetAlignment(TextAnchor::MiddleCenter);
  grid->FilledObjectB = title->GetGameObject();
  grid->FilledObjectB->SetActive(false);
  Ui::Span(*grid->FilledObjectB, {0.2f, 0.8f}, {0.8f, 0.9f});
  GameObject& cards = Ui::Area(object, "Cards", {0.2f, 0.2f}, {0.8f, 0.8f});
  grid->SingleParent = Ui::Child(cards, "Single");
  Ui::Column(cards, "Rows", [&](GameObject& rows) { grid->Rows = {Ui::Row(rows, "Upper"), Ui::Row(rows, "Lower")}; });
  // The upper row is aligned to its bottom and the lower row to its top, so the cards meet in the
  // middle.
  for (auto [row, side] : {std::pair(grid->Rows[0], TextAnchor::LowerCenter), {grid->Rows[1], TextAnchor::UpperCenter}})
    BoxLayout::Line(*row)->SetChildAlignment(side);
  // Must follow the filling of Rows: 3 per row in 2 rows gives 6, but without rows the result
  // would be 0.
  grid->FullCount = grid->Capacity();
  // Both buttons share one place and send the same event. Refresh shows "Next" for a full grid and
  // "Close" for a partly filled one.
  auto addButton = [&](std::string_view name, std::string_view key) {
    const Ref<GameObject> button =
        Ui::MakeMain(EntityEvents::AddButton<GridConfirmEvent>(object, name, key))->GetGameObject();
    Ui::Place(*button, {0.5f, 0.1f}, {0, 0}, {300, 60});
    button->SetActive(false);
    return button;
  };
  grid->PartialObject = addButton("Close", "navClose");
  grid->ConfirmButton = addButton("Next", "navNext");
  return grid;
}

int ItemGrid::RowIndexFor(int index, int total) const {
  // Of four items, indices 0 and 1 go to row 0, and 2 and 3 to row 1. Five items fill the rows
  // with 3 and 2. The minimum keeps a larger index in the last row.
  return std::min(Divide(index, total == 4 ? 2 : PerRow), static_cast<int>(Rows.size()) - 1);
}

Ref<Transform> ItemGrid::RowFor(int index, int total) const {
  return At(Rows, RowIndexFor(index, total))->GetTransform();
}
Ref<Transform> ItemGrid::SingleParentTransform() const { return SingleParent->GetTransform(); }

// Counts the cards found in the places, so no counter has to follow their creation and
// destruction. A cell without a GridCard adds nothing.
int ItemGrid::FilledCount() const {
  int filled = 0;
  const auto count = [&](const Ref<GameObject>& place) {
    for (auto& cell : place->GetTransform()->Children()) filled += cell->GetComponentInChildren<GridCard>() ? 1 : 0;
  };
  for (auto& row : Rows) count(row);
  if (SingleParent) count(SingleParent);
  return filled;
}

void ItemGrid::Refresh() {
  const int filled = FilledCount();
  // The exchange stores the new state within the test, so the back action changes hands when the
  // first card appears and when the last one goes, not on each update.
  if (const bool covers = filled > 0; covers != std::exchange(coversMenu, covers)) {
    const auto confirm = [this] { EntityEvents::SendToBoundEntity<GridConfirmEvent>(*this); };
    covers ? BackOverride::Take(Ref<Component>(this), confirm) : BackOverride::Leave(*this);
  }
  PartialObject->SetActive(filled > 0 && filled != FullCount);
  ConfirmButton->SetActive(filled > 0 && filled == FullCount);
  FilledObjectA->SetActive(filled > 0);
  FilledObjectB->SetActive(filled > 0);
  // An AutoSubmitCount of 0 turns this off, because `filled` must be above 0. Nothing resets
  // `autoSubmitted`, so a grid starts the routine once at most.
  if (filled > 0 && filled == AutoSubmitCount && !std::exchange(autoSubmitted, true))
    StartCoroutine(AutoSubmitRoutine());
}

Routine ItemGrid::AutoSubmitRoutine() {
  // Stays set for 0.8 seconds: 0.3 before the press and 0.5 after it.
  Busy = true;
  co_await Seconds(0.3f);
  PointerEventData submit(EventSystem::Current());
  ExecuteEvents::Execute<ISubmitHandler>(ConfirmButton, &submit);
  co_await Seconds(0.5f);
  Busy = false;
}

}  // namespace game
