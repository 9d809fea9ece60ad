#include "menus/home/level_progress_view.h"
#include "menus/home/rotating_tip_label.h"
#include "menus/play/battle_search.h"
#include "menus/play/message_flow.h"
#include "menus/play/mode_selection.h"
#include "menus/play/play_panel.h"
#include "platform/ui/image.h"
#include "ui/gauges/fill_bar.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/lists/animated_list_view.h"
#include "ui/menu/info_line_view.h"
#include "ui/menu/menu_scene.h"
#include "ui/popups/popup_builder.h"
#include "ui/tooltips/tooltip.h"

namespace game {

// The screens on the way into a battle, and the bar that leads to all others.

namespace {

void BuildLevelLine(GameObject& home) {
  Ui::Row(home, "Level", [](GameObject& row) {
    Ui::Place(row, {0.5f, 1}, {0, -140}, {500, 24});
    const Ref<GameObject> bar = Ui::Add<Image>(row, "Bar")->GetGameObject();
    auto fill = bar->AddComponent<FillBar>();
    fill->Image = bar->GetComponent<Image>();
    bar->AddComponent<ProgressFillView>()->Bar = fill;
    const Ref<Text> points = Ui::Label(row, "Points");
    points->GetGameObject()->AddComponent<ProgressTextView>()->Label = points;
  });
}

void BuildHome(MenuScene& scene) {
  GameObject& home = scene.Screen(ScreenState::Home);
  BuildLevelLine(home);
  auto play = EntityEvents::AddButton<EntrySelectionEvent>(home, "Play", "navPlay");
  Ui::Place(*play->GetGameObject(), {0.5f, 0}, {0, 120}, {320, 90});
  BuildModeScreen(scene.Screen(ScreenState::BattleModes));
  GameObject& message = scene.Screen(ScreenState::Message);
  message.AddComponent<MessageScreen>();
  const Ref<GameObject> tip = Ui::Label(message, "Tip")->GetGameObject();
  Ui::Place(*tip, {0.5f, 0}, {0, 120}, {900, 60});
  tip->AddComponent<RotatingTipLabel>();
  Ui::Label(scene.Screen(ScreenState::EnteringBattle), "Text", "navEntering");
  Ui::Place(*BuildPlayPanel(*scene.Panels)->GetGameObject(), {0.5f, 1}, {0, -90}, {500, 50});
  scene.Popups->AddComponent<PopupRoot>()->Prefab = SubjectPopupPrefab();
}
MENU_PART(100, BuildHome);

void BuildCounters(MenuScene& scene) {
  ScreenStateManager& menu = *scene.Menu;
  menu.CounterBadge = Ui::Add<InfoLineView>(*scene.Panels, "Waiting");
  const Ref<GameObject> badge = menu.CounterBadge->GetGameObject();
  Ui::Place(*badge, {1, 1}, {-170, -170}, {300, 50});
  Ui::Label(*badge, "Text");
  badge->SetActive(false);
  menu.CounterNotice = Ui::Hidden(*scene.Panels, "WaitingMark", [](GameObject& mark) {
    Ui::Place(mark, {1, 1}, {-30, -90}, {30, 30});
    mark.AddComponent<Image>();
    mark.AddComponent<TooltipSource>()->Key = {"navWaiting"};
  });
  menu.CounterBadgeKey = {"navWaiting"};
  menu.PluralKeyOne = {"navNotice"};
  menu.PluralKeyFew = menu.PluralKeyMany = {"navNotices"};
}
MENU_PART(100, BuildCounters);

void BuildBar(MenuScene& scene) {
  GameObject& bar = *scene.Bar;
  auto add = [&](std::string_view name, void (ScreenStateManager::*open)()) {
    Ui::Action(bar, name, FormatText("nav{0}", name), scene.Menu, open);
  };
  add("Home", &ScreenStateManager::ClearHistoryAndGoHome);
  add("Battle", &ScreenStateManager::GoToStateMinus20);
  add("Garage", &ScreenStateManager::GoHomeOrOpenAlternate);
  add("Store", &ScreenStateManager::ToggleStateThreeEntry);
  EntityEvents::AddButton<StateMinus4ToggleEvent>(bar, "Players", "navPlayers");
  add("Settings", &ScreenStateManager::ToggleStateMinus5Entry);
  const Ref<GameObject> search =
      EntityEvents::AddButton<MessageToggleEvent>(bar, "Search", "navSearch")->GetGameObject();
  search->SetActive(false);
  bar.AddComponent<SearchPresenceView>()->Shown = search;
}
MENU_PART(100, BuildBar);

}  // namespace

}  // namespace game
