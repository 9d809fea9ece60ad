#pragma once

#include "account/notices/request_events.h"
#include "account/notices/timed_popups.h"
#include "ui/text/localization.h"

namespace game {

/// Shows copies of a popup. If another copy appears within `Interval`, it is placed above the previous one.
class FloatingTextSpawner : public Behaviour {
 public:
  float Interval = 15;  // seconds
  float Step = 100;     // pixels
  FIELDS(Behaviour, Interval, Step)
  float StackStartTime = -Mathf::Infinity, Offset = 0;

  Ref<GameObject> Spawn(const Ref<GameObject>& prefab);
};

/// On a notice: its text, as a format and the values.
struct NoticeCaptionComponent : PlainComponent, SharedMarker {
  std::string Format, First, Second;
  bool IsSet = false;
  FIELDS(PlainComponent, Format, First, Second, IsSet)

  std::string Text() const;  // returns the format itself if it is invalid
};

/// The request that the `TimedQuestionPopup` on the same object shows.
class RequestNotice : public Behaviour, public IComponent {
 public:
  LocalizedKey FirstKindText{"request.party"}, SecondKindText{"request.room"};  // {0} is the name, {1} a line break
  Ref<TimedQuestionPopup> Popup;
  FIELDS(Behaviour, FirstKindText, SecondKindText, Popup)
  std::string AskerName;
  std::vector<EntityId> Ids;
  bool IsFirstKind = false;

  void SetText(std::string_view name, bool answerable, bool isFirstKind);
};

/// The place for requests and for notices of new members. On the same object as its `EntityBehaviour`.
class NoticeTexts : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view NamePlaceholder = "{name}";
  Ref<FloatingTextSpawner> Spawner;
  Ref<GameObject> RequestTemplate, JoinTemplate;  // inactive
  LocalizedKey FriendJoined{"request.friendJoined"}, InvitedJoined{"request.invitedJoined"}, Joined{"request.joined"};
  FIELDS(Behaviour, Spawner, RequestTemplate, JoinTemplate, FriendJoined, InvitedJoined, Joined)
  EntityId LastPlayer = 0, LastRoom = 0;  // from the latest notice of a new member

  static Ref<NoticeTexts> Build(GameObject& parent);
  bool CanShow() const;
  // The first popup is in the footer, all others are above the controls.
  Ref<GameObject> Spawn(const Ref<GameObject>& prefab) const;
};

}  // namespace game
