#pragma once

#include "ui/animation/animated_panel.h"

namespace platform {
class Animator;
}

namespace game {

/// The tabs of the store. A tab can be asked for before the panel exists.
class MenuTabsPanel : public AnimatedPanelGroup {
 public:
  FIELDS(AnimatedPanelGroup)
  static Ref<MenuTabsPanel> Instance();
  static int PendingTab();  // the one that was asked for or shown last

  static void SelectTab(int tab);
  void SetTab(int tab) { ShowOnly(tab); }
  void ShowOnly(int tab) override;

  void Awake() override;
  void OnEnable() override;
  void Start() override;

 private:
  void Report() const;  // which page the player sees

  bool hasStarted = false;
};

/// A page with containers. Hiding it gives the back action free.
class MenuPagePanel : public AnimatedPanel {
 public:
  static constexpr std::string_view HighlightParameter = "Highlight";
  bool HighlightFlag = true;
  Ref<Animator> FlagAnimator;
  FIELDS(AnimatedPanel, HighlightFlag, FlagAnimator)

  void PrepareShow() override;
};

}  // namespace game
