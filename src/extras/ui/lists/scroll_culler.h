#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"

namespace platform {
class LayoutElement;
class RectTransform;
class ScrollRect;
}  // namespace platform

namespace game {

/// Deactivates children above and below the viewport of the scroll view on its object. Two spacers take up their space.
class ScrollContentCuller : public Behaviour {
 public:
  FIELDS(Behaviour)
  Ref<platform::ScrollRect> ScrollRect;
  Ref<LayoutElement> TopSpacer, BottomSpacer;

  static bool Overlaps(const Ref<RectTransform>& a, const Ref<RectTransform>& b);  // false if they only touch

  bool EnsureSpacers();  // returns false if they exist already
  void CreateSpacers();
  void OrderSpacers();  // call it after adding children
  void ResetSpacers();
  void RebuildContent();
  void Refresh();

  void Awake() override { EnsureSpacers(); }
  void Start() override;

 private:
  Ref<LayoutElement> CreateSpacer(std::string name);
  void OnScrolled() { Refresh(); }
};

}  // namespace game
