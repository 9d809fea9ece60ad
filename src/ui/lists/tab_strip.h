#pragma once

#include "framework/entity.h"
#include "platform/core/engine_event.h"
#include "ui/text/localization.h"

namespace platform {
class Button;
class RectTransform;
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

class TabView : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  Ref<SpriteByKeyImage> Icon;
  FIELDS(Behaviour, Label, Icon)
  std::weak_ptr<IEntity> Value;  // weak, because the entity can own this tab as a component
};

/// Shows a tab for each of its entities and slides to the selected tab. The first tab has the number 1.
class TabStrip : public Behaviour {
 public:
  Ref<TabView> TabPrefab;
  Ref<RectTransform> Container;
  Ref<Button> PreviousButton, NextButton;
  float SlideSpeed = 1, PageWidth = 400, PageOffset = 20;
  LocalizedKey TabSuffix;
  FIELDS(Behaviour, TabPrefab, Container, PreviousButton, NextButton, SlideSpeed, PageWidth, PageOffset, TabSuffix)
  EngineEvent<Ref<TabView>> OnTabSelected;
  int SelectedTab = 1;
  bool SlidePaused = false;  // reset when a tab is selected

  static Ref<TabStrip> Build(GameObject& object);

  Ref<TabView> AddTab(const IEntity& entity);  // shows the entity's name and icon; the caller sets `Value`
  void ClearTabs();
  int TabCount() const { return static_cast<int>(Tabs().size()); }
  Ref<TabView> CurrentTab() const { return At(Tabs(), SelectedTab - 1); }

  void SelectTab(int number);
  void SelectPrevious() { SelectTab(std::max(SelectedTab - 1, 1)); }
  void SelectNext() { SelectTab(std::min(SelectedTab + 1, TabCount())); }
  void SelectByValue(const IEntity* value);  // selects the first tab if no tab has this value
  void UpdateArrows();

  void Awake() override;
  void Update() override;

 private:
  std::vector<Ref<TabView>> Tabs() const { return GetComponentsInChildren<TabView>(); }
};

}  // namespace game
