#pragma once

#include "platform/ui/graphic.h"

namespace platform {

/// A graphic that masks and clippers above it can cut.
class MaskableGraphic : public Graphic {
 public:
  FIELDS(Graphic)

  /// In the space of the root canvas. Not valid: it is not clipped. Outside of its clip it is not hit.
  virtual void SetClipRect(const Rect& rect, bool valid);

  bool Raycast(const Vector2& screenPoint, const Ref<Camera>& camera) const override;
};

/// Shows the graphics below its object only inside of its own rectangle.
class Mask : public UIBehaviour {
 public:
  bool ShowMaskGraphic = true;
  FIELDS(UIBehaviour, ShowMaskGraphic)
};

}  // namespace platform
