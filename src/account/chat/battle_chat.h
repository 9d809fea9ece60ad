#pragma once

#include "account/chat/chat_log.h"
#include "account/chat/chat_message.h"
#include "battle/input/cursor_rules.h"
#include "framework/component.h"
#include "framework/entities/state_machine.h"
#include "framework/event.h"
#include "framework/node.h"
#include "framework/scene/entity_behaviour.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/input_field.h"
#include "platform/ui/text.h"
#include "ui/text/localization.h"

namespace game {

class IEntity;

// Channels: entities that the server shares during the battle.

struct ChatChannelType : PlainComponent, SharedMarker {
  std::uint8_t Mode = 0;  // 0: all players can read the channel, 1 and 2: only a group
  FIELDS(PlainComponent, Mode)
};
struct ChatChannelSelected : PlainComponent {};  // the player writes to this channel
struct ChatInputFocused : PlainComponent {};
// On a channel. If the channel is selected, a new channel of all players replaces it.
struct ChatSelectionGuard : PlainComponent, SharedMarker {};
/// The player has selected this channel.
struct ChatChannelChosenEvent : EcsEvent {};
/// The player has left this channel.
struct ChatChannelLeftEvent : EcsEvent {};

// On the entity of the battle chat.

/// The input field of the battle chat.
class BattleChatView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Root;  // contains the input, but not the log
  Ref<platform::InputField> Field;
  FIELDS(Behaviour, Root, Field)
  const Ref<platform::InputField>& GetInputField() const { return Field; }
  const std::string& InputText() const { return Field->Text(); }
};
/// Fades messages out some seconds after the latest one. While the player is typing, the messages stay visible.
class MessageFade {
 public:
  void Restart() { secondsLeft = 15; }
  float NextOpacity(const BattleChatView& chat);  // call it in each frame

 private:
  float secondsLeft = 0;
};
struct ChatPromptTexts : Behaviour, IComponent {
  LocalizedKey Group, All;
  FIELDS(Behaviour, Group, All)
};
struct ChatLimit : PlainComponent, SharedMarker {
  std::int32_t Characters = 0;
  FIELDS(PlainComponent, Characters)
};
struct ChatStateComponent : StateMachineComponent {};
struct ChatInputClosedMarker : PlainComponent {};
struct ChatInterruptedMarker : PlainComponent {};  // the window lost the focus while the player was typing

struct ChatOpenEvent : EcsEvent {};
/// To the selected channel, or to the battle if there is none, and forwarded to the server: the player's message.
struct BattleChatPostEvent : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};
/// From the server, to the battle: a line for the `ChatLog`, or for the preview of the `ChatLog`.
struct ChatLineEvent : EcsEvent, SharedMarker {
  ChatMessage Message;
  bool IsPreview = false;
  FIELDS(EcsEvent, Message, IsPreview)
};
/// Asks whether the player is typing.
struct ChatFocusQuery : EcsEvent {
  bool IsFocused = false;
};
// On the battle: `ChatLogState` has the lines of the `ChatLog`, and `ChatLogMode` clears the `ChatLog`.
struct ChatLogState : PlainComponent, SharedMarker {
  std::int32_t Mode = 0;
  std::vector<ChatMessage> Lines;
  FIELDS(PlainComponent, Mode, Lines)
};
struct ChatLogMode : PlainComponent, SharedMarker {
  std::int32_t Mode = 0;
  FIELDS(PlainComponent, Mode)
};
struct ChatMutedMarker : PlainComponent, SharedMarker {};  // on the player's options: the log gets no new lines

// Widgets.

class ChatButtonView : public Behaviour {
 public:
  Ref<Text> TextElement;
  std::string FirstSprite, SecondSprite;  // sprites for the channel of all players, and for the player's side
  LocalizedKey Label;
  Ref<SpriteByKeyImage> Icon;
  FIELDS(Behaviour, TextElement, FirstSprite, SecondSprite, Label, Icon)
  void ApplyLabel() const { TextElement->SetContent(Label.Text()); }
  void ShowFirstSprite() const { Icon->SetKey(FirstSprite); }
  void ShowSecondSprite() const { Icon->SetKey(SecondSprite); }
};

/// Selects or leaves the channel that the button belongs to.
class ChatEntityButton : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Entity;
  void Attach(IEntity& entity) { Entity = entity.Share(); }
  void Detach() { Entity = nullptr; }
  void Choose() const;
  void Leave() const;
  void Update() override;  // highlights the button while its channel is selected
};

/// The row with the buttons of all channels.
struct ChatChannelButtons : Behaviour, IComponent {
  Ref<ChatEntityButton> Prefab;
  FIELDS(Behaviour, Prefab)
};

}  // namespace game
