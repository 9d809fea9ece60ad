#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

class AnimatorResetter;
class NoticePanel;

/// Part of the entity of a screen with notices.
class NoticeScreen : public Behaviour, public IComponent {
 public:
  Ref<NoticePanel> Panel;          // shows the selected one
  Ref<AnimatorResetter> Resetter;  // when the screen closes
  Ref<Transform> Items;
  FIELDS(Behaviour, Panel, Resetter, Items)
};
struct NoticesPresentMarker : PlainComponent {};  // on that entity

/// A part of that screen that shows itself anew whenever a notice is selected.
class NoticeView : public Behaviour, public IComponent {
 public:
  virtual void Refresh() = 0;
};

struct NoticeHandlerAnnounceEvent : EcsEvent {};        // from a button
struct NoticesOpenedEvent : EcsEvent, SharedMarker {};  // to the server, on the user

Ref<GameObject> NoticeScreenPrefab();

}  // namespace game
