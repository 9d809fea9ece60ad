#pragma once

#include "framework/component.h"
#include "ui/text/link_text.h"

namespace game {

/// Shows one of two objects. The first has another text while the mode is on.
class HudModeToggle : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view OverrideKey = "hud.modeText";

  Ref<GameObject> OffObject;      // visible only while the mode is off
  Ref<GameObject> First, Second;  // the first object has the text
  FIELDS(Behaviour, OffObject, First, Second)
  bool Mode = false;

  void ShowFirst() { Switch(false); }
  void ShowSecond() { Switch(true); }
  void SetMode(bool on);

 private:
  void Switch(bool isFirst);
};

}  // namespace game
