#pragma once

#include "account/chat/chat_text_box.h"
#include "framework/component.h"
#include "framework/event.h"
#include "framework/group.h"
#include "framework/scene/entity_behaviour.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/looks/ui_surface.h"

namespace game {

// The log of the battle chat, on the display.

struct ChatLogPalette : Behaviour, IComponent {
  Color NeutralName = Color::White, Message = Color::White;
  Color EnemyName = UiSurface::Foe, EnemyGroupMessage = Color::Lerp(EnemyName, UiSurface::Text, 0.6f);
  Color OwnName = UiSurface::Friend, OwnGroupMessage = Color::Lerp(OwnName, UiSurface::Text, 0.6f);
  FIELDS(Behaviour, NeutralName, Message, EnemyName, EnemyGroupMessage, OwnName, OwnGroupMessage)
};
struct ChatLogHolder : Behaviour, IComponent {
  Ref<EntityBehaviour> RowPrefab;  // has a `ChatTextBox`; its entity exists while the row is enabled
  Ref<RectTransform> Content;      // its first and last child are spacers
  Ref<Transform> LastSpacer;
  Ref<RectTransform> Window;  // clips all but the latest rows
  FIELDS(Behaviour, RowPrefab, Content, LastSpacer, Window)
};
/// Adds the rows of the log to the object that has the ChatPanel.
void BuildChatLog(GameObject& chat);
struct ChatRowAdded {};  // sent to the log's object
struct ChatRowAddedEvent : EcsEvent {};

/// Groups a row with the player who wrote its message.
class ChatSenderGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

// Messages.

/// From the server, to the battle.
struct BattleChatMessageEvent : EcsEvent, SharedMarker {
  std::string Text;
  bool IsSystem = false, IsGroup = false;
  std::int64_t Addressee = 0;  // id of a player; 0 for all players
  std::int64_t Sender = 0;     // id of the player who has written the message
  FIELDS(EcsEvent, Text, IsSystem, IsGroup, Addressee, Sender)
};
/// To the addressee of a message, and to the battle.
struct ChatDeliveredEvent : EcsEvent {
  std::string Text;
  std::int64_t Sender = 0;
};
struct ChatSystemMessageEvent : EcsEvent {
  std::string Text;
};
struct ChatPlayerMessageEvent : EcsEvent {
  std::string Text;
  std::int64_t Sender = 0;
  bool IsGroup = false;
};
/// To the sender of a message: adds a row with the text.
struct ChatRowEvent : EcsEvent {
  std::string Text;
  bool IsGroup = false;
};

/// On a player: overrides the relation to the user that follows from the sides. 0 neutral, 1 other side, 2 own side.
struct ChatRelationComponent : PlainComponent, SharedMarker {
  std::uint8_t Relation = 0;
  FIELDS(PlainComponent, Relation)
};

}  // namespace game
