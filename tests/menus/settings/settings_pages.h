/*
 * Prepares a world for settings pages and offers helpers that find a row by its path, act on it
 * and let 0.05 seconds pass so that systems can react. Open has to come before any helper that
 * looks up a row, because Find throws when no path matches.
 */
#pragma once

#include "menus/settings/content_world.h"
#include "menus/settings/graphics_presets.h"
#include "model/options/game_settings.h"
#include "platform/machine/preferences.h"
#include "ui/dropdowns/entity_dropdown.h"

namespace test {

/// Opens a settings page with the game's own configuration.
class SettingsPages : public ContentTest {
 protected:
  SettingsPages()
      : ContentTest(
            {"SettingsInstaller.Install", "AudioInstaller.Install", "EntityDropdownSystem", "DerivedSettingsSystem"}) {
    PlayerPrefs::SetInt(SettingsKeys::ResolutionConfirmedKey, 1);
    GameObject::Create("Graphics", &GraphicsSettingsBootstrap::Build);
    Run(0.05f);
  }

  void Open(void (*build)(GameObject&)) {
    Install("CreateSettingsEntity");
    // Make has to return a value but the builder returns nothing, so the lambda yields the page
    // object.
    page = Make([&](GameObject& object) { return build(object), Ref<GameObject>(&object); });
  }
  void Reopen() {
    page->SetActive(false);
    page->SetActive(true);
    Run(0.05f);
  }
  Ref<EntityDropdown> Dropdown(const std::string& row) { return Find(row + "/Value")->GetComponent<EntityDropdown>(); }
  std::string Shown(const std::string& row) { return Dropdown(row)->Label->Content(); }
  void Choose(const std::string& row, int index) {
    Engine().ScheduleEvent(SelectOptionEvent(index), *Dropdown(row)->GetComponent<EntityBehaviour>()->Entity);
    Run(0.05f);
  }
  bool IsOn(const std::string& row) { return Find(row + "/Value")->GetComponent<Toggle>()->IsOn(); }
  template <class T>
  static T& The() {
    // At least one entity must carry the component, since the first node is taken without a check.
    return *IEngine::NodesOfType<NodeWith<T>>()[0].Its;
  }
  static GameSettings& Settings() { return GameSettings::Existing(); }

  Ref<GameObject> page;
};

}  // namespace test
