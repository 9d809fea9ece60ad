/*
 * Builds the widgets of the graphics settings page: a footer with warnings and answers, a column
 * for the display, and a group for custom graphics. The helpers create rows, attach the components
 * that the systems look for, and set the choice or flag number on them. A dropdown starts without
 * entries; systems such as GraphicsQualitySystem react to its GraphicsDropdown and fill it
 * according to Choice. Buttons act through events, so nothing here changes a setting itself.
 */
#include "menus/settings/graphics_page.h"

#include "menus/navigation/menu_flow.h"
#include "menus/settings/graphics_option_state.h"
#include "menus/settings/resolution_confirm.h"
#include "menus/settings/settings_screen.h"
#include "menus/settings/settings_views.h"
#include "platform/ui/ui.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/dropdowns/entity_dropdown.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/tooltips/tooltip.h"

namespace game {
namespace {

// The position is the flag number that AddFlag takes: 0 is Custom, 1 to 5 are the effects and 6 is
// ShowFrameRate. Those numbers are written out in the builders below, so a new name in the middle
// would shift them.
constexpr std::string_view flagNames[] = {"Custom", "Occlusion", "Glow",         "Fringe",
                                          "Grain",  "Vignette",  "ShowFrameRate"};

/// Visible until the game has left the small window of its first start.
class FirstStartRow : public Behaviour {
 public:
  // GraphicsSettingsBootstrap::Start adds a ResolutionConfirm when the settings need one, and the
  // row is shown while one can be found.
  void Update() override { GetGameObject()->SetActive(Object::FindObjectOfType<ResolutionConfirm>(true) != nullptr); }
};

void NeedsCustomGraphics(GameObject& widget) {
  widget.AddComponent<CustomGraphicsRow>();
  widget.AddComponent<CanvasGroup>();
  widget.AddComponent<TooltipSource>()->Key = {"settingsNeedsCustom"};
}

// GlobalShaderFloat, Quality, DisplayMode, Resolution and FrameRate aren't levels, so their
// dropdowns don't get the components for custom graphics.
Ref<GameObject> AddDropdown(GameObject& column, GraphicsChoice choice) {
  Ref<GameObject> widget = SettingsScreen::AddRow(column, NameOf(choice));
  widget->AddComponent<GraphicsDropdown>()->Choice = choice;
  EntityDropdown::Build(*widget);
  if (IsLevel(choice)) NeedsCustomGraphics(*widget);
  return widget;
}

void AddFrameRate(GameObject& column) {
  constexpr float size = 40;  // size of the button that removes the limit
  Ref<GameObject> widget = AddDropdown(column, GraphicsChoice::FrameRate);
  // Leaves 40 plus the gap free at the right end of the row, where the button goes; its centre
  // lies 40 / 2 = 20 from the edge.
  widget->GetComponent<RectTransform>()->SetOffsetMax({-size - Gap::Small, size / 2});
  auto row = widget->AddComponent<FrameRateRowView>();
  row->First = widget->GetComponent<Selectable>();
  const Ref<Button> noLimit = EntityEvents::AddButton<FrameRateLimitResetEvent>(
      *widget->GetTransform()->Parent()->GetGameObject(), "NoLimit", "settingsNoLimit");
  Ui::Place(*ButtonLook::IconOnly(noLimit, "refresh")->GetGameObject(), {1, 0.5f}, {-size / 2, 0}, {size, size});
  row->Second = noLimit;
}

void AddFlag(GameObject& column, int flag) {
  const Ref<GameObject> widget = SettingsScreen::AddSwitch(column, At(flagNames, flag));
  widget->AddComponent<GraphicsFlagToggle>()->Flag = flag;
  // Flag 0 is the switch that turns custom graphics on, so it can't itself depend on them. Flag 6
  // works without them too.
  if (flag >= 1 && flag <= 5) NeedsCustomGraphics(*widget);
}

void AddDisplay(GameObject& column) {
  using enum GraphicsChoice;
  SettingsScreen::AddHeading(column, "settingsScreen");
  for (GraphicsChoice choice : {Quality, DisplayMode, Resolution, GlobalShaderFloat}) AddDropdown(column, choice);
  AddFrameRate(column);
  AddFlag(column, 6);
  const Ref<GameObject> firstStart = SettingsScreen::AddRow(column, "FirstStart");
  EntityEvents::AddButton<ScreenHotkeyConfirmResolutionEvent>(*firstStart, "Confirm", "settingsFullSize");
  // Sits on the parent of the widget, so that the whole row disappears and not just the button.
  firstStart->GetTransform()->Parent()->GetGameObject()->AddComponent<FirstStartRow>();
}

/// Places the switch for custom graphics above the options that it enables.
void AddCustomGraphics(GameObject& group) {
  const auto size = group.AddComponent<LayoutElement>();
  size->SetPreferredWidth(0);
  size->SetFlexibleWidth(2);
  group.GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  SettingsScreen::AddColumn(group, "Switch", [](GameObject& column) { AddFlag(column, 0); });
  Ui::Row(group, "Choices", [](GameObject& choices) {
    choices.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandHeight(false);
    SettingsScreen::AddColumn(choices, "Effects", [](GameObject& column) {
      for (int flag = 1; flag <= 5; ++flag) AddFlag(column, flag);
    });
    SettingsScreen::AddColumn(choices, "Levels", [](GameObject& column) {
      // Goes through the enum, so the rows have the order of the levels, and a level added there
      // gets its row without a change here.
      for (GraphicsChoice choice : AllOf<GraphicsChoice>()) {
        if (IsLevel(choice)) AddDropdown(column, choice);
      }
    });
  });
}

Ref<GameObject> AddWarning(GameObject& footer, std::string_view name, std::string_view key) {
  return Ui::Row(footer, name, [&](GameObject& row) {
    row.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
    row.AddComponent<LayoutElement>()->SetFlexibleWidth(1);
    const Ref<SpriteByKeyImage> icon = WidgetTree::Sign(row, "Icon", "warning", UiSurface::Warning);
    icon->GetGameObject()->AddComponent<LayoutElement>()->SetPreferredWidth(24);
    Ui::Label(row, "Text", key)->SetColor(UiSurface::Warning);
  });
}

template <class E>
Ref<GameObject> AddAnswer(GameObject& footer, std::string_view name, std::string_view key, float width = 160) {
  const Ref<Button> button = EntityEvents::AddButton<E>(footer, name, key);
  button->GetComponent<LayoutElement>()->SetPreferredWidth(width);
  return button->GetGameObject();
}

// Hands each object to the footer component as it is created; the order of the calls is the order
// in the row.
void BuildFooter(GraphicsPanelFooter& footer, GameObject& row) {
  footer.AboveDetectedObject = AddWarning(row, "AboveDetected", "settingsAboveDetected");
  footer.AboveDetectedActiveObject = AddWarning(row, "AboveDetectedActive", "settingsAboveDetectedActive");
  const Ref<Text> change = Ui::Label(row, "QualityChanged", "settingsQualityChanged");
  change->SetColor(UiSurface::QuietText);
  footer.QualityChangedObject = change->GetGameObject();
  footer.ResetObject = AddAnswer<SettingsScreenPushPresetSelectionsEvent>(row, "Reset", "settingsReset");
  footer.ChangedObjectB = AddAnswer<SettingsScreenPushCurrentSelectionsEvent>(row, "Cancel", "settingsCancel");
  footer.ChangedObjectA = AddAnswer<SettingsScreenApplyEvent>(row, "Apply", "settingsApply", 280);
  Ui::MakeMain(footer.ChangedObjectA->GetComponent<Button>());
}

}  // namespace

void BuildGraphicsPage(GameObject& page) {
  Ui::OwnEntity(page);
  auto footer = page.AddComponent<GraphicsPanelFooter>();
  BuildFooter(*footer, *SettingsScreen::AddFooter(page, "Footer"));
  SettingsScreen::AddColumns(page, [](GameObject& columns) {
    SettingsScreen::AddColumn(columns, "Display", &AddDisplay);
    Ui::Column(columns, "CustomGraphics", &AddCustomGraphics);
  });
}

}  // namespace game
