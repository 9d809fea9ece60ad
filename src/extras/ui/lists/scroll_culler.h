#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"

namespace platform {
class LayoutElement;
class RectTransform;
class ScrollRect;
}  // namespace platform

namespace game {

/// Switches off what lies above and below the viewport of the scroll view on its object. Two spacers keep the room.
class ScrollContentCuller : public Behaviour {
 public:
  FIELDS(Behaviour)
  Ref<platform::ScrollRect> ScrollRect;
  Ref<LayoutElement> TopSpacer, BottomSpacer;

  static bool Overlaps(const Ref<RectTransform>& a, const Ref<RectTransform>& b);  // touching is not enough

  bool EnsureSpacers();  // false when they were there
  void CreateSpacers();
  void OrderSpacers();  // after children were added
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
