#pragma once

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/pointer_popup.h"

namespace platform {
class Text;
}

namespace game {

/// Where in the menu another player was clicked.
enum class TargetSource : std::uint8_t { Label = 0, Member = 1, Name = 2, Options = 4 };
NAMES(TargetSource, Label, Member, Name, Options)

/// On the user: the player that was clicked last, and where.
struct TargetPopupRequestComponent : PlainComponent {
  Vector3 ScreenPosition;
  Ref<GameObject> Prefab;
  TargetSource Mode = TargetSource::Label;
  EntityId TargetId = 0;
  EntityId SecondId = 0;  // id of the room where the player was clicked; 0 elsewhere
  int Frame = 0;          // frame of the click
};

struct TargetLookupEvent : EcsEvent, SharedMarker {
  EntityId TargetId = 0;
  FIELDS(EcsEvent, TargetId)
};
struct TargetLookupAnswer : EcsEvent, SharedMarker {
  EntityId TargetId = 0;
  std::string CopyText;
  bool StatusA = false;     // the user has sent a friend request, and can send it again
  bool StatusB = false;     // the user has sent a friend request, and cannot send it again yet
  bool Alternate = false;   // the user has blocked the player
  bool HideOption = false;  // the popup has no button to befriend the player
  FIELDS(EcsEvent, TargetId, CopyText, StatusA, StatusB, Alternate, HideOption)
};

// Requests about another player. To the user, and forwarded to the server.
struct TargetActionRequest : EcsEvent, SharedMarker {
  EntityId TargetId = 0;
  TargetSource Kind = TargetSource::Label;
  EntityId SecondId = 0;
  FIELDS(EcsEvent, TargetId, Kind, SecondId)
};
struct TargetActionRequestA : TargetActionRequest {};  // blocks the other player, or ends the block
struct TargetActionRequestB : TargetActionRequest {};  // asks the other player to be a friend
struct TargetActionRequestC : TargetActionRequest {};  // reports the other player

/// The data that a `TargetActionPopup` shows.
struct TargetPopupData {
  bool StatusA = false, StatusB = false, Alternate = false, HideOption = false;
  EntityId TargetId = 0;
  std::shared_ptr<IEntity> Entity;  // the user, who sends the requests
  TargetSource Kind = TargetSource::Label;
  EntityId SecondId = 0;
  std::string CopyText;
};

// On objects that open a `TargetActionPopup` when they are clicked.

/// The name of a player whom the server does not share.
class TargetNameView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
  EntityId TargetId = 0, SecondId = 0;
};
/// The row of a room's member, as part of the member's entity.
class TargetMemberView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};
/// A label about another player.
class TargetLabelView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
  std::shared_ptr<IEntity> Target;
};
struct TargetPopupsOffMarker : PlainComponent, SharedMarker {};  // on the user: clicks on members open no popup

/// Lists actions about another player at the pointer.
class TargetActionPopup : public PointerPopup, public ITooltipContent {
 public:
  Ref<GameObject> StatusPanel;  // says that the user has sent a friend request; a click sends it again
  Ref<Text> Caption;
  Ref<GameObject> OptionalObject, CopyButton;
  float RecheckInterval = 10;  // seconds
  LocalizedKey StatusBText, StatusAText, CaptionText, CaptionAltText, ActionBDoneText, ActionADoneText,
      ActionADoneAltText, ActionCDoneText, CopiedText;
  FIELDS(PointerPopup, StatusPanel, Caption, OptionalObject, CopyButton, RecheckInterval, StatusBText, StatusAText,
         CaptionText, CaptionAltText, ActionBDoneText, ActionADoneText, ActionADoneAltText, ActionCDoneText, CopiedText)

  static Ref<GameObject> Prefab();

  void SetContent(const Boxed& data) override;  // throws InvalidCastError for other data
  void SetStatus(bool a, bool b);
  void SetCaption(const TargetPopupData& shown);
  void ActionA();  // blocks the player, or ends the block
  void ActionB();  // asks the player to be a friend
  void ActionC();  // reports the player
  void CopyText();

 protected:
  bool ClosesByKey() const override;

 private:
  template <class E>
  void Request(std::string_view doneText);
  void Recheck();
  TargetPopupData data;
};

}  // namespace game
