#pragma once

#include "framework/entity.h"
#include "ui/text/localization.h"

namespace platform {
class Graphic;
class Text;
}  // namespace platform

namespace game {

/// What the next step of a module takes, and what the player has.
struct UpgradeRequirement {
  std::int32_t Index = -1;               // the level; below 0 when it is not owned
  std::int32_t Step = 0, StepCount = 0;  // points, and those needed; none are needed at the last level
  std::int32_t PrimaryNeeded = 0, SecondaryNeeded = 0;
  std::int32_t PrimaryAvailable = 0, SecondaryAvailable = 0;
};

/// The line of a button that costs something.
class CostAmountView : public Behaviour {
 public:
  Ref<Text> MainText;
  LocalizedKey CaptionKeyA, CaptionKeyB, DefaultCaptionKey;
  Ref<Graphic> GraphicA, GraphicB;
  Color NormalColour = Color::White, LockedColour = Color::Gray, ReadyColour = Color::Green, MissingColour = Color::Red;
  Ref<GameObject> AmountHolder;  // shown while something is missing
  LocalizedKey AmountFormatKey;
  FIELDS(Behaviour, MainText, CaptionKeyA, CaptionKeyB, DefaultCaptionKey, GraphicA, GraphicB, NormalColour,
         LockedColour, ReadyColour, MissingColour, AmountHolder, AmountFormatKey)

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

  void ShowHighlights() { SetHighlights(true); }
  void HideHighlights() { SetHighlights(false); }

 protected:
  void ShowLocked(const Color& colourOfGraphicB);
  void ShowPrice(std::int32_t needed, std::int32_t available, std::string_view currency);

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

inline constexpr std::string_view PrimaryCurrencyMark = " <sprite=primary>",
                                  SecondaryCurrencyMark = " <sprite=secondary>";

class SelectableEnabler : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Enable();
};

class CounterText : public Behaviour {
 public:
  std::vector<Ref<Text>> Texts;  // the first shows the number
  FIELDS(Behaviour, Texts)

  void Reset() { SetValue(0); }
  void SetValue(std::int64_t value);
};

/// Orders items by what they cost or count; those without either come first. No strict order: sort with `SafeSort`.
struct EntityAmountComparer {
  static int Compare(const IEntity* x, const IEntity* y);
  static std::optional<std::int32_t> AmountOf(const IEntity& entity);
};

}  // namespace game
