/*
 * Opens a small menu at the mouse pointer for a label and copies the label's text, or one part of
 * it, to the clipboard. `CopyMenuSystem` passes the content and the prefab to the tooltip
 * presenter, `SetContent` stores the text, and the buttons hand the wanted part to `Copy`, which
 * confirms and closes.
 */
#include "menus/players/copy_popup.h"

#include "framework/system.h"
#include "menus/players/popup_menu.h"
#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "platform/ui/button.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/ui_tree.h"
#include "ui/input/right_click.h"

namespace game {

void CopyPopup::Awake() {
  PointerPopup::Awake();
  CopyAllButton->OnClick.AddListener(this, &CopyPopup::CopyAll);
  CopyHeadButton->OnClick.AddListener(this, &CopyPopup::CopyHead);
  CopyTailButton->OnClick.AddListener(this, &CopyPopup::CopyTail);
}

Ref<GameObject> CopyPopup::Prefab() {
  const auto prefab = Ui::Prefab<CopyPopup>("CopyMenu", [](CopyPopup& popup, GameObject& object) {
    PopupMenu::Make(object);
    popup.CopyAllButton = PopupMenu::AddEntry(object, "All", "copyAll", "players");
    popup.CopyHeadButton = PopupMenu::AddEntry(object, "Name", "copyName", "friend");
    popup.CopyTailButton = PopupMenu::AddEntry(object, "Number", "copyNumber", "rank");
    popup.Confirmation = {"copied"};
    popup.FloatingTextPrefab = FadingTextPrefab();
  });
  return prefab->GetGameObject();
}

void CopyPopup::SetContent(const Boxed& content) {
  SetData(content);
  if (GetComponent<VerticalLayoutGroup>()) PopupMenu::Fit(*this);
}

// "Ann:42" gives "Ann". Without a colon `find` returns `npos`, so the whole text is copied, and
// `CopyTail` does the same because `npos + 1` is 0. For ":42" the name would be empty, so the
// whole text is taken.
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
