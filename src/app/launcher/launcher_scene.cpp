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
#include "platform/ui/rect_transform.h"
#include "platform/ui/slider.h"
#include "platform/ui/text.h"
#include "services/application/endpoint_settings.h"
#include "services/config/boot_config.h"
#include "services/config/language_tag.h"
#include "ui/gauges/fill_bar.h"

namespace game {
namespace {

Ref<Text> AddLine(GameObject& panel, const char* name, float height) {
  Ref<Text> line;
  panel.Child(name, [&](GameObject& object) {
    line = object.AddComponent<Text>();
    Ref<RectTransform> rect = line->GetRectTransform();
    rect->SetSizeDelta({600, 30});
    rect->SetAnchoredPosition({0, height});
  });
  return line;
}

/// Shown while a new version is downloaded.
void BuildUpdater(GameObject& panel) {
  panel.SetActive(false);
  panel.AddComponent<Canvas>();
  panel.AddComponent<EntityBehaviour>()->EnableScoped = true;
  panel.AddComponent<SelfUpdater>();
  auto texts = panel.AddComponent<LauncherTextsComponent>();
  texts->Title = "A new version is being installed";
  texts->Note = "The game starts again by itself";
  auto labels = panel.AddComponent<LauncherLabelsComponent>();
  labels->Title = AddLine(panel, "Title", 40);
  labels->Note = AddLine(panel, "Note", 0);
  panel.Child("Progress", [](GameObject& object) {
    FillBar::MakeSlider(object)->GetRectTransform()->SetSizeDelta({600, 20});
  });
}

void Build() {
  Ref<GameObject> updater = GameObject::Create("Updater", BuildUpdater);
  GameObject::Create("Launcher", [&](GameObject& launcher) {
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

[[maybe_unused]] const bool isDefined = (SceneManager::Define(LauncherScene, Build), true);

}  // namespace
}  // namespace game
