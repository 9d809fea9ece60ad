#pragma once

#include "framework/component.h"
#include "platform/ui/text.h"
#include "ui/popups/pointer_popup.h"
#include "ui/text/localization.h"
#include "ui/tooltips/tooltip.h"

namespace platform {
class Button;
}  // namespace platform

namespace game {

/// Copies a text of the form "name:number", or one of its two parts.
class CopyPopup : public PointerPopup, public ITooltipContent {
 public:
  Ref<Button> CopyAllButton, CopyHeadButton, CopyTailButton;
  LocalizedKey Confirmation;
  FIELDS(PointerPopup, CopyAllButton, CopyHeadButton, CopyTailButton, Confirmation)
  std::string Text;

  static Ref<GameObject> Prefab();

  void SetData(const Boxed& data) { Text = data ? data.As<std::string>() : ""; }
  void SetContent(const Boxed& content) override;
  void CopyAll() { Copy(Text); }
  void CopyHead();
  void CopyTail() { Copy(Text.substr(Text.find(':') + 1)); }
  void Awake() override;

 private:
  void Copy(const std::string& part);
};

/// On a label whose text a `CopyPopup` can copy.
struct CopyMenuSource : Behaviour, IComponent {
  Ref<GameObject> PopupPrefab;
  Ref<platform::Text> Label;
  FIELDS(Behaviour, PopupPrefab, Label)
};

}  // namespace game
