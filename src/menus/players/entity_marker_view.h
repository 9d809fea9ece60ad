#pragma once

#include "framework/entity.h"
#include "framework/event.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

/// Three texts that hide themselves when they are empty, and an icon.
class TextSlotView : public Behaviour {
 public:
  Ref<Text> LabelA, LabelB, LabelC;
  Ref<SpriteByKeyImage> Icon;
  FIELDS(Behaviour, LabelA, LabelB, LabelC, Icon)

  const std::string& TextA() const;
  const std::string& TextC() const;
  void SetTextAOrHide(std::string_view text);
  void SetTextOrHide(std::string_view text);
  void SetTextCOrHide(std::string_view text);
  bool SetIcon(std::string_view key);  // returns whether the icon has changed
};

// Clicks on the buttons of an `EntityMarkerView`. To the panel's entity, after the panel was hidden.
struct MarkerPrimaryActionEvent : EcsEvent {};
struct MarkerSecondaryActionEvent : EcsEvent {};

/// A panel about one entity, with two buttons. The entity has a `MarkedComponent` while the panel is visible.
class EntityMarkerView : public TextSlotView {
 public:
  Ref<Button> PrimaryButton, SecondaryButton;
  FIELDS(TextSlotView, PrimaryButton, SecondaryButton)

  std::shared_ptr<IEntity> Entity;

  void Show(const std::shared_ptr<IEntity>& entity);
  void Hide();
  void OnPrimaryClicked();
  void OnSecondaryClicked();

  void Awake() override;
  void OnDestroy() override { started = false; }

 private:
  bool started = false;
};

}  // namespace game
