/*
 * Keeps the latest 50 messages, oldest first, and writes the whole text anew after each change, so
 * that the shown text follows the stored lines.
 */
#include "account/chat_log.h"

namespace game {

REGISTER(ChatLog);

void ChatLog::AddLine(const ChatMessage& message) {
  if (Lines.size() == MaxLines) Lines.pop_front();
  Lines.push_back(message);
  Show();
}

void ChatLog::Rebuild(std::uint32_t, const std::vector<ChatMessage>& messages) {
  // The min keeps the unsigned difference from wrapping: 60 messages skip 10, and 30 skip none.
  const std::size_t skipped = messages.size() - std::min(messages.size(), MaxLines);
  Lines.assign(messages.begin() + static_cast<std::ptrdiff_t>(skipped), messages.end());
  Show();
}

std::string ChatLog::LineOf(const ChatMessage& message) {
  // Markup in what others write would act in our text.
  return ReplaceAll(message.SenderName.empty() ? message.Text : message.SenderName + ": " + message.Text, "<", "‹");
}

void ChatLog::Show() const {
  std::string text;
  for (const ChatMessage& line : Lines) text += LineOf(line) + "\n";
  LogText->SetContent(text);
}

}  // namespace game
