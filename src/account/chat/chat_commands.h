#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// What a player asks of the chat by a command. The text is the command's argument.
struct ChatCommandEvent : EcsEvent {
  std::string Text;
  FIELDS(EcsEvent, Text)
};
struct ChatClearEvent : EcsEvent {};
struct ChatJoinEvent : ChatCommandEvent {};  // a channel
struct ChatTalkEvent : ChatCommandEvent {};  // to one player, by his name

// To the server, on channel and user, with a player's name.
struct ChatInviteEvent : ChatCommandEvent, SharedMarker {};
struct ChatBlockEvent : ChatCommandEvent, SharedMarker {};
struct ChatUnblockEvent : ChatCommandEvent, SharedMarker {};

struct ChatCommand {
  std::string_view Name;  // with its slash
  int ArgumentCount = 1;
  std::shared_ptr<EcsEvent> (*Handler)(std::span<const std::string> arguments);
};

/// Texts that are no messages: "/talk Marina".
struct ChatCommands {
  static constexpr char Prefix = '/';
  static const std::vector<ChatCommand> Commands;

  /// False, and no event, for texts that are messages: also for commands that do not exist or lack a word.
  static bool TryRun(std::string_view text, std::shared_ptr<EcsEvent>& event);
};

}  // namespace game
