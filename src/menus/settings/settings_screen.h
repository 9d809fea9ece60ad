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

  // For pages. Columns share the width, and are as high as their rows.
  static void AddColumns(GameObject& page, const Ui::Build& build);
  static void AddColumn(GameObject& columns, std::string_view name, const Ui::Build& build);
  static void AddHeading(GameObject& column, std::string_view key);
  static Ref<GameObject> AddRow(GameObject& column, std::string_view name);  // captioned; gives the place of its widget
  static Ref<GameObject> AddSwitch(GameObject& column, std::string_view name);  // the same, with a toggle as wide as it
  static Ref<GameObject> AddNote(GameObject& column, std::string_view name);
  static Ref<GameObject> AddFooter(GameObject& page, std::string_view name);  // a row for what confirms the page
  static void SetCaptionFaint(const Component& widget, bool isFaint);
};

}  // namespace game
