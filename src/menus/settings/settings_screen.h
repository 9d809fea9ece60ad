#pragma once

#include "ui/building/ui_tree.h"

namespace game {

class MenuScene;

/// Shows one of the settings pages at a time.
class SettingsScreen : public Behaviour {
 public:
  Ref<GameObject> Tabs;
  std::vector<Ref<GameObject>> Pages;
  FIELDS(Behaviour, Tabs, Pages)

  static SettingsScreen& Of(GameObject& screen);                // adds the component if `screen` has none
  void AddPage(std::string_view name, const Ui::Build& build);  // its tab has the text "settings" + name
  void Show(int page);

  // Functions that build the content of a page. Columns share the width, and are as high as their rows.
  static void AddColumns(GameObject& page, const Ui::Build& build);
  static void AddColumn(GameObject& columns, std::string_view name, const Ui::Build& build);
  static void AddHeading(GameObject& column, std::string_view key);
  // Adds a row with a caption. Returns the object for the widget.
  static Ref<GameObject> AddRow(GameObject& column, std::string_view name);
  static Ref<GameObject> AddSwitch(GameObject& column, std::string_view name);  // like AddRow, with a toggle as widget
  static Ref<GameObject> AddNote(GameObject& column, std::string_view name);
  // Adds a row for the buttons that confirm the page.
  static Ref<GameObject> AddFooter(GameObject& page, std::string_view name);
  static void SetCaptionFaint(const Component& widget, bool isFaint);
};

}  // namespace game
