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

/// Shows a text. The object is hidden until there is a text.
class TextReveal : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)

  void Show(std::string_view text);
};

/// Shows two lines on a panel. A line is hidden until its text is set.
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
