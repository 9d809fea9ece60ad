#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "ui/text/localization.h"

namespace platform {
class Button;
class Graphic;
class Selectable;
class Slider;
class Text;
}  // namespace platform

namespace game {

class RadialProgressView;

// Views of a savings group. Each member saves for a goal, and members can give to each other.

/// Shows a value and its total on two sliders. The back slider shows the value before a previewed decrease.
class DualSliderBar : public Behaviour {
 public:
  float Speed = 1;  // widths of the bar per second
  Ref<Slider> FrontSlider, BackSlider;
  Ref<Text> ValueText;
  FIELDS(Behaviour, Speed, FrontSlider, BackSlider, ValueText)

  std::int64_t Value = 0, Total = 0;
  float FrontTarget = 0, BackTarget = 0;

  static float ShareOf(std::int64_t value, std::int64_t total);  // 0 if the total is 0

  void Init(std::int64_t value, std::int64_t total);
  void PreviewDecrease(std::int64_t amount);  // shows a lower value, but does not change Value
  void Add(std::int64_t amount) { Init(Value + amount, Total); }
  void ResetSliders();
  void RefreshText(std::int64_t value, std::int64_t total);

  void Update() override;
};

struct PoolClearSelectionEvent : EcsEvent {};    // to all rows, through a SystemTarget
struct PoolPreviewedMarker : PlainComponent {};  // on the selected row while its transfer is previewed

/// Shows a member in a row. The object also needs an animator, a layout element and its own entity.
class ProgressEntryView : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view SelectedFlag = "Selected";
  static constexpr float FirstHeight = 70, Height = 150;

  Ref<Text> NameText, ProgressText, ContributorsText;
  Color IncompleteColor = Color::Gray;
  Ref<Graphic> Icon;
  Ref<GameObject> CompleteObject, IncompleteObject;
  Ref<Text> InfoText, ConfirmText;
  std::vector<LocalizedKey> InfoKeys, ConfirmKeys;  // the text for giving, then the text for buying
  Ref<GameObject> SeparatorObject;
  LocalizedKey CountKeyOne, CountKeyMany, CountKeyFew, ContributorsKey;
  FIELDS(Behaviour, NameText, ProgressText, ContributorsText, IncompleteColor, Icon, CompleteObject, IncompleteObject,
         InfoText, ConfirmText, InfoKeys, ConfirmKeys, SeparatorObject, CountKeyOne, CountKeyMany, CountKeyFew,
         ContributorsKey)

  bool IsComplete = false;
  std::int64_t InfoCount = 0;
  bool InfoMode = false;  // whether the amount must be bought

  void SetProgress(std::string_view name, std::int64_t done, std::int64_t total);
  void SetContributors(std::int64_t count, const std::vector<std::string>& names);
  void SetInfo(std::int64_t count, bool mode);
  std::string CountText(std::int64_t count) const;
  bool IsSelected() const;
  void ClearSelection();
  void ToggleSelection();
  void SetFirst(bool isFirst);
  void Confirm();  // accepts the previewed transfer
};

class ProgressEntryList : public Behaviour {
 public:
  Ref<Transform> Container;
  Ref<ProgressEntryView> RowPrefab;
  FIELDS(Behaviour, Container, RowPrefab)

  static constexpr float MostHeight = 500;  // a longer list scrolls
  std::vector<Ref<ProgressEntryView>> Rows;

  Ref<ProgressEntryView> AddRow();
  void RemoveRow(const Ref<ProgressEntryView>& row);
  void Relayout();
  void Clear();
};

/// Shows how many members have reached their goals. Players who are not members get a button that leads back.
class CompletionPanelView : public Behaviour {
 public:
  Ref<Component> OnObjectA, OnObjectB;
  Ref<Button> ReopenButton;
  Ref<Text> CountText;
  LocalizedKey ProgressKey, AllDoneKey;
  FIELDS(Behaviour, OnObjectA, OnObjectB, ReopenButton, CountText, ProgressKey, AllDoneKey)

  void SetCount(int done, int total);
  void SetState(bool on);
  void Broadcast();

  void OnEnable() override;
  void OnDisable() override;

 private:
  void Reopen();
};

class SavingsPanel : public Behaviour, public IComponent {
 public:
  Ref<DualSliderBar> Bar;
  Ref<RadialProgressView> Ring;
  Ref<CompletionPanelView> Completion;
  Ref<ProgressEntryList> List;
  Ref<Selectable> BuyButton;
  FIELDS(Behaviour, Bar, Ring, Completion, List, BuyButton)
};
struct ContributionProgressBuyEvent : EcsEvent {};

Ref<GameObject> SavingsPanelPrefab();

}  // namespace game
