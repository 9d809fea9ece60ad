#pragma once

#include "framework/framework.h"
#include "platform/core/geometry.h"
#include "platform/ui/clipper.h"
#include "platform/ui/ui_behaviour.h"

namespace game {

/// Shows only a part of the graphics on its object and below.
class RevealClip : public UIBehaviour, public IClipper {
 public:
  FIELDS(UIBehaviour, start, end)

  float GetStart() const { return start; }
  float GetEnd() const { return end; }
  void SetStart(float share);  // start of the visible part, from 0 to 1
  void SetEnd(float share);    // end of the visible part, from 0 to 1
  void ApplyClip() override;

  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual Rect Cut(const Rect& whole) const = 0;
  Rect CutHorizontally(Rect rect) const;
  Rect CutVertically(Rect rect) const;

 private:
  Rect CanvasRect() const;  // rectangle of the object in the space of the root canvas
  float start = 0, end = 1;
};

enum class RevealAxis { Horizontal = 0, Vertical = 1 };

class RectRevealClip : public RevealClip {
 public:
  RevealAxis Axis = RevealAxis::Horizontal;
  FIELDS(RevealClip, Axis)

 protected:
  Rect Cut(const Rect& whole) const override;
};

class VerticalRevealClip : public RevealClip {
 public:
  FIELDS(RevealClip)

 protected:
  Rect Cut(const Rect& whole) const override { return CutVertically(whole); }
};

}  // namespace game
