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
  bool TargetFound = false;  // result of the latest `FindTargetRequestEvent`
};

/// Shows the name of the picked mode or, if the user's level does not allow the mode, the screen of all modes.
struct LevelCheckEvent : EcsEvent {
  bool InRange = false;
  std::shared_ptr<IEntity> Target;
};

struct MessageTargetEvent : EcsEvent {};  // shows the picked mode or, without one, the screen of all modes
struct FindTargetRequestEvent : EcsEvent {
  std::shared_ptr<IEntity> Result;
};

/// Leaves the message screen after a search that has not led to a battle.
struct MessageReturnEvent : EcsEvent {
  bool ResumeRequested = false;  // opens the screen of the modes, so that the player can choose again
};

/// On the screen that shows a message.
class MessageScreen : public Behaviour, public IComponent {};

/// On a button that is clicked automatically if no mode is picked. Otherwise the screen of all modes would open.
class MessageFallbackButton : public Behaviour, public IComponent {};

/// Shows an object while a search is running.
class SearchPresenceView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Shown;
  bool UntilFound = false;  // hides the object once a battle was found
  FIELDS(Behaviour, Shown, UntilFound)
};
struct ViewVisibilityEvent : EcsEvent {};

struct MessageNoteComponent : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};

/// On the entity that represents the open invitation. At most one invitation is open.
struct OwnerEntityComponent : PlainComponent {
  std::shared_ptr<IEntity> Owner;
};
struct ReplaceBlockedComponent : PlainComponent, SharedMarker {};

// Clicks on the buttons of an invitation. To the invitation's entity.
struct PanelOpenRequestEvent : EcsEvent {};
struct GroupReplaceEvent : EcsEvent {};
struct MessageFlowDeleteGroupEvent : EcsEvent {};
struct NoteMessageEvent : EcsEvent {};
struct NoteAcceptEvent : EcsEvent {};
struct NoteDeclineEvent : EcsEvent {};
struct NotePostponeEvent : EcsEvent {};
struct StateMinus4RequestEvent : EcsEvent {};

/// The card of an invitation. A click on the text opens the invitation, and buttons answer it.
class NoteCard : public Behaviour, public IComponent, public IAttachHook {
 public:
  Ref<GameObject> Search;  // visible while a search is running
  FIELDS(Behaviour, Search)

  static Ref<GameObject> Prefab();

  void Update() override;
  void OnAttach(IEntity& entity) override { ShowNote(entity); }
  void ShowNote(const IEntity& invitation);
};

// Sent by the buttons of the menu bar.
struct MessageToggleEvent : EcsEvent {};
struct StateMinus4ToggleEvent : EcsEvent {};

// To the search, and forwarded to the server.
struct MessagePanelOpenEvent : EcsEvent, SharedMarker {};
// Answers to an invitation. To the invitation, and forwarded to the server.
struct ForwardEventA : EcsEvent, SharedMarker {};  // accepts
struct ForwardEventB : EcsEvent, SharedMarker {};  // declines
struct ForwardEventC : EcsEvent, SharedMarker {};  // postpones

}  // namespace game
