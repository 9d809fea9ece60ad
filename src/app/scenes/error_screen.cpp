/*
 * Builds the error scene in code and fills it from ErrorRecord::Current(), which outlives the
 * change of scenes. BuildScene creates the window and stores its labels in the ErrorScreen
 * component; Start later writes the texts and decides which buttons are visible. The restart
 * button can be held back by a RestartDelay, and the quit button works through a component of its
 * own.
 */
#include "app/scenes/error_screen.h"

#include "app/scenes/scene_loader.h"
#include "platform/machine/application.h"
#include "platform/machine/cursor.h"
#include "platform/ui/canvas.h"
#include "platform/ui/event_system.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/raycaster.h"
#include "services/application/app_platform.h"
#include "services/application/relauncher.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {

void ErrorScreen::BuildScene() {
  GameObject::Create("Error", [](GameObject& root) {
    root.AddComponent<Canvas>();
    root.AddComponent<CanvasScaler>()->ReferenceResolution = {1920, 1080};
    root.AddComponent<GraphicRaycaster>();
    root.AddComponent<EventSystem>();
    const Ref<ErrorScreen> screen = root.AddComponent<ErrorScreen>();
    UiSurface::Page(*Ui::Child(root, "Background"));
    const Ref<GameObject> window = Ui::Column(root, "Window", [](GameObject& object) { UiSurface::Window(object); });
    // The height of 0 is only a start: the ContentSizeFitter below makes the window as tall as its
    // texts and visible buttons need.
    Ui::Place(*window, {0.5f, 0.5f}, {}, {640, 0});
    window->GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
    window->AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
    screen->TitleText = Ui::Title(*window, "Title");
    screen->MessageText = Ui::Label(*window, "Message");
    // Adds a button and stores its label in the screen. Start finds the button again as the parent
    // of that label, so the text must stay a direct child of the button.
    auto addButton = [&](std::string_view name, Ref<Text>& label) {
      const Ref<Button> button = Ui::AddButton(*window, name);
      label = button->GetComponentInChildren<Text>(true);
      return button;
    };
    Ui::MakeMain(addButton("Restart", screen->ButtonLabel1))->OnClick.Wire(screen, &ErrorScreen::Restart);
    addButton("Report", screen->ButtonLabel2)->OnClick.Wire(screen, &ErrorScreen::Report);
    addButton("Quit", screen->ButtonLabel3)->GetGameObject()->AddComponent<QuitButton>();
  });
}

void ErrorScreen::OnApplicationQuit() { SceneLoader::ResetStatics(); }

void ErrorScreen::Start() {
  // The scene before may have hidden or locked the cursor, and without it the player could not
  // click the buttons.
  Cursor::Visible = true;
  Cursor::LockState = CursorLockMode::None;
  const std::optional<ErrorRecord>& error = ErrorRecord::Current();
  // Without a record the window keeps the texts from BuildScene, and all three buttons stay
  // visible.
  if (!error) return;
  TitleText->SetContent(error->Title);
  MessageText->SetContent(error->Message);
  ButtonLabel1->SetContent(error->ButtonText1);
  ButtonLabel2->SetContent(error->ButtonText2);
  ButtonLabel3->SetContent(error->ButtonText3);
  // Hides the whole button, not just its label, when the record names no web page.
  ButtonLabel2->GetTransform()->Parent()->GetGameObject()->SetActive(!error->Extra.empty());
  if (error->Seconds <= 0) return;
  const Ref<RestartDelay> delay = GetGameObject()->AddComponent<RestartDelay>();
  // Both fields must be set before RestartDelay::Start runs, because it reads Seconds once to set
  // its timer. With 30 seconds, the button is hidden now and returns after 30.
  delay->Seconds = error->Seconds;
  delay->Button = ButtonLabel1->GetTransform()->Parent()->GetGameObject();
  delay->Button->SetActive(false);
}

void ErrorScreen::Restart() const { Relauncher::Restart(); }  // starts with the launcher, which installs a new version

void ErrorScreen::Report() const {
  if (const auto& error = ErrorRecord::Current(); error && !error->Extra.empty()) Application::OpenURL(error->Extra);
}

void QuitButton::Start() { GetComponent<Button>()->OnClick.AddListener(&AppPlatform::Quit); }

}  // namespace game
