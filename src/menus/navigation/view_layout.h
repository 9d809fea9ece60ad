#pragma once

#include "framework/component.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {
class Image;
}  // namespace platform

namespace game {

class LayoutViewComponent : public Behaviour, public IComponent {};  // moves to the front of the host
class LayoutHostComponent : public Behaviour, public IComponent {};

/// A view that is told when it gets its entity, and when it loses it.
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

/// A picture that covers its frame without being distorted.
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
