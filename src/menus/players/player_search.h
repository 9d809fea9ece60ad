#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "menus/players/friend_relations.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/text.h"
#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace game {

class TextForm;

// Looking for a player to befriend.

/// The field of the name; its object has the input.
class EntryQueryInput : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)

  std::string Asked;  // the latest question to the server

  const std::string& Text() const;
  void SetText(std::string_view text) const;
};

class EntryQueryPopup : public PopupBase, public IComponent {
 public:
  Ref<GameObject> Result;  // shown once somebody is found
  FIELDS(PopupBase, Result)
  EntityId FoundId = 0;
};

// Its buttons; the others send the actions of a row to the popup.
struct EntryQueryOpenEvent : EcsEvent {};
struct EntryQuerySubmitEvent : EcsEvent {};
struct EntryQueryProfileEvent : EcsEvent {};

// To the user, and so to the server.
struct EntryQueryTextEvent : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};
struct EntryByIdEvent : EntryIdEvent {};  // that player is being looked at
struct EntryRequestSentEvent : EcsEvent, SharedMarker {};
/// To a player's own entity: asks for his profile.
struct EntitySelfIdEvent : EntryIdEvent {};

struct EntryQueryReplyEvent : EcsEvent, SharedMarker {
  bool Found = false;
  EntityId Id = 0;
  FIELDS(EcsEvent, Found, Id)
};

Ref<EntryQueryPopup> BuildEntryQuery(GameObject& parent);

// Finding a player by his name or his number.

enum class NameQueryResult : std::uint8_t { Success, NotFound, TooShort, Yourself, Blocked, Busy, Unavailable };
NAMES(NameQueryResult, Success, NotFound, TooShort, Yourself, Blocked, Busy, Unavailable)

/// Beside the form.
struct NameQueryTexts : Behaviour, IComponent {
  OrderedMap<std::string, LocalizedKey> Errors;  // by the names of the results
  FIELDS(Behaviour, Errors)
  std::string Judged;   // the server has said what it is; empty while another text is typed
  std::string Refused;  // or why it is nobody
  std::string Entered;  // by a key, perhaps before the server has answered

  void Enter(const std::string& text) { Entered = Trim(text); }
};

struct NameOrIdQuerySubmitEvent : EcsEvent {};
struct NameQueryEvent : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};
/// While the name is being typed.
struct NameLookupEvent : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};
struct NameQueryReplyEvent : EcsEvent, SharedMarker {
  std::string Name;
  NameQueryResult Result = NameQueryResult::Success;
  FIELDS(EcsEvent, Name, Result)
};

Ref<TextForm> BuildNameQuery(GameObject& parent);

}  // namespace game
