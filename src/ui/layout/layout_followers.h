#pragma once

// Behaviours that take a size or a place from something else.

#include "framework/framework.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/layout_rebuilder.h"

namespace platform {
class Text;
}

namespace game {

/// Asks its layout for the sizes that another rectangle asks for.
class LayoutMirror : public UIBehaviour, public ILayoutElement {
 public:
  bool CopyMinWidth = false, CopyPreferredWidth = false, CopyFlexibleWidth = false;
  bool CopyMinHeight = false, CopyPreferredHeight = false, CopyFlexibleHeight = false;
  Ref<RectTransform> Source;  // may be none
  FIELDS(UIBehaviour, CopyMinWidth, CopyPreferredWidth, CopyFlexibleWidth, CopyMinHeight, CopyPreferredHeight,
         CopyFlexibleHeight, Source)

  void SetSource(const Ref<RectTransform>& rect);

  void CalculateLayoutInputHorizontal() override {
    widths = Copy(0, CopyMinWidth, CopyPreferredWidth, CopyFlexibleWidth);
  }
  void CalculateLayoutInputVertical() override {
    heights = Copy(1, CopyMinHeight, CopyPreferredHeight, CopyFlexibleHeight);
  }
  float MinWidth() const override { return widths.Min; }
  float PreferredWidth() const override { return widths.Preferred; }
  float FlexibleWidth() const override { return widths.Flexible; }
  float MinHeight() const override { return heights.Min; }
  float PreferredHeight() const override { return heights.Preferred; }
  float FlexibleHeight() const override { return heights.Flexible; }

 private:
  LayoutSizes Copy(int axis, bool min, bool preferred, bool flexible) const;

  LayoutSizes widths{-1, -1, -1}, heights{-1, -1, -1};
};

/// Has a rectangle laid out anew whenever it is shown.
class LayoutRebuildMarker : public Behaviour {
 public:
  Ref<RectTransform> Target;
  FIELDS(Behaviour, Target)
  void OnEnable() override { LayoutRebuilder::MarkLayoutForRebuild(Target); }
};

/// As high as the first child of a container.
class FitHeightToFirstChild : public Behaviour {
 public:
  Ref<Transform> Container;
  FIELDS(Behaviour, Container)

  void Fit();
  void Update() override { Fit(); }
};

/// Insets the first graphic at or below its object, once that has been laid out.
class DelayedRectFix : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Start() override { StartCoroutine(Fix()); }

 private:
  Routine Fix();
};

/// Marks the label beside a `LabelPairLayout`.
class CompanionLabel : public Behaviour {
 public:
  FIELDS(Behaviour)
};

/// Centres its label and a companion side by side, or each alone while the other is empty.
class LabelPairLayout : public Behaviour {
 public:
  static constexpr float Gap = 24;

  Ref<Text> Label;
  FIELDS(Behaviour, Label)
  Ref<Text> Companion;

  void FindCompanion();
  void UpdateLayout();
  void Clear();

  void Start() override { FindCompanion(); }
  void Update() override { UpdateLayout(); }
};

/// A text in a box that can be made to fit it.
class TextFieldLink : public Behaviour {
 public:
  Ref<RectTransform> TextObject, Box;
  FIELDS(Behaviour, TextObject, Box)

  std::string Text() const;
  void SetText(std::string_view text);
  void FitBox();
};

/// Spreads the children of its layout group on tall screens.
class LayoutSpacingBySize : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Start() override;
};

/// Keeps sprites at their size in pixels, however its canvas is scaled.
class CanvasPixelsPerUnit : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Update() override;

 private:
  float lastValue = 0;
};

/// Holds its object at a place, and slides it sideways.
class CursorVisibility : public Behaviour {
 public:
  float X = 0, Y = 0;
  float Duration = 0.2f;  // seconds
  FIELDS(Behaviour, X, Y, Duration)

  static void ShowCursor();
  void StartTimer(float target);  // slides there from wherever it is
  float RestingX() const { return sliding.IsDone() ? X : destination; }

  void LateUpdate() override;

 private:
  Routine Slide(float target);

  Coroutine sliding;
  float destination = 0;
};

}  // namespace game
