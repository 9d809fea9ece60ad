#pragma once

#include "framework/component.h"
#include "platform/ui/graphic.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "ui/text/localization.h"

namespace game {

/// Says how the battle ended: 0 nobody won, 1 and 2 the two other results.
class OutcomeBanner : public Behaviour, public IComponent {
 public:
  std::vector<platform::Color> Colors;  // by result
  LocalizedKey ResultKey0, ResultKey1, ResultKey2;
  Ref<GameObject> ExtraObject;  // not beside a result
  Ref<Text> Label;
  FIELDS(Behaviour, Colors, ResultKey0, ResultKey1, ResultKey2, ExtraObject, Label)

  void HideExtra() { ExtraObject->SetActive(false); }
  void ShowResult0() { ShowResult(0, ResultKey0); }
  void ShowResult1() { ShowResult(1, ResultKey1); }
  void ShowResult2() { ShowResult(2, ResultKey2); }
  static void Reveal(const Component& component);  // its clip fades it in

 private:
  void ShowResult(int result, const LocalizedKey& text);
};

/// The status line of the battle. Moves when its text changes.
class HudStatusLabel : public Behaviour {
 public:
  static constexpr std::string_view ChangeTrigger = "Change";
  FIELDS(Behaviour)
  std::optional<std::string> CurrentText;

  void SetText(std::string_view text);
  void Clear();
};

/// A strip of the display that is wide or narrow.
class HudLayoutPresets : public Behaviour, public IComponent {
 public:
  Ref<LayoutElement> SizeTarget;
  Ref<RectTransform> RightPart, LeftPart;
  Ref<Text> NumberText;
  FIELDS(Behaviour, SizeTarget, RightPart, LeftPart, NumberText)

  void ApplyWide() { Apply(391, -76, 0); }
  void ApplyNarrow() { Apply(130.6f, -37, 20); }
  void SetNumber(int number) { NumberText->SetContent(platform::ToText(number)); }

 private:
  void Apply(float size, float height, float overhang);
};

/// Gives several graphics their colours at once.
class GraphicColorSets : public Behaviour {
 public:
  std::vector<Color> ColorsA, ColorsB;
  std::vector<Ref<Graphic>> Targets;
  FIELDS(Behaviour, ColorsA, ColorsB, Targets)

  void ApplyA() { Apply(ColorsA); }
  void ApplyB() { Apply(ColorsB); }
  void Apply(const std::vector<Color>& colours);
};

}  // namespace game
