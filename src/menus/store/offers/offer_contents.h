#pragma once

#include "content/pictures/sprite_by_key_image.h"
#include "menus/store/offers/offer_countdown.h"
#include "menus/store/store_panel.h"

namespace game {

/// On an offer with a card on the home screen: the main item of the offer.
struct OfferMainItemComponent : PlainComponent, SharedMarker {
  EntityId Item = 0;
  std::string Name, Text;
  std::int32_t Count = 0;
  FIELDS(PlainComponent, Item, Name, Text, Count)
};

/// To an offer: asks for the names and icons of its contents.
struct OfferContentsRequest : EcsEvent {
  explicit OfferContentsRequest(std::vector<EntityId> ids) : Ids(std::move(ids)) {}
  std::vector<EntityId> Ids;

  // The answers.
  OrderedMap<EntityId, std::string> Names, Icons;
  OrderedMap<EntityId, bool> Flags;  // whether the item has a grade
  OrderedMap<EntityId, std::int32_t> Grades;
  OrderedSet<EntityId> ExtraIds;  // items that the player already owns
  std::string ExtraName, ExtraIcon, AmountName, AmountIcon, MainName, MainIcon, MainText;
  std::int32_t MainCount = 0;
  bool HideExtra = false, HideAmount = false;  // true if the main row already shows this currency
  EntityId MainId = 0;
};

struct OfferContentRow : Behaviour {
  Ref<Text> NameText, Count;
  Ref<SpriteByKeyImage> Icon, Grade;
  Ref<Behaviour> Frame;
  FIELDS(Behaviour, NameText, Count, Icon, Grade, Frame)
};

/// Shows the contents of an offer, with its price and the remaining time.
class OfferContentsPanel : public StorePanelBase {
 public:
  Ref<OfferContentRow> RowPrefab;
  Ref<Transform> MainRowParent, RowsParent;
  Ref<Text> TitleText, Label1Text, Label2Text, PriceText, MainText;
  FIELDS(StorePanelBase, RowPrefab, MainRowParent, RowsParent, TitleText, Label1Text, Label2Text, PriceText, MainText)
  std::shared_ptr<IEntity> Offer;

  static Ref<OfferContentsPanel> Build(GameObject& parent);  // adds an inactive panel with its own entity
  void SetOffer(std::shared_ptr<IEntity> offer);
  Ref<GameObject> AddRow(std::string_view name, std::int64_t count, const Ref<Transform>& parent,
                         std::string_view iconKey, bool showGrade = false, int gradeIndex = 0) const;
  void AddMainRow(std::string_view name, std::int64_t count, std::string_view iconKey) const;
  void ClearRows() const;
  void Fill(IEntity& offer) const;
  void Hide() { GetGameObject()->SetActive(false); }
  void Buy() { OpenPurchase(*Offer); }
  void Leave();
  void LeaveIfShown();

  void OnEnable() override;
  void OnDisable() override;

 private:
  void StartCountdown() const;
};

/// The card of an offer on the home screen. The card is hidden when the offer ends.
class OfferTimerView : public Behaviour {
 public:
  Ref<Text> Title;
  Ref<SpriteByKeyImage> Icon;
  FIELDS(Behaviour, Title, Icon)
  std::shared_ptr<IEntity> Offer;

  void SetOffer(std::shared_ptr<IEntity> offer);
  void Clear() { SetOffer(nullptr); }
  void ResetView() const;
  void SetIconKey(std::string_view key) const;
  void Request() const;  // opens the contents of the offer
};

/// Holds an OfferTimerView, which is hidden without an offer. The object also needs an EntityBehaviour.
struct OfferTimerSlot : Behaviour, IComponent {
  Ref<OfferTimerView> View;
  FIELDS(Behaviour, View)

  static Ref<OfferTimerSlot> Build(GameObject& parent);
  void OnDisable() override;  // hides the card when the home screen closes
};

struct OfferScreenShowContentsEvent : EcsEvent {};  // to an offer: opens its contents

}  // namespace game
