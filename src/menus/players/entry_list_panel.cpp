/*
 * Puts a bold name and a line break into the localized title, then shows the window with its
 * backgrounds.
 */
#include "menus/players/entry_list_panel.h"

#include "platform/animation/animator.h"
#include "platform/ui/text.h"

namespace game {

void EntryListPanel::SetTitleAndShow(std::string_view name, std::vector<Ref<Animator>> backgrounds) {
  TitleLabel->SetContent(FormatText(TitleKey.Text(), FormatText("<b>{0}</b>", name), "\n"));
  Show(std::move(backgrounds));
}

}  // namespace game
