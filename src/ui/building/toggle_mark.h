#pragma once

#include "framework/framework.h"
#include "platform/ui/toggle.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace game {

/// Shows a switch and the words "on" or "off" at the right edge of a toggle. Hidden for toggles in a group.
class ToggleMark : public Behaviour {
 public:
  Ref<platform::Toggle> Toggle;
  Ref<Image> Track, Knob;
  Ref<Text> State;
  FIELDS(Behaviour, Toggle, Track, Knob, State)

  static constexpr float Width = 112;  // includes the margin
  static void AddTo(platform::Toggle& toggle);
  void Start() override { Show(); }
  void Update() override;

 private:
  void Show();
  bool wasOn = false;
};

}  // namespace game
