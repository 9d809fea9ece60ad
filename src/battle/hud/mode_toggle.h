#pragma once

#include "framework/component.h"
#include "ui/text/link_text.h"

namespace game {

/// Shows `Second` while the camera flies freely, and `First` with every other camera. `Mode` is true once the battle
/// has started: `First` then has another text.
class HudModeToggle : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view OverrideKey = "hud.modeText";

  Ref<GameObject> OffObject;      // visible until the battle has started
  Ref<GameObject> First, Second;  // `First` contains a LinkText
  FIELDS(Behaviour, OffObject, First, Second)
  bool Mode = false;

  void ShowFirst() { Switch(false); }  // the look for the free camera
  void ShowSecond() { Switch(true); }  // the look for all other cameras
  void SetMode(bool on);

 private:
  void Switch(bool isFirst);
};

}  // namespace game
