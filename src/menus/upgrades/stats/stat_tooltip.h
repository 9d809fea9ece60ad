#pragma once

#include "framework/framework.h"

namespace platform {
class RectTransform;
class Text;
}  // namespace platform

namespace game {

class ItemModelAccessors;
struct StatRange;

/// Shows a stat with its value, and optionally its value after the next upgrade. Can only be filled once.
class StatTooltipRow : public Behaviour {
 public:
  Ref<Text> ValueText, NextValueText, LabelText;
  Ref<GameObject> ChangeMarker;  // between `ValueText` and `NextValueText`
  FIELDS(Behaviour, ValueText, NextValueText, LabelText, ChangeMarker)

  virtual void SetSingle(std::string_view label, std::string_view suffix, std::string_view valueText);
  /// Shows `currentText` and `nextText`. Only rows with bars use the numbers from `current` to `maximum`.
  virtual void SetChange(std::string_view label, std::string_view suffix, std::string_view currentText,
                         std::string_view nextText, float current, float next, float minimum, float maximum,
                         std::string_view numberFormat);
  void SetSingle(std::string_view label, std::string_view suffix, float value, std::string_view numberFormat);
  void SetChange(std::string_view label, std::string_view suffix, float minimum, float maximum, float current,
                 float next, std::string_view numberFormat);
  void HideChange();
  static std::string FormatNumber(float value, std::string_view numberFormat);
};

/// Provides the hull or weapon whose stats are shown.
struct IStatItemSource {
  virtual std::shared_ptr<ItemModelAccessors> StatItem() const = 0;

 protected:
  ~IStatItemSource() = default;
};

/// Shows the stats of a hull or weapon in a popup. The next click closes the popup.
class StatTooltip : public Behaviour {
 public:
  Ref<StatTooltipRow> RowPrefab;
  Ref<RectTransform> Content;
  Ref<Transform> Pointer;                     // flipped while the popup is open
  float CompactWidth = 400, WideWidth = 500;  // `WideWidth` if the next upgrade changes a stat
  Ref<IStatItemSource> ItemSource;
  FIELDS(Behaviour, RowPrefab, Content, Pointer, CompactWidth, WideWidth, ItemSource)
  float PointerScaleY = 1;
  bool KeepOpen = false;

  static Ref<StatTooltip> Build(GameObject& object);

  /// Opens the popup, or closes it if it is open. If `model` is null, shows the item of `ItemSource`.
  void Show(const std::shared_ptr<ItemModelAccessors>& model, float currentFraction, float nextFraction);
  void Hide();
  void Fill(const std::shared_ptr<ItemModelAccessors>& model, float currentFraction, float nextFraction);
  bool IsOpen() const { return isOpen; }
  void SetIsOpen(bool value);  // only flips the pointer
  void HoldOpen() { KeepOpen = true; }
  void Release() { KeepOpen = false; }
  void ClearRows();
  Ref<StatTooltipRow> AddRow();

  void OnDisable() override;
  void Start() override { PointerScaleY = std::fabs(Pointer->LocalScale().Y); }
  void Update() override;

 private:
  /// Adds a row. Returns whether `currentFraction` and `nextFraction` give different values.
  bool AddStat(const StatRange& range, float currentFraction, float nextFraction);

  bool isOpen = false;
};

}  // namespace game
