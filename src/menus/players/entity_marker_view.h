#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "ui/text/localization.h"

namespace platform {
class Animator;
class Button;
class Text;
}  // namespace platform

namespace game {

class PersistentSound;
class RevealPairTween;
class SpriteByKeyImage;

inline constexpr std::string_view PercentSuffix = "%";

/// A panel that a flag of its animator shows and hides.
class VisibilityAnimatorPanel : public Behaviour {
 public:
  Ref<platform::Animator> Animator;
  FIELDS(Behaviour, Animator)

  void Show();
  void Hide();
};

class IndexedSlotList : public Behaviour, public IComponent {
 public:
  std::vector<Ref<GameObject>> Slots;
  FIELDS(Behaviour, Slots)

  Ref<GameObject> TryGet(std::uint8_t index) const { return index < Slots.size() ? Slots[index] : nullptr; }
};

class SoundButtonView : public Behaviour {
 public:
  Ref<PersistentSound> Sound;
  FIELDS(Behaviour, Sound)

  void Play();
};

/// Shows the number of its entity.
class DecimalNumberLabel : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)

  void SetNumber(std::int64_t value);
};

/// A property of an item: its name and a bar.
class StatRowView : public Behaviour {
 public:
  Ref<Text> Caption;
  Ref<RevealPairTween> Bar;
  FIELDS(Behaviour, Caption, Bar)

  void Set(std::string_view caption, float fraction);
};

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
  bool SetIcon(std::string_view key);  // whether it is another one
};

// To the entity of a marker panel, after it has hidden.
struct MarkerPrimaryActionEvent : EcsEvent {};
struct MarkerSecondaryActionEvent : EcsEvent {};

/// A panel with two buttons about one entity, which has the MarkedComponent meanwhile.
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
