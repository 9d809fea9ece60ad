#pragma once

#include "framework/framework.h"

namespace platform {
class RectTransform;
class Text;
}  // namespace platform

namespace game {

class ItemModelAccessors;
struct StatRange;

/// A stat with its value, or with the one after the next upgrade too. It is filled once.
class StatTooltipRow : public Behaviour {
 public:
  Ref<Text> ValueText, NextValueText, LabelText;
  Ref<GameObject> ChangeMarker;  // between the two values
  FIELDS(Behaviour, ValueText, NextValueText, LabelText, ChangeMarker)

  virtual void SetSingle(std::string_view label, std::string_view suffix, std::string_view valueText);
  /// The numbers are for rows that draw bars.
  virtual void SetChange(std::string_view label, std::string_view suffix, std::string_view currentText,
                         std::string_view nextText, float current, float next, float minimum, float maximum,
                         std::string_view numberFormat);
  void SetSingle(std::string_view label, std::string_view suffix, float value, std::string_view numberFormat);
  void SetChange(std::string_view label, std::string_view suffix, float minimum, float maximum, float current,
                 float next, std::string_view numberFormat);
  void HideChange();
  static std::string FormatNumber(float value, std::string_view numberFormat);
};

/// A view of one hull or weapon.
struct IStatItemSource {
  virtual std::shared_ptr<ItemModelAccessors> StatItem() const = 0;

 protected:
  ~IStatItemSource() = default;
};

/// The stats of a hull or weapon as a popup, which the next click closes.
class StatTooltip : public Behaviour {
 public:
  Ref<StatTooltipRow> RowPrefab;
  Ref<RectTransform> Content;
  Ref<Transform> Pointer;                     // upside down while it is open
  float CompactWidth = 400, WideWidth = 500;  // without and with a stat that changes
  Ref<IStatItemSource> ItemSource;
  FIELDS(Behaviour, RowPrefab, Content, Pointer, CompactWidth, WideWidth, ItemSource)
  float PointerScaleY = 1;
  bool KeepOpen = false;

  static Ref<StatTooltip> Build(GameObject& object);

  /// Closes it when it is open. Without a model it shows that of its source.
  void Show(const std::shared_ptr<ItemModelAccessors>& model, float currentFraction, float nextFraction);
  void Hide();
  void Fill(const std::shared_ptr<ItemModelAccessors>& model, float currentFraction, float nextFraction);
  bool IsOpen() const { return isOpen; }
  void SetIsOpen(bool value);  // turns the pointer only
  void HoldOpen() { KeepOpen = true; }
  void Release() { KeepOpen = false; }
  void ClearRows();
  Ref<StatTooltipRow> AddRow();

  void OnDisable() override;
  void Start() override { PointerScaleY = std::fabs(Pointer->LocalScale().Y); }
  void Update() override;

 private:
  bool AddStat(const StatRange& range, float currentFraction, float nextFraction);  // true when it changes

  bool isOpen = false;
};

}  // namespace game
