#pragma once

#include "account/chat/chat_message.h"
#include "content/pictures/sprite_by_key_image.h"
#include "platform/ui/event_handlers.h"
#include "platform/ui/mesh_text.h"

namespace game {

/// Makes the links in a text clickable.
class TextLinkHandler : public Behaviour, public IPointerClickHandler {
 public:
  Ref<MeshText> Text;
  FIELDS(Behaviour, Text)
  // If null, a click opens the link as a web address.
  std::function<void(PointerEventData* data, const std::string& linkId)> OnLink;

  void Refresh() const;
  void OnPointerClick(PointerEventData* data) override;
};

/// One message in the chat window.
class ChatLineView : public Behaviour, public IPointerClickHandler, public IPointerExitHandler {
 public:
  bool HasHeader = false;
  bool Plain = false;  // has no header, even if `HasHeader` is true
  Ref<SpriteByKeyImage> Icon;
  Ref<GameObject> PlayerDecoration, SystemDecoration;
  Ref<Text> HeaderText, BodyText, TimeText;
  Ref<Component> TooltipAnchor;  // null if the line has no tooltip
  FIELDS(Behaviour, HasHeader, Plain, Icon, PlayerDecoration, SystemDecoration, HeaderText, BodyText, TimeText,
         TooltipAnchor)
  std::optional<ChatMessage> Message;

  static Ref<ChatLineView> Prefab(bool isOwn, bool hasHeader);
  void Bind(const ChatMessage& message);
  void OnLinkClicked(PointerEventData* data, const std::string& linkId);

  void Awake() override;
  void OnPointerClick(PointerEventData* data) override;
  void OnPointerExit(PointerEventData*) override { HideTooltip(); }
  void OnDisable() override { HideTooltip(); }

 private:
  void HideTooltip();
  bool isTooltipShown = false;
};

}  // namespace game
