/*
 * Shows the boosts as a grid of cards and lets the player use, buy or claim the selected one.
 * `ItemCardGridSystem` turns entity events into calls on the grid, which keeps a model for each
 * known item and a view for those that have a card. The models tell their cards about selection,
 * hover and lock through events. When items, prices or the selection change, `RefreshButtons`
 * decides which action the side column offers. `BuildItemCardGrid` creates the objects that the
 * grid works with.
 */
#include "menus/garage/item_card_grid.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/engine/event_dispatch.h"
#include "framework/system.h"
#include "menus/containers/container_rows.h"
#include "menus/garage/item_card_panel.h"
#include "menus/items/compact_amount_label.h"
#include "menus/items/item_collections.h"
#include "menus/items/item_highlight.h"
#include "menus/items/item_marks.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_model_views.h"
#include "menus/items/item_owner_list.h"
#include "menus/items/item_purchase_dialog.h"
#include "menus/items/item_ui.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/machine/input.h"
#include "platform/ui/ui.h"
#include "services/scene/scene_object_util.h"
#include "ui/animation/clips.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/entities/icon_views.h"
#include "ui/input/answer_wait.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/layout/object_pair.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/prices.h"
#include "ui/popups/popup_base.h"
#include "ui/popups/popup_window.h"
#include "ui/tooltips/tooltip_trigger.h"

namespace game {

namespace {

// The event comes back to the open grid through `ItemCardGridSystem::Refresh`, which removes
// missing items, updates the prices and sorts.
void AnnounceChange() { EventDispatch::ScheduleNew<ItemCardsChangedEvent>(); }

}  // namespace

void ItemCardView::Awake() { Button->OnClick.AddListener(this, &ItemCardView::OnClick); }

// From here on the card follows its model only through these listeners. It starts almost
// transparent and becomes opaque when the model sends `Shown`, so the caller has to send that
// event after the setup.
void ItemCardView::Setup(std::string_view iconKey, std::string_view gradeName, ItemCardModel& model) {
  ItemId = model.Market().Id();
  IconImage->SetKey(iconKey);
  BackgroundImage->SetByName(gradeName);
  model.Selected.AddListener(SelectedFrame, &GameObject::SetActive);
  model.Hovered.AddListener(HoverFrame, &GameObject::SetActive);
  model.InteractableChanged.AddListener(this, &ItemCardView::OnInteractableChanged);
  model.Shown.AddListener(this, &ItemCardView::OnShown);
  LockedOverlay->SetActive(false);
  SetAlpha(0.1f);
}

// A card shows either the price or the labels of an owned item. Call this again whenever
// `OwnedItem` changes.
void ItemCardView::ShowOwned(const ItemCardModel& model) {
  PriceRow->SetActive(!model.OwnedItem);
  UiExt::SetActive(OwnView, model.OwnedItem != nullptr);
  // Nothing to do if the right entity is attached, or if there is none and none is needed. This
  // avoids detaching and attaching the same entity on each refresh.
  if (OwnView->Entity == model.OwnedItem) return;
  OwnView->DetachEntity();
  if (model.OwnedItem) OwnView->AttachEntity(model.Owned());
}

/// Detaches the entities at once, because a new card for the same item may need them in this frame.
void ItemCardView::Discard() {
  // `true` includes inactive children. That matters for `OwnView`, which is inactive while the
  // item is not owned.
  for (auto& view : GetComponentsInChildren<EntityBehaviour>(true)) view->DetachEntity();
  SceneObjectUtil::Discard(GetGameObject());
}

void ItemCardView::OnShown() {
  IsShown = true;
  SetAlpha(1);
}

void ItemCardView::SetAlpha(float alpha) {
  for (auto& image : {IconImage, BackgroundImage}) image->GetComponent<Image>()->SetColor({1, 1, 1, alpha});
}

// Each click runs `ClickAction`, and the second click of a pair also runs `DoubleClickAction`. The
// time is then reset to 0, so that a third click begins a new pair. With a window of 0.3 s and
// clicks at 10.0, 10.2 and 10.3 s, only the click at 10.2 s is a second one.
void ItemCardView::OnClick() {
  ClickAction();
  const float now = Time::RealtimeSinceStartup();
  const bool isSecond = DoubleClickWindow > now - LastClickTime;
  LastClickTime = isSecond ? 0 : now;
  if (isSecond) DoubleClickAction();
}

// The id 0 means that no card is hovered.
void ItemCardView::TellHovered(EntityId item) const {
  ItemCardHoveredEvent hovered;
  hovered.ItemId = item;
  // The search starts at the parent, because the card has an `EntityBehaviour` of its own and
  // would otherwise find itself instead of the grid.
  auto grid = GetTransform()->Parent()->GetComponentInParent<EntityBehaviour>();
  if (grid && grid->Entity) grid->Entity->ScheduleEvent(hovered);
}

// The one place that ties a button to its method. `Awake` uses it for clicks on the buttons and
// `Activate` for a double click on a card, so both do the same.
std::array<ItemCardGrid::Action, 4> ItemCardGrid::Actions() const {
  return {{{ClaimButton, &ItemCardGrid::Claim},
           {UseButton, &ItemCardGrid::Use},
           {BuySecondaryButton, &ItemCardGrid::BuyWithSecondary},
           {BuyPrimaryButton, &ItemCardGrid::BuyWithPrimary}}};
}

void ItemCardGrid::Awake() {
  for (const Action& action : Actions()) {
    // The lambda copies the method pointer, because the array from `Actions` is gone after the
    // loop.
    action.Button->OnClick.AddListener([self = Ref<ItemCardGrid>(this), run = action.Run] {
      // The button can still be clicked while the popup fades out after the last card was removed.
      if (self->Find(self->SelectedId)) (*self.*run)(self->SelectedId);
    });
  }
}

// Returns null for an unknown id and for 0, which stands for no card. Callers rely on this instead
// of testing for 0 first. The pointer is valid only while the model stays in `Models`.
ItemCardModel* ItemCardGrid::Find(EntityId id) {
  auto* model = Models.Find(id);
  return model ? model->get() : nullptr;
}

// An id can be reported twice, by `Fill` and by `AddItem`, so known ids are skipped. A model
// without a card is kept as well, so that `RefreshCard` can add the card once the player owns the
// item.
void ItemCardGrid::AddItems(const std::vector<EntityId>& ids, int level) {
  for (EntityId id : ids) {
    auto model = std::dynamic_pointer_cast<ItemCardModel>(ModelSource->Find(id));
    if (!model || Models.Contains(id)) continue;
    if (HasCard(*model)) AddCard(model, level);
    Models.Add(id, model);
    // Sent after `AddCard`, because only then does the card listen and become opaque.
    model->Shown.Invoke();
  }
  SortCards();
  RefreshButtons();
}

// An owned item has a card in any case. Another item needs a living market entity, and either a
// price or a model that is always listed.
bool ItemCardGrid::HasCard(const ItemCardModel& model) {
  return model.OwnedItem || (model.Market().IsAlive() && (model.HasPrice() || model.IsAlwaysListed()));
}

void ItemCardGrid::AddCard(const std::shared_ptr<ItemCardModel>& model, int level) {
  const EntityId id = model->Market().Id();
  Ref<ItemCardView> view = CreateCardView(model->CardIconKey, model->GradeName(), *model);
  Ref<ItemCardGrid> self(this);
  // The lambda shares ownership of the model, so the card can still be sorted after the model has
  // left `Models`.
  view->SortIndexSource = [model] { return model->SortIndex; };
  view->ClickAction = [=] { self->Choose(id); };
  view->DoubleClickAction = [=] { self->Activate(id); };
  // An owned item is open at any level. With a required level of 10, a player at level 7 finds the
  // card locked unless the item is owned. This comes after the setup, so that the card hears of
  // the change.
  model->SetInteractable(model->OwnedItem || level >= model->RequiredLevel);
  // `RemoveCard` takes the card away through this callback.
  model->Removed = [=] { view->Discard(); };
  view->Title->SetContent(ItemTextFormat::NameWithGrade(*model, false, Grades.Texts()));
  Views[id] = view;
  // The secondary price wins if both are set. With a secondary price of 20 and a primary price of
  // 500, the card shows the gem. `ActionFor` follows the same order when it picks the button.
  view->Price->IsSecondary = model->SecondaryPrice() > 0;
  view->Currency->SetKey(view->Price->IsSecondary ? "gem" : "coin");
  view->Currency->GetComponent<Image>()->SetColor(view->Price->IsSecondary ? UiSurface::Gems : UiSurface::Coins);
  view->GetComponent<TooltipTriggerData>()->Entity = model->MarketEntity();
  view->GetComponent<EntityBehaviour>()->AttachEntity(model->Market());
  view->ShowOwned(*model);
}

Ref<ItemCardView> ItemCardGrid::CreateCardView(std::string_view iconKey, std::string_view gradeName,
                                               ItemCardModel& model) {
  // The model outlives its card: remove the listeners of the previous card.
  for (auto* event : {&model.Selected, &model.Hovered, &model.InteractableChanged}) event->RemoveAllListeners();
  // Separate from the loop, because `Shown` carries no value and so has another type than the
  // three events above.
  model.Shown.RemoveAllListeners();
  Ref<ItemCardView> view = Instantiate(CardPrefab, CardContainer);
  view->Setup(iconKey, gradeName, model);
  return view;
}

// Brings one card in line with its model: the card is removed, updated or added. When an owned
// item without a price is used up, the card goes but the model stays, and the card returns if the
// player gets the item again.
void ItemCardGrid::RefreshCard(EntityId id, int level) {
  if (!Find(id)) return;
  if (!HasCard(*Find(id))) return RemoveCard(id);
  if (Views.Contains(id)) {
    Views.At(id)->ShowOwned(*Find(id));
    RefreshButtons();
  } else {
    AddCard(Models.At(id), level);
  }
  Find(id)->Shown.Invoke();
  SortCards();
}

void ItemCardGrid::Hover(EntityId id) {
  // 0 is allowed although it has no model, because it means that the pointer has left the cards.
  if (id == HoveredId || (id != 0 && !Find(id))) return;
  if (auto* old = Find(HoveredId)) old->Hovered.Invoke(false);
  HoveredId = id;
  ReapplyHover();
  // If nothing is selected yet, the first hovered card becomes the selected one, so that the side
  // column has an item to describe. No `ItemCardSelectedEvent` is sent, because the player has not
  // clicked.
  if (id != 0 && SelectedId == 0) {
    SelectedId = id;
    Find(id)->Selected.Invoke(true);
    UpdatePrices(id);
  }
  RefreshButtons();
}

// Sends the hover state again without changing it.
void ItemCardGrid::ReapplyHover() {
  if (auto* model = Find(HoveredId)) model->Hovered.Invoke(true);
}

/// Selects the clicked card and sends an event. Hovering can already have selected the card, but without an event.
void ItemCardGrid::Choose(EntityId id) {
  // `Select` returns early for the selected card and would send nothing, so the event for that
  // case is sent below.
  if (id != SelectedId) return Select(id);
  if (Find(id)) EventDispatch::ScheduleNew<ItemCardSelectedEvent>(&Find(id)->OwnedOrMarket());
}

// The old card is told before `SelectedId` changes, because afterwards its id is lost. An unknown
// id leaves the selection as it is.
void ItemCardGrid::Select(EntityId id) {
  if (id == SelectedId || !Find(id)) return;
  if (auto* old = Find(SelectedId)) old->Selected.Invoke(false);
  SelectedId = id;
  Find(id)->Selected.Invoke(true);
  EventDispatch::ScheduleNew<ItemCardSelectedEvent>(&Find(id)->OwnedOrMarket());
  UpdatePrices(id);
  RefreshButtons();
}

// An owned item keeps its card even when its market item disappears. The card goes before the
// model, because `RemoveCard` still needs the model.
void ItemCardGrid::RemoveIfNotOwned(EntityId id) {
  ItemCardModel* model = Find(id);
  if (!model || model->OwnedItem) return;
  RemoveCard(id);
  Models.Remove(id);
}

// The id must have a model in `Models`, but it need not have a card.
void ItemCardGrid::RemoveCard(EntityId id) {
  // `exchange` clears the callback, so it runs once and no longer holds on to the discarded view.
  if (auto removed = std::exchange(Find(id)->Removed, nullptr)) removed();
  Views.Remove(id);
  // The hover is cleared before the selection moves to the hovered card. If 8 is selected and 5 is
  // hovered, removing 8 selects 5. If 8 is both, the selection becomes 0 and not the removed card.
  if (id == HoveredId) HoveredId = 0;
  if (id == SelectedId) {
    SelectedId = HoveredId;
    if (auto* next = Find(SelectedId)) next->Selected.Invoke(true);
    UpdatePrices(SelectedId);
  }
  RefreshButtons();
}

// The loop removes models while it runs, so it goes through the keys and looks each model up
// again.
void ItemCardGrid::RemoveMissing() {
  for (EntityId id : Models.Keys()) {
    auto market = Find(id)->MarketEntity();
    if (!market || !market->IsAlive()) RemoveIfNotOwned(id);
  }
}

void ItemCardGrid::Clear() {
  // If another card is hovered, it becomes the last selection. This has to happen while the models
  // still exist.
  Select(HoveredId);
  // Discards the views directly. `RemoveCard` would move the selection and refresh the buttons for
  // each card.
  for (auto& [id, view] : Views) view->Discard();
  Models.clear();
  Views.clear();
  HoveredId = SelectedId = 0;
}

// The labels belong to the buttons for the selected item, so other ids are ignored. An owned item
// is not for sale and leaves the labels unchanged.
void ItemCardGrid::UpdatePrices(EntityId id) {
  ItemCardModel* model = Find(id);
  if (id != SelectedId || !model || model->OwnedItem) return;
  SecondaryPriceLabel->Set(model->SecondaryFullPrice(), model->SecondaryPrice());
  PrimaryPriceLabel->Set(model->PrimaryFullPrice(), model->PrimaryPrice());
}

/// Updates the shown prices. Called in each frame, because the server changes prices without an event.
void ItemCardGrid::FollowPrices() {
  ItemCardModel* model = Find(SelectedId);
  if (!model || model->OwnedItem || !HasCard(*model)) return;
  // The labels hold the amounts last shown, so a frame without a change ends here.
  if (model->SecondaryPrice() == SecondaryPriceLabel->Amount && model->PrimaryPrice() == PrimaryPriceLabel->Amount)
    return;
  UpdatePrices(SelectedId);
  // A new price can also change the offered button, for example when the secondary price falls to
  // 0.
  RefreshButtons();
}

// Applies the same rule as `AddCard` to all models, also to those without a card.
void ItemCardGrid::UpdateInteractable(int level) {
  for (auto& model : Models.Values()) model->SetInteractable(model->OwnedItem || level >= model->RequiredLevel);
  RefreshButtons();
}

// Derives the whole side column from the current state. Call it after each change of the
// selection, hover, ownership, price or level.
void ItemCardGrid::RefreshButtons() {
  // `model` is null while the pointer is on the selected card, which hides the actions and shows
  // the other hint. `own` below ignores the hover, so the note about use stays visible.
  ItemCardModel* model = HoveredId == SelectedId ? nullptr : Find(SelectedId);
  UiExt::SetActive(EmptyNote, Views.empty());
  UiExt::SetActive(DetailsButton, model != nullptr);
  UiExt::SetActive(SelectedInfoButton, !model && !Views.empty());
  const ItemCardModel* own = Find(SelectedId);
  UiExt::SetActive(UseNote, own && own->OwnedItem);
  const bool isInUse = own && own->IsFlaggedOwned();
  const auto* stock = own && own->OwnedItem ? own->Owned().TryGetComponentOf<OwnedQuantityComponent>() : nullptr;
  const std::string note = (isInUse ? InUseKey : NotUsedKey).Text();
  // The quantity is added only from 2 on. With 3 pieces the text combines the note and the 3, and
  // with 1 piece it is the note alone.
  UseNote->SetContent(stock && stock->Quantity > 1 ? FormatText(StockKey.Text(), note, stock->Quantity) : note);
  UseNote->SetColor(isInUse ? UiSurface::Own : UiSurface::Main);
  UseButton->SetInteractable(!isInUse);
  const Ref<Component> offered = model ? ActionFor(*model) : nullptr;
  const Ref<Component> actions[] = {RequirementText, BuySecondaryButton, BuyPrimaryButton, UseButton, ClaimButton};
  // At most one of the five stays visible. If `offered` is null, all of them are hidden.
  for (auto& action : actions) UiExt::SetActive(action, action == offered);
}

// The order of the checks is the priority: owned, locked, secondary price, primary price, and at
// last the claim for an item without a price. The method also prepares the control that it
// returns, such as the text of the requirement.
Ref<Component> ItemCardGrid::ActionFor(ItemCardModel& model) {
  if (model.OwnedItem) {
    // The player may have got the item while its card was still locked.
    model.SetInteractable(true);
    return UseButton;
  }
  if (!model.Interactable) {
    RequirementText->SetContent(FormatText(RequirementKey.Text(), model.RequiredLevel));
    return RequirementText;
  }
  if (model.SecondaryPrice() > 0) return BuySecondaryButton;
  if (model.PrimaryPrice() > 0) return BuyPrimaryButton;
  // Without a source there is nothing to open, so the button is shown but cannot be clicked.
  ClaimButton->SetInteractable(ContainerLinks::SourceOf(model.Market()) != nullptr);
  return ClaimButton;
}

// Sorts twice: first the models, to number them, and then the card objects by these numbers.
// Models without a card get a number too, which leaves gaps but does not disturb the order.
void ItemCardGrid::SortCards() {
  auto models = Models.Values();
  SafeSort(models, [](const auto& a, const auto& b) { return a->CompareTo(*b); });
  for (int i = 0; i < std::ssize(models); ++i) models[i]->SortIndex = i;
  auto cards = CardContainer->GetComponentsInChildren<ItemCardView>(true);
  SafeSort(cards, [](const auto& a, const auto& b) { return a->SortIndexSource() < b->SortIndexSource(); });
  // Moving each card to the end in turn leaves them in sorted order, and the layout follows the
  // order of the children.
  for (auto& card : cards) card->GetTransform()->SetAsLastSibling();
  FitWindow();
}

/// Makes the window as high as its cards, up to `MostRows` rows. The player scrolls to the other cards.
void ItemCardGrid::FitWindow() {
  // Adding `Columns - 1` rounds up. With 4 columns, 9 cards give (9 + 3) / 4 = 3 rows. An empty
  // grid still gets the height of one row.
  const int rows = std::clamp((static_cast<int>(Views.size()) + Columns - 1) / Columns, 1, MostRows);
  // There is one gap less than there are rows.
  const float height = static_cast<float>(rows) * CardSize.Y + static_cast<float>(rows - 1) * Gap::Inside;
  ItemUi::SetHeight(*CardContainer->Parent()->GetGameObject(), height);
}

// Runs the action that the side column would offer. It asks `ActionFor` and does not look at the
// visible buttons, because these are hidden while the pointer is on the selected card, as it is
// during a double click.
void ItemCardGrid::Activate(EntityId id) {
  ItemCardModel* model = Find(id);
  if (!model || !model->Interactable) return;
  const Ref<Component> offered = ActionFor(*model);
  for (const Action& action : Actions()) {
    if (action.Button == offered) return (this->*action.Run)(id);
  }
}

// Precondition: the item is owned. `ActionFor` offers `UseButton` only in that case.
void ItemCardGrid::Use(EntityId id) {
  AnswerWait::DuringClick([&] { EventDispatch::ScheduleNew<MountItemEvent>(&Models.At(id)->Owned()); });
}

/// Returns a callback for the end of the purchase dialog. It opens the grid again, so that the player can use the new
/// boost or choose another. If the player has moved to another screen, the grid stays closed.
std::function<void()> ItemCardGrid::ShowAgain(EntityId asked) {
  // `state` is read now and compared when the dialog ends, which shows whether the player has
  // changed the screen in between. The grid may be gone by then, so it is held as a `Ref` and
  // tested.
  return [self = Ref<ItemCardGrid>(this), asked, state = ScreenStateManager::Instance()->State()] {
    AnnounceChange();
    const auto menu = ScreenStateManager::Instance();
    if (!self || !menu || menu->State() != state || BackOverride::IsTaken()) return;
    // While the purchase is still waiting for its answer, the grid stays closed.
    if (const auto item = ModelSource->Find(asked); item && item->PurchasePending) return;
    EventDispatch::ScheduleNew<ItemCardPanelEvent>();
    self->Select(asked);
  };
}

// Close the popup before the dialog opens: closing the popup releases the back action, which the dialog needs.
void ItemCardGrid::BuyWithPrimary(EntityId id) {
  // The shared pointer keeps the model alive even if closing the popup clears `Models`.
  auto item = Models.At(id);
  item->PurchasePending = false;  // the server can have refused an earlier purchase without an answer
  GetComponent<PopupBase>()->Close();
  ItemPurchaseDialog::Find()->Show(item, ShowAgain(id), PurchaseTitle(item->Name()), ShowAgain(id));
}
void ItemCardGrid::BuyWithSecondary(EntityId id) {
  auto item = Models.At(id);
  item->PurchasePending = false;  // the server can have refused an earlier purchase without an answer
  GetComponent<PopupBase>()->Close();
  ItemPurchaseDialog::Find()->ShowWithPrice(item, ShowAgain(id), item->SecondaryPrice(), 1, PurchaseTitle(item->Name()),
                                            true, ShowAgain(id));
}

// A failure to open the source is logged and goes no further, so the grid stays usable.
void ItemCardGrid::Claim(EntityId id) {
  try {
    ContainerLinks::OpenSourceOf(Models.At(id)->Market());
  } catch (const Error& error) {
    Debug::LogException(error);
  }
}

namespace {

/// Fills the grid of boosts and keeps it up to date.
class ItemCardGridSystem : public EntityLookup {
 public:
  using GridNode = NodeWith<ItemCardGrid>;
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
    Has<LevelComponent> Level;
  };
  // A boost matches only when its model is ready and both price components are present, because
  // `AddItems` needs the model and reads the prices from it.
  struct BoostNode : Node {
    Has<BoostMarker> Boost;
    Has<ItemModelReadyComponent> Ready;
    Has<PrimaryPriceComponent> Primary;
    Has<SecondaryPriceComponent> Secondary;
  };
  struct UsedNode : OwnedItemNode {
    Has<FlaggedMarker> Used;
  };
  struct IconNode : Node {
    Has<BoostMarker> Boost;
    Has<ItemIconComponent> Icon;
    Has<IconView> View;
  };
  struct TooltipNode : Node {
    Has<BoostMarker> Boost;
    Has<TooltipTriggerData> Asker;
    Has<ItemTextComponent> Text;
  };

  ItemCardGridSystem() {
    On<&ItemCardGridSystem::Fill>();
    OnLate<&ItemCardGridSystem::AddItem>();
    OnLate<&ItemCardGridSystem::RefreshCard>();
    OnLate<&ItemCardGridSystem::ShowUse>();
    On<&ItemCardGridSystem::RemoveItem>();
    On<&ItemCardGridSystem::Clear>();
    On<&ItemCardGridSystem::Hover>();
    On<&ItemCardGridSystem::ApplyLevel>();
    On<&ItemCardGridSystem::Refresh>();
    On<&ItemCardGridSystem::ShowIcon>();
    On<&ItemCardGridSystem::ShowTooltip>();
    On<&ItemCardGridSystem::FollowPrices>();
  }

  // Covers the boosts that exist when the grid opens. `AddItem` covers those that become ready
  // later.
  void Fill(ComponentAddedEvent&, GridNode& grid, All<NodeList<BoostNode>> boosts, All<UserNode> user) {
    std::vector<EntityId> ids;
    for (BoostNode& boost : boosts) ids.push_back(boost.Entity->Id());
    grid.Its->AddItems(ids, user->Level->Level);
  }
  void AddItem(ComponentAddedEvent&, BoostNode& boost, All<GridNode> grid, All<UserNode> user) {
    grid->Its->AddItems({boost.Entity->Id()}, user->Level->Level);
  }
  // An owned item is an entity of its own. The grid knows its cards by market item, so the link
  // supplies the id.
  void RefreshCard(AnyOf<ComponentAddedEvent, ComponentRemovedEvent>, OwnedItemNode& item, All<GridNode> grid,
                   All<UserNode> user) {
    grid->Its->RefreshCard(item.Link->MarketId, user->Level->Level);
  }
  // Putting an item to use or changing its count does not affect which cards exist, so refreshing
  // the side column is enough.
  void ShowUse(AnyOf<When<ComponentAddedEvent, UsedNode>, When<ItemCountChangedEvent, OwnedItemNode>>,
               All<GridNode> grid) {
    grid->Its->RefreshButtons();
  }
  void RemoveItem(ComponentRemovedEvent&, BoostNode& boost, All<GridNode> grid) {
    grid->Its->RemoveIfNotOwned(boost.Entity->Id());
  }
  void Clear(ComponentRemovedEvent&, GridNode& grid) { grid.Its->Clear(); }
  void Hover(ItemCardHoveredEvent& hovered, GridNode& grid) { grid.Its->Hover(hovered.ItemId); }
  void ApplyLevel(LevelChangedEvent&, UserNode& user, All<GridNode> grid) {
    grid->Its->UpdateInteractable(user.Level->Level);
  }

  // The missing items go first, so that prices and order are worked out for the remaining ones.
  // The hover is sent last, when the selection and the order are settled.
  void Refresh(ItemCardsChangedEvent&, Node&, All<GridNode> grid) {
    grid->Its->RemoveMissing();
    grid->Its->UpdatePrices(grid->Its->SelectedId);
    grid->Its->SortCards();
    grid->Its->ReapplyHover();
  }

  void FollowPrices(FrameEvent&, GridNode& grid) { grid.Its->FollowPrices(); }

  // `Select` ignores ids that the grid does not know, so an icon shown elsewhere leaves the
  // selection alone.
  void ShowIcon(ComponentAddedEvent&, IconNode& boost, All<Optional<GridNode>> grid) {
    boost.View->SetSpriteKey(boost.Icon->Key);
    if (grid) grid->Its->Select(boost.Entity->Id());
  }
  // A boost without a description gets no tooltip, so no empty box appears.
  void ShowTooltip(TooltipRequestEvent&, TooltipNode& boost) {
    if (boost.Text->Description.empty()) return;
    TooltipPresenter::Instance()->ShowAt(Input::MousePosition(), boost.Text->Description);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ItemCardGridSystem);

/// Adds the labels that only cards of owned items have.
void BuildOwnView(EntityBehaviour& view) {
  GameObject& object = *Ui::Fill(*view.GetGameObject())->GetGameObject();
  // Creates a hidden label between two corners, given as fractions of the view. From 0 to 0.11 and
  // from 0.11 to 0.22 are two strips that touch but do not overlap.
  auto add = [&](std::string_view name, std::string_view key, Vector2 low, Vector2 high) {
    Ref<Text> label = Ui::HiddenLabel(object, name, key);
    label->SetAlignment(TextAnchor::MiddleCenter);
    Ui::Span(*label->GetGameObject(), low, high);
    return label;
  };
  // The label "New" is next to the picture. The other labels are below the picture.
  object.AddComponent<NewItemMark>()->Mark = add("New", "items.new", {0.04f, 0.26f}, {0.34f, 0.46f})->GetGameObject();
  auto markers = object.AddComponent<DualMarkerView>();
  markers->FirstMarker = add("UsedUp", "items.used_up", {0, 0.11f}, {1, 0.22f});
  markers->SecondMarker = add("Owned", "items.owned", {0, 0}, {1, 0.11f});
}

// The frame starts hidden. The listeners from `ItemCardView::Setup` switch it on and off.
Ref<GameObject> AddFrame(GameObject& card, std::string_view name, const Color& color) {
  return Ui::Hidden(card, name, [&](GameObject& frame) { UiSurface::Frame(frame, color, 2); });
}

/// Adds the full price, crossed out, next to the reduced price.
void AddFullPrice(GameObject& row, CompactAmountLabel& price) {
  price.TotalText = Ui::Note(row, "Full");
  price.TotalObject = price.TotalText->GetGameObject();
  price.TotalObject->SetActive(false);
  // The line is a child of the price, so the two appear and disappear together. It covers the
  // height from 0.46 to 0.54, a thin strip through the middle.
  const Ref<Image> line = Ui::Picture(*price.TotalObject, "Line");  // crosses out the price
  line->SetColor(UiSurface::QuietText);
  Ui::Span(*line->GetGameObject(), {0, 0.46f}, {1, 0.54f});
}

Ref<ItemCardView> CardPrefab() {
  return GameObject::Prefab("ItemCard",
                            [](GameObject& object) {
                              Ui::Fill(object);
                              auto card = object.AddComponent<ItemCardView>();
                              card->Button = ButtonLook::Make(object);
                              card->BackgroundImage = Ui::Icon(object, "Background");
                              // `Names` and `Keys` must stay parallel: the same index holds a
                              // grade and its picture. A grade "rare" would get the key
                              // "card_rare", and `Setup` picks the picture by the name of the
                              // grade.
                              for (std::string_view grade : ItemCardModel::GradeNames) {
                                card->BackgroundImage->Names.emplace_back(grade);
                                card->BackgroundImage->Keys.push_back("card_" + std::string(grade));
                              }
                              card->IconImage = Ui::Icon(object, "Icon");
                              Ui::Place(*card->IconImage->GetGameObject(), {0.5f, 0.36f}, {}, {64, 64});
                              // Holds the market entity, which `AddCard` attaches.
                              object.AddComponent<EntityBehaviour>();
                              auto icon = object.AddComponent<IconView>();
                              icon->Icon = card->IconImage;
                              GameObject& picture = *card->IconImage->GetGameObject();
                              icon->NumberIcon = WidgetTree::NumberedIcon(picture, "Number", "level", 10);
                              Ui::Place(*icon->NumberIcon->GetGameObject(), {1, 0}, {}, {24, 24});
                              icon->NumberIcon->GetGameObject()->SetActive(false);
                              object.AddComponent<ItemModelView>();
                              object.AddComponent<TooltipTriggerData>();
                              object.AddComponent<TooltipTrigger>();
                              card->Title = Ui::Label(object, "Title");
                              card->Title->SetAlignment(TextAnchor::UpperCenter);
                              Ui::Span(*card->Title->GetGameObject(), {0.04f, 0.5f}, {0.96f, 0.96f});
                              card->PriceRow = Ui::Row(object, "Price", [&](GameObject& row) {
                                BoxLayout::Line(row)->SetChildAlignment(TextAnchor::MiddleCenter);
                                Ui::Span(row, {0, 0}, {1, 0.2f});
                                card->Currency = Ui::Icon(row, "Currency");
                                BoxLayout::KeepSize(*card->Currency->GetGameObject(), {24, 24});
                                const Ref<Text> price = Ui::Heading(row, "Amount");
                                price->SetLineBreaks(false);
                                card->Price = price->GetGameObject()->AddComponent<CompactAmountLabel>();
                                AddFullPrice(row, *card->Price);
                              });
                              // A second `EntityBehaviour`, because an owned item has two entities
                              // at once: the card itself stays on the market item, and this part
                              // shows the owned one.
                              card->OwnView = Ui::Add<EntityBehaviour>(object, "Own", &BuildOwnView);
                              // The frames and the lock are added last, because later children are
                              // drawn over earlier ones.
                              card->SelectedFrame = AddFrame(object, "Selected", UiSurface::Main);
                              card->HoverFrame = AddFrame(object, "Hovered", UiSurface::QuietText);
                              card->LockedOverlay = Ui::Hidden(object, "Locked", [](GameObject& locked) {
                                Ui::Picture(locked, "Shade")->SetColor(UiSurface::Shade);
                                const Ref<SpriteByKeyImage> lock = Ui::Icon(locked, "Lock");
                                lock->Key = "lock";
                                Ui::Place(*lock->GetGameObject(), {0.5f, 0.5f}, {}, {32, 32});
                              });
                            })
      ->GetComponent<ItemCardView>();
}

/// Adds a button that only shows a text. A click does nothing.
Ref<Button> AddHint(GameObject& side, std::string_view name, std::string_view key) {
  return Ui::Add<Button>(side, name, [&](Button& hint) {
    BoxLayout::Stack(*hint.GetGameObject(), 0);
    Ui::Label(*hint.GetGameObject(), "Text", key)->SetColor(UiSurface::QuietText);
  });
}

}  // namespace

void BuildItemCardGrid(GameObject& object) {
  MakePopup(object)->Controller = PopupClips(&PopupBase::FinishHide);
  auto popup = object.AddComponent<PopupBase>();
  auto grid = object.AddComponent<ItemCardGrid>();
  // The entity makes the grid visible to `ItemCardGridSystem`, and the cards send their hover
  // events to it.
  Ui::OwnEntity(object);
  grid->CardPrefab = CardPrefab();
  GameObject& body = ItemUi::DialogBody(object);
  constexpr float sideWidth = 320;
  // Counts one gap less than columns. With 4 columns of 120 and gaps of 10, the width is 480 + 30
  // = 510.
  constexpr float cardsWidth =
      ItemCardGrid::Columns * ItemCardGrid::CardSize.X + (ItemCardGrid::Columns - 1) * static_cast<float>(Gap::Inside);
  body.GetComponent<RectTransform>()->SetSizeDelta({cardsWidth + sideWidth + 3 * Gap::Groups, 0});
  Ui::Title(body, "Title", "items.boosts");
  grid->EmptyNote = Ui::Label(body, "Empty", "items.cards.none");
  Ui::Row(body, "Boosts", [&](GameObject& row) {
    // Without this the row would stretch its children beyond the fixed widths of the cards and the
    // side column.
    row.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
    row.GetComponent<HorizontalLayoutGroup>()->SetSpacing(Gap::Groups);
    row.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandHeight(false);
    Ui::Child(row, "Cards", [&](GameObject& window) {
      BoxLayout::KeepWidth(window, cardsWidth);
      GameObject& cards = *WidgetTree::BuildScrollView(window)->Content->GetGameObject();
      window.GetComponent<Image>()->SetColor(Color::Clear);
      auto layout = cards.AddComponent<GridLayoutGroup>();
      // `FitWindow` works out the rows from the same `Columns`, so the layout must not choose the
      // number of columns itself.
      layout->SetConstraint(GridConstraint::FixedColumnCount);
      layout->SetConstraintCount(ItemCardGrid::Columns);
      layout->SetCellSize(ItemCardGrid::CardSize);
      layout->SetSpacing({Gap::Inside, Gap::Inside});
      // The content grows with all its rows, while `FitWindow` limits the window around it. The
      // difference is what the player can scroll.
      cards.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
      grid->CardContainer = cards.GetTransform();
    });
    Ui::Column(row, "Side", [&](GameObject& side) {
      BoxLayout::KeepWidth(side, sideWidth);
      side.GetComponent<LayoutElement>()->SetFlexibleHeight(
          1);  // other buttons appear above "Close", which keeps its place
      const auto column = side.GetComponent<VerticalLayoutGroup>();
      column->SetChildForceExpandHeight(false);
      column->SetChildAlignment(TextAnchor::LowerCenter);
      grid->DetailsButton = AddHint(side, "Details", "items.cards.details");
      grid->SelectedInfoButton = AddHint(side, "SelectedInfo", "items.cards.selected");
      // The requirement and the four action buttons share this place in the column, because
      // `RefreshButtons` shows at most one of them.
      grid->RequirementText = Ui::Label(side, "Requirement");
      grid->UseNote = Ui::HiddenLabel(side, "UseNote");
      grid->BuySecondaryButton = Ui::MakeMain(Ui::AddButton(side, "BuySecondary", "items.containers.buy"));
      // `UpdatePrices` writes to this label, and `FollowPrices` compares its amount with the
      // model.
      grid->SecondaryPriceLabel = ItemUi::AddPrice(grid->BuySecondaryButton, true);
      grid->BuyPrimaryButton = Ui::MakeMain(Ui::AddButton(side, "BuyPrimary", "items.containers.buy"));
      grid->PrimaryPriceLabel = ItemUi::AddPrice(grid->BuyPrimaryButton, false);
      grid->UseButton = Ui::MakeMain(Ui::AddButton(side, "Use", "items.cards.use"));
      grid->ClaimButton = Ui::AddButton(side, "Claim", "items.cards.claim");
      Ui::Action(side, "Close", "items.close", popup, &PopupBase::Close);
    });
  });
}

}  // namespace game
