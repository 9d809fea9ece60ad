#pragma once

#include "framework/event.h"
#include "menus/items/item_card_model.h"
#include "menus/items/item_text_format.h"
#include "platform/ui/event_handlers.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace game {

class AmountLabel;
class CompactAmountLabel;
class EntityBehaviour;
class ItemModelProvider;
class SpriteByKeyImage;

/// To the ItemCardGrid: the pointer has entered or left a card.
struct ItemCardHoveredEvent : EcsEvent {
  EntityId ItemId = 0;  // 0 when the pointer leaves a card
};

/// Shows an item of the market as a card. A child object shows the player's own item.
class ItemCardView : public Behaviour, public IPointerEnterHandler, public IPointerExitHandler {
 public:
  Ref<platform::Button> Button;
  Ref<SpriteByKeyImage> IconImage, BackgroundImage;
  Ref<GameObject> SelectedFrame, HoverFrame, LockedOverlay;
  Ref<GameObject> PriceRow;  // hidden if the player owns the item
  Ref<Text> Title;
  Ref<CompactAmountLabel> Price;
  Ref<EntityBehaviour> OwnView;
  float DoubleClickWindow = 0.2f;  // seconds
  Ref<SpriteByKeyImage> Currency;  // icon in front of the price
  FIELDS(Behaviour, Currency, Button, IconImage, BackgroundImage, SelectedFrame, HoverFrame, LockedOverlay, PriceRow,
         Title, Price, OwnView, DoubleClickWindow)
  std::function<void()> ClickAction = [] {}, DoubleClickAction = [] {};
  std::function<int()> SortIndexSource = [] { return 0; };
  EntityId ItemId = 0;
  bool IsShown = false;
  float LastClickTime = 0;

  void Setup(std::string_view iconKey, std::string_view gradeName, ItemCardModel& model);
  void ShowOwned(const ItemCardModel& model);
  void Discard();
  void OnShown();
  void OnInteractableChanged(bool value) { LockedOverlay->SetActive(!value); }
  void OnClick();

  void Awake() override;
  void OnPointerEnter(PointerEventData*) override { TellHovered(ItemId); }
  void OnPointerExit(PointerEventData*) override { TellHovered(0); }

 private:
  void SetAlpha(float alpha);
  void TellHovered(EntityId item) const;
};

/// Shows items as cards, and buttons for the selected item. Needs a `PopupBase` on the same object.
class ItemCardGrid : public Behaviour, public IComponent {
 public:
  static constexpr int Columns = 3, MostRows = 3;
  static constexpr Vector2 CardSize{208, 232};

  Ref<ItemCardView> CardPrefab;
  Ref<Transform> CardContainer;
  Ref<AmountLabel> SecondaryPriceLabel, PrimaryPriceLabel;
  Ref<Button> BuySecondaryButton, BuyPrimaryButton, UseButton, DetailsButton, SelectedInfoButton, ClaimButton;
  Ref<Text> RequirementText, EmptyNote;
  Ref<Text> UseNote;  // says whether the selected item is in use
  LocalizedKey RequirementKey{"items.requirement"}, PurchaseTitleKey{"items.cards.purchase_title"};
  LocalizedKey NotUsedKey{"items.cards.not_used"}, InUseKey{"items.cards.in_use"};
  LocalizedKey StockKey{"items.cards.stock"};  // appends the number of pieces to the note
  GradeSuffixKeys Grades;
  FIELDS(Behaviour, CardPrefab, CardContainer, SecondaryPriceLabel, PrimaryPriceLabel, BuySecondaryButton,
         BuyPrimaryButton, UseButton, DetailsButton, SelectedInfoButton, ClaimButton, RequirementText, EmptyNote,
         RequirementKey, PurchaseTitleKey, Grades, UseNote, NotUsedKey, InUseKey, StockKey)
  OrderedMap<EntityId, std::shared_ptr<ItemCardModel>> Models;
  OrderedMap<EntityId, Ref<ItemCardView>> Views;
  EntityId HoveredId = 0, SelectedId = 0;  // 0 if no card is hovered or selected

  static inline Injected<ItemModelProvider> ModelSource;

  // All ids are those of the market's items. Unknown ids are ignored.
  void AddItems(const std::vector<EntityId>& ids, int level);
  void RefreshCard(EntityId id, int level);
  void RemoveIfNotOwned(EntityId id);
  void RemoveCard(EntityId id);  // keeps the item's model
  void RemoveMissing();
  void Clear();
  void Hover(EntityId id);
  void ReapplyHover();
  void Select(EntityId id);
  void Choose(EntityId id);  // called when the player clicks a card
  void UpdatePrices(EntityId id);
  void FollowPrices();
  void UpdateInteractable(int level);
  void RefreshButtons();
  void SortCards();

  void Activate(EntityId id);  // called when the player double-clicks a card
  void Use(EntityId id);
  void BuyWithPrimary(EntityId id);
  void BuyWithSecondary(EntityId id);
  void Claim(EntityId id);
  std::string PurchaseTitle(std::string_view name) const { return FormatText(PurchaseTitleKey.Text(), name); }

  void Awake() override;

 private:
  std::function<void()> ShowAgain(EntityId asked);
  ItemCardModel* Find(EntityId id);
  static bool HasCard(const ItemCardModel& model);
  void AddCard(const std::shared_ptr<ItemCardModel>& model, int level);
  Ref<ItemCardView> CreateCardView(std::string_view iconKey, std::string_view gradeName, ItemCardModel& model);
  Ref<Component> ActionFor(ItemCardModel& model);
  void FitWindow();

  struct Action {
    Ref<Button> Button;
    void (ItemCardGrid::*Run)(EntityId item);
  };
  std::array<Action, 4> Actions() const;
};

/// Builds the grid as a popup, which is closed at first.
void BuildItemCardGrid(GameObject& object);

}  // namespace game
