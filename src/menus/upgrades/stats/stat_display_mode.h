#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace platform {
class Graphic;
class Text;
}  // namespace platform

namespace game {

class TwoColourTint : public Behaviour, public IComponent {
 public:
  Ref<platform::Graphic> Graphic;
  Color OffColour = Color::Gray, OnColour = Color::White;
  FIELDS(Behaviour, Graphic, OffColour, OnColour)

  void SetOn(bool on);
};

// To a `TwoColourTint`: selects simple stats, or switches between simple and detailed stats.
struct StatDisplayModeResetEvent : EcsEvent {};
struct StatDisplayModeToggleEvent : EcsEvent {};

/// Whether stats are shown in detail. The choice is saved in the preferences.
struct StatDisplayMode {
  static constexpr std::string_view Key = "stats.detailed";

  static bool IsDetailed();
  static void BuildSwitch(GameObject& object);  // adds the buttons that change the mode
};

}  // namespace game
