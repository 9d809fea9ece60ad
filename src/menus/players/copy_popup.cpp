#include "menus/players/copy_popup.h"

#include "framework/system.h"
#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "platform/ui/button.h"
#include "ui/input/input_senders.h"

namespace game {

void CopyPopup::Awake() {
  PointerPopup::Awake();
  CopyAllButton->OnClick.AddListener(this, &CopyPopup::CopyAll);
  CopyHeadButton->OnClick.AddListener(this, &CopyPopup::CopyHead);
  CopyTailButton->OnClick.AddListener(this, &CopyPopup::CopyTail);
}

void CopyPopup::CopyHead() { Copy(Text.starts_with(':') ? Text : Text.substr(0, Text.find(':'))); }

void CopyPopup::Copy(const std::string& part) {
  Clipboard::Text = part;
  ShowFloatingText(Confirmation.Text());
  HideTooltip();
}

namespace {

class CopyMenuSystem : public EntityLookup {
 public:
  CopyMenuSystem() { On<&CopyMenuSystem::Forward>(); }

  void Forward(EntryMenuEvent&, NodeWith<CopyMenuSource>& source) {
    TooltipPresenter::Instance()->ShowAt(Input::MousePosition(), source.Its->Label->Content(), source.Its->PopupPrefab,
                                         false);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CopyMenuSystem);

}  // namespace
}  // namespace game
