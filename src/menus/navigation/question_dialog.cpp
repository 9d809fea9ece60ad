/*
 * Builds a window that asks a yes/no question on the general popup builder. The callback fills the
 * new window and stores the text and both buttons in the dialog, through which other code reaches
 * them.
 */
#include "menus/navigation/question_dialog.h"

#include "audio/menu/sound_dialog_popup.h"
#include "ui/building/box_layout.h"
#include "ui/popups/popup_window.h"

namespace game {

Ref<DialogPopup> AddQuestion(GameObject& parent, std::string_view name, std::string_view key) {
  return AddPopupWindow<SoundDialogPopup>(parent, name, {600, 240}, [&](DialogPopup& dialog, GameObject& window) {
    FitHeight(window);
    window.GetComponent<VerticalLayoutGroup>()->SetSpacing(Gap::Groups);
    dialog.MessageText = Ui::Heading(window, "Question", key);
    dialog.MessageText->SetAlignment(TextAnchor::MiddleCenter);
    Ui::Row(window, "Answers", [&](GameObject& row) {
      BoxLayout::KeepHeight(row, 56);
      // "No" takes the first slot and "Yes" the second.
      dialog.FirstButton = Ui::AddButton(row, "No", "leaveNo");
      dialog.SecondButton = Ui::AddButton(row, "Yes", "leaveYes");
    });
  });
}

}  // namespace game
