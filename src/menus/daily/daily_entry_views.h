#pragma once

#include "framework/entity.h"
#include "framework/event.h"

namespace platform {
class Animator;
class CanvasGroup;
class Text;
}  // namespace platform

namespace game {

class AnimatedListView;
class NamedSpriteSwitcher;
class PopupBase;
class RevealPairTween;
class SpriteByKeyImage;

// The view of an entry. All these classes become components of the entry's entity.

class EntryAnimatorView : public Behaviour, public IComponent, public IAttachHook {
 public:
  static constexpr std::string_view ReachedFlag = "Reached", FocusedFlag = "Focused", BusyFlag = "Busy";
  static constexpr std::string_view AppearTrigger = "Appear", ReplaceTrigger = "Replace", RevealTrigger = "Reveal",
                                    PulseTrigger = "Pulse";

  Ref<Text> Caption;
  Ref<platform::Animator> Animator;
  Ref<GameObject> Counter;  // shows the number of days
  Ref<Text> CounterText;
  FIELDS(Behaviour, Caption, Animator, Counter, CounterText)

  std::shared_ptr<IEntity> Entity;  // null after the view was released

  void Play(std::string_view trigger);
  void SetFlag(std::string_view flag, bool value);
  void ShowCaption(std::string_view text);
  void ShowCounter(int number);
  void ClaimReward();  // destroys the view instead if it was released
  void MarkBusy();
  void MarkNoticed();
  void Release();

  void OnAttach(IEntity& entity) override { Entity = entity.Share(); }

 private:
  void GiveUp() { SetFlag(BusyFlag, false); }
};

class EntryBarView : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view GainTrigger = "Gain";

  Ref<RevealPairTween> Bar;
  Ref<Text> ValueText, MaximumText, GainText;
  Ref<platform::Animator> Animator;
  Ref<CanvasGroup> Claim;  // optional; the claim button, faint until the bar is full
  FIELDS(Behaviour, Bar, ValueText, MaximumText, GainText, Animator, Claim)

  static std::string TextOf(float value) { return FormatNumber(value, {}, Culture::Current()); }
  void SetImmediate(float value, float maximum);
  void AnimateTo(float value, float maximum);
  void ShowGain(std::string_view text);

 private:
  void Show(float value, float maximum) const;
};

/// Shows the icon of a reward, and its name or count.
class EntryIconView : public Behaviour, public IComponent {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> Label, CountedText;  // `CountedText` follows a count and names what is counted
  Ref<CanvasGroup> Group;
  float Alpha = 0.5f;
  FIELDS(Behaviour, Icon, Label, CountedText, Group, Alpha)

  void SetIcon(std::string_view key);
  void Apply();
  void ShowFull();
};

class EntryTextView : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
};
class EntryDetailTextView : public EntryTextView {};
class EntryValueBadge : public EntryTextView {};  // shows the value before the gain

class EntryBadgeView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Badge;
  FIELDS(Behaviour, Badge)
};

Ref<GameObject> EntryViewPrefab();
Ref<GameObject> EntryRevealPrefab();  // shows the progress of an entry, without buttons

class EntrySlotView : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)

  std::int32_t Key = 0;
  void Update() override;  // an empty slot takes no room, but stays in case its entry returns
};

/// Shows the slots of the open list.
class EntryPanelView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> EntryViewPrefab, SlotPrefab, SlotContainer, EmptyNote;
  FIELDS(Behaviour, EntryViewPrefab, SlotPrefab, SlotContainer, EmptyNote)
};

/// Opens the list of daily rewards. Stays active while the list is closed.
class EntryListHost : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Content;    // the button that opens the daily rewards
  Ref<GameObject> Highlight;  // visible while there is a new entry
  Ref<Transform> Reveals;     // parent of the views that show progress
  FIELDS(Behaviour, Content, Highlight, Reveals)

  Ref<AnimatedListView> List() const;
  bool AlternateShown() const;
};
struct EntryRevealOpenListModalEvent : EcsEvent {};

/// On a popup with a button that opens the list. While the list is open, the popup is hidden. Both close together.
class EntryListOpener : public Behaviour, public IComponent {
 public:
  static constexpr const char* ButtonName = "Daily";

  Ref<PopupBase> Popup;
  FIELDS(Behaviour, Popup)

  static void AddTo(const Ref<PopupBase>& popup);  // also adds the button that opens the list
};
struct EntryRevealOpenListModalFromEvent : EcsEvent {};

Ref<EntryListHost> BuildDailyEntries(GameObject& parent);

class EntryRewardSlotView : public Behaviour {
 public:
  Ref<NamedSpriteSwitcher> Icon;
  Ref<Text> Amount;
  FIELDS(Behaviour, Icon, Amount)

  void SetAmount(int value);
  void SetItem(int value, EntityId id);
};

class EntryRewardSlotsView : public Behaviour {
 public:
  Ref<EntryRewardSlotView> IconSlot, AmountSlotB, AmountSlotA;
  FIELDS(Behaviour, IconSlot, AmountSlotB, AmountSlotA)

  /// Kinds 0 and 3 show an amount, kinds 1 and 2 an item, and kind 4 shows nothing.
  void Show(int kind, int value, EntityId id);
};

class EntryCardView : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view CaptionTrigger = "Caption", PlayTrigger = "Play";

  Ref<Text> Title;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> Caption, Count;
  Ref<platform::Animator> Animator;
  Ref<EntryRewardSlotsView> Slots;
  FIELDS(Behaviour, Title, Icon, Caption, Count, Animator, Slots)

  std::int32_t Value = 0;

  void ShowReward(int kind, int value, EntityId id) { Slots->Show(kind, value, id); }
  void SetIcon(std::string_view key);
  void SetCaption(std::string_view text, int value);
  void Play();
  void PlayIfValue();
  void DestroySelf() { Destroy(GetGameObject()); }
};

struct EntryCardAdded {};  // message to the object of an EntryCardContainerView

class EntryCardContainerView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> CardPrefab, Container;
  FIELDS(Behaviour, CardPrefab, Container)

  Ref<GameObject> AddCard();
  void Clear();
  void RemoveLast();
};

}  // namespace game
