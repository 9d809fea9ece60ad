/*
 * Splits a text that starts with the prefix into words, looks the first one up in a fixed table
 * and lets that entry's handler build an event. Nothing is sent here: the caller gets the event
 * and attaches its targets. The number of words is checked before a handler runs, so `WithText`
 * can read its first argument without a check.
 */
#include "account/chat/chat_commands.h"

namespace game {
namespace {

std::shared_ptr<EcsEvent> Clear(std::span<const std::string>) { return std::make_shared<ChatClearEvent>(); }

template <class Event>
std::shared_ptr<EcsEvent> WithText(std::span<const std::string> arguments) {
  auto event = std::make_shared<Event>();
  event->Text = arguments[0];
  return event;
}

template <class Event>
ChatCommand TextCommand(std::string_view name) {
  return {name, 1, &WithText<Event>};
}

}  // namespace

const std::vector<ChatCommand> ChatCommands::Commands{
    {"/clear", 0, &Clear},
    TextCommand<ChatJoinEvent>("/join"),
    TextCommand<ChatTalkEvent>("/talk"),
    TextCommand<ChatInviteEvent>("/invite"),
    TextCommand<ChatInviteEvent>("/i"),
    TextCommand<ChatBlockEvent>("/block"),
    TextCommand<ChatBlockEvent>("/ignore"),
    TextCommand<ChatUnblockEvent>("/unblock"),
};

bool ChatCommands::TryRun(std::string_view text, std::shared_ptr<EcsEvent>& event) {
  event = nullptr;
  if (text.empty() || text[0] != Prefix) return false;
  std::vector<std::string> words;
  // `<=` makes a space at the end count: "/clear " gives "/clear" and an empty word, so it is no
  // command.
  for (std::size_t start = 0; start <= text.size();) {
    const std::size_t end = std::min(text.find(' ', start), text.size());
    words.emplace_back(text.substr(start, end - start));  // two spaces in a row give an empty word
    start = end + 1;
  }
  auto command =
      std::find_if(Commands.begin(), Commands.end(), [&](const ChatCommand& known) { return known.Name == words[0]; });
  // The 1 stands for the command's own name: "/talk Marina" has two words and passes, "/talk"
  // fails.
  if (command == Commands.end() || static_cast<int>(words.size()) != command->ArgumentCount + 1) return false;
  event = command->Handler(std::span(words).subspan(1));
  return true;
}

REGISTER(ChatInviteEvent);
REGISTER(ChatBlockEvent);
REGISTER(ChatUnblockEvent);

}  // namespace game
