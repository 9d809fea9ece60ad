#pragma once

#include "framework/component.h"
#include "ui/core/level_progress.h"
#include "ui/core/localization.h"

namespace platform {
class Slider;
class Text;
}  // namespace platform

namespace game {

class IEntity;

/// The person who is signed in at this machine.
struct CurrentUser {
  static std::shared_ptr<IEntity> Entity();  // none before the sign-in
  static IEntity& Required();                // NullReferenceError before it
  static void SetEntity(std::shared_ptr<IEntity> entity);
  static LevelProgress Progress();  // how far the person has come
};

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
