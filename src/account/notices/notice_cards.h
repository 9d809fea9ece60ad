#pragma once

#include "content/pictures/sprite_by_key_image.h"
#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/event_handlers.h"
#include "platform/ui/text.h"
#include "ui/text/localization.h"

namespace game {

/// Makes an entity a notice. Its card is visible while the player's level is in this range.
struct NoticeRange : PlainComponent, SharedMarker {
  std::int32_t Min = 0, Max = 0;
  FIELDS(PlainComponent, Min, Max)
};
struct NoticeOrderComponent : PlainComponent, SharedMarker {
  std::int32_t Key = 0;
  bool IsPinned = false;  // the notice is above all others
  FIELDS(PlainComponent, Key, IsPinned)
};
struct NoticeSeenMarker : PlainComponent, SharedMarker {};
struct NoticeRewardComponent : PlainComponent, SharedMarker {  // the notice contains a reward
  std::int32_t Count = 0;
  bool IsRare = false;
  FIELDS(PlainComponent, Count, IsRare)
};
struct NoticeThresholdComponent : PlainComponent, SharedMarker {  // the lowest level that can open the notice
  std::int32_t Level = 0;
  FIELDS(PlainComponent, Level)
};

/// Asks whether the player can click on cards.
struct NoticeCardSelectedQuery : EcsEvent {
  bool Locked = false;
};
struct NoticeListRefreshEvent : EcsEvent {};

/// The card of one notice, and a component of its entity.
class NoticeCard : public Behaviour, public IComponent, public IPointerEnterHandler, public IPointerExitHandler {
 public:
  static constexpr std::string_view EnterTrigger = "Enter", ExitTrigger = "Exit";
  Ref<GameObject> SelectedObject, SelectedObject2, MarkerA, MarkerB;
  Ref<Text> Label, ValueTarget, Number;
  Ref<SpriteByKeyImage> Icon;
  Ref<GameObject> Caption, Link;  // visible if the notice has a `NoticeCaptionComponent` or a `LinkComponent`
  FIELDS(Behaviour, SelectedObject, SelectedObject2, MarkerA, MarkerB, Label, ValueTarget, Number, Icon, Caption, Link)
  Boxed Value;  // first line of the notice; visible while the card is selected
  bool Hovered = false, Selected = false;

  static Ref<NoticeCard> Prefab();
  void UpdateMarkers(bool show, bool first, bool second) const;
  void Refresh() const { UpdateMarkers(false, false, false); }
  void SetSelected(bool value);
  bool IsOpened() const { return Selected && !SelectedObject2->ActiveSelf(); }  // a locked card is selected, too
  void Select();
  void OpenLink() const;
  void SetIcon(std::string_view key) const;
  void SetNumber(int number) const { Number->SetContent(FormatNumber(number)); }

  void OnPointerEnter(PointerEventData*) override { SetHovered(true); }
  void OnPointerExit(PointerEventData*) override { SetHovered(false); }

 private:
  void SetHovered(bool value);
};

/// A list with the cards of all notices. On the same object as its `EntityBehaviour`.
class NoticeCardList : public Behaviour, public IComponent {
 public:
  Ref<NoticeCard> CardPrefab;
  Ref<RectTransform> View;  // the visible part of the list
  Ref<Transform> Container;
  LocalizedKey LockedText{"notice.locked"};  // {0} is the required level
  FIELDS(Behaviour, CardPrefab, View, Container, LockedText)
  bool IsRefreshScheduled = false;

  static Ref<NoticeCardList> Build(GameObject& parent);
};

/// Shows a number with the right plural form of a word, such as "3 battles left".
class PluralCountLabel : public Behaviour {
 public:
  Ref<Text> CountText, ValueText;
  LocalizedKey Template, ValueTemplate;
  LocalizedKey OneText, ManyText, FewText;  // {0} is `Count`
  FIELDS(Behaviour, CountText, ValueText, Template, ValueTemplate, OneText, ManyText, FewText)
  std::int64_t Count = 0, Value = 0;

  void SetCount(std::int64_t count, std::int64_t value);
  std::string FormatCount(std::int32_t count) const;

 protected:
  virtual void Show() { GetGameObject()->SetActive(true); }
};

/// A level's sign in a frame. The names of the sprites are numbers.
struct RankBadge {
  Ref<GameObject> Badge;
  Ref<SpriteByKeyImage> Frame, Sign;
  RECORD(Badge, Frame, Sign)

  static void Show(const RankBadge& badge, int level);
};

}  // namespace game
