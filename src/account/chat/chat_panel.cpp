/*
 * Empties the panels when a battle's component goes away, and sets their background colour and
 * widths. A panel without a name text is passed over, because Reset uses that text without a
 * check.
 */
#include "account/chat/chat_panel.h"

#include "account/chat/chat_text_box.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(ChatPanel);

namespace {

class ChatPanelSystem : public EntityLookup {
 public:
  ChatPanelSystem() { On<&ChatPanelSystem::Reset>(); }
  void Reset(ComponentRemovedEvent&, NodeWith<BattleComponent>&, Each<All<NodeWith<ChatPanel>>> panel) {
    if (panel->Its->NameText) panel->Its->Reset();
  }
};
INSTALL("ChatInstaller.Install", 500, ChatPanelSystem);

}  // namespace

void ChatPanel::Reset() {
  NameText->SetContent("");
  SetFadedColor(TextColor());
  Caption.clear();
  // Takes only the children with a ChatTextBox, so the two spacers of the log stay for the next
  // rows.
  SceneObjectUtil::DestroyChildrenWith<ChatTextBox>(Content);
}

void ChatPanel::SetFadedColor(const Color& color) const {
  if (Background) Background->SetColor({color.R, color.G, color.B, FadedAlpha});
}

Color ChatPanel::TextColor() const {
  return PaletteColor.Palette ? PaletteColorRef::ColorChecked(PaletteColor) : Color::White;
}

void ChatPanel::SetCompact(bool isCompact) const {
  Ref<RectTransform> name = NameText->GetComponent<RectTransform>();
  const float height = name->SizeDelta().Y;
  // The sum stays 396 in both cases, 86 + 310 or 56 + 340: what the name gains, the wide part
  // gives up.
  name->SetSizeDelta({isCompact ? 86.0f : 56.0f, height});
  WideRect->SetSizeDelta({isCompact ? 310.0f : 340.0f, height});
}

}  // namespace game
