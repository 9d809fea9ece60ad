#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/node.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/popup_base.h"

namespace platform {
class InputField;
class Text;
}  // namespace platform

namespace game {

class AnimatedCounterText;
class CounterLabels;
class EntityBoundBehaviour;
class ItemPopupView;
class SpriteByKeyImage;
class WebTextPopup;

/// On the user, once his account is complete: what he is given may speak of any item.
struct AccountReadyMarker : PlainComponent {};
template <class Data>
struct ReadyUserWith : Node {
  Has<AccountReadyMarker> Ready;
  Has<Data> Its;
};

// Popups that the server opens by giving the user their data. It takes that away when it hears of the closing.

struct CounterPopupData : PlainComponent, SharedMarker {
  std::int64_t First = 0, Second = 0;
  FIELDS(PlainComponent, First, Second)
};
struct TextPopupData : PlainComponent, SharedMarker {};  // the rules

/// With a header its items are shown as a list; without one, the second ones in a grid below the icon of the item.
struct RewardPopupData : PlainComponent, SharedMarker {
  OrderedMap<EntityId, std::int32_t> Items;
  EntityId Item = 0;  // of the grid
  OrderedMap<EntityId, std::int32_t> SecondItems;
  FIELDS(PlainComponent, Items, Item, SecondItems)
};
struct RewardPopupHeader : PlainComponent, SharedMarker {
  std::string IconKey, Title, Subtitle;
  FIELDS(PlainComponent, IconKey, Title, Subtitle)
};

struct ItemPopupClosedEvent : EcsEvent, SharedMarker {};  // or skipped
struct PopupUnskippableMarker : PlainComponent, SharedMarker {};

// One popup after the other.

struct PopupStepEvent : EcsEvent, SharedMarker {};  // the next may come
struct PopupStartEvent : EcsEvent, SharedMarker {};
struct PopupReleasedEvent : EcsEvent {};

/// From the server, on the user: the popup of this key waits no longer.
struct PopupKeyEvent : EcsEvent, SharedMarker {
  std::int32_t Key = 0;
  FIELDS(EcsEvent, Key)
  bool Handled = false;
};
struct PopupKeyComponent : PlainComponent, SharedMarker {
  std::int32_t Key = 0;
  FIELDS(PlainComponent, Key)
};
struct PopupPendingMarker : PlainComponent, SharedMarker {};
struct PopupQueuedComponent : PlainComponent {  // its data came while another popup was open
  std::int32_t Value = 0;
};

class RewardRowView : public Behaviour {
 public:
  static constexpr std::string_view CountSuffix = " x";

  Ref<AnimatedCounterText> Counter;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> Name;
  FIELDS(Behaviour, Counter, Icon, Name)

  static Ref<RewardRowView> Prefab();  // inactive; it fades in after the delay of its DelayedTrigger

  void Show(const IEntity& item, int count);
};

class RewardPopupView : public PopupBase, public IComponent {
 public:
  Ref<GameObject> RowsContainer;
  Ref<RewardRowView> RowPrefab;
  float RowDelayStep = 0.15f;  // seconds
  Ref<SpriteByKeyImage> TitleIcon;
  Ref<Text> TitleText, SubtitleText;
  FIELDS(PopupBase, RowsContainer, RowPrefab, RowDelayStep, TitleIcon, TitleText, SubtitleText)

  void Fill(std::string_view iconKey, const OrderedMap<EntityId, std::int32_t>& items);
};
class RewardListPopup : public RewardPopupView {};
class RewardGridPopup : public RewardPopupView {};

// Beside the other popups.
class CounterPopupTag : public Behaviour, public IComponent {};
class TextPopupTag : public Behaviour, public IComponent {};

/// Part of the menu's entity: it has the popups while they are closed.
class RewardPopupHost : public Behaviour, public IComponent {
 public:
  Ref<CounterLabels> Counters;
  Ref<WebTextPopup> Rules;
  Ref<RewardPopupView> List, Grid;
  FIELDS(Behaviour, Counters, Rules, List, Grid)
};

Ref<RewardPopupHost> BuildRewardPopups(GameObject& parent);

/// On a popup: what waits for it is marked while it is open.
class PopupTargetComponent : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)

  std::shared_ptr<IEntity> Target;
};

/// Gives a behaviour its entity, and switches it off when that goes.
class BoundViewLink : public Behaviour, public IComponent {
 public:
  Ref<EntityBoundBehaviour> View;
  FIELDS(Behaviour, View)
};

/// Counts up to the number of rewards in a popup.
class CounterRefreshView : public Behaviour {
 public:
  Ref<AnimatedCounterText> Counter;
  Ref<GameObject> Source;  // has the rows
  FIELDS(Behaviour, Counter, Source)

  void Refresh();
};

/// A popup with two amounts that the player has gained.
class CounterLabels : public PopupBase, public IComponent {
 public:
  Ref<Text> FirstText, SecondText;
  FIELDS(PopupBase, FirstText, SecondText)
  void SetValues(std::int64_t first, std::int64_t second, std::vector<Ref<Animator>> background = {});
};

/// A popup with a field that is empty again when it has gone.
class ItemPopupView : public PopupBase {
 public:
  Ref<InputField> Field;  // may be none
  FIELDS(PopupBase, Field)
  void FinishHide() override;
  void OpenLater() { StartCoroutine(OpenInNextFrame()); }

 private:
  Routine OpenInNextFrame();
};

}  // namespace game
