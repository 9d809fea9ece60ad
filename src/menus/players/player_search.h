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

// The window that finds a player to befriend.

/// On the input field for the name.
class EntryQueryInput : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)

  std::string LastSent;

  const std::string& Text() const;
  void SetText(std::string_view text) const;
};

class EntryQueryPopup : public PopupBase, public IComponent {
 public:
  Ref<GameObject> Result;  // visible once a player is found
  FIELDS(PopupBase, Result)
  EntityId FoundId = 0;
};

// Clicks on buttons of the search window. Its other buttons send the same events as a player's row.
struct EntryQueryOpenEvent : EcsEvent {};
struct EntryQuerySubmitEvent : EcsEvent {};
struct EntryQueryProfileEvent : EcsEvent {};

// To the user, and forwarded to the server.
struct EntryQueryTextEvent : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};
struct EntryByIdEvent : EntryIdEvent {};  // the search shows the player with this id
struct EntryRequestSentEvent : EcsEvent, SharedMarker {};
/// To another player's entity: asks for the player's profile.
struct EntitySelfIdEvent : EntryIdEvent {};

struct EntryQueryReplyEvent : EcsEvent, SharedMarker {
  bool Found = false;
  EntityId Id = 0;
  FIELDS(EcsEvent, Found, Id)
};

Ref<EntryQueryPopup> BuildEntryQuery(GameObject& parent);

// The search for a player by name or number.

enum class NameQueryResult : std::uint8_t { Success, NotFound, TooShort, Yourself, Blocked, Busy, Unavailable };
NAMES(NameQueryResult, Success, NotFound, TooShort, Yourself, Blocked, Busy, Unavailable)

/// The messages and the state of the search, on the same object as the form.
struct NameQueryTexts : Behaviour, IComponent {
  OrderedMap<std::string, LocalizedKey> Errors;  // by name of the `NameQueryResult`
  FIELDS(Behaviour, Errors)
  std::string AcceptedText, RefusedText;  // the current text, once the server has checked it
  std::string SubmittedText;              // sent with the Enter key, perhaps before the server's answer

  void Enter(const std::string& text) { SubmittedText = Trim(text); }
};

struct NameOrIdQuerySubmitEvent : EcsEvent {};
struct NameQueryEvent : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};
/// Asks the server about the name while the player is typing.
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

/// Asks the leaderboard to show a player.
struct EntryFocusRequestEvent : EcsEvent {
  EntityId EntryId = 0;
  FIELDS(EcsEvent, EntryId)
};

}  // namespace game
