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

// The views of a group whose members save for goals of their own, and can give to each other.

/// A value of a total on two sliders; the one behind shows the value before a decrease.
class DualSliderBar : public Behaviour {
 public:
  float Speed = 1;  // bars per second
  Ref<Slider> FrontSlider, BackSlider;
  Ref<Text> ValueText;
  FIELDS(Behaviour, Speed, FrontSlider, BackSlider, ValueText)

  std::int64_t Value = 0, Total = 0;
  float FrontTarget = 0, BackTarget = 0;

  static float ShareOf(std::int64_t value, std::int64_t total);  // 0 of nothing

  void Init(std::int64_t value, std::int64_t total);
  void PreviewDecrease(std::int64_t amount);  // the value stays
  void Add(std::int64_t amount) { Init(Value + amount, Total); }
  void ResetSliders();
  void RefreshText(std::int64_t value, std::int64_t total);

  void Update() override;
};

struct PoolClearSelectionEvent : EcsEvent {};    // to nobody in particular
struct PoolPreviewedMarker : PlainComponent {};  // on the selected row whose transfer is shown

/// One member. Beside it stand an animator, a layout element and an entity of its own.
class ProgressEntryView : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view SelectedFlag = "Selected";
  static constexpr float FirstHeight = 70, Height = 150;

  Ref<Text> NameText, ProgressText, ContributorsText;
  Color IncompleteColor = Color::Gray;
  Ref<Graphic> Icon;
  Ref<GameObject> CompleteObject, IncompleteObject;
  Ref<Text> InfoText;
  std::vector<LocalizedKey> InfoKeys;  // to give, to buy
  Ref<GameObject> SeparatorObject;
  LocalizedKey CountKeyOne, CountKeyMany, CountKeyFew, ContributorsKey;
  FIELDS(Behaviour, NameText, ProgressText, ContributorsText, IncompleteColor, Icon, CompleteObject, IncompleteObject,
         InfoText, InfoKeys, SeparatorObject, CountKeyOne, CountKeyMany, CountKeyFew, ContributorsKey)

  bool IsComplete = false;
  std::int64_t InfoCount = 0;
  bool InfoMode = false;  // it has to be bought

  void SetProgress(std::string_view name, std::int64_t done, std::int64_t total);
  void SetContributors(std::int64_t count, const std::vector<std::string>& names);
  void SetInfo(std::int64_t count, bool mode);
  std::string CountText(std::int64_t count) const;
  bool IsSelected() const;
  void ClearSelection();
  void ToggleSelection();
  void SetFirst(bool isFirst);
  void Confirm();  // the transfer that it shows
};

class ProgressEntryList : public Behaviour {
 public:
  Ref<Transform> Container;
  Ref<ProgressEntryView> RowPrefab;
  FIELDS(Behaviour, Container, RowPrefab)

  static constexpr float MostHeight = 500;  // what lies beyond is scrolled to
  std::vector<Ref<ProgressEntryView>> Rows;

  Ref<ProgressEntryView> AddRow();
  void RemoveRow(const Ref<ProgressEntryView>& row);
  void Relayout();
  void Clear();
};

/// How many have reached their goals; for somebody who is no member, a way back.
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

/// A part of a row with an entity of its own: it joins the group of the row's member.
class PoolRowPart : public Behaviour, public IComponent {};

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
