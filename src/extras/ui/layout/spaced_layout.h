#pragma once

#include "framework/framework.h"
#include "platform/ui/layout_group.h"

namespace game {

/// The size limits of a child in a spaced layout group. A negative value means that there is no such limit.
struct ILayoutLimits {
  virtual float FlexibleWidth() const = 0;
  virtual float MinWidth() const = 0;
  virtual float MaxWidth() const = 0;
  virtual float FlexibleHeight() const = 0;
  virtual float MinHeight() const = 0;
  virtual float MaxHeight() const = 0;
  virtual int LayoutPriority() const = 0;

 protected:
  ~ILayoutLimits() = default;
};

/// Size limits that are set by hand.
class SizeLimitElement : public UIBehaviour, public ILayoutLimits, public ILayoutIgnorer {
  struct Limits {
    float Flexible = -1, Min = -1, Max = -1;
    RECORD(Flexible, Min, Max)
    float Weight() const { return Flexible > 0 && (Max <= 0 || Max > Min) ? Flexible : 0; }
    float Largest() const { return (Min >= Max && Max > 0) || Flexible <= 0 ? Min : Max; }
  };
  bool ignoreLayout = false;
  Limits width, height;

 public:
  FIELDS(UIBehaviour, ignoreLayout, width, height)

  bool IgnoreLayout() const override { return ignoreLayout; }
  float FlexibleWidth() const override { return width.Weight(); }  // 0 if it cannot grow
  float MinWidth() const override { return width.Min; }
  float MaxWidth() const override { return width.Largest(); }
  float FlexibleHeight() const override { return height.Weight(); }
  float MinHeight() const override { return height.Min; }
  float MaxHeight() const override { return height.Largest(); }
  int LayoutPriority() const override { return 1; }

  void SetIgnoreLayout(bool value) { Set(ignoreLayout, value); }
  void SetFlexibleWidth(float value) { Set(width.Flexible, value); }
  void SetMinWidth(float value) { Set(width.Min, value); }
  void SetMaxWidth(float value) { Set(width.Max, value); }
  void SetFlexibleHeight(float value) { Set(height.Flexible, value); }
  void SetMinHeight(float value) { Set(height.Min, value); }
  void SetMaxHeight(float value) { Set(height.Max, value); }

  void OnEnable() override { SetDirty(); }
  void OnDisable() override;
  void OnBeforeTransformParentChanged() override { SetDirty(); }
  void OnTransformParentChanged() override { SetDirty(); }
  void OnDidApplyAnimationProperties() override { SetDirty(); }

 private:
  void SetDirty();
  template <class T>
  void Set(T& field, T value) {
    if (std::exchange(field, value) != value) SetDirty();
  }
};

/// Combines all limits on an object: the highest priority counts, then the largest value.
struct LayoutLimits {
  using Getter = float (ILayoutLimits::*)() const;
  static float GetLayoutProperty(const Ref<RectTransform>& rect, Getter getter, float fallback,
                                 Ref<ILayoutLimits>* source = nullptr);

  // Axis 0 is the width, 1 the height. Return 0 if no limit is set.
  static float GetFlexible(const Ref<RectTransform>& rect, int axis);
  static float GetMin(const Ref<RectTransform>& rect, int axis);
  static float GetMax(const Ref<RectTransform>& rect, int axis);
};

/// Distributes a length by weights, within the limits of each entry.
class LayoutSizeSolver {
 public:
  static constexpr float Tolerance = 0.001f;
  static constexpr int MaxOperations = 100;

  struct Entry {
    float Weight = 0, Min = 0, Max = 0;  // Max 0 means no maximum
    float Size = 0;
  };
  std::vector<Entry> Entries;  // in the order of `Add`

  void Reset(int count);
  void Add(float weight, float min, float max);
  void Solve(float length);

 private:
  bool IsConverged() const { return remaining > -Tolerance && remaining < Tolerance; }
  void Distribute();
  void DropSettled();

  std::vector<int> active;  // entries whose size is not final yet
  float sumMin = 0, sumWeight = 0, sumMax = 0, remaining = 0;
  bool anyUnbounded = false;
  int operationCount = 0;
};

/// Places its children one after the other, and sizes them by their limits.
class SpacedLayoutGroup : public LayoutGroup {
  float spacing = 0;

 public:
  FIELDS(LayoutGroup, spacing)

  float Spacing() const { return spacing; }
  void SetSpacing(float value) { Set(spacing, value); }

  void CalculateLayoutInputHorizontal() override;
  void CalculateLayoutInputVertical() override { CalcAlongAxis(1); }
  void SetLayoutHorizontal() override { SetChildrenAlongAxis(0); }
  void SetLayoutVertical() override { SetChildrenAlongAxis(1); }

 protected:
  virtual int MainAxis() const = 0;

 private:
  float PaddingOn(int axis) const;
  void CalcAlongAxis(int axis);
  void SetChildrenAlongAxis(int axis);
  void LineUp(int axis, float inner);
  void FillAcross(int axis, float inner);

  LayoutSizeSolver solver;
};

class HorizontalSpacedLayoutGroup : public SpacedLayoutGroup {
 public:
  FIELDS(SpacedLayoutGroup)

 protected:
  int MainAxis() const override { return 0; }
};

class VerticalSpacedLayoutGroup : public SpacedLayoutGroup {
 public:
  FIELDS(SpacedLayoutGroup)

 protected:
  int MainAxis() const override { return 1; }
};

}  // namespace game
