#pragma once

#include "account/notices/request_events.h"
#include "account/notices/timed_popups.h"
#include "ui/text/localization.h"

namespace game {

/// Puts copies of a popup on the screen. Those that come soon after the first of a stack rise above it.
class FloatingTextSpawner : public Behaviour {
 public:
  float Interval = 15;  // seconds
  float Step = 100;     // pixels
  FIELDS(Behaviour, Interval, Step)
  float StackStartTime = -Mathf::Infinity, Offset = 0;

  Ref<GameObject> Spawn(const Ref<GameObject>& prefab);
};

/// On a notice: its text, of a format and its values.
struct NoticeCaptionComponent : PlainComponent, SharedMarker {
  std::string Format, First, Second;
  bool IsSet = false;
  FIELDS(PlainComponent, Format, First, Second, IsSet)

  std::string Text() const;  // of a broken format that itself
};

/// Beside a `TimedQuestionPopup`: the request that it shows.
class RequestNotice : public Behaviour, public IComponent {
 public:
  LocalizedKey FirstKindText{"request.party"}, SecondKindText{"request.room"};  // of the name and a line break
  Ref<TimedQuestionPopup> Popup;
  FIELDS(Behaviour, FirstKindText, SecondKindText, Popup)
  std::string AskerName;
  std::vector<EntityId> Ids;
  bool IsFirstKind = false;

  void SetText(std::string_view name, bool answerable, bool isFirstKind);
};

/// Where requests and notices of new members appear. It stands beside its `EntityBehaviour`.
class NoticeTexts : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view NamePlaceholder = "{name}";
  Ref<FloatingTextSpawner> Spawner;
  Ref<GameObject> RequestTemplate, JoinTemplate;  // inactive
  LocalizedKey FriendJoined{"request.friendJoined"}, InvitedJoined{"request.invitedJoined"}, Joined{"request.joined"};
  FIELDS(Behaviour, Spawner, RequestTemplate, JoinTemplate, FriendJoined, InvitedJoined, Joined)
  EntityId LastPlayer = 0, LastRoom = 0;  // of the last notice of a new member

  static Ref<NoticeTexts> Build(GameObject& parent);
  bool CanShow() const;
  Ref<GameObject> Spawn(const Ref<GameObject>& prefab) const;  // the first in the footer, all others above the controls
};

}  // namespace game
