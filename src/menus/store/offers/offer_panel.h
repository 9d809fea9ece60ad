#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "model/items/menu_tables.h"
#include "net/protocol/shared_marker.h"
#include "ui/lists/typed_entity_ref.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class AutoSizedLabel;
class OfferStorePanel;

// A panel for the selected item: its prices, messages about missing requirements, and buttons.

// On the item. CountA is the price in the primary currency, CountB in the secondary currency. A price of 0 means that
// the item is not sold in that currency.

struct SlotPairAComponent : PlainComponent, SharedMarker {
  std::int32_t ValueA = 0, CountA = 0;
  FIELDS(PlainComponent, ValueA, CountA)
};
struct SlotPairBComponent : PlainComponent, SharedMarker {
  std::int32_t Unused = 0, ValueB = 0, CountB = 0;
  FIELDS(PlainComponent, Unused, ValueB, CountB)
};

/// To the item: its prices have changed. To a slot: the prices that the slot shows.
struct SlotPairEvent : EcsEvent {
  std::int64_t ValueA = 0, CountA = 0, ValueB = 0, CountB = 0;
  FIELDS(EcsEvent, ValueA, CountA, ValueB, CountB)
};

/// Asks an item whether to show a message instead of the slots.
struct PanelStateQuery : EcsEvent {
  bool ShowNameMessage = false, ShowNumberMessage = false, UseAlternate = false;
};
struct PanelRestrictionComponent : PlainComponent, SharedMarker {  // the answer to a PanelStateQuery
  bool ByName = false, ByNumber = false, UseAlternate = false;
  FIELDS(PlainComponent, ByName, ByNumber, UseAlternate)
};

// What the player needs for the item: a rank, given by its index, or a number such as a level.
struct NeededIndexComponent : PlainComponent, SharedMarker {
  std::int32_t Index = 0;
  FIELDS(PlainComponent, Index)
};
struct NeededValueComponent : PlainComponent, SharedMarker {
  std::int32_t Value = 0, Alternate = 0;
  FIELDS(PlainComponent, Value, Alternate)
};

struct DetailRecordComponent : PlainComponent, SharedMarker {
  std::string First, Second, Body, Footer;
  FIELDS(PlainComponent, First, Second, Body, Footer)
};

// On the panel.

class ShownItemLink : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)

  std::shared_ptr<IEntity> Item;  // the item that was selected last
};

class SlotCountHolder : public Behaviour {
 public:
  FIELDS(Behaviour)

  std::int64_t Count = 0;
};

/// Each slot of the pair has an entity and a SlotCountHolder.
class SlotPairView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> SlotA, SlotB;
  Ref<OfferStorePanel> ForMoney;  // visible if the item is also sold for money
  FIELDS(Behaviour, SlotA, SlotB, ForMoney)
};

class DetailTextsView : public Behaviour, public IComponent {
 public:
  Ref<Text> TitleText, BodyText, FooterText;
  FIELDS(Behaviour, TitleText, BodyText, FooterText)

  TypedEntityRef Target{ClassOf<ShownItemLink>(), 0};

  void SetTitle(std::string_view text);
  void SetBody(std::string_view text);
  void SetFooter(std::string_view text);
};

class TemplateMessages : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view NamePlaceholder = "{name}", NumberPlaceholder = "{number}",
                                    TextPlaceholder = "{text}";

  Ref<GameObject> NameMessage, NumberMessage, ActionButton;
  Ref<AutoSizedLabel> AutoLabel;
  std::string NameTemplate, NumberTemplate, ComboTemplateC, ComboTemplateD;  // localization keys
  FIELDS(Behaviour, NameMessage, NumberMessage, ActionButton, AutoLabel, NameTemplate, NumberTemplate, ComboTemplateC,
         ComboTemplateD)

  void Build(GameObject& panel);  // adds the labels and the button to the panel
  void FillName(int index, const std::vector<std::string>& names);
  void FillNumber(int number);
  void FillCombo(std::string_view key, int number, std::string_view text);
  void HideMessages();
  void SetAutoText(std::string_view text);
};
class AskingMessageView : public TemplateMessages {};  // shows what a PanelStateQuery asks for

/// Shows that the item is mounted, or a button that mounts the item.
class MountToggleView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> PrimaryObject, SecondaryButton;
  FIELDS(Behaviour, PrimaryObject, SecondaryButton)

  void HideBoth();
  void ShowSecondaryDisabled();
  void SetSecondary(bool on);
  void Choose(bool flag) { flag ? ShowSecondaryDisabled() : SetSecondary(true); }
};

class ButtonPairView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> FirstButton, SecondButton;
  FIELDS(Behaviour, FirstButton, SecondButton)

  void HideBoth();
  void Gate(std::int64_t count);  // shows the first button if the count is above 0, and hides the second
};

// Events from the buttons of the panel. OfferUsedEvent and OfferViewedEvent go to the server.
struct MenuRelayForwardEvent : EcsEvent {};
struct MenuRelayAnnounceEvent : EcsEvent {};
struct MenuRelayClearMessageEvent : EcsEvent {};
struct OfferUsedEvent : EcsEvent, SharedMarker {};
struct OfferViewedEvent : EcsEvent, SharedMarker {};

Ref<GameObject> OfferPanelPrefab();

}  // namespace game
