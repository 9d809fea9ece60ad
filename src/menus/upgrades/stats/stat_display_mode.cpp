/*
 * Switches stat texts between a detailed and a simple form and saves the choice in the
 * preferences. A button press raises an event, and its handler passes the new mode to `Store`,
 * which saves it, tints the button and refreshes the label. `BuildSwitch` puts the tint and the
 * label on one entity because the handlers need both.
 */
#include "menus/upgrades/stats/stat_display_mode_system.h"
#include "platform/machine/preferences.h"
#include "platform/ui/graphic.h"
#include "platform/ui/image.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/text.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/input/entity_event_trigger.h"

namespace game {
namespace {

// Removes each part in parentheses along with the spaces before it: "12 (+3) s" becomes "12 s". A
// match ends at the first closing parenthesis, so nested ones leave a ")" behind.
std::string Simplified(std::string_view text) {
  static const TextPattern details(R"(\s*\([^)]*\))");
  return details.Replace(text, "");
}

}  // namespace

void StatValueLabel::SetText(std::string_view text) {
  // Stores the full text, since the simple form is derived on each refresh and could not be turned
  // back into the detailed one.
  ValueText = text;
  Refresh(Detailed);
}

void StatValueLabel::Refresh(bool detailed) {
  Detailed = detailed;
  const std::string withValue = ReplaceAll(Template, ValuePlaceholder, detailed ? ValueText : Simplified(ValueText));
  Text->SetContent(ReplaceAll(withValue, SecondPlaceholder, detailed ? SecondText : Simplified(SecondText)));
}

void TwoColourTint::SetOn(bool on) { Graphic->SetColor(on ? OnColour : OffColour); }

StatDisplayModeSystem::StatDisplayModeSystem() {
  On<&StatDisplayModeSystem::Reset>();
  On<&StatDisplayModeSystem::Toggle>();
}

// Stats are detailed until the player chooses otherwise, because a missing entry reads as 1.
bool StatDisplayMode::IsDetailed() { return PlayerPrefs::GetInt(Key, 1) == 1; }

void StatDisplayModeSystem::Reset(StatDisplayModeResetEvent&, TintNode& tint, Self<LabelNode> label) {
  Store(false, tint, *label);
}

void StatDisplayModeSystem::Toggle(StatDisplayModeToggleEvent&, TintNode& tint, Self<LabelNode> label) {
  Store(!StatDisplayMode::IsDetailed(), tint, *label);
}

void StatDisplayModeSystem::Store(bool detailed, TintNode& tint, LabelNode& label) {
  PlayerPrefs::SetInt(StatDisplayMode::Key, detailed ? 1 : 0);
  tint.Tint->SetOn(detailed);
  label.Label->Refresh(detailed);
}

/// Builds the buttons that change the mode. Their caption is an example: simple stats leave out the words in
/// parentheses.
void StatDisplayMode::BuildSwitch(GameObject& object) {
  Ui::OwnEntity(object);
  BoxLayout::Line(object);
  auto label = object.AddComponent<StatValueLabel>();
  label->Text = Ui::Note(object, "Stat");
  BoxLayout::TakeRest(*label->Text->GetGameObject());
  label->Template = StatValueLabel::ValuePlaceholder;
  label->ValueText = LocalizedKey{"statsCaption"}.Text();
  label->Detailed = IsDetailed();
  auto tint = object.AddComponent<TwoColourTint>();
  tint->Graphic =
      EntityEvents::AddButton<StatDisplayModeToggleEvent>(object, "Details", "statsDetailed")->GetComponent<Image>();
  tint->OnColour = UiSurface::Hovered;
  tint->OffColour = UiSurface::Raised;
  tint->SetOn(label->Detailed);
  // The fields above were set directly, so the caption is not composed until this call.
  label->Refresh(label->Detailed);
  const auto simple = EntityEvents::AddButton<StatDisplayModeResetEvent>(object, "Simple", "statsSimple");
  for (const auto& button : {tint->Graphic->GetGameObject(), simple->GetGameObject()})
    BoxLayout::KeepSize(*button, {100, 36});
  // Has to come last, as it only reaches the texts that exist by now, including those of both
  // buttons.
  for (const auto& words : object.GetComponentsInChildren<platform::Text>(true)) words->SetFontSize(TextSize::Note);
}

INSTALL("MenuScreensInstaller.Install", 500, StatDisplayModeSystem);

}  // namespace game
