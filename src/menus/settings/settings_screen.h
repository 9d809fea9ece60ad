#pragma once

#include "ui/building/ui_tree.h"

namespace game {

class MenuScene;

/// The pages of the settings, of which one shows.
class SettingsScreen : public Behaviour {
 public:
  Ref<GameObject> Tabs;
  std::vector<Ref<GameObject>> Pages;
  FIELDS(Behaviour, Tabs, Pages)

  static SettingsScreen& Of(GameObject& screen);                // makes it one when it is none yet
  void AddPage(std::string_view name, const Ui::Build& build);  // its tab has the text "settings" + name
  void Show(int page);

  // For pages. Rows are filled from the top; the upper ones lie in front, so that their lists open over the others.
  static void AddColumn(GameObject& page, std::string_view name, float middle, const Ui::Build& build);
  static Ref<GameObject> AddRow(GameObject& column, std::string_view name);  // captioned; gives the place of its widget
};

}  // namespace game
