/*
 * Shows the player's vehicle slots in a pager, mounts the vehicle that is turned to, and lets the
 * player rename it or buy a slot. The pager sends ItemSelectedEvent, ItemScreenSystem moves
 * SelectedMarker and asks the server to mount, and the server's answer arrives as an added
 * FlaggedMarker. Selection therefore runs ahead of mounting, and the field awaited remembers the
 * open request. The entries stand in the order of EntityListComparer, and the capacity check
 * counts them, so vehicles must be added before slots for sale. The last part builds the objects
 * of the screen.
 */
#include "menus/garage/item_slot_screen.h"

#include <algorithm>

#include "framework/nodes/part_of.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/garage/item_pager.h"
#include "menus/items/item_collections.h"
#include "menus/items/item_highlight.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_purchase_dialog.h"
#include "menus/items/item_ui.h"
#include "model/groups.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/items/item_slot_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/ui/ui.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/buttons/toggles.h"
#include "ui/input/answer_wait.h"
#include "ui/input/drag_and_drop.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_requests.h"
#include "ui/numbers/prices.h"

namespace game {

REGISTER(CapacityLimited);
REGISTER(Capacity);
REGISTER(LevelSlots);
REGISTER(ItemDisplayName);
REGISTER(HiddenFromCount);
REGISTER(TransferableMarker);
REGISTER(HolderKindComponent);
REGISTER(TransferRequestEvent);

namespace {

// OwnedMarker alone is not enough, because a vehicle of another holder can carry it too. The
// marker is tested first, so the holder is read only for owned items.
bool IsHeldBy(const IEntity& item, const IEntity& user) {
  return item.HasComponentOf<OwnedMarker>() && PartOf<ItemHolder>(item).UserId == user.Id();
}

// Each entry has one slot view and the views come in the order of the children, so a position in
// this list is also an index in the pager. Hidden views must be included to keep it so.
std::vector<Ref<PagerSlotView>> SlotViews(const ItemPager& pager) {
  return pager.Content->GetComponentsInChildren<PagerSlotView>(true);
}
Ref<PagerSlotView> SlotViewAt(const ItemPager& pager, int index) { return At(SlotViews(pager), index); }
std::vector<IEntity*> SlotEntities(const ItemPager& pager) {
  std::vector<IEntity*> entities;
  for (auto& view : SlotViews(pager)) entities.push_back(view->ItemEntity.get());
  return entities;
}

}  // namespace

// Sorts owned vehicles before slots without a vehicle, and among them vehicles of other holders
// before the user's own; the ID decides the rest. A vehicle of another holder with ID 9, an own
// one with ID 4 and a free slot with ID 2 come in the order 9, 4, 2, because false sorts before
// true. The result is -1, 0 or 1.
int EntityListComparer::Compare(const IEntity& a, const IEntity& b) {
  const auto user = CurrentUser::Entity();
  auto place = [&](const IEntity& item) {
    return std::tuple(!item.HasComponentOf<OwnedMarker>(), user && IsHeldBy(item, *user), item.Id());
  };
  return (place(a) > place(b)) - (place(a) < place(b));
}

void PagerSlotView::SetEmpty(bool isEmpty) {
  IsEmpty = isEmpty;
  LockObject->SetActive(isEmpty);
  // Colors holds the colour of an empty slot first and that of a slot with a vehicle second, as
  // SlotPrefab fills it.
  Tint->SetColor(At(Colors, isEmpty ? 0 : 1));
}

/// Shows a sign while the server mounts the slot's vehicle. The sign appears late, because a quick answer needs no
/// sign.
void PagerSlotView::Update() {
  // A vehicle that is selected but not yet mounted is waiting for the server.
  const bool isAwaited =
      IsMine && ItemEntity->HasComponentOf<SelectedMarker>() && !ItemEntity->HasComponentOf<FlaggedMarker>();
  awaited = isAwaited ? awaited + Time::DeltaTime() : 0;
  // An answer after 0.2 s shows no sign at all. After the ordinary waiting time the sign goes
  // away, even if no answer has come.
  WaitingSign->SetActive(awaited > 0.3f && awaited < AnswerWait::Ordinary);
}

Ref<platform::Text> LabelUtil::TextOf(const Component& component) { return component.GetComponent<platform::Text>(); }
std::string LabelUtil::GetText(const Component& component) { return TextOf(component)->Content(); }
void LabelUtil::SetText(const Component& component, std::string_view text) { TextOf(component)->SetContent(text); }

void SlotDragHighlights::OnEnable() {
  DragItem::DragStarted->AddListener(this, &SlotDragHighlights::ShowDragHighlights);
  DragItem::DragEnded->AddListener(this, &SlotDragHighlights::HideDragHighlights);
  HideDragHighlights();  // the screen may have been closed during a drag
}
// The drag events are shared by all screens, so a hidden screen must stop listening to them.
void SlotDragHighlights::OnDisable() {
  DragItem::DragStarted->RemoveListener(this, &SlotDragHighlights::ShowDragHighlights);
  DragItem::DragEnded->RemoveListener(this, &SlotDragHighlights::HideDragHighlights);
}
void SlotDragHighlights::ShowDragHighlights() {
  const ItemPager& pager = *GetComponent<ItemPager>();
  // Places light up only if the visible slot holds the user's own vehicle. The count is tested
  // first, because an empty pager has no view at Index.
  pager.EntryCount() > 0 && SlotViewAt(pager, pager.Index)->IsMine ? Highlights->ShowAll() : Highlights->HideAll();
}
void SlotDragHighlights::HideDragHighlights() { Highlights->HideAll(); }

void ItemRenameField::Awake() {
  EditButton->OnClick.AddListener(this, &ItemRenameField::BeginEdit);
  Input->OnEndEdit.AddListener(this, &ItemRenameField::EndEdit);
}

// Rejects an empty name and a name with a space anywhere: "RedFox" passes, "Red Fox" does not.
// NextCharacter takes the character off the front of name, which is what ends the loop.
bool ItemRenameField::IsAcceptable(std::string_view name) {
  if (name.empty()) return false;
  while (!name.empty()) {
    if (IsSpace(NextCharacter(name))) return false;
  }
  return true;
}

std::string ItemRenameField::Text() const { return Input->Text(); }
void ItemRenameField::SetText(std::string_view text) { Input->SetText(text); }

void ItemRenameField::AllowEditing(bool isAllowed) {
  Input->SetInteractable(isAllowed);
  UiExt::SetActive(EditButton, isAllowed);
}

// While the input is shown, the names below it let clicks through, so that they reach the input.
void ItemRenameField::ShowInput(bool isShown) {
  UiExt::SetActive(Input, isShown);
  Names->BlocksRaycasts = !isShown;
  Hint->SetActive(isShown);
  Input->SetEnabled(isShown);
}

void ItemRenameField::OnPointerClick(PointerEventData* data) {
  // The first click of a double click has a count of 1 and does nothing here; NameClicks passes
  // the clicks on from the slot's button.
  if (data && data->ClickCount >= 2) BeginEdit();
}

// AllowEditing controls Interactable, so a slot that must not be renamed stops here, also after a
// double click. The old name is kept for EndEdit, and the input is shown before it is activated
// because a hidden field cannot take the focus.
void ItemRenameField::BeginEdit() {
  if (!Input->Interactable()) return;
  NameAtEditStart = Text();
  UiExt::SetActive(EditButton, false);
  ShowInput(true);
  Input->ActivateInputField();
}

void ItemRenameField::EndEdit(const std::string& text) {
  UiExt::SetActive(EditButton, true);
  // The input stays until the end of the frame, so it is not switched off in the middle of its own
  // event. A coroutine cannot start on an inactive object, hence the test.
  if (IsActiveAndEnabled()) StartCoroutine(DisableInputAtEndOfFrame());
  // A rejected name is replaced by the one from before the edit, and nothing is sent. An unchanged
  // name sends nothing either.
  if (!IsAcceptable(text)) return SetText(NameAtEditStart);
  if (text != NameAtEditStart) EngineAccess::SendEventToBoundEntity<RenameRequestedEvent>(EntitySource->Entity);
}

Routine ItemRenameField::DisableInputAtEndOfFrame() {
  co_await EndOfFrame();
  ShowInput(false);
}

namespace {

/// Shows the player's slots as entries of the pager.
class ItemScreenSystem : public EntityLookup {
 public:
  using ScreenNode = NodeWith<ItemPager>;
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
    Has<LevelComponent> Level;
  };
  // Matches every owned vehicle with a name and a holder, also one that belongs to another holder.
  // Code that needs the user's own vehicles must ask IsHeldBy.
  struct OwnedNode : Node {
    Has<ItemDisplayName> Name;
    Has<OwnedMarker> Owned;
    Has<ItemHolder> Holder;
  };
  struct SelectedNode : OwnedNode {
    Has<SelectedMarker> Selected;
  };
  struct MountedNode : OwnedNode {
    Has<FlaggedMarker> Mounted;
  };
  // A slot without a vehicle. Capacity marks one that is for sale, LevelSlots one that opens at
  // certain levels. The node matches once the model is ready, because the price is read from it.
  template <class Kind>
  struct FreeNode : Node {
    Has<Kind> Its;
    Has<ItemModelReadyComponent> Ready;
  };
  using ForSaleNode = FreeNode<Capacity>;
  using LockedNode = FreeNode<LevelSlots>;

  ItemScreenSystem() {
    On<&ItemScreenSystem::ShowAll>();
    On<&ItemScreenSystem::ForwardClick>();
    On<&ItemScreenSystem::OnItemAdded>();
    On<&ItemScreenSystem::OnItemRemoved>();
    // Must run after OnItemRemoved has taken the entry away. Otherwise IsFull would still count
    // the removed vehicle and the slot would not be offered.
    OnLate<&ItemScreenSystem::OfferAgain>();
    On<&ItemScreenSystem::OfferNew>();
    On<&ItemScreenSystem::OnLevelChanged>();
    On<&ItemScreenSystem::OnScreenClosed>();
    On<&ItemScreenSystem::OnItemChosen>();
    On<&ItemScreenSystem::TurnToLinked>();
    // NoteAnswer clears awaited when the awaited vehicle is mounted. If SelectItem ran first, it
    // would take its own answer for an open request and return.
    On<&ItemScreenSystem::SelectItem>().After<&ItemScreenSystem::NoteAnswer>();
    On<&ItemScreenSystem::AllowRenameOfSelected>();
    On<&ItemScreenSystem::NoteAnswer>();
    On<&ItemScreenSystem::BuySelected>();
    On<&ItemScreenSystem::AnswerDisplayName>();
    On<&ItemScreenSystem::ApplyRename>();
    On<&ItemScreenSystem::ShowName>();
  }

  // Fills the pager when the screen appears. A locked item gets one entry for each level that the
  // user has not reached: with levels 5, 10 and 20 and a user of level 7, entries for 10 and 20
  // are added. Slots for sale come after the vehicles in the sorted list, so IsFull sees the full
  // count.
  void ShowAll(ComponentAddedEvent&, ScreenNode& screen, All<UserNode> user) {
    ItemPager& pager = *screen.Its;
    if (Select<SelectedNode>().empty()) SelectMounted(*user->Entity);
    int selected = 0;
    for (IEntity* item : SortedItems()) {
      if (auto* slots = item->TryGetComponentOf<LevelSlots>()) {
        for (int level : slots->Levels) {
          if (user->Level->Level < level) CreateSlot(pager, *item, *user)->LevelRequired = level;
        }
      } else if (!IsFull(pager, *item)) {
        // The count is taken before CreateSlot adds the entry, so it is that entry's index. If no
        // vehicle is both mounted and selected, the first entry is shown.
        if (item->HasComponentOf<FlaggedMarker>() && item->HasComponentOf<SelectedMarker>())
          selected = pager.EntryCount();
        CreateSlot(pager, *item, *user);
      }
    }
    RefreshCaptions(pager);
    // No event is sent, because opening the screen is not a choice of the player and must not
    // mount anything.
    pager.SetIndex(selected, true, false);
    ShowSelectedSlot(pager);
  }

  void OnItemAdded(ComponentAddedEvent&, OwnedNode& item, All<ScreenNode> screen, All<UserNode> user,
                   All<NodeList<ForSaleNode>> forSale) {
    ItemPager& pager = *screen->Its;
    // The vehicle may already have an entry, for example from ShowAll. A new one is inserted in
    // order and shown.
    if (PlaceOf(pager, *item.Entity) < 0) {
      pager.SetIndex(Insert(pager, *item.Entity, *user), true, false);
      ShowSelectedSlot(pager);
    }
    // Runs after the insertion, so that IsFull counts the new vehicle. With a limit of 5, the
    // fifth counted vehicle removes the slots for sale that have this limit.
    for (ForSaleNode& slot : forSale) {
      if (IsFull(pager, *slot.Entity)) Remove(pager, *slot.Entity);
    }
    RefreshCaptions(pager);
  }
  void OnItemRemoved(ComponentRemovedEvent&, AnyOf<OwnedNode, ForSaleNode, LockedNode> item, All<ScreenNode> screen) {
    Remove(*screen->Its, *item.Entity);
    RefreshCaptions(*screen->Its);
  }
  /// Shows the slots for sale again if the removed slot makes room for them.
  void OfferAgain(ComponentRemovedEvent&, OwnedNode&, All<ScreenNode> screen, All<UserNode> user,
                  All<NodeList<ForSaleNode>> forSale) {
    for (ForSaleNode& slot : forSale) Offer(*screen->Its, slot, *user);
  }
  void OfferNew(ComponentAddedEvent&, ForSaleNode& slot, All<ScreenNode> screen, All<UserNode> user) {
    Offer(*screen->Its, slot, *user);
  }

  void OnLevelChanged(LevelChangedEvent&, UserNode& user, All<ScreenNode> screen) {
    const auto views = SlotViews(*screen->Its);
    // RemoveAt moves the later entries up one place. Going backwards keeps the indices that are
    // still to come valid. A LevelRequired of 0 means that the slot is not locked by a level.
    for (int i = static_cast<int>(views.size()) - 1; i >= 0; --i) {
      if (views[i]->LevelRequired > 0 && views[i]->LevelRequired <= user.Level->Level) screen->Its->RemoveAt(i);
    }
    RefreshCaptions(*screen->Its);
  }

  void OnScreenClosed(ComponentRemovedEvent&, ScreenNode& screen) {
    if (!screen.Its->Content) return;
    screen.Its->Clear();
    screen.Its->SetPriceShown(false);
  }

  /// Mounts the vehicle of the chosen slot. An empty slot has no vehicle, so the mounted vehicle is selected, or the
  /// vehicle that the server was asked to mount.
  void OnItemChosen(ItemSelectedEvent&, AnyOf<OwnedNode, ForSaleNode, LockedNode> slot, All<UserNode> user,
                    All<Optional<ScreenNode>> screen) {
    IEntity& item = *slot.Entity;
    if (screen) ShowSelectedSlot(*screen->Its);
    // A slot without a vehicle leaves mounting alone and puts the selection back on the awaited or
    // mounted vehicle. The user's own vehicle is mounted. A transferable vehicle of another holder
    // leads to a transfer request and returns before SlotChosenEvent is sent.
    if (!item.HasComponentOf<OwnedMarker>()) {
      awaited && awaited->IsAlive() ? MoveSelection(*awaited) : SelectMounted(*user->Entity);
    } else if (IsHeldBy(item, *user->Entity)) {
      Mount(item);
      MoveSelection(item);
    } else if (item.HasComponentOf<TransferableMarker>()) {
      NewEventOfType<TransferRequestEvent>().Attach(item).AttachNode(*user).Schedule();
      return MoveSelection(item);
    }
    ScheduleEventOfTypeOnNode<SlotChosenEvent>(*user);
  }
  void NoteAnswer(ComponentAddedEvent&, MountedNode& item) {
    // An answer for another vehicle leaves the request open, so that a late answer to an earlier
    // choice does not end the wait for the last one.
    if (awaited.get() == item.Entity) awaited = nullptr;
  }
  // A click on a vehicle's entry goes on to TurnToLinked, which turns the pager to it and sends
  // ItemSelectedEvent. The click thus takes the same path as turning the pager. TurnToLinked needs
  // an owned vehicle, so it does not react to an empty slot.
  void ForwardClick(ItemScreenForwardEvent&, NodeWith<PagerEntryLink>& entry) {
    ScheduleEventOfType<LinkTargetEvent>(*entry.Its->Target);
  }

  void TurnToLinked(LinkTargetEvent&, OwnedNode& item, All<ScreenNode> screen) {
    if (int place = PlaceOf(*screen->Its, *item.Entity); place >= 0) screen->Its->SetIndex(place, true, true);
  }
  /// Selects the slot of a newly mounted vehicle. The player can also mount a vehicle in the upgrade window or on
  /// another device.
  void SelectItem(ComponentAddedEvent&, MountedNode& item, All<Optional<ScreenNode>> screen) {
    const auto user = CurrentUser::Entity();
    const bool isOwn = user && IsHeldBy(*item.Entity, *user);
    // If nothing is selected, any mounted vehicle is taken. Otherwise the vehicle must be the
    // user's own, not yet selected, and no request may be open, or the selection would jump away
    // from the player's last choice.
    if (!Select<SelectedNode>().empty() && (!isOwn || awaited || item.Entity->HasComponentOf<SelectedMarker>())) return;
    MoveSelection(*item.Entity);
    ScheduleEventOfTypeOnNode<PreviewKindEvent>(item);
    const int place = screen ? PlaceOf(*screen->Its, *item.Entity) : -1;
    if (place < 0) return;
    // The vehicle is already mounted, so no ItemSelectedEvent is sent.
    screen->Its->SetIndex(place, true, false);
    ShowSelectedSlot(*screen->Its);
  }

  // OnItemChosen updates the screen before it moves the selection, so the right to rename must be
  // decided again once the marker is on the new vehicle.
  void AllowRenameOfSelected(ComponentAddedEvent&, SelectedNode&, All<ScreenNode> screen) { AllowRename(*screen->Its); }

  void BuySelected(ItemScreenBuySelectedEvent&, ScreenNode& screen) {
    if (screen.Its->EntryCount() == 0) return;
    auto slot = ItemService->GetOrCreateFor(*SlotViewAt(*screen.Its, screen.Its->Index)->ItemEntity);
    ItemPurchaseDialog::Find()->ShowWithPrice(slot, {}, slot->SecondaryPrice());
  }

  // Fills in the query that QueryDisplayName sends. A vehicle of another holder shows the kind of
  // that holder, if one is found in its player group; all others show their own name.
  void AnswerDisplayName(DisplayNameQuery& query, OwnedNode& item, All<UserNode> user) {
    auto* lender = GroupNodesOfType<PlayerGroupComponent, NodeWith<HolderKindComponent>>(*item.Entity).First();
    query.Text =
        lender && !IsHeldBy(*item.Entity, *user->Entity) ? platform::ToText(lender->Its->Kind) : item.Name->Name;
  }

  // The new name appears at once in the component and on the entry, without waiting for the
  // server.
  void ApplyRename(RenameRequestedEvent&, NodeWith<ItemRenameField>& field, All<SelectedNode> item,
                   All<ScreenNode> screen) {
    item->Name->Name = field.Its->Text();
    item->Name->NotifyChanged();
    if (int place = PlaceOf(*screen->Its, *item->Entity); place >= 0)
      SlotViewAt(*screen->Its, place)->Caption->SetContent(item->Name->Name);
  }

  // Also runs when a rename field or a name label appears, so one that is created after the
  // selection still gets the name.
  void ShowName(
      AnyOf<When<SlotChosenEvent, Node>, When<ComponentAddedEvent, SelectedNode>,
            When<ComponentAddedEvent, NodeWith<ItemRenameField>>, When<ComponentAddedEvent, NodeWith<SlotNameLabel>>>) {
    SelectedNode* item = NodesOfType<SelectedNode>().First();
    const std::string name = item ? QueryDisplayName(*item->Entity) : "";  // empty after the last slot was removed
    for (auto& field : NodesOfType<NodeWith<ItemRenameField>>()) field.Its->SetText(name);
    for (auto& label : NodesOfType<NodeWith<SlotNameLabel>>()) label.Its->Label->SetContent(name);
  }

 private:
  /// Asks the server to mount a vehicle. Even the mounted vehicle needs a request while the server still has to mount
  /// another vehicle.
  void Mount(IEntity& item) {
    // Example: A is mounted and the player picks B, then A again before the answer. B is awaited,
    // so A needs a new request although it is still mounted; otherwise the server would end with
    // B.
    const bool isAnotherAwaited = awaited && awaited.get() != &item;
    if (item.HasComponentOf<FlaggedMarker>() && !isAnotherAwaited) return;
    awaited = item.Share();
    ScheduleEventOfType<MountItemEvent>(item);
  }

  static std::vector<IEntity*> SortedItems() {
    std::vector<IEntity*> items;
    for (Node& item : NodesOfType<OwnedNode>()) items.push_back(item.Entity);
    for (Node& item : NodesOfType<ForSaleNode>()) items.push_back(item.Entity);
    for (Node& item : NodesOfType<LockedNode>()) items.push_back(item.Entity);
    SafeSort(items, [](IEntity* a, IEntity* b) { return EntityListComparer::Compare(*a, *b); });
    return items;
  }

  void Offer(ItemPager& pager, ForSaleNode& slot, UserNode& user) {
    // A slot for sale has at most one entry, and none while the user's vehicles fill its limit.
    if (PlaceOf(pager, *slot.Entity) >= 0 || IsFull(pager, *slot.Entity)) return;
    const int shown = pager.Index, place = Insert(pager, *slot.Entity, user);
    // An entry inserted at or before the visible one moves that one up. With entry 2 visible and
    // an insertion at 1, the index becomes 3 and the player sees the same slot. The very first
    // entry needs no shift.
    if (place <= shown && pager.EntryCount() > 1) pager.SetIndex(shown + 1, true, false);
    RefreshCaptions(pager);
  }
  // The place is the number of entries that sort before the item. It is counted before CreateSlot
  // appends the new entry at the end, and the entry is then moved there.
  int Insert(ItemPager& pager, IEntity& item, UserNode& user) {
    const auto place = static_cast<int>(std::ranges::count_if(
        SlotEntities(pager), [&](auto* slot) { return EntityListComparer::Compare(*slot, item) < 0; }));
    CreateSlot(pager, item, user)->GetTransform()->SetSiblingIndex(place);
    return place;
  }
  // Add selects the first entry before its Target is set here, so that selection sends no event.
  // Callers set LevelRequired themselves, and must call RefreshCaptions because the caption of an
  // empty slot is only provisional here.
  Ref<PagerSlotView> CreateSlot(ItemPager& pager, IEntity& item, UserNode& user) {
    auto view = pager.Add()->GetComponent<PagerSlotView>();
    view->ItemEntity = view->GetComponent<PagerEntryLink>()->Target = item.Share();
    view->IsOwned = item.HasComponentOf<OwnedMarker>();
    view->IsMine = IsHeldBy(item, *user.Entity);
    view->Caption->SetContent(view->IsOwned ? QueryDisplayName(item) : pager.LevelTemplate.Text());
    view->SetEmpty(!view->IsOwned);
    return view;
  }

  // Returns the first entry of the item, or -1 if it has none.
  static int PlaceOf(const ItemPager& pager, const IEntity& item) {
    const auto entities = SlotEntities(pager);
    const auto found = std::ranges::find(entities, &item);
    return found == entities.end() ? -1 : static_cast<int>(found - entities.begin());
  }
  static void Remove(ItemPager& pager, const IEntity& item) {
    // An item with LevelSlots can have several entries, so the search is repeated until none is
    // left.
    for (int place; (place = PlaceOf(pager, item)) >= 0;) pager.RemoveAt(place);
  }

  // Compares the limit with the entries of the user's own vehicles, leaving out those with
  // HiddenFromCount and those of other holders. The count comes from the pager, so it is right
  // only when the vehicles' entries are already there. A slot without CapacityLimited is never
  // full.
  static bool IsFull(const ItemPager& pager, const IEntity& freeSlot) {
    if (!freeSlot.HasComponentOf<CapacityLimited>()) return false;
    auto counts = [](auto& view) {
      return view->IsMine && !view->ItemEntity->template HasComponentOf<HiddenFromCount>();
    };
    return std::ranges::count_if(SlotViews(pager), counts) >= PartOf<Capacity>(freeSlot).Limit;
  }

  // The number is the position among all entries, starting at 1: after three vehicles, the first
  // empty slot gets 4. Each insertion or removal can change it, so callers run this afterwards.
  static void RefreshCaptions(const ItemPager& pager) {
    int position = 0;
    for (auto& view : SlotViews(pager)) {
      ++position;
      if (!view->IsOwned)
        view->Caption->SetContent(FormatText("{0} {1}", PartOf<ItemTextComponent>(*view->ItemEntity).Name, position));
    }
  }

  // Chooses what is shown below the strip: nothing for a vehicle, the level for a locked slot, and
  // the price for a free slot whose model has one. An empty pager gives a null view, which hides
  // both and forbids renaming.
  static void ShowSelectedSlot(ItemPager& pager) {
    Ref<PagerSlotView> view = pager.EntryCount() > 0 ? SlotViewAt(pager, pager.Index) : nullptr;
    const bool isFree = view && !view->IsOwned, isLocked = isFree && view->LevelRequired > 0;
    auto slot = isFree && !isLocked ? ItemService->GetOrCreateFor(*view->ItemEntity) : nullptr;
    const bool isForSale = slot && slot->HasPrice();
    pager.SetPriceShown(isForSale);
    pager.SetLockedShown(isLocked);
    AllowRename(pager);
    if (isForSale) pager.PriceLabel->Set(slot->SecondaryFullPrice(), slot->SecondaryPrice());
    if (isLocked) pager.LevelText->SetContent(FormatText(pager.LevelTemplate.Text(), view->LevelRequired));
  }

  /// Allows renaming only while the visible slot is selected, because the field contains the selected slot's name.
  static void AllowRename(const ItemPager& pager) {
    const Ref<PagerSlotView> view = pager.EntryCount() > 0 ? SlotViewAt(pager, pager.Index) : nullptr;
    const bool canRename = view && view->IsMine && view->ItemEntity->HasComponentOf<SelectedMarker>() &&
                           !view->ItemEntity->HasComponentOf<OfferReference>();
    for (const auto& name : pager.GetComponentsInChildren<ItemRenameField>(true))
      canRename ? name->EnableInput() : name->DisableInput();
  }

  // Takes the marker from the previous item first, so that two items are not selected at once. An
  // item that is already selected keeps its marker, and the handlers for a new selection do not
  // run again.
  static void MoveSelection(IEntity& next) {
    SelectedNode* previous = NodesOfType<SelectedNode>().First();
    if (previous && previous->Entity != &next) previous->Entity->RemoveComponentOf<SelectedMarker>();
    next.AddComponentIfAbsent<SelectedMarker>();
  }
  // If the user has no mounted vehicle, the selection stays as it is.
  static void SelectMounted(const IEntity& user) {
    for (MountedNode& item : NodesOfType<MountedNode>()) {
      if (item.Holder->UserId == user.Id()) return MoveSelection(*item.Entity);
    }
  }

  // AnswerDisplayName writes into the query while the event is being sent, so the text can be read
  // directly afterwards. It stays empty for an item that is not an OwnedNode.
  std::string QueryDisplayName(IEntity& item) {
    DisplayNameQuery query;
    ScheduleEvent(query, item);
    return query.Text;
  }

  std::shared_ptr<IEntity> awaited;  // slot that the server was asked to mount

  static inline Injected<ItemModelProvider> ItemService;
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 29, ItemScreenSystem);

constexpr float ArrowWidth = 48, RenameWidth = 176;
constexpr Vector2 EntrySize{320, 48};  // as wide as the pager's window

/// On the button with a slot's name: passes clicks on to the rename field.
struct NameClicks : Behaviour, IPointerClickHandler {
  void OnPointerClick(PointerEventData* data) override {
    GetComponentInParent<ItemRenameField>()->OnPointerClick(data);
  }
};

// Each entry has an entity of its own, which ForwardClick needs to find the entry of a clicked
// button. CreateSlot later fills in the item, the caption and the colour.
Ref<GameObject> SlotPrefab() {
  return GameObject::Prefab("VehicleSlot", [](GameObject& object) {
    Ui::Place(object, {0, 0.5f}, {}, EntrySize);
    object.AddComponent<PagerEntryLink>();
    auto view = object.AddComponent<PagerSlotView>();
    Ui::OwnEntity(object);
    Ref<Button> face = EntityEvents::AddButton<ItemScreenForwardEvent>(object, "Face");
    face->GetGameObject()->AddComponent<NameClicks>();
    view->Caption = face->GetComponentInChildren<Text>(true);
    view->Tint = face->GetComponent<Image>();
    view->Colors = {UiSurface::Ground, UiSurface::Raised};
    const Ref<SpriteByKeyImage> lock = Ui::Icon(*face->GetGameObject(), "Lock");
    lock->Key = "lock";
    view->LockObject = lock->GetGameObject();
    Ui::Place(*view->LockObject, {1, 0.5f}, {-24, 0}, {24, 24});
    view->WaitingSign = ItemUi::WaitingSign(*face->GetGameObject());
  });
}

/// Adds a place of fixed width. The place stays when the button in it is hidden.
GameObject& AddPlace(GameObject& row, std::string_view name, float width) {
  GameObject& place = *Ui::Child(row, name);
  place.AddComponent<LayoutElement>()->SetPreferredWidth(width);
  return place;
}
Ref<Button> AddArrow(GameObject& row, std::string_view holder, std::string_view name, std::string_view icon) {
  return ButtonLook::IconOnly(Ui::AddButton(AddPlace(row, holder, ArrowWidth), name), icon);
}

// The input starts inactive and disabled, and appears when BeginEdit runs. The source is the
// pager's entity, to which EndEdit sends the new name.
Ref<ItemRenameField> AddRenameField(GameObject& window, const Ref<EntityBehaviour>& source) {
  auto field = window.AddComponent<ItemRenameField>();
  field->EntitySource = source;
  field->Input = Ui::Input(window, "Input");
  field->Input->GetGameObject()->SetActive(false);
  field->Input->SetEnabled(false);
  return field;
}

// The order of the calls is the order in the row: left arrow, window, right arrow, rename button.
// The field name is assigned inside the window's lambda and is used after it.
void BuildStrip(GameObject& row, ItemPager& pager) {
  row.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
  pager.PreviousButton = AddArrow(row, "Left", "Previous", "back");
  Ref<ItemRenameField> name;
  Ui::Child(row, "Window", [&](GameObject& window) {
    UiSurface::Window(window);
    // The mask hides the neighbouring entries, which lie outside the window.
    window.AddComponent<Mask>();
    window.AddComponent<LayoutElement>()->SetPreferredWidth(EntrySize.X);
    GameObject& content = *Ui::Row(window, "Entries");
    pager.Content = Ui::Place(content, {0.5f, 0.5f}, {}, {0, EntrySize.Y});
    auto layout = content.GetComponent<HorizontalLayoutGroup>();
    // The entries keep their own width of 320, the width of the window, so one of them fills it.
    layout->SetChildControlWidth(false);
    layout->SetChildForceExpandWidth(false);
    // The input is added after the row of entries and is therefore drawn on top of the name.
    name = AddRenameField(window, pager.GetComponent<EntityBehaviour>());
    name->Names = content.AddComponent<CanvasGroup>();
  });
  pager.NextButton = AddArrow(row, "Right", "Next", "next");
  name->EditButton = Ui::AddButton(AddPlace(row, "Name", RenameWidth), "Edit", "items.slots.rename");
  name->Hint = Ui::Hidden(*pager.GetGameObject(), "Hint", [](GameObject& hint) {
    Ui::Label(hint, "Text", "items.slots.name_hint")->SetAlignment(TextAnchor::MiddleCenter);
  });
}

}  // namespace

Ref<ItemPager> BuildItemSlotScreen(GameObject& object) {
  // The entity must exist before BuildStrip, which hands the pager's EntityBehaviour to the rename
  // field.
  Ui::OwnEntity(object);
  object.AddComponent<CanvasGroup>();
  object.AddComponent<VerticalLayoutGroup>()->SetSpacing(Gap::Small);
  auto pager = object.AddComponent<ItemPager>();
  pager->EntryPrefab = SlotPrefab();
  // An entry of 320 pixels passes in about 0.2 s; the pager's default of 100 would take over 3 s.
  pager->GlideSpeed = 1500;
  Ui::Row(object, "Strip", [&](GameObject& row) { BuildStrip(row, *pager); });
  Ui::Row(object, "Offer", [&](GameObject& row) {
    const Ref<Button> buy = EntityEvents::AddButton<ItemScreenBuySelectedEvent>(row, "Buy", "items.containers.buy");
    buy->GetGameObject()->SetActive(false);
    pager->PriceLabel = ItemUi::AddPrice(buy, true);
    pager->LevelText = Ui::Label(row, "Level");
    pager->LevelText->SetAlignment(TextAnchor::MiddleCenter);
    pager->Animator = row.AddComponent<Animator>();
    pager->Animator->Controller = ItemUi::SwitchClips(ItemPager::PriceFlag, "Buy");
    // The lock has a layer of its own, so the level text and the price switch independently of
    // each other.
    pager->Animator->Controller.Layer("Lock");
    ItemUi::AddSwitch(pager->Animator->Controller, ItemPager::LockedFlag, "Level");
  });
  object.GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  // Runs before DropHere is added, so the highlight does not get the fixed height of a row.
  for (const auto& row : object.GetTransform()->Children()) ItemUi::SetHeight(*row->GetGameObject(), EntrySize.Y);
  auto highlights = object.AddComponent<SlotDragHighlights>()->Highlights = object.AddComponent<ToggleGroupSet>();
  highlights->ShownObjects = {Ui::Hidden(object, "DropHere")};
  return pager;
}

}  // namespace game
