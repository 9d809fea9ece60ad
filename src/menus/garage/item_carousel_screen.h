#pragma once

#include "framework/injected.h"
#include "menus/items/item_model_provider.h"
#include "ui/menu/screen_events.h"
#include "ui/text/localization.h"

namespace platform {
class Animator;
class Button;
class Text;
}  // namespace platform

namespace game {

class AnimatedFloatText;
class ItemScreenNavigator;
class ItemTileView;
class PricePairView;
class RevealPairTween;
class SnapItemSelector;
class StatValueLabel;

/// Shows one property of a hull or weapon.
class DetailRowView : public Behaviour {
 public:
  Ref<StatValueLabel> Value;
  Ref<RevealPairTween> Bar;
  FIELDS(Behaviour, Value, Bar)
};

/// Shows the hulls, or the weapons, one at a time.
class ItemCarouselScreen : public Behaviour {
 public:
  static constexpr std::string_view OwnedFlag = "Owned";

  Ref<Text> NameText, CaptionText, DescriptionText;
  std::vector<Ref<DetailRowView>> DetailRows;
  Ref<AnimatedFloatText> LevelDisplay;  // its parent object is only visible for owned items
  Ref<Animator> StateAnimator;
  Ref<PricePairView> PrimaryPriceView, SecondaryPriceView;  // each on the object of its buy button
  Ref<Text> RequirementText, RequirementAltText;
  LocalizedKey RequirementKey{"items.requirement_coins"}, RequirementAltKey{"items.requirement_alt"};
  Ref<Button> OpenButton, KindOneButton, KindZeroButtonA, KindZeroButtonB;
  Ref<Button> MountButton;
  Ref<Text> MountedNote;             // replaces `MountButton` if the item is mounted
  Ref<Button> HullsTab, WeaponsTab;  // tabs above the carousel; optional
  Ref<ItemScreenNavigator> Navigator;
  FIELDS(Behaviour, NameText, CaptionText, DescriptionText, DetailRows, LevelDisplay, StateAnimator, PrimaryPriceView,
         SecondaryPriceView, RequirementText, RequirementAltText, RequirementKey, RequirementAltKey, OpenButton,
         KindOneButton, KindZeroButtonA, KindZeroButtonB, MountButton, MountedNote, HullsTab, WeaponsTab, Navigator)
  std::shared_ptr<IEntity> ReselectEntity;  // market item that the carousel selects when it is filled next
  Ref<ItemTileView> CurrentView;
  ItemList Items;
  std::function<void()> PendingAction;
  bool SelectionForHost = false;  // the player has mounted an item, so going back keeps it selected

  std::shared_ptr<ItemViewModel> DefaultItemA, DefaultItemB;  // the mounted hull and weapon

  static Ref<ItemCarouselScreen> Instance();  // null outside the menu

  void OpenItemEntryA() { OpenItemEntryA(DefaultItemA); }
  void OpenItemEntryA(std::shared_ptr<ItemViewModel> item);  // shows the hulls and selects `item`
  void OpenItemEntryB() { OpenItemEntryB(DefaultItemB); }
  void OpenItemEntryB(std::shared_ptr<ItemViewModel> item);  // shows the weapons and selects `item`

  void PlaceOffer(const Ref<Button>& button);  // places the button for the item's offer next to the buy buttons

  Ref<SnapItemSelector> Selector();
  std::shared_ptr<ItemModelAccessors> SelectedItem();

  using ItemSource = ItemList (ItemModelProvider::*)() const;
  /// Sets the items that fill the carousel whenever the screen appears. New items of `source` are added while the
  /// screen is visible.
  void SetPendingAction(ItemList items, std::shared_ptr<ItemViewModel> selection, ItemSource source = nullptr);
  void RunPendingAction();
  void Drop(const std::shared_ptr<ItemViewModel>& item);  // removes an item that is no longer sold
  void ShowItem(const Ref<ItemTileView>& view);
  void Refresh();
  void ClearCurrentView() { CurrentView = nullptr; }

  void OpenByKind();
  void OpenSubScreen1();
  void OpenSubScreen2();
  void OpenSubScreen4();
  void BuyWithPrimary();
  void BuyWithSecondary();
  void OnItemPurchased(ItemViewModel& item);
  bool HandToHost();  // mounts the selected item

  static inline Injected<ItemModelProvider> ItemActionSource;

  void Awake() override;
  void OnEnable() override { RunPendingAction(); }
  void OnDisable() override { ClearCurrentView(); }
  void Update() override;

 private:
  void OpenItemEntry(std::string_view key, ScreenCode code, std::shared_ptr<ItemViewModel> item, ItemSource items);
  void FillCarousel(const std::shared_ptr<ItemViewModel>& selection);
  void ListNewItems();
  std::function<void()> CompletePurchase();
  void ShowDetails(const ItemModelAccessors& item);
  void ShowPrices(const ItemViewModel& item);
  void ShowMounted(const ItemModelAccessors& item);

  Ref<SnapItemSelector> selectorCache;
  ItemSource itemSource = nullptr;
};

Ref<ItemCarouselScreen> BuildItemCarousel(GameObject& object);

}  // namespace game
