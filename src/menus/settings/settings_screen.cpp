#include "menus/settings/settings_screen.h"

#include "menus/settings/game_page.h"
#include "menus/settings/graphics_page.h"
#include "menus/settings/language_page.h"
#include "ui/buttons/button_look.h"
#include "ui/menu/menu_scene.h"

namespace game {
namespace {

constexpr float RowWidth = 340, RowHeight = 36, RowPitch = 44;

std::string KeyOf(std::string_view name) { return FormatText("settings{0}", name); }

void BuildSettings(MenuScene& scene) {
  SettingsScreen& screen = SettingsScreen::Of(scene.Screen(ScreenState::Settings));
  screen.AddPage("Graphics", &BuildGraphicsPage);
  screen.AddPage("Game", &BuildGamePage);
  screen.AddPage("Language", &BuildLanguagePage);
}
MENU_PART(100, BuildSettings);

}  // namespace

SettingsScreen& SettingsScreen::Of(GameObject& screen) {
  if (auto existing = screen.GetComponent<SettingsScreen>()) return *existing;
  auto settings = screen.AddComponent<SettingsScreen>();
  settings->Tabs = ButtonLook::AddTabRow(screen);
  return *settings;
}

void SettingsScreen::AddPage(std::string_view name, const Ui::Build& build) {
  const Ref<Button> tab = Ui::Action(*Tabs, name, KeyOf(name), Ref<SettingsScreen>(this), &SettingsScreen::Show,
                                     static_cast<int>(Pages.size()));
  Pages.push_back(Ui::Child(*GetGameObject(), name, [&](GameObject& page) {
    page.SetActive(Pages.empty());
    page.GetComponent<RectTransform>()->SetOffsetMax({0, -ButtonLook::TabHeight});
    build(page);
  }));
  ButtonLook::Tab(tab, {Pages.back()});
}

void SettingsScreen::Show(int page) {
  for (const Ref<GameObject>& other : Pages) {
    if (other != At(Pages, page)) other->SetActive(false);
  }
  At(Pages, page)->SetActive(true);
}

void SettingsScreen::AddColumn(GameObject& page, std::string_view name, float middle, const Ui::Build& build) {
  Ui::Child(page, name, [&](GameObject& column) {
    Ui::Place(column, {middle, 1}, {}, {RowWidth, 0});
    build(column);
  });
}

Ref<GameObject> SettingsScreen::AddRow(GameObject& column, std::string_view name) {
  const float top = -RowPitch * static_cast<float>(column.GetTransform()->ChildCount() + 1);
  Ref<GameObject> row = Ui::Child(column, name);
  Ui::Place(*row, {0.5f, 1}, {0, top}, {RowWidth, RowHeight});
  row->GetTransform()->SetAsFirstSibling();
  Ui::Place(*Ui::Label(*row, "Caption", KeyOf(name))->GetGameObject(), {0.25f, 0.5f}, {}, {RowWidth / 2, RowHeight});
  Ref<GameObject> widget = Ui::Child(*row, "Value");
  Ui::Place(*widget, {0.75f, 0.5f}, {}, {RowWidth / 2, RowHeight});
  return widget;
}

}  // namespace game
