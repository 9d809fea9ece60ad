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

// The view of an entry: all these become components of its entity.

class EntryAnimatorView : public Behaviour, public IComponent, public IAttachHook {
 public:
  static constexpr std::string_view ReachedFlag = "Reached", FocusedFlag = "Focused", BusyFlag = "Busy";
  static constexpr std::string_view AppearTrigger = "Appear", ReplaceTrigger = "Replace", RevealTrigger = "Reveal",
                                    PulseTrigger = "Pulse";

  Ref<Text> Caption;
  Ref<platform::Animator> Animator;
  Ref<GameObject> Counter;  // of the days
  Ref<Text> CounterText;
  FIELDS(Behaviour, Caption, Animator, Counter, CounterText)

  std::shared_ptr<IEntity> Entity;  // none once it is released

  void Play(std::string_view trigger);
  void SetFlag(std::string_view flag, bool value);
  void ShowCaption(std::string_view text);
  void ShowCounter(int number);
  void RequestA();  // claims it; a released view goes
  void RequestB();  // it is the one that the player is busy with
  void RequestC();  // he has noticed it
  void Release();

  void OnAttach(IEntity& entity) override { Entity = entity.Share(); }
};

class EntryBarView : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view GainTrigger = "Gain";

  Ref<RevealPairTween> Bar;
  Ref<Text> ValueText, MaximumText, GainText;
  Ref<platform::Animator> Animator;
  Ref<CanvasGroup> Claim;  // the button, faint until the bar is full; may be none
  FIELDS(Behaviour, Bar, ValueText, MaximumText, GainText, Animator, Claim)

  static std::string TextOf(float value) { return FormatNumber(value, {}, Culture::Current()); }
  void SetImmediate(float value, float maximum);
  void AnimateTo(float value, float maximum);
  void ShowGain(std::string_view text);

 private:
  void Show(float value, float maximum) const;
};

/// The reward: its icon, and its name or count.
class EntryIconView : public Behaviour, public IComponent {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> Label, CountedText;  // behind a count stands what it counts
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
class EntryValueBadge : public EntryTextView {};  // the value before the gain

class EntryBadgeView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Badge;
  FIELDS(Behaviour, Badge)
};

Ref<GameObject> EntryViewPrefab();
Ref<GameObject> EntryRevealPrefab();  // the same without buttons

class EntrySlotView : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)

  std::int32_t Key = 0;
  void Update() override;  // an empty one takes no room, but keeps its place for an entry that comes back
};

/// The slots of the open list.
class EntryPanelView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> EntryViewPrefab, SlotPrefab, SlotContainer, EmptyNote;
  FIELDS(Behaviour, EntryViewPrefab, SlotPrefab, SlotContainer, EmptyNote)
};

/// Stays while the list below it is closed.
class EntryListHost : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Content;    // the button that opens the list
  Ref<GameObject> Highlight;  // there is something new
  Ref<Transform> Reveals;     // where progress is shown
  FIELDS(Behaviour, Content, Highlight, Reveals)

  Ref<AnimatedListView> List() const;
  bool AlternateShown() const;
};
struct EntryRevealOpenListModalEvent : EcsEvent {};

/// On a popup that gives way to the list, and closes with it.
class EntryListOpener : public Behaviour, public IComponent {
 public:
  static constexpr const char* ButtonName = "Daily";

  Ref<PopupBase> Popup;
  FIELDS(Behaviour, Popup)

  static void AddTo(const Ref<PopupBase>& popup);  // with its button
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

  /// Kinds: 0 and 3 amounts, 1 and 2 items, 4 nothing.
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

struct EntryCardAdded {};  // a message to the object of a container

class EntryCardContainerView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> CardPrefab, Container;
  FIELDS(Behaviour, CardPrefab, Container)

  Ref<GameObject> AddCard();
  void Clear();
  void RemoveLast();
};

}  // namespace game
