#pragma once

#include "framework/component.h"

namespace platform {
class Text;
}

namespace game {

class TwinLabelView : public Behaviour {
 public:
  Ref<Text> FirstLabel, SecondLabel;
  FIELDS(Behaviour, FirstLabel, SecondLabel)

  void SetText(std::string_view text);
};

/// A text that stays hidden until there is something to say.
class TextReveal : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)

  void Show(std::string_view text);
};

/// Two lines on a panel; each appears with its text.
class InfoPairView : public Behaviour {
 public:
  Ref<GameObject> FirstLine, SecondLine, Panel;
  FIELDS(Behaviour, FirstLine, SecondLine, Panel)

  std::string First() const;
  void SetFirst(std::string_view text);
  std::string Second() const;
  void SetSecond(std::string_view text);
  bool IsShown() const { return Panel->ActiveSelf(); }
  void SetShown(bool shown) { Panel->SetActive(shown); }
};

}  // namespace game
