/*
 * Builds a popup with a title and a scrolling list of text rows, and fills it when a RowListEvent
 * arrives. The panel is created inactive among the popups of the menu scene. For each event the
 * system opens it, sets the title and adds the rows, in that order, because opening may clear the
 * list. `isOpen` records whether the rows belong to the current showing.
 */
#include "extras/menus/lists/row_list_panel.h"

#include "framework/system.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/scroll_rect.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/menu/back_override.h"
#include "ui/menu/menu_scene.h"
#include "ui/popups/popup_window.h"

namespace game {

REGISTER(RowListEvent);

// Used for both the rows and the visible area, so that a whole number of rows fits.
static constexpr float RowHeight = 32;

Ref<RowListPanel> RowListPanel::Build(GameObject& parent) {
  return Ui::Add<RowListPanel>(parent, "RowList", [](RowListPanel& panel) {
    GameObject& object = *panel.GetGameObject();
    Ui::Place(object, {0.5f, 0.5f}, {0, 0}, {700, 500});
    object.AddComponent<CanvasGroup>();
    MakeWindow(object);
    object.AddComponent<Animator>()->Controller = PanelClips();
    panel.EnableScoped = true;
    panel.TitleText = Ui::Title(object, "Title");
    GameObject& rows = *Ui::Child(object, "Rows");
    panel.RowContainer = WidgetTree::BuildScrollView(rows)->Content->GetGameObject();
    // Spacing would make the rows taller in total than the height that ShowRows calculates.
    BoxLayout::Stack(*panel.RowContainer, 0)->SetSpacing(0);
    // The content grows with its rows while ShowRows limits its parent, and that difference is
    // what makes the list scroll.
    panel.RowContainer->AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
    panel.RowPrefab = Ui::Prefab<Text>("TextRow", [](Text& text, GameObject& row) {
                        text.SetFontSize(TextSize::Plain);
                        text.SetColor(UiSurface::Text);
                        text.SetAlignment(TextAnchor::MiddleLeft);
                        text.RaycastTarget = false;
                        text.SetRichText(false);  // player names must not be read as markup
                        BoxLayout::KeepHeight(row, RowHeight);
                      })->GetGameObject();
    Ui::Action(object, "Close", "navClose", Ref<RowListPanel>(&panel), &RowListPanel::Close);
    FitHeight(object);
    // Hidden until Open activates it, after all the parts are in place.
    object.SetActive(false);
  });
}

void RowListPanel::FillRow(Text& row, const RowListRecord& record) {
  row.SetContent(FormatText("{0}: {1} / {2} ({3})", record.Name, record.First, record.Second, record.Note));
}

void RowListPanel::SetTitle(std::string_view text) { TitleText->SetContent(text); }

// Adds rows after those already there and returns how many this call added, not the total.
int RowListPanel::ShowRows(const std::vector<RowListRecord>& records) {
  for (const RowListRecord& record : records) {
    const Ref<GameObject> row = Instantiate(RowPrefab, RowContainer->GetTransform());
    row->SetActive(true);
    FillRow(*row->GetComponent<Text>(), record);
  }
  constexpr int mostShown = 16;  // the list scrolls if it has more rows
  // Counts all rows in the container, including those of earlier calls. Three rows give a height
  // of 96, while 20 are limited to 16 and give 512.
  const int count = std::min(RowContainer->GetTransform()->ChildCount(), mostShown);
  BoxLayout::KeepHeight(*RowContainer->GetTransform()->Parent()->GetGameObject(),
                        RowHeight * static_cast<float>(count));
  return static_cast<int>(records.size());
}

void RowListPanel::Open() {
  // Only the first Open since the panel was closed or disabled clears the old rows. An event that
  // arrives while it is open therefore extends the list and replaces the title.
  if (!std::exchange(isOpen, true)) SceneObjectUtil::DestroyChildren(RowContainer->GetTransform());
  GetGameObject()->SetActive(true);
  GetComponent<Animator>()->SetTrigger(ShowTrigger);
  BackOverride::Take(this, &RowListPanel::Close);
}

void RowListPanel::Close() {
  // Reset at once, without waiting for the hide animation, so that an Open during it starts a new
  // list.
  isOpen = false;
  BackOverride::Leave(*this);
  GetComponent<Animator>()->SetTrigger(HideTrigger);
}

void RowListPanel::OnDisable() {
  // Covers a panel that is disabled without Close, for example along with its parent. Otherwise
  // the next Open would keep the old rows.
  isOpen = false;
  EntityBehaviour::OnDisable();
}

namespace {

void AddRowList(MenuScene& scene) { RowListPanel::Build(*scene.Popups); }
MENU_PART(500, AddRowList);

class RowListSystem : public EntityLookup {
 public:
  RowListSystem() { On<&RowListSystem::ShowRowList>(); }

  void ShowRowList(RowListEvent& event, Node&, All<NodeWith<ScreenStateManager>> menu) {
    // The argument includes inactive objects in the search; without it, a closed panel would not
    // be found.
    const Ref<RowListPanel> panel = menu->Its->GetComponentInChildren<RowListPanel>(true);
    // Must come before ShowRows, since it may destroy the rows in the container.
    panel->Open();
    panel->SetTitle(event.Title);
    panel->ShowRows(event.Rows);
  }
};
INSTALL("RowListInstaller.Install", 1, RowListSystem);

}  // namespace

}  // namespace game
