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

/// Shows the name, level and progress of the signed-in user.
class ServiceTextLabel : public Behaviour, public IComponent {
 public:
  Ref<Slider> ProgressSlider;
  Ref<Text> LevelText, NextLevelText, ProgressText, NameText;
  Ref<GameObject> InteractiveObject, InactiveObject;
  LocalizedKey ProgressTemplate;  // arguments: points within the level, and points that the level needs
  FIELDS(Behaviour, ProgressSlider, LevelText, NextLevelText, ProgressText, NameText, InteractiveObject, InactiveObject,
         ProgressTemplate)

  void SetFromService();  // sets only the name
  void Refresh();
  void SetInteractable(bool value);
  void SetActiveState(bool value);
  void OnEnable() override { Refresh(); }
};

}  // namespace game
