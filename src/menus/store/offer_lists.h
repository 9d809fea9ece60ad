#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace platform {
class Graphic;
class Text;
}  // namespace platform

namespace game {

// Components of an offer of items, in addition to OfferPrice.

struct OfferLevelWindow : PlainComponent, SharedMarker {
  std::int32_t From = 0, To = 0;  // levels of the players who get the offer; To is not included
  FIELDS(PlainComponent, From, To)
};
struct OfferContent : PlainComponent, SharedMarker {
  static constexpr EntityId SpecialContentItemId = -180272377;
  OrderedMap<EntityId, std::int32_t> Items;
  FIELDS(PlainComponent, Items)
  bool ContainsSpecialItem() const { return Items.Contains(SpecialContentItemId); }
  std::string FirstQuantity() const { return Items.empty() ? "" : FormatNumber(Items.begin()->second); }
};
struct OfferTitle : PlainComponent, SharedMarker {
  std::string Name;
  FIELDS(PlainComponent, Name)
};
struct OfferSortKey : PlainComponent, SharedMarker {
  std::int32_t Order = 0;
  FIELDS(PlainComponent, Order)
};
struct OfferBoughtMarker : PlainComponent, SharedMarker {};

// On an offer with an OfferEndTime.

struct UnannouncedOfferMarker : PlainComponent, SharedMarker {};  // the offer's TimedOfferPopup was not shown yet
struct PersonalOfferMarker : PlainComponent, SharedMarker {};     // the TimedOfferPopup names the player
// The offer replaces one that the player has already seen, so no TimedOfferPopup opens.
struct RenewedOfferMarker : PlainComponent, SharedMarker {};

/// Asks for the level that decides which offers the player gets.
struct OfferLevelQuery : EcsEvent {
  std::int32_t Level = 0;  // the answer; 0 without a user
};

// Events that buttons send to the entity of their panel.
struct OfferRowListShowOffersPopupEvent : EcsEvent {};
struct OfferRowListHideTimedOfferPopupEvent : EcsEvent {};

class OfferRowView : public Behaviour {
 public:
  Ref<Text> CountText, NameText, PriceText;
  Ref<GameObject> SpecialMarker;
  Ref<class DiscountBadgeView> Discount;
  FIELDS(Behaviour, CountText, NameText, PriceText, SpecialMarker, Discount)
  int RowIndex = 0;
  std::shared_ptr<IEntity> OfferEntity;

  void Choose();
};
/// To an offer and the user: the player has clicked the row of the offer.
struct OfferRowChosenEvent : EcsEvent, SharedMarker {};

class DiscountBadgeView : public Behaviour {
 public:
  Ref<GameObject> Badge;
  Ref<Text> Label;
  FIELDS(Behaviour, Badge, Label)
  void SetDiscount(float fraction);  // hides the badge if there is no discount
};

/// Shows a row for each offer of the player's level.
class OfferRowList : public Behaviour, public IComponent {
 public:
  Ref<OfferRowView> RowPrefab;
  Ref<Transform> Container;
  Ref<GameObject> View;  // scrolls the Container if there are too many rows
  Ref<GameObject> EmptyNote;
  FIELDS(Behaviour, RowPrefab, Container, View, EmptyNote)

  static constexpr float RowHeight = 56;
  void FitRows(int count) const;
};

class OfferTextRow : public Behaviour {
 public:
  Ref<platform::Text> Text;
  Ref<GameObject> MarkerA, MarkerB;  // both are visible if the offer contains the special item
  FIELDS(Behaviour, Text, MarkerA, MarkerB)
};
/// Shows the offers of the player's level as lines of text, up to the number of Rows.
class OfferTextList : public Behaviour, public IComponent {
 public:
  std::vector<Ref<OfferTextRow>> Rows;
  FIELDS(Behaviour, Rows)
};
/// The popup that lists the offers.
class OffersPopup : public PopupBase {
 public:
  Ref<Text> LevelText;
  FIELDS(PopupBase, LevelText)
  void SetLevel(int level);
};
/// On the parent of the popups with offers.
struct OfferScreen : Behaviour, IComponent {};
Ref<OfferScreen> BuildOfferScreen(GameObject& object);

/// On an offer: shows how much time is left.
class OfferTimeLeftLabel : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  LocalizedKey DayTemplate{"items.offers.days"}, HourTemplate{"items.offers.hours"};
  std::string NumberFormat = "0";
  FIELDS(Behaviour, Label, DayTemplate, HourTemplate, NumberFormat)
  void ShowTimeLeft(float seconds);
};

/// Shows A if the offer was bought, otherwise B.
class PairToggleView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> A, B;
  FIELDS(Behaviour, A, B)
  void ShowA() { Set(true); }
  void ShowB() { Set(false); }
  void Set(bool showsA);
};

/// A popup with a highlighted button. The button is grey until the player buys the offer.
class ToggleHighlightView : public PopupBase, public IComponent {
 public:
  static constexpr std::string_view HighlightFlag = "Highlight";
  Ref<platform::Graphic> Graphic;
  Ref<platform::Animator> Animator;
  FIELDS(PopupBase, Graphic, Animator)

  void SetTintWhite();
  void SetTintGrey();
  void Highlight();    // does nothing while the popup is open
  void Unhighlight();  // does nothing while the popup is closed
  void SetActiveFlag() { IsOpen = true; }
  void ClearActiveFlag() { IsOpen = false; }
  void Toggle() { IsOpen ? Close() : Show(); }
};

}  // namespace game
