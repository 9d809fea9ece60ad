#pragma once

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/pointer_popup.h"

namespace platform {
class Button;
}

namespace game {

/// From the server, to the user: another player is no longer in the user's lists of friends and requests.
struct EntryRemovedEvent : EcsEvent, SharedMarker {
  EntityId Id = 0;
  FIELDS(EcsEvent, Id)
};

/// Asks the entity of another player whether the user can invite that player.
struct EntryFlagQuery : EcsEvent {
  bool Answer = false;
  FIELDS(EcsEvent, Answer)
};

// The actions of an `EntryActionPopup`. To the other player's entity, and forwarded to the server.
struct EntryProfileEvent : EcsEvent, SharedMarker {
  EntityId Id = 0;
  FIELDS(EcsEvent, Id)
};
struct EntryWatchEvent : EcsEvent, SharedMarker {};
struct EntryInviteEvent : EcsEvent, SharedMarker {};
struct EntryPlaceRequestEvent : EcsEvent, SharedMarker {};  // asks for a place in the player's room
struct EntryActionRequest : EcsEvent, SharedMarker {
  EntityId Target = 0;
  std::uint8_t Kind = 0;  // 3 invites the player into the user's room
  EntityId Second = 0;
  FIELDS(EcsEvent, Target, Kind, Second)
};

struct EntryInBattleMarker : PlainComponent, SharedMarker {};  // on a player who is in a battle and can be watched
struct CanInviteMarker : PlainComponent, SharedMarker {};  // on the user: can invite players into the user's own room

/// On the row of a player: the popup that the row opens.
class EntryPopupView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> PopupPrefab;
  FIELDS(Behaviour, PopupPrefab)
};

/// The player that an `EntryActionPopup` is about, and the buttons that it shows.
struct EntryPopupData {
  std::shared_ptr<IEntity> Entity;
  bool ShowAction4 = false, ShowAction3 = false, ShowAction5 = false, Action5Enabled = false, ShowAction6 = false,
       ShowAction2 = false;
};

/// Actions: 1 profile, 2 watch, 3 invite to play, 4 message, 5 invite to the user's room, 6 ask for a place in the
/// player's room.
class EntryActionPopup : public PointerPopup, public ITooltipContent {
 public:
  Ref<Button> Action1, Action2, Action3, Action4, Action5, Action6;
  Ref<GameObject> ConfirmObject;  // replaces the sixth button after a click
  Ref<GameObject> MainPanel;
  LocalizedKey Action5DoneText;
  FIELDS(PointerPopup, Action1, Action2, Action3, Action4, Action5, Action6, ConfirmObject, MainPanel, Action5DoneText)

  std::shared_ptr<IEntity> Entity;

  void SetContent(const Boxed& data) override;  // throws InvalidCastError for other data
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
