#pragma once

#include "menus/items/container_models.h"
#include "net/protocol/shared_marker.h"
#include "ui/text/localization.h"

namespace platform {
class Animator;
class Text;
}  // namespace platform

namespace game {

class ContainerContentsList;
class CountedAmountRow;
class ItemTileView;
class OneShotEffectPlayer;
class SnapItemSelector;

// On a container that only the players of one season or league can see.
struct BoundItemMarker : PlainComponent, SharedMarker {};
struct ItemBindingComponent : PlainComponent, SharedMarker {
  EntityId Value = 0;  // id of the season or league; 0 if all players see the container
  FIELDS(PlainComponent, Value)
};
// On the user: the player's season or league.
struct ActiveBindingMarker : PlainComponent, SharedMarker {};
struct ActiveBindingComponent : PlainComponent, SharedMarker {
  EntityId Value = 0;
  FIELDS(PlainComponent, Value)
};

/// Shows a row of containers that the player has or can buy, and the selected container above the row.
class ItemGridScreen : public Behaviour {
 public:
  static constexpr std::string_view OwnedParam = "Owned", ContentsParam = "Contents";

  Ref<SnapItemSelector> Selector;
  Ref<Text> NameText, CountText;
  Ref<Text> TitleText;  // name of the container; replaces the offer while the contents are visible
  LocalizedKey CountKeyOne{"items.containers.one"}, CountKeyMany{"items.containers.many"},
      CountKeyFew{"items.containers.many"};
  LocalizedKey TitleKey{"items.containers.open"}, VariantTitleKey{"items.containers.open_all"};
  Ref<GameObject> OwnedAnimatorObject;
  Ref<Text> CaptionText;
  Ref<GameObject> OpenOneButton;   // visible if the player has several pieces
  Ref<GameObject> ContentsButton;  // visible if the contents are known
  Ref<CountedAmountRow> PrimaryPriceRow;
  std::vector<Ref<CountedAmountRow>> BundleRows;
  Ref<ContainerContentsList> ContentsList;
  Ref<Animator> ContentsAnimator;
  Ref<GameObject> BuyPanel;
  Ref<GameObject> DescriptionPanel;  // shown instead of an empty list of contents
  Ref<Text> DescriptionName, DescriptionText;
  Ref<GameObject> NoItems;
  bool ShowVariants = false;
  FIELDS(Behaviour, Selector, NameText, CountText, TitleText, CountKeyOne, CountKeyMany, CountKeyFew, TitleKey,
         VariantTitleKey, OwnedAnimatorObject, CaptionText, OpenOneButton, ContentsButton, PrimaryPriceRow, BundleRows,
         ContentsList, ContentsAnimator, BuyPanel, DescriptionPanel, DescriptionName, DescriptionText, NoItems,
         ShowVariants)
  std::shared_ptr<ItemViewModel> Selected;
  bool ContentsShown = false;
  ItemList Items;

  static inline Injected<ItemModelProvider> Catalog;

  void Rebuild();
  void ShowItem(const Ref<ItemTileView>& tile);
  void Refresh();                                             // called when the player's containers change
  void Drop(const ItemViewModel& item);                       // removes an item that is no longer sold
  void FollowCount(const ContainerItemViewModel& container);  // shows how many of the selected container the player has
  std::string CountPhrase(int count) const;

  void BuyPrimary();
  void BuyBundle(int index);
  void OpenSelected();
  void OpenOneOfSelected();
  void ShowContents();
  void ShowContentsOfSelected();
  void HideContentsHint();

  void OnEnable() override { Rebuild(); }
  void Update() override;
  void OnDisable() override;

 private:
  bool IsListed(const ItemViewModel& item) const;
  std::shared_ptr<ContainerItemViewModel> SelectedContainer() const;
  void ShowCount(const ContainerItemViewModel& container);
  void OfferOpening(const ContainerItemViewModel& container) const;  // shows or hides the buttons that open it
  static bool CanOpen(const ContainerItemViewModel& container);
  static std::vector<std::int32_t> PricesOf(const ItemViewModel& item);
  void ShowPrices(const ItemViewModel& item);
  void ShowBundles(const ItemViewModel& item);
  void CloseContents();

  bool wasOpening = false;
  std::size_t knownCount = 0;  // number of all containers at the last Rebuild
  std::vector<std::int32_t> shownPrices;
  std::function<void()> ShowAgain(bool wasOpened);
  void ShowOrSelect(const std::shared_ptr<ContainerItemViewModel>& container);
};

/// Plays when a container is opened.
class ContainerOpenEffect : public Behaviour, public IComponent {
 public:
  Ref<OneShotEffectPlayer> Player;
  FIELDS(Behaviour, Player)
};

Ref<ItemGridScreen> BuildContainerScreen(GameObject& object, bool showsVariants);

}  // namespace game
