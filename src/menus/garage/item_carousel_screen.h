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

/// One property of a hull or weapon.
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
  Ref<AnimatedFloatText> LevelDisplay;  // its parent shows for an owned item
  Ref<Animator> StateAnimator;
  Ref<PricePairView> PrimaryPriceView, SecondaryPriceView;  // each beside its button
  Ref<Text> RequirementText, RequirementAltText;
  LocalizedKey RequirementKey{"items.requirement_coins"}, RequirementAltKey{"items.requirement_alt"};
  Ref<Button> OpenButton, KindOneButton, KindZeroButtonA, KindZeroButtonB;
  Ref<Button> MountButton;
  Ref<Text> MountedNote;             // in its place
  Ref<Button> HullsTab, WeaponsTab;  // above it; may be none
  Ref<ItemScreenNavigator> Navigator;
  FIELDS(Behaviour, NameText, CaptionText, DescriptionText, DetailRows, LevelDisplay, StateAnimator, PrimaryPriceView,
         SecondaryPriceView, RequirementText, RequirementAltText, RequirementKey, RequirementAltKey, OpenButton,
         KindOneButton, KindZeroButtonA, KindZeroButtonB, MountButton, MountedNote, HullsTab, WeaponsTab, Navigator)
  std::shared_ptr<IEntity> ReselectEntity;  // of the market; the next fill selects it
  Ref<ItemTileView> CurrentView;
  ItemList Items;
  std::function<void()> PendingAction;
  bool SelectionForHost = false;  // the selection was handed on: going back asks for nothing

  std::shared_ptr<ItemViewModel> DefaultItemA, DefaultItemB;  // the mounted hull and weapon

  static Ref<ItemCarouselScreen> Instance();  // none outside of the menu

  void OpenItemEntryA() { OpenItemEntryA(DefaultItemA); }
  void OpenItemEntryA(std::shared_ptr<ItemViewModel> item);  // the hulls, at this one
  void OpenItemEntryB() { OpenItemEntryB(DefaultItemB); }
  void OpenItemEntryB(std::shared_ptr<ItemViewModel> item);  // the weapons

  void PlaceOffer(const Ref<Button>& button);  // a way to the offer for an item that is not owned

  Ref<SnapItemSelector> Selector();
  std::shared_ptr<ItemModelAccessors> SelectedItem();

  using ItemSource = ItemList (ItemModelProvider::*)() const;
  /// Fills it whenever it appears. What comes to the source while it shows joins the others.
  void SetPendingAction(ItemList items, std::shared_ptr<ItemViewModel> selection, ItemSource source = nullptr);
  void RunPendingAction();
  void Drop(const std::shared_ptr<ItemViewModel>& item);  // it is no longer sold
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
