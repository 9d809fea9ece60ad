#pragma once

#include "ui/animation/animated_panel.h"

namespace platform {
class Animator;
}

namespace game {

/// The tabs of the store. A tab can be requested before the panel exists.
class MenuTabsPanel : public AnimatedPanelGroup {
 public:
  FIELDS(AnimatedPanelGroup)
  static Ref<MenuTabsPanel> Instance();
  static int PendingTab();  // the tab that was requested or shown last

  static void SelectTab(int tab);
  void SetTab(int tab) { ShowOnly(tab); }
  void ShowOnly(int tab) override;

  void Awake() override;
  void OnEnable() override;
  void Start() override;

 private:
  void Report() const;  // tells the menu which page is visible

  bool hasStarted = false;
};

/// A page of the store. If the page shows containers, updates them before it appears.
class MenuPagePanel : public AnimatedPanel {
 public:
  static constexpr std::string_view HighlightParameter = "Highlight";
  bool HighlightFlag = true;
  Ref<Animator> FlagAnimator;
  FIELDS(AnimatedPanel, HighlightFlag, FlagAnimator)

  void PrepareShow() override;
};

}  // namespace game
