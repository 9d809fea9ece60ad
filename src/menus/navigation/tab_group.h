#pragma once

#include "framework/framework.h"

namespace platform {
class Image;
}  // namespace platform

namespace game {

class SelectableTab : public Behaviour {
 public:
  static constexpr std::string_view SelectedFlag = "Selected";

  Ref<Image> Indicator;  // underline of the tab, a filled image
  FIELDS(Behaviour, Indicator)
  bool Selected = false;

  void SetIndicatorSide(bool fromLeft);
  void SetSelected(bool flag);
  void Refresh() { SetSelected(Selected); }
  void Deselect() { SetSelected(false); }
  void OnEnable() override { Refresh(); }
};

/// Selects one of the tabs below its object. The underline moves from the previous tab towards the new one.
class TabGroup : public Behaviour {
 public:
  FIELDS(Behaviour)

  void Select(int index);  // does nothing if `index` is too high
  void SelectTab(const Ref<SelectableTab>& tab);
  int CurrentIndex() const { return currentIndex; }

 private:
  const std::vector<Ref<SelectableTab>>& Tabs();

  std::optional<std::vector<Ref<SelectableTab>>> tabs;
  int currentIndex = 0;
};

}  // namespace game
