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

// A container can be bound to a season or league: then only its players see it.
struct BoundItemMarker : PlainComponent, SharedMarker {};
struct ItemBindingComponent : PlainComponent, SharedMarker {
  EntityId Value = 0;  // 0: none
  FIELDS(PlainComponent, Value)
};
// On the user.
struct ActiveBindingMarker : PlainComponent, SharedMarker {};
struct ActiveBindingComponent : PlainComponent, SharedMarker {
  EntityId Value = 0;
  FIELDS(PlainComponent, Value)
};

/// The containers that the player has or can buy, in a row, and the selected one beside it.
class ItemGridScreen : public Behaviour {
 public:
  static constexpr std::string_view OwnedParam = "Owned", ContentsParam = "Contents";

  Ref<SnapItemSelector> Selector;
  Ref<Text> NameText, CountText;
  Ref<Text> TitleText;  // the name once more, in place of the offer while the contents show
  LocalizedKey CountKeyOne{"items.containers.one"}, CountKeyMany{"items.containers.many"},
      CountKeyFew{"items.containers.many"};
  LocalizedKey TitleKey{"items.containers.open"}, VariantTitleKey{"items.containers.open_all"};
  Ref<GameObject> OwnedAnimatorObject;
  Ref<Text> CaptionText;
  Ref<CountedAmountRow> PrimaryPriceRow;
  std::vector<Ref<CountedAmountRow>> BundleRows;
  Ref<ContainerContentsList> ContentsList;
  Ref<Animator> ContentsAnimator;
  Ref<GameObject> BuyPanel;
  Ref<GameObject> DescriptionPanel;  // in place of an empty list of contents
  Ref<Text> DescriptionName, DescriptionText;
  Ref<GameObject> NoItems;
  bool ShowVariants = false;
  FIELDS(Behaviour, Selector, NameText, CountText, TitleText, CountKeyOne, CountKeyMany, CountKeyFew, TitleKey,
         VariantTitleKey, OwnedAnimatorObject, CaptionText, PrimaryPriceRow, BundleRows, ContentsList, ContentsAnimator,
         BuyPanel, DescriptionPanel, DescriptionName, DescriptionText, NoItems, ShowVariants)
  std::shared_ptr<ItemViewModel> Selected;
  bool ContentsShown = false;
  ItemList Items;

  static inline Injected<ItemModelProvider> Catalog;

  void Rebuild();
  void ShowItem(const Ref<ItemTileView>& tile);
  void Refresh();                                             // what the player has or can buy is another
  void Drop(const ItemViewModel& item);                       // it is no longer sold
  void FollowCount(const ContainerItemViewModel& container);  // the player has more of it, or less
  std::string CountPhrase(int count) const;

  void BuyPrimary();
  void BuyBundle(int index);
  void OpenSelected();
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
  static bool CanOpen(const ContainerItemViewModel& container);
  static std::vector<std::int32_t> PricesOf(const ItemViewModel& item);
  void ShowPrices(const ItemViewModel& item);
  void ShowBundles(const ItemViewModel& item);
  void CloseContents();

  bool wasOpening = false;
  std::size_t knownCount = 0;  // of all containers, when it was filled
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
