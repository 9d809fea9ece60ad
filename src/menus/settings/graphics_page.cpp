#include "menus/settings/graphics_page.h"

#include "menus/navigation/menu_flow.h"
#include "menus/settings/graphics_option_state.h"
#include "menus/settings/settings_screen.h"
#include "menus/settings/settings_views.h"
#include "model/options/graphics_flags.h"
#include "platform/ui/ui.h"
#include "ui/building/ui_tree.h"
#include "ui/dropdowns/entity_dropdown.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/input/toggles.h"
#include "ui/tooltips/tooltip.h"

namespace game {
namespace {

constexpr std::string_view flagNames[] = {"Custom", "Occlusion", "Glow",         "Fringe",
                                          "Grain",  "Vignette",  "ShowFrameRate"};

void NeedsCustomGraphics(GameObject& widget) {
  widget.AddComponent<CustomGraphicsRow>();
  widget.AddComponent<CanvasGroup>();
  widget.AddComponent<TooltipSource>()->Key = {"settingsNeedsCustom"};
}

Ref<GameObject> AddDropdown(GameObject& column, GraphicsChoice choice) {
  Ref<GameObject> widget = SettingsScreen::AddRow(column, NameOf(choice));
  widget->AddComponent<GraphicsDropdown>()->Choice = choice;
  EntityDropdown::Build(*widget);
  if (IsLevel(choice)) NeedsCustomGraphics(*widget);
  return widget;
}

void AddFrameRate(GameObject& column) {
  Ref<GameObject> widget = AddDropdown(column, GraphicsChoice::FrameRate);
  auto row = widget->AddComponent<FrameRateRowView>();
  row->First = widget->GetComponent<Selectable>();
  row->Second = EntityEvents::AddButton<FrameRateLimitResetEvent>(*SettingsScreen::AddRow(column, "NoLimit"), "Reset",
                                                                  "settingsReset");
}

void AddFlags(GameObject& column) {
  for (int flag = 0; flag < std::ssize(flagNames); ++flag) {
    Ref<GameObject> widget = SettingsScreen::AddRow(column, flagNames[flag]);
    widget->AddComponent<GraphicsFlagToggle>()->Flag = flag;
    LabeledToggle::Build(*widget);
    if (flag >= 1 && flag <= 5) NeedsCustomGraphics(*widget);
  }
}

void BuildFooter(GraphicsPanelFooter& footer, GameObject& row) {
  Ui::Place(row, {0.5f, 0}, {0, 30}, {1000, 40});
  footer.AboveDetectedObject = Ui::Label(row, "AboveDetected", "settingsAboveDetected")->GetGameObject();
  footer.AboveDetectedActiveObject =
      Ui::Label(row, "AboveDetectedActive", "settingsAboveDetectedActive")->GetGameObject();
  footer.QualityChangedObject = Ui::Label(row, "QualityChanged", "settingsQualityChanged")->GetGameObject();
  footer.ResetObject =
      EntityEvents::AddButton<SettingsScreenPushPresetSelectionsEvent>(row, "Reset", "settingsReset")->GetGameObject();
  footer.ChangedObjectB =
      EntityEvents::AddButton<SettingsScreenPushCurrentSelectionsEvent>(row, "Cancel", "settingsCancel")
          ->GetGameObject();
  footer.ChangedObjectA =
      EntityEvents::AddButton<SettingsScreenApplyEvent>(row, "Apply", "settingsApply")->GetGameObject();
}

}  // namespace

void BuildGraphicsPage(GameObject& page) {
  using enum GraphicsChoice;
  Ui::OwnEntity(page);
  auto footer = page.AddComponent<GraphicsPanelFooter>();
  BuildFooter(*footer, *Ui::Row(page, "Footer"));
  SettingsScreen::AddColumn(page, "Display", 1 / 6.0f, [](GameObject& column) {
    for (GraphicsChoice choice : {Quality, DisplayMode, Resolution, GlobalShaderFloat}) AddDropdown(column, choice);
    AddFrameRate(column);
    EntityEvents::AddButton<ScreenHotkeyConfirmResolutionEvent>(*SettingsScreen::AddRow(column, "FirstStart"),
                                                                "Confirm", "settingsConfirm");
  });
  SettingsScreen::AddColumn(page, "Effects", 3 / 6.0f, &AddFlags);
  SettingsScreen::AddColumn(page, "Levels", 5 / 6.0f, [](GameObject& column) {
    for (GraphicsChoice choice : AllOf<GraphicsChoice>()) {
      if (IsLevel(choice)) AddDropdown(column, choice);
    }
  });
}

}  // namespace game
