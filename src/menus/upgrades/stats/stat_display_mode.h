#pragma once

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

}  // namespace game
