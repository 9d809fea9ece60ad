#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

class AnimatorResetter;
class NoticePanel;

/// Shows a list of notices and the selected notice.
class NoticeScreen : public Behaviour, public IComponent {
 public:
  Ref<NoticePanel> Panel;          // shows the selected notice
  Ref<AnimatorResetter> Resetter;  // optional; resets the animation when the screen closes
  Ref<Transform> Items;
  FIELDS(Behaviour, Panel, Resetter, Items)
};
struct NoticesPresentMarker : PlainComponent {};  // on the entity of a screen that opened with notices

/// Part of a notice screen that refreshes whenever a notice is selected.
class NoticeView : public Behaviour, public IComponent {
 public:
  virtual void Refresh() = 0;
};

struct NoticeHandlerAnnounceEvent : EcsEvent {};        // sent by the button "Mark all as read"
struct NoticesOpenedEvent : EcsEvent, SharedMarker {};  // to the user, and forwarded to the server

Ref<GameObject> NoticeScreenPrefab();

}  // namespace game
