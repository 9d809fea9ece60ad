#pragma once

#include "framework/component.h"
#include "model/user/current_user.h"
#include "model/user/level_progress.h"
#include "ui/text/localization.h"

namespace platform {
class Slider;
class Text;
}  // namespace platform

namespace game {

/// Name, level and progress of the person at this machine.
class ServiceTextLabel : public Behaviour, public IComponent {
 public:
  Ref<Slider> ProgressSlider;
  Ref<Text> LevelText, NextLevelText, ProgressText, NameText;
  Ref<GameObject> InteractiveObject, InactiveObject;
  LocalizedKey ProgressTemplate;  // of points and the size of the level
  FIELDS(Behaviour, ProgressSlider, LevelText, NextLevelText, ProgressText, NameText, InteractiveObject, InactiveObject,
         ProgressTemplate)

  void SetFromService();  // the name alone
  void Refresh();
  void SetInteractable(bool value);
  void SetActiveState(bool value);
  void OnEnable() override { Refresh(); }
};

}  // namespace game
