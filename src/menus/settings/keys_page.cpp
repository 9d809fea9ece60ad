/*
 * Builds the settings page on which the player changes key bindings. Bindings are picked by group
 * from the vehicle, camera and HUD sets, and each one that has a caption becomes a row with two
 * key buttons, one per slot. The label of each button carries a `KeyBindingRow` and an animator,
 * whose controller turns the row's trigger and listening flag into a colour change and a prompt.
 * The page's `KeyBindingPanel` is given the reset button and the conflict notice.
 */
#include "battle/input/action_names.h"
#include "battle/input/input_start.h"
#include "battle/input/key_binding_screen.h"
#include "menus/settings/settings_screen.h"
#include "platform/animation/animator.h"
#include "platform/animation/controller.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_element.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"

namespace game {
namespace {

/// Shows a rejected key in red for a moment. While the button waits for a key, shows a prompt instead.
Controller KeyClips() {
  Controller clips;
  clips.State("Rest");
  clips.State("Rejected", 0.6f)
      .On(KeyBindingRow::RejectTrigger)
      .Write([](GameObject& key, float part) {
        // The animator sits on the key's label, so the search starts at the parent, the button,
        // and includes inactive texts such as the hidden prompt. At `part` 0 the words have the
        // colour `Foe`, at 0.5 they are halfway, and at 1 they are back at `Text`.
        for (const Ref<Text>& words : key.GetTransform()->Parent()->GetComponentsInChildren<Text>(true))
          words->SetColor(Color::Lerp(UiSurface::Foe, UiSurface::Text, part));
      })
      .Then("Rest");
  clips.Declare(KeyBindingRow::ConflictFlag, AnimatorParameterType::Bool);  // shown by the row's `Indicator`
  // Swaps the key for the prompt, or back. The key's object stays active and just its text is
  // disabled, because the same object carries the row and the animator.
  const auto prompt = [](bool isShown) {
    return [=](GameObject& key, float) {
      key.GetComponent<Text>()->SetEnabled(!isShown);
      // The prompt is found by name, so this must match the name given in `AddKeyButton`.
      key.GetTransform()->Parent()->Find("Prompt")->GetGameObject()->SetActive(isShown);
    };
  };
  // A separate layer lets the prompt follow the listening flag independently of the red flash.
  clips.Layer("Prompt");
  clips.State("Key").Unless(KeyBindingRow::ListeningFlag).Write(prompt(false));
  clips.State("Waiting").When(KeyBindingRow::ListeningFlag).Write(prompt(true));
  return clips;
}

/// A button that shows the key in one slot, and waits for another key when it is clicked.
void AddKeyButton(GameObject& keys, std::string_view name, const InputBinding& binding, int slot) {
  Ref<Button> button = Ui::AddButton(keys, name);
  // Looked up before the prompt adds another text to the button.
  const Ref<Text> key = button->GetComponentInChildren<Text>(true);
  key->SetFontSize(TextSize::Plain);
  key->SetLineBreaks(false);
  Ref<KeyBindingRow> row = key->GetGameObject()->AddComponent<KeyBindingRow>();
  row->GetComponent<Animator>()->Controller = KeyClips();
  row->Entries = {{binding.Query, binding.Action}};
  row->Slot = slot;
  // A binding may have fewer keys than slots. With one key, slot 0 takes `Keys[0]`, while slot 1
  // fails the test (1 < 1) and leaves the row's `Default` untouched.
  if (slot < std::ssize(binding.Keys)) row->Default = binding.Keys[slot];
  const Ref<Text> prompt = Ui::HiddenLabel(*button->GetGameObject(), "Prompt", "settingsPressKey");
  prompt->SetFontSize(TextSize::Note);
  prompt->SetAlignment(TextAnchor::MiddleCenter);
  row->Indicator = Ui::Hidden(*button->GetGameObject(), "Indicator", [](GameObject& frame) {
    frame.AddComponent<Image>()->SetColor(UiSurface::Line);
    frame.GetTransform()->SetAsFirstSibling();  // behind the key
  });
  button->OnClick.Wire(row, &KeyBindingRow::StartListening);
}

void AddAction(GameObject& column, const InputBinding& binding) {
  Ui::Row(*SettingsScreen::AddRow(column, "Key" + binding.Action.Name), "Keys", [&](GameObject& keys) {
    AddKeyButton(keys, "First", binding, 0);
    AddKeyButton(keys, "Second", binding, 1);
  });
}

/// Lists the actions of some groups. Actions without a caption have fixed keys, or are only for spectators.
void AddActions(GameObject& column, std::initializer_list<std::string_view> groups) {
  // The groups are the outer loop, so rows follow the order of `groups` first and the order of the
  // sets second: {"Drive", "Turret"} puts the "Drive" rows above the "Turret" rows.
  for (std::string_view group : groups) {
    for (const Ref<GameObject>& set : {VehicleBindings(), CameraBindings(), HudBindings()}) {
      for (const InputBinding& binding : set->GetComponent<BindingSet>()->Bindings) {
        // An empty text counts as no caption, so adding a `settingsKey` text for an action is
        // enough to list it in its group.
        const bool hasCaption = !Localization::Get("settingsKey" + binding.Action.Name).empty();
        if (binding.Action.Group == group && hasCaption) AddAction(column, binding);
      }
    }
  }
}

void BuildKeysPage(GameObject& page) {
  Ui::OwnEntity(page);
  // Created before the columns, whose builders store the reset button in it. They capture `panel`
  // by reference, so they must run before this function returns.
  Ref<KeyBindingPanel> panel = page.AddComponent<KeyBindingPanel>();
  SettingsScreen::AddColumns(page, [&](GameObject& columns) {
    SettingsScreen::AddColumn(columns, "Vehicle", [&](GameObject& column) {
      SettingsScreen::AddHeading(column, "settingsVehicle");
      AddActions(column, {"Drive", "Turret"});
      panel->ResetButton = EntityEvents::AddButton<KeyBindingResetEvent>(*SettingsScreen::AddRow(column, "AllKeys"),
                                                                         "Reset", "settingsReset");
    });
    SettingsScreen::AddColumn(columns, "Battle", [&](GameObject& column) {
      SettingsScreen::AddHeading(column, "settingsBattle");
      AddActions(column, {"Weapon", "Ability", "Display", "Chat"});
      Ui::Note(column, "Hint", "settingsKeysHint")
          ->GetGameObject()
          ->AddComponent<LayoutElement>()
          ->SetMinHeight(2.5f * TextSize::Note);
    });
    SettingsScreen::AddColumn(columns, "Slots", [](GameObject& column) {
      SettingsScreen::AddHeading(column, "settingsSlots");
      AddActions(column, {SlotActions::Group, "Camera"});
    });
  });
  // In the footer, so that the notice moves no rows under the pointer.
  panel->ConflictNotice = SettingsScreen::AddNote(*SettingsScreen::AddFooter(page, "Warning"), "KeyConflict");
}

void BuildKeySettings(MenuScene& scene) {
  SettingsScreen::Of(scene.Screen(ScreenState::Settings)).AddPage("Keys", &BuildKeysPage);
}
MENU_PART(110, BuildKeySettings);

}  // namespace
}  // namespace game
