#pragma once

#include "framework/component.h"
#include "platform/ui/text.h"
#include "services/config/localized_text_source.h"
#include "ui/text/localization.h"

namespace game {

/// Shows the result of the battle: 0 is a draw, 1 and 2 are the victory of a side.
class OutcomeBanner : public Behaviour, public IComponent {
 public:
  std::vector<platform::Color> Colors;  // by result
  LocalizedKey ResultKey0, ResultKey1, ResultKey2;
  Ref<GameObject> ExtraObject;  // hidden while a result is visible
  Ref<Text> Label;
  FIELDS(Behaviour, Colors, ResultKey0, ResultKey1, ResultKey2, ExtraObject, Label)

  void HideExtra() { ExtraObject->SetActive(false); }
  void ShowResult0() { ShowResult(0); }
  void ShowResult1() { ShowResult(1); }
  void ShowResult2() { ShowResult(2); }
  void Refresh() const;                            // after a change of colours or texts
  static void Reveal(const Component& component);  // starts the animation that fades it in

 private:
  void ShowResult(int result);

  std::optional<int> shown;
};

/// Fades in one of two texts.
class FadeInNotice : public LocalizedTextSource {
 public:
  Ref<platform::Text> Label;
  std::string FirstText, SecondText;
  FIELDS(LocalizedTextSource, Label, FirstText, SecondText)

  void ShowFirstText();
  void ShowSecondText();
  void Show(std::string_view text);
};

}  // namespace game
