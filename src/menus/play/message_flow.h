#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// On the play panel.

/// The mode that was picked last.
struct EntryLinkComponent : PlainComponent {
  std::shared_ptr<IEntity> Entry;
};

struct MessageTargetComponent : PlainComponent {
  bool TargetFound = false;  // the last time that it was asked for
};

/// A mode was picked: its name is shown if the user may play it, else the screen of the modes.
struct LevelCheckEvent : EcsEvent {
  bool InRange = false;
  std::shared_ptr<IEntity> Target;
};

struct MessageTargetEvent : EcsEvent {};  // shows the picked mode, or the screen of the modes
struct FindTargetRequestEvent : EcsEvent {
  std::shared_ptr<IEntity> Result;
};

/// The search is over, and no battle follows.
struct MessageReturnEvent : EcsEvent {
  bool ResumeRequested = false;  // the player wants another mode
};

/// On the screen that shows a message.
class MessageScreen : public Behaviour, public IComponent {};

/// On a button that is pressed in place of opening the screen of the modes.
class MessageFallbackButton : public Behaviour, public IComponent {};

/// Shows its object while there is a search.
class SearchPresenceView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Shown;
  bool UntilFound = false;  // not while the battle that was found counts down
  FIELDS(Behaviour, Shown, UntilFound)
};
struct ViewVisibilityEvent : EcsEvent {};

struct MessageNoteComponent : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};

/// On the entity that stands for the one invitation that is open.
struct OwnerEntityComponent : PlainComponent {
  std::shared_ptr<IEntity> Owner;
};
struct ReplaceBlockedComponent : PlainComponent, SharedMarker {};

// What the buttons of an invitation send to its entity.
struct PanelOpenRequestEvent : EcsEvent {};
struct GroupReplaceEvent : EcsEvent {};
struct MessageFlowDeleteGroupEvent : EcsEvent {};
struct NoteMessageEvent : EcsEvent {};
struct MessageFlowForwardAEvent : EcsEvent {};
struct MessageFlowForwardBEvent : EcsEvent {};
struct MessageFlowForwardCEvent : EcsEvent {};
struct StateMinus4RequestEvent : EcsEvent {};

/// An invitation: its text opens it, and buttons answer it.
class NoteCard : public Behaviour, public IComponent, public IAttachHook {
 public:
  Ref<GameObject> Search;  // while there is one
  FIELDS(Behaviour, Search)

  static Ref<GameObject> Prefab();

  void Update() override;
  void OnAttach(IEntity& entity) override;
};

// What the buttons of the bar send.
struct MessageToggleEvent : EcsEvent {};
struct StateMinus4ToggleEvent : EcsEvent {};

// To the server: on the search.
struct MessagePanelOpenEvent : EcsEvent, SharedMarker {};
// To the server, on the invitation: accepted, declined, put off.
struct ForwardEventA : EcsEvent, SharedMarker {};
struct ForwardEventB : EcsEvent, SharedMarker {};
struct ForwardEventC : EcsEvent, SharedMarker {};

}  // namespace game
