#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace platform {
struct PointerEventData;
}

namespace game {

/// The types of the menu's channels.
struct ChannelTypes {
  static constexpr std::int32_t General = 4, News = 5, Direct = 6, Room = 7, Party = 8;
};

struct ChatMessage {
  using ColourOfType = std::function<Color(std::int32_t channelType)>;
  static constexpr Color SystemColour{1, 0.92156863f, 0.015686275f, 1};
  static constexpr int PreviewLength = 32;
  // Characters that arrive at most. Laying out a million letters would stop the game for seconds.
  static constexpr int LongestText = 2000, LongestName = 64;

  std::string SenderName, Text, Time = {};
  bool IsSystem = false, IsOwn = false;
  std::int32_t ChannelType = 0;
  EntityId ChannelId = 0;
  std::string IconKey = {};
  RECORD(SenderName, Text, Time, IsSystem, IsOwn, ChannelType, ChannelId, IconKey)
  EntityId SenderId = 0;  // unknown in old messages

  // Rich texts. What players wrote is shown as it stands: only these make links.
  std::string BodyText() const;
  std::string HeaderText() const;
  std::string PreviewText(const ColourOfType& colourOf) const;  // the beginning of the first line

  void Shorten();
  static std::string ShortenedText(std::string_view text);
};

/// Makes a text from outside harmless in a rich text: it has no tags afterwards.
std::string WithoutMarkup(std::string_view text);

// On a channel.

struct ChannelTypeComponent : PlainComponent, SharedMarker {
  std::int32_t Type = 0;
  FIELDS(PlainComponent, Type)
};
struct ChannelMembersComponent : PlainComponent, SharedMarker {  // of a direct channel: the user and the partner
  std::vector<EntityId> Members;
  FIELDS(PlainComponent, Members)
};
struct SelectedChannel : PlainComponent {};  // the chat window shows it

class ChannelHistory : public PlainComponent {
 public:
  static constexpr std::size_t Kept = 50;  // beside the newest one
  explicit ChannelHistory(std::int32_t channelType) : ChannelType(channelType) {}
  const std::int32_t ChannelType;
  std::vector<ChatMessage> Messages;  // the oldest first
  int Unread = 0;
  float LastHeardAt = -1;  // seconds of the run; before it only old messages

  void Add(ChatMessage message);
};

/// On the user: the direct channels that are shown as soon as they arrive.
struct OpenChannelsComponent : PlainComponent, SharedMarker {
  std::vector<EntityId> Ids;
  FIELDS(PlainComponent, Ids)
};

// Between a channel and the server.

struct ChatMessageReceived : EcsEvent, SharedMarker {
  std::string Text;
  bool IsSystem = false;
  std::string SenderName;
  EntityId SenderId = 0;
  std::string IconKey;
  FIELDS(EcsEvent, Text, IsSystem, SenderName, SenderId, IconKey)
};
struct ChatHistoryEvent : EcsEvent, SharedMarker {  // what was said before the player came
  ChatMessage Message;
  FIELDS(EcsEvent, Message)
};
struct ChatPost : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};

// To a channel.

struct ChatMessageAdded : EcsEvent {
  ChatMessage Message;
};
struct ChatTextInput : EcsEvent {  // a command, or else a message
  std::string Text;
};
struct ChannelSelected : EcsEvent {};
struct ChatViewClosed : EcsEvent {};  // its tab was destroyed

// To nobody in particular.

struct ChatSendRequest : EcsEvent {
  std::string Text;
};
struct ChatLineClicked : EcsEvent {
  platform::PointerEventData* PointerData = nullptr;  // good until the event was handled
  std::string LinkId;
  EntityId SenderId = 0;         // of the message
  bool AsksAboutSender() const;  // rather than to follow the link
};
struct ChatLinkEvent : EcsEvent {  // opens the chat, as if the text had been typed there
  std::string Text;
};
struct ChatOpened : EcsEvent {};

/// To a player, and so to the server: the user wants to write to him.
struct EntryMessageEvent : EcsEvent, SharedMarker {};

// To the user.

struct DirectChannelRequest : EcsEvent {  // shows the talk with this player
  std::string Name;
};
struct DirectChannelLookup : EcsEvent, SharedMarker {  // there is none yet: the server shares one
  std::string Name;
  FIELDS(EcsEvent, Name)
};

}  // namespace game
