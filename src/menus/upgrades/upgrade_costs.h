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

/// What the next level of a module costs, and what the player has.
struct UpgradeRequirement {
  std::int32_t Index = -1;     // the level; negative if the module is not owned
  std::int32_t Step = 0;       // points that the player has
  std::int32_t StepCount = 0;  // points that the next level needs; 0 if there is no next level
  std::int32_t PrimaryNeeded = 0, SecondaryNeeded = 0;
  std::int32_t PrimaryAvailable = 0, SecondaryAvailable = 0;
};

/// Shows a price on a button. Disables the button until the server has answered its last request.
class CostAmountView : public Behaviour, public IControlLock {
 public:
  Ref<Text> MainText;
  LocalizedKey CaptionKeyA, CaptionKeyB, DefaultCaptionKey;
  Ref<Graphic> GraphicA, GraphicB;
  Color NormalColour = UiSurface::Text, LockedColour = UiSurface::QuietText, ReadyColour = UiSurface::Text,
        MissingColour = UiSurface::Foe;
  Ref<GameObject> AmountHolder;  // shown if the player has too little money
  LocalizedKey AmountFormatKey;
  FIELDS(Behaviour, MainText, CaptionKeyA, CaptionKeyB, DefaultCaptionKey, GraphicA, GraphicB, NormalColour,
         LockedColour, ReadyColour, MissingColour, AmountHolder, AmountFormatKey)
  std::shared_ptr<IEntity> Module;  // the owned module, or the module on the market; optional

  bool IsLocked() const override;
  void AddParts(std::string_view captionKey);  // the view must be on a button's object

  void SetCaptionA(std::string_view valueText);
  void SetCaptionB(std::string_view valueText);
  void SetAmount(std::int64_t amount);
  void ShowDefault();
  virtual void SetRequirement(const UpgradeRequirement& requirement);  // throws NotImplementedError unless overridden

 protected:
  void Tint(const Color& colour);
};

/// Two markers that are shown and hidden together.
class RequirementHighlight : public Behaviour {
 public:
  Ref<GameObject> First, Second;
  FIELDS(Behaviour, First, Second)
};

/// Shows a price and whether the player can pay it, or that points are missing.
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

/// Shows a price in the first currency. Disables its button if points are missing.
class RequirementView : public RequirementViewBase {
 public:
  FIELDS(RequirementViewBase)
  void SetRequirement(const UpgradeRequirement& requirement) override;
};

/// Shows a price in the second currency.
class RequirementViewCompact : public RequirementViewBase {
 public:
  FIELDS(RequirementViewBase)
  void SetRequirement(const UpgradeRequirement& requirement) override;
};

inline const LocalizedKey PrimaryCurrencyKey{"upgradePrimary"}, SecondaryCurrencyKey{"upgradeSecondary"};

/// Adds a `View` with the price to a button. Returns the button's object.
template <class View>
Ref<GameObject> ShowCostOn(Button& button, std::string_view captionKey) {
  button.GetGameObject()->AddComponent<View>()->AddParts(captionKey);
  return button.GetGameObject();
}

}  // namespace game
