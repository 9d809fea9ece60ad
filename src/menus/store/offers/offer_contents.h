#pragma once

#include "content/pictures/sprite_by_key_image.h"
#include "menus/store/offers/offer_countdown.h"
#include "menus/store/store_panel.h"

namespace game {

/// On an offer that has a card on the home screen: what it is chiefly about.
struct OfferMainItemComponent : PlainComponent, SharedMarker {
  EntityId Item = 0;
  std::string Name, Text;
  std::int32_t Count = 0;
  FIELDS(PlainComponent, Item, Name, Text, Count)
};

/// To an offer: what its contents are called, and what they look like.
struct OfferContentsRequest : EcsEvent {
  explicit OfferContentsRequest(std::vector<EntityId> ids) : Ids(std::move(ids)) {}
  std::vector<EntityId> Ids;

  // The answers.
  OrderedMap<EntityId, std::string> Names, Icons;
  OrderedMap<EntityId, bool> Flags;  // it has a grade to show
  OrderedMap<EntityId, std::int32_t> Grades;
  OrderedSet<EntityId> ExtraIds;  // the player has them already
  std::string ExtraName, ExtraIcon, AmountName, AmountIcon, MainName, MainIcon, MainText;
  std::int32_t MainCount = 0;
  bool HideExtra = false, HideAmount = false;  // that currency is the main item
  EntityId MainId = 0;
};

struct OfferContentRow : Behaviour {
  Ref<Text> NameText, Count;
  Ref<SpriteByKeyImage> Icon, Grade;
  Ref<Behaviour> Frame;
  FIELDS(Behaviour, NameText, Count, Icon, Grade, Frame)
};

/// All that an offer holds, with its price and the time it has left.
class OfferContentsPanel : public StorePanelBase {
 public:
  Ref<OfferContentRow> RowPrefab;
  Ref<Transform> MainRowParent, RowsParent;
  Ref<Text> TitleText, Label1Text, Label2Text, PriceText, MainText;
  FIELDS(StorePanelBase, RowPrefab, MainRowParent, RowsParent, TitleText, Label1Text, Label2Text, PriceText, MainText)
  std::shared_ptr<IEntity> Offer;

  static Ref<OfferContentsPanel> Build(GameObject& parent);  // inactive, with an entity of its own
  void SetOffer(std::shared_ptr<IEntity> offer);
  Ref<GameObject> AddRow(std::string_view name, std::int64_t count, const Ref<Transform>& parent,
                         std::string_view iconKey, bool showGrade = false, int gradeIndex = 0) const;
  void AddMainRow(std::string_view name, std::int64_t count, std::string_view iconKey) const;
  void ClearRows() const;
  void Fill(IEntity& offer) const;
  void Hide() { GetGameObject()->SetActive(false); }
  void Buy() { OpenPurchase(*Offer); }
  void Leave();

  void OnEnable() override { StartCountdown(); }

 private:
  void StartCountdown() const;
};

/// The card of an offer on the home screen. It goes when the offer ends.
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
  void Request() const;  // for the offer's contents
};

/// Holds that card, which is inactive without an offer. It stands beside its `EntityBehaviour`.
struct OfferTimerSlot : Behaviour, IComponent {
  Ref<OfferTimerView> View;
  FIELDS(Behaviour, View)

  static Ref<OfferTimerSlot> Build(GameObject& parent);
  void OnDisable() override;  // with the home screen
};

struct OfferScreenShowContentsEvent : EcsEvent {};  // to the offer

}  // namespace game
