#pragma once

#include "ui/animation/animated_panel.h"

namespace game {

enum class StoreTab { Featured, VariantContainers, Containers, Money, Exchange };
NAMES(StoreTab, Featured, VariantContainers, Containers, Money, Exchange)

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

struct StoreTabs {
  static void Open(StoreTab tab);  // opens the store
};

}  // namespace game
