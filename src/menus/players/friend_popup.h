#pragma once

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/pointer_popup.h"

namespace platform {
class Button;
}

namespace game {

/// Another player is no longer among the user's entries; from the server, to the user.
struct EntryRemovedEvent : EcsEvent, SharedMarker {
  EntityId Id = 0;
  FIELDS(EcsEvent, Id)
};

/// Asks an entry whether its player can be invited to play.
struct EntryFlagQuery : EcsEvent {
  bool Answer = false;
  FIELDS(EcsEvent, Answer)
};

// What the player wants of an entry; to its entity, and so to the server.
struct EntryProfileEvent : EcsEvent, SharedMarker {
  EntityId Id = 0;
  FIELDS(EcsEvent, Id)
};
struct EntryWatchEvent : EcsEvent, SharedMarker {};
struct EntryInviteEvent : EcsEvent, SharedMarker {};
struct EntryPlaceRequestEvent : EcsEvent, SharedMarker {};  // a place in his room
struct EntryActionRequest : EcsEvent, SharedMarker {
  EntityId Target = 0;
  std::uint8_t Kind = 0;  // 3: into the user's room, from the popup of an entry
  EntityId Second = 0;
  FIELDS(EcsEvent, Target, Kind, Second)
};

struct EntryInBattleMarker : PlainComponent, SharedMarker {};  // the entry's player can be watched
struct CanInviteMarker : PlainComponent, SharedMarker {};      // the user has a room for others

/// On the row of an entry that has a popup.
class EntryPopupView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> PopupPrefab;
  FIELDS(Behaviour, PopupPrefab)
};

/// What the popup offers.
struct EntryPopupData {
  std::shared_ptr<IEntity> Entity;
  bool ShowAction4 = false, ShowAction3 = false, ShowAction5 = false, Action5Enabled = false, ShowAction6 = false,
       ShowAction2 = false;
};

/// Actions: 1 profile, 2 watch, 3 invite to play, 4 message, 5 invite to the user's room, 6 ask for a place in his.
class EntryActionPopup : public PointerPopup, public ITooltipContent {
 public:
  Ref<Button> Action1, Action2, Action3, Action4, Action5, Action6;
  Ref<GameObject> ConfirmObject;  // in place of the sixth button once it was pressed
  Ref<GameObject> MainPanel;
  LocalizedKey Action5DoneText;
  FIELDS(PointerPopup, Action1, Action2, Action3, Action4, Action5, Action6, ConfirmObject, MainPanel, Action5DoneText)

  std::shared_ptr<IEntity> Entity;

  void SetContent(const Boxed& data) override;  // InvalidCastError
  void ShowConfirm();
  void ShowFallback();
  void Awake() override;

 private:
  void ShowProfile();
  void InviteToRoom();
  void AskForPlace();
  template <class E>
  void SendAndHide();
};

Ref<GameObject> EntryPopupPrefab();

}  // namespace game
