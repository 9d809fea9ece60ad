/*
 * Turns chat messages into the rich texts of the chat lines and the preview, and limits the length
 * of texts and histories. The text functions share one rule: markup is removed from what players
 * write and kept in system messages.
 */
#include "account/chat/chat_message.h"

#include "platform/ui/event_data.h"
#include "ui/text/color_tags.h"

namespace game {

namespace {

constexpr std::string_view SenderPrefix = "@", NameSeparator = ": ", Ellipsis = "…";
constexpr std::string_view HeaderFormat = "<link=/talk {0}>{1}</link>", PreviewFormat = "<color=#{0}>{1}</color>{2}{3}";
constexpr std::string_view PlayerBodyFormat = "<color=#E6E6E6>{0}</color>";

std::string ShownName(const ChatMessage& message) {
  return std::string(message.IsSystem ? "" : SenderPrefix) + WithoutMarkup(message.SenderName);
}

std::string Styled(const ChatMessage& message, std::string_view text) {
  return message.IsSystem ? std::string(text) : FormatText(PlayerBodyFormat, WithoutMarkup(text));
}

std::string Shortened(std::string_view text, int longest) {
  return TextLength(text) > longest ? TextCut(text, 0, longest) : std::string(text);
}

}  // namespace

std::string ChatMessage::BodyText() const { return Styled(*this, Text); }
std::string ChatMessage::HeaderText() const {
  // The link holds the bare name for the command, while the visible text has the prefix for
  // players.
  return FormatText(HeaderFormat, WithoutMarkup(SenderName), ShownName(*this));
}

// The limit of 32 characters includes the sender. For "@Player: hello", the sender has 7
// characters and the full text 14, so the part is ": hello". A sender longer than the limit leaves
// an empty part, not a negative length.
std::string ChatMessage::PreviewText(const ColourOfType& colourOf) const {
  const std::string sender = IsOwn ? "" : ShownName(*this);
  const std::string full = IsOwn ? Text : sender + std::string(NameSeparator) + Text;
  const int length = TextLength(full), limit = std::min(length, PreviewLength), lineBreak = TextFind(full, "\n");
  const int start = TextLength(sender), end = lineBreak > 0 && lineBreak < limit ? lineBreak : limit;
  const std::string part = TextCut(full, start, std::max(end - start, 0));
  return FormatText(PreviewFormat, UiColorUtil::ToHex(IsSystem ? SystemColour : colourOf(ChannelType)), sender,
                    Styled(*this, part), length > PreviewLength || lineBreak > 0 ? Ellipsis : "");
}

void ChatMessage::Shorten() {
  SenderName = Shortened(SenderName, LongestName);
  Text = Shortened(Text, LongestText);
}
std::string ChatMessage::ShortenedText(std::string_view text) { return Shortened(text, LongestText); }

bool ChatLineClicked::AsksAboutSender() const { return SenderId != 0 && PointerData->Button == PointerButton::Right; }

// Removes a message only when more than Kept are stored, so the list grows to 51: 50 old ones and
// the new one.
void ChannelHistory::Add(ChatMessage message) {
  if (Messages.size() > Kept) Messages.erase(Messages.begin());
  Messages.push_back(std::move(message));
}

REGISTER(ChannelTypeComponent);
REGISTER(ChannelMembersComponent);
REGISTER(OpenChannelsComponent);
REGISTER(ChatMessageReceived);
REGISTER(ChatHistoryEvent);
REGISTER(ChatPost);
REGISTER(EntryMessageEvent);
REGISTER(DirectChannelLookup);

}  // namespace game
