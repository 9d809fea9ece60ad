#pragma once

#include "framework/component.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {
class Image;
}  // namespace platform

namespace game {

class LayoutViewComponent : public Behaviour, public IComponent {};  // becomes the first child of the layout host
class LayoutHostComponent : public Behaviour, public IComponent {};

/// A view that an OwnedViewComponent shows when its entity appears, and hides when its entity disappears.
class OwnedView : public UIBehaviour {
 public:
  virtual void Show() = 0;
  virtual void Hide() = 0;
};
class OwnedViewComponent : public Behaviour, public IComponent {
 public:
  Ref<OwnedView> View;
  FIELDS(Behaviour, View)
};

/// Shows a picture that covers its frame without distortion.
class CoverImageView : public OwnedView {
 public:
  Ref<platform::Image> Image;
  FIELDS(OwnedView, Image)

  void Fit();
  void Show() override;
  void Hide() override;

  void OnRectTransformDimensionsChange() override { Fit(); }
};

}  // namespace game
