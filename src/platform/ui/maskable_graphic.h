#pragma once

#include "platform/ui/graphic.h"

namespace platform {

/// Base class for graphics that masks and clippers above them can clip.
class MaskableGraphic : public Graphic {
 public:
  FIELDS(Graphic)

  /// Sets the visible part, in the space of the root canvas. The pointer cannot hit the other parts. If `valid` is
  /// false, the whole graphic is visible.
  virtual void SetClipRect(const Rect& rect, bool valid);

  bool Raycast(const Vector2& screenPoint, const Ref<Camera>& camera) const override;
};

/// Clips the graphics below its object to its own rectangle.
class Mask : public UIBehaviour {
 public:
  bool ShowMaskGraphic = true;
  FIELDS(UIBehaviour, ShowMaskGraphic)
};

}  // namespace platform
