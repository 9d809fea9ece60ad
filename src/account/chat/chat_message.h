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
  // The longest texts, in characters. The layout of a million letters would stop the game for seconds.
  static constexpr int LongestText = 2000, LongestName = 64;

  std::string SenderName, Text, Time = {};
  bool IsSystem = false, IsOwn = false;
  std::int32_t ChannelType = 0;
  EntityId ChannelId = 0;
  std::string IconKey = {};
  RECORD(SenderName, Text, Time, IsSystem, IsOwn, ChannelType, ChannelId, IconKey)
  EntityId SenderId = 0;  // 0 in old messages

  // Return rich texts. Markup in texts of players has no effect; only these functions add links.
  std::string BodyText() const;
  std::string HeaderText() const;
  std::string PreviewText(const ColourOfType& colourOf) const;  // the beginning of the first line

  void Shorten();
  static std::string ShortenedText(std::string_view text);
};

// On a channel.

struct ChannelTypeComponent : PlainComponent, SharedMarker {
  std::int32_t Type = 0;
  FIELDS(PlainComponent, Type)
};
struct ChannelMembersComponent : PlainComponent, SharedMarker {  // on a direct channel: the user and the other player
  std::vector<EntityId> Members;
  FIELDS(PlainComponent, Members)
};
struct SelectedChannel : PlainComponent {};  // the channel is visible in the chat window

class ChannelHistory : public PlainComponent {
 public:
  static constexpr std::size_t Kept = 50;  // number of messages that stay when a new one is added
  explicit ChannelHistory(std::int32_t channelType) : ChannelType(channelType) {}
  const std::int32_t ChannelType;
  std::vector<ChatMessage> Messages;  // the oldest first
  int Unread = 0;
  float LastHeardAt = -1;  // seconds since the start of the game; -1 before the first new message

  void Add(ChatMessage message);
};

/// On the user: the direct channels that are shown as soon as the server shares them.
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
struct ChatHistoryEvent : EcsEvent, SharedMarker {  // a message from before the player's arrival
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
struct ChatTextInput : EcsEvent {  // a command or a message
  std::string Text;
};
struct ChannelSelected : EcsEvent {};
struct ChatViewClosed : EcsEvent {};  // the channel's tab was destroyed

// To no particular entity.

struct ChatSendRequest : EcsEvent {
  std::string Text;
};
struct ChatLineClicked : EcsEvent {
  platform::PointerEventData* PointerData = nullptr;  // valid only while the event is handled
  std::string LinkId;
  EntityId SenderId = 0;         // sender of the message
  bool AsksAboutSender() const;  // whether the click is about the sender, not the link
};
struct ChatLinkEvent : EcsEvent {  // opens the chat, and handles the text as if the player had typed it there
  std::string Text;
};
struct ChatOpened : EcsEvent {};

/// To another player, and forwarded to the server: opens a talk with the player.
struct EntryMessageEvent : EcsEvent, SharedMarker {};

// To the user.

struct DirectChannelRequest : EcsEvent {  // shows the talk with this player
  std::string Name;
};
struct DirectChannelLookup : EcsEvent, SharedMarker {  // asks the server for a new talk with this player
  std::string Name;
  FIELDS(EcsEvent, Name)
};

}  // namespace game
