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
  std::uint8_t Mode = 0;  // 0 all players, 1 and 2 groups
  FIELDS(PlainComponent, Mode)
};
struct ChatChannelSelected : PlainComponent {};  // what is typed goes there
struct ChatInputFocused : PlainComponent {};
struct ChatSelectionGuard : PlainComponent, SharedMarker {};  // a new channel takes over from this one
/// The player chose this channel,
struct ChatChannelChosenEvent : EcsEvent {};
/// or left it.
struct ChatChannelLeftEvent : EcsEvent {};

// The chat of the display, on its entity.

/// What is typed, and where.
class BattleChatView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Root;  // of the input, not of the log
  Ref<platform::InputField> Field;
  FIELDS(Behaviour, Root, Field)
  const Ref<platform::InputField>& GetInputField() const { return Field; }
  const std::string& InputText() const { return Field->Text(); }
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
/// What the player has typed; to the selected channel, or without one to the battle, and so to the server.
struct BattleChatPostEvent : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};
/// From the server, to the battle: a line for the plain log, or for its preview.
struct ChatLineEvent : EcsEvent, SharedMarker {
  ChatMessage Message;
  bool IsPreview = false;
  FIELDS(EcsEvent, Message, IsPreview)
};
/// Asks whether the person is typing.
struct ChatFocusQuery : EcsEvent {
  bool IsFocused = false;
};
// On the battle: what the log holds already, or that it is empty now.
struct ChatLogState : PlainComponent, SharedMarker {
  std::int32_t Mode = 0;
  std::vector<ChatMessage> Lines;
  FIELDS(PlainComponent, Mode, Lines)
};
struct ChatLogMode : PlainComponent, SharedMarker {
  std::int32_t Mode = 0;
  FIELDS(PlainComponent, Mode)
};
struct ChatMutedMarker : PlainComponent, SharedMarker {};  // on the person's options: no lines

// Widgets.

class ChatButtonView : public Behaviour {
 public:
  Ref<Text> TextElement;
  std::string FirstSprite, SecondSprite;  // keys: everybody, the own side
  LocalizedKey Label;
  Ref<SpriteByKeyImage> Icon;
  FIELDS(Behaviour, TextElement, FirstSprite, SecondSprite, Label, Icon)
  void ApplyLabel() const { TextElement->SetContent(Label.Text()); }
  void ShowFirstSprite() const { Icon->SetKey(FirstSprite); }
  void ShowSecondSprite() const { Icon->SetKey(SecondSprite); }
};

/// Chooses and leaves the channel that it is bound to.
class ChatEntityButton : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Entity;
  void Attach(IEntity& entity) { Entity = entity.Share(); }
  void Detach() { Entity = nullptr; }
  void Choose() const;
  void Leave() const;
  void Update() override;  // shows whether its channel is the one
};

/// The row of such buttons.
struct ChatChannelButtons : Behaviour, IComponent {
  Ref<ChatEntityButton> Prefab;
  FIELDS(Behaviour, Prefab)
};

}  // namespace game
