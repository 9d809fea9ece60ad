#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Commands that the player types into the chat. `Text` is the command's argument.
struct ChatCommandEvent : EcsEvent {
  std::string Text;
  FIELDS(EcsEvent, Text)
};
struct ChatClearEvent : EcsEvent {};
struct ChatJoinEvent : ChatCommandEvent {};  // shows the channel with this name
struct ChatTalkEvent : ChatCommandEvent {};  // opens a talk with the player of this name

// To the channel and the user, and forwarded to the server. `Text` is a player's name.
struct ChatInviteEvent : ChatCommandEvent, SharedMarker {};
struct ChatBlockEvent : ChatCommandEvent, SharedMarker {};
struct ChatUnblockEvent : ChatCommandEvent, SharedMarker {};

struct ChatCommand {
  std::string_view Name;  // including the slash
  int ArgumentCount = 1;
  std::shared_ptr<EcsEvent> (*Handler)(std::span<const std::string> arguments);
};

/// Turns commands such as "/talk Marina" into events.
struct ChatCommands {
  static constexpr char Prefix = '/';
  static const std::vector<ChatCommand> Commands;

  /// Returns false for a message. Unknown commands and wrong numbers of arguments also count as messages.
  static bool TryRun(std::string_view text, std::shared_ptr<EcsEvent>& event);
};

}  // namespace game
