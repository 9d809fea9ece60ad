#pragma once

#include "platform/ui/button.h"
#include "platform/ui/control_lock.h"
#include "ui/looks/ui_surface.h"
#include "ui/text/localization.h"

namespace platform {
class Graphic;
class Text;
}  // namespace platform

namespace game {

class IEntity;

/// What the next step of a module takes, and what the player has.
struct UpgradeRequirement {
  std::int32_t Index = -1;               // the level; below 0 when it is not owned
  std::int32_t Step = 0, StepCount = 0;  // points, and those needed; none are needed at the last level
  std::int32_t PrimaryNeeded = 0, SecondaryNeeded = 0;
  std::int32_t PrimaryAvailable = 0, SecondaryAvailable = 0;
};

/// The line of a button that costs something. Disables the button while the server has not answered its last request.
class CostAmountView : public Behaviour, public IControlLock {
 public:
  Ref<Text> MainText;
  LocalizedKey CaptionKeyA, CaptionKeyB, DefaultCaptionKey;
  Ref<Graphic> GraphicA, GraphicB;
  Color NormalColour = UiSurface::Text, LockedColour = UiSurface::QuietText, ReadyColour = UiSurface::Text,
        MissingColour = UiSurface::Foe;
  Ref<GameObject> AmountHolder;  // shown while something is missing
  LocalizedKey AmountFormatKey;
  FIELDS(Behaviour, MainText, CaptionKeyA, CaptionKeyB, DefaultCaptionKey, GraphicA, GraphicB, NormalColour,
         LockedColour, ReadyColour, MissingColour, AmountHolder, AmountFormatKey)
  std::shared_ptr<IEntity> Module;  // that it pays for: the owned one, else that of the market; may be null

  bool IsLocked() const override;
  void AddParts(std::string_view captionKey);  // to its object, a button

  void SetCaptionA(std::string_view valueText);
  void SetCaptionB(std::string_view valueText);
  void SetAmount(std::int64_t amount);
  void ShowDefault();
  virtual void SetRequirement(const UpgradeRequirement& requirement);  // NotImplementedError

 protected:
  void Tint(const Color& colour);
};

/// Two markers that light up together.
class RequirementHighlight : public Behaviour {
 public:
  Ref<GameObject> First, Second;
  FIELDS(Behaviour, First, Second)
};

/// Compares a price with a balance, unless points are missing.
class RequirementViewBase : public CostAmountView {
 public:
  LocalizedKey LockedCaptionKey{"upgradeLocked"};
  Ref<GameObject> HighlightRoot;
  FIELDS(CostAmountView, LockedCaptionKey, HighlightRoot)

  void AddParts(std::string_view captionKey);
  void ShowHighlights() { SetHighlights(true); }
  void HideHighlights() { SetHighlights(false); }

 protected:
  void ShowLocked(const Color& colourOfGraphicB);
  void ShowPrice(std::int32_t needed, std::int32_t available, const LocalizedKey& currency);

 private:
  void SetHighlights(bool shown);
};

/// In the first currency; locks the button on its object.
class RequirementView : public RequirementViewBase {
 public:
  FIELDS(RequirementViewBase)
  void SetRequirement(const UpgradeRequirement& requirement) override;
};

/// In the second currency.
class RequirementViewCompact : public RequirementViewBase {
 public:
  FIELDS(RequirementViewBase)
  void SetRequirement(const UpgradeRequirement& requirement) override;
};

inline const LocalizedKey PrimaryCurrencyKey{"upgradePrimary"}, SecondaryCurrencyKey{"upgradeSecondary"};

/// Lets a button show its price in a view of this class.
template <class View>
Ref<GameObject> ShowCostOn(Button& button, std::string_view captionKey) {
  button.GetGameObject()->AddComponent<View>()->AddParts(captionKey);
  return button.GetGameObject();
}

}  // namespace game
