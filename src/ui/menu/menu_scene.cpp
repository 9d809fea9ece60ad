/*
 * Builds the menu's scene from parts that register themselves during static initialisation. When
 * the scene is requested, the constructor creates the root, the screens' area and the layers, then
 * the parts run in order and fill them. Screens are created on first request. At the end an
 * animator is added whose clip shows the screen of the current state and hides the others, so it
 * must come after all parts.
 */
#include "ui/menu/menu_scene.h"

#include "content/pictures/game_sprites.h"
#include "model/scenes/scene_request.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/event_system.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/raycaster.h"
#include "services/scene/scene_names.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/looks/cursor_skin.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_state.h"
#include "ui/tooltips/tooltip_prefab.h"

namespace game {
namespace {

constexpr float ConsoleCorner = 0.05f;  // fraction of the width; a click there opens the developers' console

auto& Parts() {
  // A local static is created on first use, so parts of other source files can register before
  // this file's own statics exist. The map sorts by number, then name, and keeps parts with equal
  // keys. It stores only views of the names, which must therefore outlive it; the macro passes
  // literals.
  static std::multimap<std::pair<int, std::string_view>, void (*)(MenuScene&)> parts;
  return parts;
}

void AddBand(GameObject& root, std::string_view name, RectTransform::Edge edge, float height) {
  const Ref<Image> band = Ui::Picture(root, name);
  band->SetColor(UiSurface::Surface);
  band->GetRectTransform()->SetInsetAndSizeFromParentEdge(edge, 0, height);
}

/// Adds the back button. While the button is hidden, a faint icon keeps its place in the bar.
Ref<GameObject> AddWayBack(GameObject& bar, const Ref<ScreenStateManager>& menu) {
  constexpr float width = 56, iconSize = 24;
  // This placeholder takes part in the bar's layout and keeps 56 units free, whether or not the
  // button is visible.
  Ui::Child(bar, "NoWayBack", [](GameObject& space) {
    space.AddComponent<LayoutElement>()->SetPreferredWidth(width);
    const Ref<GameObject> icon = Ui::Icon(space, "Icon")->GetGameObject();
    icon->GetComponent<SpriteByKeyImage>()->Key = "back";
    icon->GetComponent<Image>()->SetColor(UiSurface::Line);
    Ui::Place(*icon, {0.5f, 0.5f}, {}, {iconSize, iconSize});
  });
  const Ref<GameObject> back =
      ButtonLook::IconOnly(ButtonLook::Tab(Ui::Action(bar, "Back", "back", menu, &ScreenStateManager::GoBack)), "back")
          ->GetGameObject();
  // The button lies over the placeholder. If it took part in the layout, the tabs would move
  // whenever it appears.
  back->GetComponent<LayoutElement>()->SetIgnoreLayout(true);
  // Half the width as offset puts the button's centre at 28, so it covers 0 to 56 from the bar's
  // left edge.
  Ui::Place(*back, {0, 0.5f}, {width / 2, 0}, {width, MenuScene::BarHeight});
  back->SetActive(false);
  return back;
}

void AddTooltip(MenuScene& scene) { BuildTooltip(*Ui::Child(*scene.Cover, "Tooltip")); }
MENU_PART(900, AddTooltip);

// The comma expression yields true after defining the scene, so the definition runs when this
// constant is initialised. The scene itself is built later, by the function.
const bool isDefined = (SceneManager::Define(SceneNames[2], [] { MenuScene::Build(); }), true);

}  // namespace

MenuScene::Part::Part(int number, std::string_view name, void (*build)(MenuScene&)) {
  Parts().emplace(std::pair(number, name), build);
}

Ref<GameObject> MenuScene::Build() {
  return GameObject::Create("SceneRoot", [](GameObject& root) {
    MenuScene scene(root);
    for (const auto& [order, build] : Parts()) build(scene);
    // Has to follow the loop, because it copies the map of screens that the parts have filled.
    scene.ShowScreensByState();
  });
}

MenuScene::MenuScene(GameObject& root) : Root(&root) {
  root.AddComponent<Canvas>();
  root.AddComponent<CanvasScaler>()->ReferenceResolution = {1920, 1080};
  root.AddComponent<CanvasScalerBootstrap>()->Registry = GameSprites::Registry();
  root.AddComponent<CanvasGroup>();
  root.AddComponent<GraphicRaycaster>();
  root.AddComponent<EventSystem>()->SubmitsUnseen = false;
  Menu = root.AddComponent<ScreenStateManager>();
  CursorSkinSetup::Build(root);
  root.Child("Announcer", [](GameObject& announcer) {
    Ui::OwnEntity(announcer);
    announcer.AddComponent<MenuSceneAnnouncer>();
  });

  // Later children are drawn in front, so the order of these calls sets the layers: screens, bar
  // and footer surfaces, bar, panels, popups, cover.
  screenArea = Ui::Child(root, "Screens");
  // With the area stretched over the root, these offsets leave out the bar above and the footer
  // below: 1080 - 64 - 56 = 960 units at the reference height.
  screenArea->GetComponent<RectTransform>()->SetOffsetMax({0, -BarHeight});
  screenArea->GetComponent<RectTransform>()->SetOffsetMin({0, FooterHeight});
  AddBand(root, "BarSurface", RectTransform::Edge::Top, BarHeight);
  AddBand(root, "FooterSurface", RectTransform::Edge::Bottom, FooterHeight);
  Bar = Ui::Row(root, "Bar");
  Bar->GetComponent<RectTransform>()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Top, 0, BarHeight);
  // Leaves the left 5% of the width free of the bar, 96 of 1920 units, so the bar does not catch
  // clicks there. The y of 1 keeps the upper anchor that the inset has just set.
  Bar->GetComponent<RectTransform>()->SetAnchorMin({ConsoleCorner, 1});
  Bar->GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
  Bar->GetComponent<HorizontalLayoutGroup>()->SetSpacing(0);  // tabs have their own padding
  Panels = Ui::Child(root, "Panels");
  Popups = Ui::Child(root, "Popups");
  Cover = Ui::Child(root, "Cover");

  Menu->BackButton = AddWayBack(*Bar, Menu);
  // Asking for this screen also creates it, so the message state has a screen even if no part adds
  // one.
  Menu->MessageText = Ui::Title(Screen(ScreenState::Message), "Text");
  Menu->MessageText->SetAlignment(TextAnchor::MiddleCenter);
  Menu->MessageText->SetRichText(false);  // markup in a player's message must not be interpreted
}

GameObject& MenuScene::Screen(ScreenState state) {
  Ref<GameObject>& screen = screens[state];
  // Created inactive and then kept, so several parts can add to the same screen.
  if (!screen) screen = Ui::Hidden(*screenArea, ToText(state), &Ui::OwnEntity);
  return *screen;
}

void MenuScene::ShowScreensByState() {
  // Captures a copy of the map, because the scene object is gone once Build returns. A screen
  // created after this point would not be switched.
  auto showScreen = [screens = screens](GameObject& root, float) {
    const ScreenState shown = root.GetComponent<ScreenStateManager>()->State();
    for (const auto& [state, screen] : screens) {
      if (state != shown) screen->SetActive(false);
    }
    // A state without a screen leaves all screens hidden.
    if (screens.contains(shown)) screens.at(shown)->SetActive(true);
  };
  Controller clips;
  clips.State("Screen").Write(showScreen);
  clips.Declare(ScreenStateManager::StateParameter, AnimatorParameterType::Integer);
  clips.Declare(ScreenStateManager::OverlayFlag, AnimatorParameterType::Bool);
  clips.Declare(ScreenStateManager::SecondaryFlag, AnimatorParameterType::Bool);
  Root->AddComponent<Animator>()->Controller = clips;
}

}  // namespace game
