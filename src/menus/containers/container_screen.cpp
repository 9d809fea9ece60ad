/*
 * Runs the screen on which the player browses, buys and opens containers, and builds its objects.
 * Selecting a tile leads to `ShowItem`, which fills in the name, count, prices and contents of
 * that container. The screen has two views, the offer and the opened contents, and `ContentsShown`
 * tells which one is active; leaving the contents takes `CloseContents` and then `Rebuild`.
 * Purchases and openings end in a callback that shows the container again. Changes arrive in two
 * ways: a system forwards events about the player's items, and `Update` polls for what has no
 * event.
 */
#include "menus/containers/container_screen.h"

#include <algorithm>

#include "audio/players/sound_prefabs.h"
#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/containers/container_contents.h"
#include "menus/containers/showroom.h"
#include "menus/items/item_collections.h"
#include "menus/items/item_highlight.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_purchase_dialog.h"
#include "menus/items/item_tile_view.h"
#include "menus/items/item_ui.h"
#include "menus/items/item_use.h"
#include "menus/items/item_view_model.h"
#include "menus/items/snap_item_selector.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/user/current_user.h"
#include "platform/animation/animator.h"
#include "platform/graphics/particles.h"
#include "platform/ui/ui.h"
#include "ui/animation/one_shot_effect_player.h"
#include "ui/animation/particle_graphic.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_ext.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/prices.h"
#include "ui/text/localization.h"
#include "ui/text/plural_forms.h"

namespace game {

REGISTER(BoundItemMarker);
REGISTER(ItemBindingComponent);
REGISTER(ActiveBindingMarker);
REGISTER(ActiveBindingComponent);

namespace {

// An item counts as bound elsewhere if its binding is set and differs from the user's active one.
// With binding 7, a user whose active binding is 7 gets false, and a user with 9 or with no active
// binding gets true. A binding of 0 means none. Without a current user the answer is false.
bool IsBoundElsewhere(const IEntity& item) {
  auto user = CurrentUser::Entity();
  if (!user || !item.HasComponentOf<BoundItemMarker>()) return false;
  const EntityId binding = PartOf<ItemBindingComponent>(item).Value;
  return binding != 0 &&
         !(user->HasComponentOf<ActiveBindingMarker>() && PartOf<ActiveBindingComponent>(*user).Value == binding);
}

}  // namespace

// A container that is neither owned nor on sale is left out, so a tile can vanish when the last
// one is used up. The cast requires that the catalog set holds nothing but containers.
bool ItemGridScreen::IsListed(const ItemViewModel& item) const {
  const bool canBeHad =
      ContainerItemViewModel::OwnedCount(item) >= 1 || item.HasPrice() || ContainerItemViewModel::BundleOffers(item);
  return canBeHad && Cast<const ContainerItemViewModel>(item).IsVariant == ShowVariants &&
         !IsBoundElsewhere(item.Market());
}

void ItemGridScreen::Rebuild() {
  // This resets just the flag. The animation, the showroom and the Back override are undone by
  // `CloseContents`, which must run first if the contents are open.
  ContentsShown = false;
  HideContentsHint();
  BuyPanel->SetActive(true);
  UiExt::SetActive(TitleText, false);
  Items = Catalog->ItemSetC();
  // Counted before the filter, because `Update` compares it with the unfiltered set. With 12
  // containers of which 9 are listed, a stored 9 would cause a rebuild in each frame.
  knownCount = Items.size();
  std::erase_if(Items, [&](auto& item) { return !IsListed(*item); });
  ItemViewModel::Sort(Items);
  Selector->SetItems(Items);
  Selector->SelectionChanged = [self = Ref<ItemGridScreen>(this)](auto& tile) { self->ShowItem(tile); };
  // A marked item comes first, then the previous selection if it is still listed, then the first
  // tile. With an empty list the selection becomes null, and the text for an empty shop replaces
  // the details.
  auto chosen = std::ranges::find_if(Items, &ItemViewModel::HasMarkerEither);
  if (chosen == Items.end()) chosen = std::ranges::find(Items, Selected);
  Selected = chosen != Items.end() ? *chosen : Items.empty() ? nullptr : Items.front();
  Selector->SelectEntity(Selected, true);
  UiExt::SetActive(ContentsAnimator, !Items.empty());
  NoItems->SetActive(Items.empty());
}

// Handles a new selection, and is also called directly to renew the details of the selected tile.
// A tile with an item of another type throws.
void ItemGridScreen::ShowItem(const Ref<ItemTileView>& tile) {
  auto container = std::dynamic_pointer_cast<ContainerItemViewModel>(tile->Item);
  if (!container) ThrowNullReference("container");
  Selected = container;
  NameText->SetContent(container->Name());
  TitleText->SetContent(container->Name());
  ShowCount(*container);
  ShowPrices(*container);

  const bool hasContents = !container->Contents.empty();
  // The list of contents and the description occupy the same area, so exactly one of them is
  // active.
  UiExt::SetActive(ContentsList, hasContents);
  ContentsButton->SetActive(hasContents);
  DescriptionPanel->SetActive(!hasContents);
  if (hasContents) return ContentsList->Show(container, false);
  DescriptionName->SetContent(container->Name());
  DescriptionText->SetContent(container->Description());
}

void ItemGridScreen::ShowCount(const ContainerItemViewModel& container) {
  const int count = ContainerItemViewModel::OwnedCount(container);
  CountText->SetContent(CountPhrase(count));
  CaptionText->SetContent((container.IsVariant && count > 1 ? VariantTitleKey : TitleKey).Text());
  OfferOpening(container);
}

// The main button is switched through the animator, the other one directly. Opening a single
// container is offered from two owned ones upwards. Call this after anything that changes the
// count or the opening state.
void ItemGridScreen::OfferOpening(const ContainerItemViewModel& container) const {
  OwnedAnimatorObject->GetComponent<Animator>()->SetBool(OwnedParam, CanOpen(container));
  OpenOneButton->SetActive(CanOpen(container) && ContainerItemViewModel::OwnedCount(container) > 1);
}

// A container that is being opened cannot be opened again until its rewards have arrived.
bool ItemGridScreen::CanOpen(const ContainerItemViewModel& container) {
  return ContainerItemViewModel::OwnedCount(container) > 0 && !container.IsBeingOpened();
}

/// Shows the new count, but not while a container is being opened: its rewards have not arrived yet.
void ItemGridScreen::FollowCount(const ContainerItemViewModel& container) {
  // Compares addresses, so a change to a container that is not selected leaves the display alone.
  if (Selected.get() == &container && !container.IsBeingOpened()) ShowCount(container);
}

// Flattens all prices into one list that can be compared as a whole. Prices of 100, 120 and 10
// with a bundle of 5 for 45 give {100, 120, 10, 5, 45}. A new price shown on the screen must be
// added here, or `Update` will not notice its changes.
std::vector<std::int32_t> ItemGridScreen::PricesOf(const ItemViewModel& item) {
  std::vector<std::int32_t> prices{item.PrimaryPrice(), item.PrimaryFullPrice(), item.SecondaryPrice()};
  if (auto* offers = ContainerItemViewModel::BundleOffers(item)) {
    for (auto [size, price] : *offers) prices.insert(prices.end(), {size, price});
  }
  return prices;
}

void ItemGridScreen::ShowPrices(const ItemViewModel& item) {
  // The snapshot is taken together with the display; otherwise `Update` would see a difference in
  // each frame.
  shownPrices = PricesOf(item);
  UiExt::SetActive(PrimaryPriceRow, item.PrimaryPrice() > 0);
  if (item.PrimaryPrice() > 0) PrimaryPriceRow->Set(1, item.PrimaryFullPrice(), item.PrimaryPrice());
  ShowBundles(item);
}

void ItemGridScreen::ShowBundles(const ItemViewModel& item) {
  std::vector<Ref<CountedAmountRow>> shown;
  if (auto* offers = ContainerItemViewModel::BundleOffers(item)) {
    for (auto [size, price] : *offers) {
      // Offers beyond the available rows are not shown.
      if (shown.size() == BundleRows.size()) break;
      shown.push_back(BundleRows[shown.size()]);
      // The second number is the cost without the bundle: 10 pieces at 50 each make 500, next to a
      // bundle price of, say, 400. The multiplication wraps on overflow.
      shown.back()->Set(size, WrapMul(size, item.SecondaryPrice()), price);
    }
  }
  for (std::size_t i = 0; i < BundleRows.size(); ++i) UiExt::SetActive(BundleRows[i], i < shown.size());
  SafeSort(shown, [](auto& a, auto& b) { return a->StoredAmount < b->StoredAmount; });
  // Moving the rows to the end one after another leaves them in sorted order. `BundleRows` itself
  // keeps its order, because each button has its index in it built in.
  for (auto& row : shown) row->GetTransform()->SetAsLastSibling();
}

std::string ItemGridScreen::CountPhrase(int count) const {
  const PluralForm form = PluralForms::FormFor(count);
  return FormatText((form == PluralForm::One   ? CountKeyOne
                     : form == PluralForm::Few ? CountKeyFew
                                               : CountKeyMany)
                        .Text(),
                    count);
}

// Closes the contents before the rebuild, so a change to the player's containers returns the
// screen to the offer.
void ItemGridScreen::Refresh() {
  if (ContentsShown) CloseContents();
  Rebuild();
}

// Rebuilds just if the withdrawn item is a tile or a card of the contents, since a rebuild would
// otherwise close the contents for nothing.
void ItemGridScreen::Drop(const ItemViewModel& item) {
  const auto cards = ContentsList->GetComponentsInChildren<ContentItemCard>();
  if (std::ranges::count(Items, &item, &std::shared_ptr<ItemViewModel>::get) > 0 ||
      std::ranges::any_of(cards, [&](auto& card) { return card->Item.get() == &item; }))
    Refresh();
}

// Needs a selected tile, because the view is used without a check. Like `ShowItem`, it throws if
// the item is not a container.
std::shared_ptr<ContainerItemViewModel> ItemGridScreen::SelectedContainer() const {
  auto container = std::dynamic_pointer_cast<ContainerItemViewModel>(Selector->SelectedView()->Item);
  if (!container) ThrowNullReference("container");
  return container;
}

void ItemGridScreen::BuyPrimary() { ItemPurchaseDialog::Find()->Show(SelectedContainer(), ShowAgain(false)); }

// The index is the position in `BundleRows` that was bound to the button when it was built. The
// amount and number are read from the row, so the dialog gets what the player saw.
void ItemGridScreen::BuyBundle(int index) {
  const CountedAmountRow& row = *At(BundleRows, index);
  const std::string name = SelectedContainer()->Name();
  const bool isPlain = name == Localization::Get("items.category.container");  // avoids "20 crates: Crate"
  ItemPurchaseDialog::Find()->ShowWithPrice(SelectedContainer(), ShowAgain(false), row.StoredAmount, row.Number,
                                            CountPhrase(row.Number) + (isPlain ? "" : ": " + name));
}

void ItemGridScreen::OpenSelected() {
  const std::shared_ptr<ContainerItemViewModel> container = SelectedContainer();
  if (!CanOpen(*container)) return;  // the button is still visible while it fades out
  container->Open(ShowAgain(true));
  // Evaluated again right after the request, so that the buttons go away while the container is
  // being opened.
  OfferOpening(*container);
}

/// Adds a request to the owned containers until the rewards arrive.
void ItemGridScreen::OpenOneOfSelected() {
  const std::shared_ptr<ContainerItemViewModel> container = SelectedContainer();
  const std::shared_ptr<IEntity> owned = container->OwnedItem;
  owned->RemoveComponentIfPresent<UseOneRequestComponent>();  // of a request that was never answered
  // The wait is set up before the request component is added, so an answer cannot come before
  // something waits for it.
  container->AwaitRewards([owned, showAgain = ShowAgain(true)] {
    // The entity may be gone by now, for instance when the last container was used up.
    if (owned->IsAlive()) owned->RemoveComponentIfPresent<UseOneRequestComponent>();
    showAgain();
  });
  OfferOpening(*container);
  owned->AddComponentOf<UseOneRequestComponent>();
}

// Makes the callback for the end of a purchase or an opening, which can come much later. It
// remembers the container that is selected now, not the one selected at that time. The container
// is held weakly, so a pending callback does not keep it alive, and nothing happens if it or the
// screen is gone.
std::function<void()> ItemGridScreen::ShowAgain(bool wasOpened) {
  return [self = Ref<ItemGridScreen>(this), changed = std::weak_ptr(SelectedContainer()), wasOpened] {
    auto container = changed.lock();
    if (!self || !container) return;
    if (wasOpened) self->OfferOpening(*container);
    // An inactive screen is left alone, as there is no visible tile to select.
    if (self->GetGameObject()->ActiveInHierarchy()) self->ShowOrSelect(container);
  };
}

// Another container is selected, which shows it through the selection handler. If it is already
// selected, its details are renewed directly, together with the owned marks that new rewards may
// have changed.
void ItemGridScreen::ShowOrSelect(const std::shared_ptr<ContainerItemViewModel>& container) {
  if (!Selector->HasSelection() || Selector->SelectedView()->Item != container)
    return Selector->SelectEntity(container, false);
  ShowItem(Selector->SelectedView());
  for (auto& card : ContentsList->GetComponentsInChildren<ContentItemCard>()) card->RefreshOwned();
}

void ItemGridScreen::ShowContents() {
  // A second call does nothing, so the Back override is not taken twice.
  if (std::exchange(ContentsShown, true)) return;
  Showroom::IsBesideContents = true;
  BuyPanel->SetActive(false);
  UiExt::SetActive(TitleText, true);
  ContentsAnimator->SetBool(ContentsParam, true);
  ContentsList->RefreshHint();
  // Back must also rebuild, because `CloseContents` does not bring the offer panel back or hide
  // the second title.
  BackOverride::Take(this, [this] {
    CloseContents();
    Rebuild();
  });
}

void ItemGridScreen::ShowContentsOfSelected() {
  // The view is opened before the list is filled: a card that is selected on the way checks
  // `ContentsShown` to decide about the paint hint.
  ShowContents();
  ContentsList->Show(SelectedContainer(), true);
}

void ItemGridScreen::CloseContents() {
  ContentsShown = false;
  Showroom::IsBesideContents = false;
  // `OnDisable` also leads here, possibly when the animator has already been destroyed.
  if (ContentsAnimator) ContentsAnimator->SetBool(ContentsParam, false);
  BackOverride::Leave(*this);
}

/// Polls for new containers, and for prices, which the server changes without an event.
void ItemGridScreen::Update() {
  // Waits while the contents are open, since a rebuild would leave that view. A smaller set does
  // not count here; withdrawn items are handled by `Drop`.
  if (!ContentsShown && Catalog->ItemSetC().size() > knownCount) Rebuild();
  const auto market = Selected ? Selected->MarketEntity() : nullptr;
  // Nothing may be selected, or the market entity may have been removed while its model is still
  // held.
  if (!market || !market->IsAlive()) return;
  if (PricesOf(*Selected) != shownPrices) ShowPrices(*Selected);
  const auto& container = Cast<const ContainerItemViewModel>(*Selected);
  const bool isOpening = container.IsBeingOpened();
  // True just in the frame in which the opening ends: the old state is true and the new one false.
  // The count is then shown even if `FollowCount` had skipped it during the opening.
  if (std::exchange(wasOpening, isOpening) && !isOpening) ShowCount(container);  // needed if the server did not answer
}

void ItemGridScreen::OnDisable() {
  // Without this, the Back override and the showroom flag would outlast the screen.
  if (ContentsShown) CloseContents();
}

void ItemGridScreen::HideContentsHint() { ContentsList->HideHint(); }

namespace {

/// Plays the effect of an opened container, and updates the screen when the player's items change.
class ContainerScreenSystem : public EntityLookup {
 public:
  using EffectNode = NodeWith<ContainerOpenEffect>;

  ContainerScreenSystem() {
    On<&ContainerScreenSystem::StartEffect>();
    On<&ContainerScreenSystem::EndEffect>();
    OnLate<&ContainerScreenSystem::NotifyOwned>();  // late, so that the item's model is up to date
    OnLate<&ContainerScreenSystem::RemoveTile>();   // late, so that the item's model is up to date
    OnLate<&ContainerScreenSystem::FollowCount>();
    OnLate<&ContainerScreenSystem::MarkContents>();
    On<&ContainerScreenSystem::DropItem>();
  }

  void StartEffect(RewardsReceivedEvent&, Node& user, All<NodeList<EffectNode>> effects) {
    // The effect runs on all screens that have one, whichever of them started the opening.
    for (EffectNode& effect : effects) effect.Its->Player->Play();
    ScheduleEventOfTypeOnNode<ItemCardsChangedEvent>(user);
  }
  void EndEffect(ItemSelectedEvent&, Node&, All<NodeList<EffectNode>> effects) {
    for (EffectNode& effect : effects) effect.Its->Player->PlayEnd();
  }

  void NotifyOwned(ComponentAddedEvent&, OwnedItemNode& item) {
    const auto container = ContainerOf(item);
    // Items that are not containers end here, as does a container whose model does not know its
    // owned item yet.
    if (!container || !container->OwnedItem) return;
    ItemCardSystem::SendCardEvent(*container->OwnedItem);
    for (auto& screen : Object::FindObjectsOfType<ItemGridScreen>()) screen->FollowCount(*container);
  }
  void RemoveTile(ComponentRemovedEvent&, OwnedItemNode& item) {
    // Losing an owned container can take its tile off the list, so a new count would not be
    // enough.
    if (!ContainerOf(item)) return;
    for (auto& screen : Object::FindObjectsOfType<ItemGridScreen>()) screen->Refresh();
  }
  void FollowCount(ItemCountChangedEvent&, OwnedItemNode& item) {
    const auto container = ContainerOf(item);
    if (!container) return;
    for (auto& screen : Object::FindObjectsOfType<ItemGridScreen>()) screen->FollowCount(*container);
  }
  /// Marks owned items in the list of contents, but not while the container is being opened: this would reveal the
  /// reward.
  void MarkContents(AnyOf<ComponentAddedEvent, ComponentRemovedEvent>, OwnedItemNode&) {
    // Runs for an owned item of any type, because a container's contents are mostly not containers
    // themselves.
    for (auto& screen : Object::FindObjectsOfType<ItemGridScreen>()) {
      const auto shown = std::dynamic_pointer_cast<ContainerItemViewModel>(screen->Selected);
      if (!shown || shown->IsBeingOpened()) continue;
      for (auto& card : screen->ContentsList->GetComponentsInChildren<ContentItemCard>()) card->RefreshOwned();
    }
  }
  void DropItem(ItemWithdrawnEvent& withdrawn, Node&) {
    for (auto& screen : Object::FindObjectsOfType<ItemGridScreen>()) screen->Drop(*withdrawn.Item);
  }

 private:
  // Finds the shared model through the market id of the owned item. The result is null if the
  // catalog has no such item or if it is not a container.
  static std::shared_ptr<ContainerItemViewModel> ContainerOf(OwnedItemNode& item) {
    return std::dynamic_pointer_cast<ContainerItemViewModel>(ItemGridScreen::Catalog->Find(item.Link->MarketId));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ContainerScreenSystem);

// The number of buttons, and so the highest number of bundle offers that can be shown at once.
constexpr int BundleRowCount = 4;
constexpr float OfferWidth = 400, ContentsWidth = 640;

Ref<CountedAmountRow> AddPriceRow(const Ref<Button>& button, bool isSecondary) {
  GameObject& object = *button->GetGameObject();
  object.AddComponent<HorizontalLayoutGroup>();
  auto row = object.AddComponent<CountedAmountRow>();
  row->CaptionKey = {"items.containers.buyFor"};
  // Fetched before the price is added, so that the search finds the button's own text and not one
  // inside the price.
  row->CaptionText = object.GetComponentInChildren<Text>(true);
  row->Amount = ItemUi::Price(object, "Price", isSecondary);
  return row;
}

/// Adds a burst of particles in all directions, in front of the window with the rewards.
Ref<ParticleSystem> AddBurst(GameObject& object) {
  Ref<ParticleSystem> system;
  Ui::Child(object, "Burst", [&](GameObject& burst) {
    auto canvas = burst.AddComponent<Canvas>();
    // With its own sorting order, the burst is drawn above canvases with an order below 50,
    // wherever it is in the object tree.
    canvas->OverrideSorting = true;
    canvas->SortingOrder = 50;
    system = burst.AddComponent<ParticleSystem>();
    // ParticleGraphic draws the particles on the screen, so the renderer is off.
    burst.AddComponent<ParticleSystemRenderer>()->Enabled = false;
    system->Main.StartLifetime = 0.9f;
    // At 600 units per second for 0.9 seconds, a particle flies about 540 units.
    system->Main.StartSpeed = 600;
    system->Main.StartSize = 8;
    system->Main.StartColor.Color = UiSurface::Main;
    // No steady flow: the 60 to 80 particles come from the single burst at the start.
    system->Emission.RateOverTimeMultiplier = 0;
    system->Emission.Bursts = {{.Time = 0, .MinCount = 60, .MaxCount = 80}};
    system->Shape.Type = 0;
    auto graphic = burst.AddComponent<ParticleGraphic>();
    graphic->Particles = system;
    graphic->RaycastTarget = false;
  });
  return system;
}

void BuildOpenEffect(GameObject& object) {
  Ui::OwnEntity(object);
  UiSurface::Frame(*Ui::Child(object, "Glow"), UiSurface::Main, 4);
  auto player = object.AddComponent<ContainerOpenEffect>()->Player = object.AddComponent<OneShotEffectPlayer>();
  const Ref<AudioMixerGroup>& group = GameMixers::Get().MenuSounds;
  player->StartSound = AddSound(*object.Child("StartSound"), {"ContainerOpens", 1.5f, group});
  player->EndSound = AddSound(*object.Child("EndSound"), {"ContainerShows", 1.2f, group});
  // These names must match the states of the controller below.
  player->EndStateA = "Rest";
  player->EndStateB = "Fading";
  player->Particles = {AddBurst(object)};
  // The effect lies over the screen, but clicks pass through to the buttons beneath.
  object.AddComponent<CanvasGroup>()->BlocksRaycasts = false;
  player->Animator = object.AddComponent<Animator>();
  // The glow appears in 0.2 seconds, stays for 3 and fades in 0.2, about 3.4 seconds in all. The
  // end trigger starts the fading earlier. Afterwards the controller is back in "Rest" and can be
  // started again.
  Controller& clips = player->Animator->Controller;
  clips.State("Rest").Write(&CanvasGroup::Alpha, 0, 0);
  clips.State("Glowing", 0.2f).On(OneShotEffectPlayer::StartTrigger).Write(&CanvasGroup::Alpha, 0, 1).Then("Lit");
  clips.State("Lit", 3).Write(&CanvasGroup::Alpha, 1, 1).Then("Fading");
  clips.State("Fading", 0.2f)
      .On(OneShotEffectPlayer::EndTrigger)
      .Write(&CanvasGroup::Alpha, 1, 0)
      .At(0, &ParticleSystem::Stop)  // so that the next container starts a new burst
      .Then("Rest");
}

void BuildBuyPanel(GameObject& panel, const Ref<ItemGridScreen>& screen) {
  UiSurface::Window(panel);
  BoxLayout::Stack(panel, Gap::Groups);
  panel.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
  screen->NameText = Ui::Title(panel, "Name");
  screen->CountText = Ui::Label(panel, "Count");
  screen->CountText->SetColor(UiSurface::QuietText);
  screen->OwnedAnimatorObject = Ui::Child(panel, "Owned", [&](GameObject& owned) {
    // The fixed height keeps the rows below in place when the button inside is hidden.
    BoxLayout::KeepHeight(owned, 56);
    screen->CaptionText = Ui::MakeMain(Ui::Action(owned, "Open", {}, screen, &ItemGridScreen::OpenSelected))
                              ->GetComponentInChildren<Text>(true);
    // "Open" is the name of the button created above; both must be changed together.
    owned.AddComponent<Animator>()->Controller = ItemUi::SwitchClips(ItemGridScreen::OwnedParam, "Open");
  });
  screen->OpenOneButton =
      Ui::Action(panel, "OpenOne", "items.containers.open_one", screen, &ItemGridScreen::OpenOneOfSelected)
          ->GetGameObject();
  screen->PrimaryPriceRow = AddPriceRow(Ui::Action(panel, "Buy", {}, screen, &ItemGridScreen::BuyPrimary), false);
  Ui::Column(panel, "Bundles", [&](GameObject& bundles) {
    BoxLayout::Stack(bundles, 0);
    // The loop index equals the position at which the row is added, which `BuyBundle` relies on.
    for (int i = 0; i < BundleRowCount; ++i) {
      screen->BundleRows.push_back(AddPriceRow(
          Ui::Action(bundles, FormatText("Bundle{0}", i), {}, screen, &ItemGridScreen::BuyBundle, i), true));
    }
  });
  screen->ContentsButton =
      Ui::Action(panel, "Look", "items.containers.contents", screen, &ItemGridScreen::ShowContentsOfSelected)
          ->GetGameObject();
}

}  // namespace

// Builds the whole screen: the selected container in the upper three quarters, the tiles in the
// lowest one. The flag decides whether it lists the variants or the other containers.
Ref<ItemGridScreen> BuildContainerScreen(GameObject& object, bool showsVariants) {
  Ui::Child(object, "Opening", &BuildOpenEffect);
  auto screen = object.AddComponent<ItemGridScreen>();
  screen->ShowVariants = showsVariants;
  Ui::Child(object, "Selected", [&](GameObject& selected) {
    // Both anchors are at the middle, so the offsets alone set the width: 400 + 640 plus the gap,
    // half of it on each side.
    constexpr float halfWidth = (OfferWidth + Gap::Groups + ContentsWidth) / 2;
    Ui::Span(selected, {0.5f, 0.25f}, {0.5f, 1});
    selected.GetComponent<RectTransform>()->SetOffsetMin({-halfWidth, Gap::Inside});
    selected.GetComponent<RectTransform>()->SetOffsetMax({halfWidth, -Gap::Groups});
    screen->ContentsAnimator = selected.AddComponent<Animator>();
    screen->ContentsAnimator->Controller = ItemUi::SwitchClips(ItemGridScreen::ContentsParam, "Back");
    screen->BuyPanel = Ui::Column(selected, "Offer", [&](GameObject& panel) { BuildBuyPanel(panel, screen); });
    screen->BuyPanel->GetComponent<RectTransform>()->SetPivot({0.5f, 1});
    UiArea rest, offer = rest.CutLeft(OfferWidth, Gap::Groups);
    offer.CutTop(0).Place(*screen->BuyPanel);  // no height, because the panel is as high as its children
    // The Back button and the second title use the same space as the offer panel, which is hidden
    // while the contents are open.
    offer.CutTop(48, Gap::Groups).Place(*ItemUi::BackButton(selected)->GetGameObject());
    screen->TitleText = Ui::Title(offer.CutTop(48).Add(selected, "Opened"), "Name");
    UiExt::SetActive(screen->TitleText, false);
    screen->ContentsList = BuildContainerContentsList(*Ui::Child(selected, "Contents"));
    screen->DescriptionPanel = Ui::Column(selected, "Description", [&](GameObject& panel) {
      BoxLayout::Stack(panel, Gap::Inside);
      screen->DescriptionName = Ui::Heading(panel, "Name");
      screen->DescriptionText = Ui::Label(panel, "Text");
    });
    // Both get the same area, because `ShowItem` activates just one of them.
    for (auto& side : {screen->ContentsList->GetGameObject(), screen->DescriptionPanel}) rest.Place(*side);
  });
  const Ref<Text> empty = Ui::Heading(object, "Empty", "store.nothingOnOffer");
  empty->SetAlignment(TextAnchor::MiddleCenter);
  screen->NoItems = empty->GetGameObject();
  Ui::Child(object, "Tiles", [&](GameObject& tiles) {
    Ui::Span(tiles, {0, 0}, {1, 0.25f});
    screen->Selector = SnapItemSelector::Build(tiles, ItemTilePrefab());
  });
  return screen;
}

}  // namespace game
