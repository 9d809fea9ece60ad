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

// On an offer of items, beside its OfferPrice.

struct OfferLevelWindow : PlainComponent, SharedMarker {
  std::int32_t From = 0, To = 0;  // of the player's level; To is no longer in it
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

struct UnannouncedOfferMarker : PlainComponent, SharedMarker {};  // its popup is still to be shown
struct PersonalOfferMarker : PlainComponent, SharedMarker {};     // the popup names the player
struct RenewedOfferMarker : PlainComponent, SharedMarker {};      // it replaces one that the player knows

/// Asks for the level whose offers the player gets.
struct OfferLevelQuery : EcsEvent {
  std::int32_t Level = 0;  // the answer; 0 without a user
};

// What buttons send to the entity of their panel.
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
/// To an offer and the user: the player has clicked its row.
struct OfferRowChosenEvent : EcsEvent, SharedMarker {};

class DiscountBadgeView : public Behaviour {
 public:
  Ref<GameObject> Badge;
  Ref<Text> Label;
  FIELDS(Behaviour, Badge, Label)
  void SetDiscount(float fraction);  // hidden without one
};

/// A row for each offer that the player's level has.
class OfferRowList : public Behaviour, public IComponent {
 public:
  Ref<OfferRowView> RowPrefab;
  Ref<Transform> Container;
  Ref<GameObject> View;  // of the container: scrolls more rows than have room
  Ref<GameObject> EmptyNote;
  FIELDS(Behaviour, RowPrefab, Container, View, EmptyNote)

  static constexpr float RowHeight = 56;
  void FitRows(int count) const;
};

class OfferTextRow : public Behaviour {
 public:
  Ref<platform::Text> Text;
  Ref<GameObject> MarkerA, MarkerB;  // of the special item
  FIELDS(Behaviour, Text, MarkerA, MarkerB)
};
/// The same offers as lines of text, as many as it has rows.
class OfferTextList : public Behaviour, public IComponent {
 public:
  std::vector<Ref<OfferTextRow>> Rows;
  FIELDS(Behaviour, Rows)
};
/// A panel that shows one of several contents.
class OfferModeHolder : public Behaviour {
 public:
  static constexpr int TextListMode = 5;
  FIELDS(Behaviour)
  int Mode = 0;
  Ref<Component> Content;
};

/// The popup with the rows of the offers.
class OffersPopup : public PopupBase {
 public:
  Ref<Text> LevelText;
  FIELDS(PopupBase, LevelText)
  void SetLevel(int level);
};
/// Above the popups of the offers.
struct OfferScreen : Behaviour, IComponent {};
Ref<OfferScreen> BuildOfferScreen(GameObject& object);

/// How long its entity's offer lasts.
class OfferTimeLeftLabel : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  LocalizedKey DayTemplate{"items.offers.days"}, HourTemplate{"items.offers.hours"};
  std::string NumberFormat = "0";
  FIELDS(Behaviour, Label, DayTemplate, HourTemplate, NumberFormat)
  void ShowTimeLeft(float seconds);
};

/// Shows A on an offer that was bought, B on any other.
class PairToggleView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> A, B;
  FIELDS(Behaviour, A, B)
  void ShowA() { Set(true); }
  void ShowB() { Set(false); }
  void Set(bool showsA);
};

/// A popup whose button is highlighted; it is grey until its offer was bought.
class ToggleHighlightView : public PopupBase, public IComponent {
 public:
  static constexpr std::string_view HighlightFlag = "Highlight";
  Ref<platform::Graphic> Graphic;
  Ref<platform::Animator> Animator;
  FIELDS(PopupBase, Graphic, Animator)

  void SetTintWhite();
  void SetTintGrey();
  void Highlight();    // while it is closed
  void Unhighlight();  // while it is open
  void SetActiveFlag() { IsOpen = true; }
  void ClearActiveFlag() { IsOpen = false; }
  void Toggle() { IsOpen ? Close() : Show(); }
};

}  // namespace game
