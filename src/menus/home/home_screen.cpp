#include "menus/home/level_progress_view.h"
#include "menus/home/rotating_tip_label.h"
#include "menus/play/battle_search.h"
#include "menus/play/message_flow.h"
#include "menus/play/mode_selection.h"
#include "menus/play/play_panel.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_element.h"
#include "ui/buttons/button_look.h"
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
  auto play = Ui::MakeMain(EntityEvents::AddButton<EntrySelectionEvent>(home, "Play", "navPlay"));
  Ui::Place(*play->GetGameObject(), {0.5f, 0}, {0, 120}, {320, 90});
  BuildModeScreen(scene.Screen(ScreenState::BattleModes));
  GameObject& message = scene.Screen(ScreenState::Message);
  message.AddComponent<MessageScreen>();
  const Ref<GameObject> tip = Ui::Label(message, "Tip")->GetGameObject();
  Ui::Place(*tip, {0.5f, 0}, {0, 120}, {900, 60});
  tip->AddComponent<RotatingTipLabel>();
  Ui::Label(scene.Screen(ScreenState::EnteringBattle), "Text", "navEntering");
  Ui::Place(*BuildPlayPanel(*scene.Panels)->GetGameObject(), {1, 0}, {-232, 28}, {400, 40});
  scene.Popups->AddComponent<PopupRoot>()->Prefab = SubjectPopupPrefab();
}
MENU_PART(100, BuildHome);

void BuildCounters(MenuScene& scene) {
  ScreenStateManager& menu = *scene.Menu;
  menu.CounterBadge = Ui::Add<InfoLineView>(*scene.Panels, "Waiting");
  const Ref<GameObject> badge = menu.CounterBadge->GetGameObject();
  Ui::Place(*badge, {1, 1}, {-182, -104}, {300, 50});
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

void AddTab(MenuScene& scene, const Ref<Button>& button, std::string_view icon,
            std::initializer_list<ScreenState> screens) {
  std::vector<Ref<GameObject>> pages;
  for (const ScreenState screen : screens) pages.emplace_back(&scene.Screen(screen));
  ButtonLook::WithIcon(ButtonLook::Tab(button, pages), icon);
}

void BuildBar(MenuScene& scene) {
  GameObject& bar = *scene.Bar;
  using enum ScreenState;
  const auto add = [&](std::string_view name, std::string_view icon, void (ScreenStateManager::*open)(),
                       std::initializer_list<ScreenState> screens) {
    AddTab(scene, Ui::Action(bar, name, FormatText("nav{0}", name), scene.Menu, open), icon, screens);
  };
  add("Home", "home", &ScreenStateManager::ClearHistoryAndGoHome, {Home});
  add("Battle", "target", &ScreenStateManager::GoToStateMinus20, {BattleModes, RoomList, RoomForm});
  add("Garage", "garage", &ScreenStateManager::GoHomeOrOpenAlternate, {VehicleOverview, ItemCarousel, ItemTabs});
  add("Store", "store", &ScreenStateManager::ToggleStateThreeEntry, {Store});
  AddTab(scene, EntityEvents::AddButton<StateMinus4ToggleEvent>(bar, "Players", "navPlayers"), "players",
         {OtherPlayers});
  const Ref<GameObject> search =
      ButtonLook::Tab(EntityEvents::AddButton<MessageToggleEvent>(bar, "Search", "navSearch"))->GetGameObject();
  search->SetActive(false);
  bar.AddComponent<SearchPresenceView>()->Shown = search;
  Ui::Child(bar, "Space")->AddComponent<LayoutElement>()->SetFlexibleWidth(1);  // the rest stands at the right edge
  const Ref<Button> settings =
      Ui::Action(bar, "Settings", "navSettings", scene.Menu, &ScreenStateManager::ToggleStateMinus5Entry);
  ButtonLook::IconOnly(ButtonLook::Tab(settings, {Ref(&scene.Screen(Settings))}), "settings");
}
MENU_PART(100, BuildBar);

}  // namespace

}  // namespace game
