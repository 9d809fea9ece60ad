#pragma once

#include "framework/framework.h"
#include "platform/ui/toggle.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace game {

/// The switch at the right edge of a toggle, with a word for its state. A toggle of a group has none.
class ToggleMark : public Behaviour {
 public:
  Ref<platform::Toggle> Toggle;
  Ref<Image> Track, Knob;
  Ref<Text> State;
  FIELDS(Behaviour, Toggle, Track, Knob, State)

  static constexpr float Width = 112;  // with the space beside it
  static void AddTo(platform::Toggle& toggle);
  void Start() override { Show(); }
  void Update() override;

 private:
  void Show();
  bool wasOn = false;
};

}  // namespace game
