#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/looks/color_palette.h"
#include "ui/popups/dialog_popup.h"
#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace game {

// Links the user's account with an account outside of the game, through a web page.

inline constexpr std::string_view LinkedNamePlaceholder = "{name}";

/// On the user while the user's account is linked with an account outside of the game: the name of that account.
struct LinkedNameComponent : PlainComponent, SharedMarker {
  std::string Name;
  FIELDS(PlainComponent, Name)

  std::string NameOrDefault() const { return Name.empty() ? "?" : Name; }
};

// To the user. The first two events are forwarded to the server, the other two come from the server.
struct LinkRequestEvent : EcsEvent, SharedMarker {};
struct UnlinkRequestEvent : EcsEvent, SharedMarker {};
struct LinkArrivedEvent : EcsEvent, SharedMarker {
  std::string Url;
  FIELDS(EcsEvent, Url)
};
struct LinkStatusEvent : EcsEvent, SharedMarker {
  std::uint8_t Code = 0;
  FIELDS(EcsEvent, Code)
};

// Sent by buttons.
struct ExternalLinkOpenEvent : EcsEvent {};
struct ExternalLinkOpenAgainEvent : EcsEvent {};
struct ExternalLinkConfirmEvent : EcsEvent {};

class ExternalLinkPopup : public PopupBase {
 public:
  Ref<Text> StatusText;
  Ref<GameObject> BusyObject, AgainObject;  // `AgainObject` is visible while the page can be used
  PaletteColorRef NameColor;
  LocalizedKey WaitingKey, LinkedKey, StatusKey1, StatusKey2, StatusKey3, StatusKeyOther, StatusKey6;
  FIELDS(PopupBase, StatusText, BusyObject, AgainObject, NameColor, WaitingKey, LinkedKey, StatusKey1, StatusKey2,
         StatusKey3, StatusKeyOther, StatusKey6)

  std::string Url;  // address of the requested page; empty until it arrives

  void Reset();
  const LocalizedKey& KeyFor(int code) const;
  void ShowStatus(int code);
  void ShowName(std::string_view name);

 private:
  void ShowResult(std::string_view text);
};

class LinkedNameLabel : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  LocalizedKey PlaceholderKey;
  Ref<GameObject> PlaceholderObject, NameObject;
  FIELDS(Behaviour, Label, PlaceholderKey, PlaceholderObject, NameObject)

  void SetName(std::string_view name);
  void ShowPlaceholder();
};

/// Asks the player whether to end the link.
class LinkedNameDialog : public DialogPopup, public IComponent {
 public:
  LocalizedKey MessageKey;
  FIELDS(DialogPopup, MessageKey)

  void ShowWithName(std::string_view name, std::vector<Ref<Animator>> background);
};

/// On the parent object of the popup and the dialog.
class ExternalLinkRoot : public Behaviour, public IComponent {};

Ref<ExternalLinkRoot> BuildExternalLink(GameObject& parent);
Ref<GameObject> ExternalLinkPrefab();  // shows the linked account's name, with buttons to link and unlink

}  // namespace game
