/*
 * Builds the settings screen and supplies the pieces its pages are made of. BuildSettings hands
 * one build function per page to AddPage, which makes a tab and a page object under the same
 * index; a click on the tab passes that index to Show. A page's build function can nest the
 * helpers: AddColumns, then AddColumn, then headings, rows, switches and notes, with AddFooter
 * directly on the page. AddSwitch and SetCaptionFaint find a caption again by its object name, so
 * they depend on the structure that AddRow creates.
 */
#include "menus/settings/settings_screen.h"

#include <algorithm>

#include "menus/settings/game_page.h"
#include "menus/settings/graphics_page.h"
#include "menus/settings/language_page.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/control_look.h"
#include "ui/building/toggle_mark.h"
#include "ui/building/ui_area.h"
#include "ui/buttons/button_look.h"
#include "ui/buttons/toggles.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"

namespace game {
namespace {

constexpr Vector2 ControlSize{256, 40};
constexpr float RowHeight = 48, FooterHeight = 96;

/// Shows the line above a footer while the footer has visible content.
class FooterLine : public Behaviour {
 public:
  Ref<GameObject> Line;
  FIELDS(Behaviour, Line)

  void Update() override {
    const auto parts = GetTransform()->Children();
    // The line is a child of the footer too. It is left out of the test, since otherwise it would
    // keep itself visible once shown.
    Line->SetActive(std::ranges::any_of(parts, [this](const Ref<Transform>& part) {
      return part != Line->GetTransform() && part->GetGameObject()->ActiveSelf();
    }));
  }
};

// Text keys are the prefix plus the object name: "Graphics" gives "settingsGraphics". Renaming a
// row or page therefore also changes its text key.
std::string KeyOf(std::string_view name) { return FormatText("settings{0}", name); }

/// Lets a row shrink in a small window, but not below the height of its controls.
void AskForRow(GameObject& row) {
  const auto size = row.AddComponent<LayoutElement>();
  size->SetMinHeight(ControlSize.Y);
  size->SetPreferredHeight(RowHeight);
}

// Looks for the caption among the siblings of the widget, so it expects the "Value" object of a
// row, not the row itself. Returns null without a parent or a "Caption".
Ref<Text> CaptionOf(const Transform& widget) {
  const Ref<Transform> caption = widget.Parent() ? widget.Parent()->Find("Caption") : nullptr;
  return caption ? caption->GetComponent<Text>() : nullptr;
}

// The order of the AddPage calls is the order of the page indexes, and the first page added is the
// one that starts visible.
void BuildSettings(MenuScene& scene) {
  UiSurface::Page(scene.Screen(ScreenState::Settings));
  SettingsScreen& screen = SettingsScreen::Of(scene.Screen(ScreenState::Settings));
  screen.AddPage("Graphics", &BuildGraphicsPage);
  screen.AddPage("Game", &BuildGamePage);
  screen.AddPage("Language", &BuildLanguagePage);
}
MENU_PART(100, BuildSettings);

}  // namespace

// Creates the tab row together with the component, so AddPage can rely on Tabs, and a second call
// does not add another row.
SettingsScreen& SettingsScreen::Of(GameObject& screen) {
  if (auto existing = screen.GetComponent<SettingsScreen>()) return *existing;
  auto settings = screen.AddComponent<SettingsScreen>();
  settings->Tabs = ButtonLook::AddTabRow(screen);
  return *settings;
}

void SettingsScreen::AddPage(std::string_view name, const Ui::Build& build) {
  // The size is read before the new page is appended, so it is the index the page is about to get:
  // 0 for the first, 1 for the second.
  const Ref<Button> tab = Ui::Action(*Tabs, name, KeyOf(name), Ref<SettingsScreen>(this), &SettingsScreen::Show,
                                     static_cast<int>(Pages.size()));
  Pages.push_back(Ui::Child(*GetGameObject(), name, [&](GameObject& page) {
    // Pages does not contain this page yet while it is being built, so the list is empty just for
    // the first one, which stays active.
    page.SetActive(Pages.empty());
    UiArea rest;
    rest.CutTop(ButtonLook::TabHeight);
    rest.Place(page);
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

// Leaves room for the footer at the bottom whether or not the page adds one, so AddFooter can
// place its row there without overlap.
void SettingsScreen::AddColumns(GameObject& page, const Ui::Build& build) {
  Ui::Row(page, "Columns", [&](GameObject& columns) {
    UiArea rest = UiArea().Inset(Gap::Edge, 0);
    rest.CutTop(Gap::Groups);
    rest.CutBottom(FooterHeight, Gap::Small);
    rest.Place(columns);
    const auto row = columns.GetComponent<HorizontalLayoutGroup>();
    row->SetSpacing(Gap::Groups);
    row->SetChildForceExpandHeight(false);
    build(columns);
  });
}

void SettingsScreen::AddColumn(GameObject& columns, std::string_view name, const Ui::Build& build) {
  Ui::Column(columns, name, [&](GameObject& column) {
    UiSurface::Window(column);
    column.GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
    const auto size = column.AddComponent<LayoutElement>();
    // A preferred width of 0 with equal flexible widths splits the space evenly, whatever the
    // columns contain. Two columns get half each.
    size->SetPreferredWidth(0);
    size->SetFlexibleWidth(1);
    build(column);
  });
}

void SettingsScreen::AddHeading(GameObject& column, std::string_view key) {
  AskForRow(*Ui::Heading(column, "Heading", key)->GetGameObject());
}

Ref<GameObject> SettingsScreen::AddRow(GameObject& column, std::string_view name) {
  const Ref<GameObject> row = Ui::Child(column, name, &AskForRow);
  // Ends the caption before the control: the right inset is the control width of 256 plus a small
  // gap.
  Ui::Inset(*Ui::Label(*row, "Caption", KeyOf(name))->GetGameObject(), 0, ControlSize.X + Gap::Small);
  // Anchors the widget to the middle of the right edge and moves it left by half its width, 128,
  // so that it lies inside the row.
  return Ui::Child(*row, "Value",
                   [](GameObject& widget) { Ui::Place(widget, {1, 0.5f}, {-ControlSize.X / 2, 0}, ControlSize); });
}

// Starts from AddRow and then widens both parts: the widget covers the whole row, and the caption
// gives up just the width of the toggle mark.
Ref<GameObject> SettingsScreen::AddSwitch(GameObject& column, std::string_view name) {
  const Ref<GameObject> widget = AddRow(column, name);
  Ui::Inset(*widget, 0, 0);
  Ui::Inset(*CaptionOf(*widget->GetTransform())->GetGameObject(), 0, ToggleMark::Width);
  LabeledToggle::Build(*widget);
  return widget;
}

Ref<GameObject> SettingsScreen::AddNote(GameObject& column, std::string_view name) {
  const Ref<Text> note = Ui::Label(column, name, KeyOf(name));
  note->SetColor(UiSurface::Warning);
  AskForRow(*note->GetGameObject());
  return note->GetGameObject();
}

Ref<GameObject> SettingsScreen::AddFooter(GameObject& page, std::string_view name) {
  using Edge = RectTransform::Edge;
  return Ui::Row(page, name, [](GameObject& footer) {
    footer.GetComponent<RectTransform>()->SetInsetAndSizeFromParentEdge(Edge::Bottom, 0, FooterHeight);
    const auto row = footer.GetComponent<HorizontalLayoutGroup>();
    constexpr int edge = static_cast<int>(Gap::Edge), above = 20;
    // The padding of 20 above and below leaves 96 - 40 = 56 for the height of the buttons.
    row->SetPadding({edge, edge, above, above});
    row->SetChildForceExpandWidth(false);
    row->SetChildAlignment(TextAnchor::MiddleRight);
    const Ref<Image> line = Ui::Picture(footer, "Line");
    line->SetColor(UiSurface::Line);
    line->GetRectTransform()->SetInsetAndSizeFromParentEdge(Edge::Top, 0, 2);
    // Without this the layout group would line the picture up with the buttons and override the
    // inset set above.
    line->GetGameObject()->AddComponent<LayoutElement>()->SetIgnoreLayout(true);
    footer.AddComponent<FooterLine>()->Line = line->GetGameObject();
  });
}

void SettingsScreen::SetCaptionFaint(const Component& widget, bool isFaint) {
  const Ref<Text> caption = CaptionOf(*widget.GetTransform());
  if (!caption) return;
  // Changes just the opacity and starts from the full text colour, so repeated calls do not fade
  // the caption further.
  const Color& full = UiSurface::Text;
  caption->SetColor(isFaint ? Color{full.R, full.G, full.B, ControlLook::Faint} : full);
}

}  // namespace game
