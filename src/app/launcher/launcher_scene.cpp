/*
 * Defines the launcher's scene out of two objects. "Updater" is the hidden download screen, with
 * its texts, labels and progress bar; "Launcher" carries the behaviour that controls the start,
 * and the boot steps as components. Build creates the updater first, because UpdateCheck on the
 * launcher receives a reference to it. Nothing here runs the steps: LauncherBehaviour collects
 * them from its object.
 */
#include "app/launcher/launcher_scene.h"

#include "app/launcher/build_info_loader.h"
#include "app/launcher/launcher_behaviour.h"
#include "app/launcher/launcher_system.h"
#include "app/launcher/self_updater.h"
#include "app/launcher/update_check.h"
#include "framework/scene/entity_behaviour.h"
#include "net/downloads/client_settings_step.h"
#include "net/downloads/remote_status_step.h"
#include "platform/ui/canvas.h"
#include "platform/ui/slider.h"
#include "platform/ui/text.h"
#include "services/config/boot_config.h"
#include "services/config/endpoint_settings.h"
#include "services/config/language_tag.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

// Centres a line of text and places it relative to the middle of the screen. The callers use
// heights 56 and 8, which differ by the line's own height of 48, so title and note adjoin without
// overlapping.
Ref<Text> PlaceLine(const Ref<Text>& line, float height) {
  line->SetAlignment(TextAnchor::MiddleCenter);
  Ui::Place(*line->GetGameObject(), {0.5f, 0.5f}, {0, height}, {800, 48});
  return line;
}

/// Builds the screen that is visible while a new version is downloaded.
void BuildUpdater(GameObject& panel) {
  // The panel is switched off before it gets components, so the screen stays hidden while it is
  // built.
  panel.SetActive(false);
  panel.AddComponent<Canvas>();
  panel.AddComponent<CanvasScaler>()->ReferenceResolution = {1920, 1080};
  UiSurface::Page(*Ui::Child(panel, "Background"));
  panel.AddComponent<EntityBehaviour>()->EnableScoped = true;
  panel.AddComponent<SelfUpdater>();
  auto texts = panel.AddComponent<LauncherTextsComponent>();
  // These are keys, not visible texts. LauncherSystem looks them up and writes the results into
  // the labels below, so both labels must be set before it handles the screen.
  texts->Title = "launcher.update";
  texts->Note = "launcher.restart";
  auto labels = panel.AddComponent<LauncherLabelsComponent>();
  labels->Title = PlaceLine(Ui::Title(panel, "Title"), 56);
  labels->Note = PlaceLine(Ui::Label(panel, "Note"), 8);
  const Ref<Slider> progress = FillBar::AddSlider(panel, "Progress", UiSurface::Main, UiSurface::Raised);
  Ui::Place(*progress->GetGameObject(), {0.5f, 0.5f}, {0, -40}, {640, FillBar::Thickness});
}

void Build() {
  Ref<GameObject> updater = GameObject::Create("Updater", BuildUpdater);
  GameObject::Create("Launcher", [&](GameObject& launcher) {
    // The components follow the order in which their work depends on each other: the installer
    // before the engine that uses its systems, and the client settings before BuildInfoLoader,
    // which throws without them.
    launcher.AddComponent<LauncherBehaviour>();
    launcher.AddComponent<LauncherInstaller>();
    launcher.AddComponent<LauncherEngine>();
    launcher.AddComponent<LanguageTagProvider>();
    launcher.AddComponent<BootConfig>();
    launcher.AddComponent<EndpointSettingsStep>();
    launcher.AddComponent<RemoteStatusStep>();
    launcher.AddComponent<ClientSettingsStep>();
    launcher.AddComponent<BuildInfoLoader>();
    launcher.AddComponent<UpdateCheck>()->Updater = updater;
  });
}

// Initializing this constant registers the scene as a side effect. The comma operator discards the
// result of Define and yields true.
[[maybe_unused]] const bool isDefined = (SceneManager::Define(LauncherScene, Build), true);

}  // namespace
}  // namespace game
