#pragma once

#include "framework/component.h"
#include "ui/text/localization.h"

namespace platform {
class Animator;
class Button;
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

/// One entry of the list in a stats panel.
struct StatLine {
  std::int32_t Count = 0;  // hidden if 0
  std::string IconKey, Name;
  std::string Extra = {};
};

class StatEntryRow : public Behaviour {
 public:
  Ref<Text> NameText, CountText;
  Ref<SpriteByKeyImage> Icon;
  Ref<GameObject> ExtraObject;
  Ref<Text> ExtraText;
  FIELDS(Behaviour, NameText, CountText, Icon, ExtraObject, ExtraText)

  void AddParts(float iconSize);
  void Show(const StatLine& line);
};

/// Creates a row for each `StatLine`.
class StatEntryListBuilder : public Behaviour {
 public:
  Ref<GameObject> ListRoot, RowPrefab;
  FIELDS(Behaviour, ListRoot, RowPrefab)

  void Clear();
  void Fill(const std::vector<StatLine>& lines);
};

/// Shows a price in one of the game's two currencies, and optionally how many items the price is for.
class PanelCountLabel : public Behaviour {
 public:
  std::string FormatA = "{0}", FormatB = "{0} for {1}";
  Ref<platform::Text> Text;
  LocalizedKey SuffixA{"upgradePrimary"}, SuffixB{"upgradeSecondary"};  // names of the currencies
  FIELDS(Behaviour, FormatA, FormatB, Text, SuffixA, SuffixB)

  void Set(std::int32_t value, std::int32_t second, bool useSecondSuffix);
  void Set(std::int32_t value, bool useSecondSuffix) { Set(value, 0, useSecondSuffix); }
  void AppendSuffix(bool useSecondSuffix);
};

/// Shows a price in real money, and optionally how many items the price is for.
class ChartLabel : public Behaviour {
 public:
  std::string FormatA = "{0:0.00} {1}", FormatB = "{0} for {1:0.00} {2}";
  Ref<platform::Text> Text;
  FIELDS(Behaviour, FormatA, FormatB, Text)

  void Show(double value, std::int32_t count, const Boxed& extra);
  void SetWhole(std::int32_t value, const Boxed& extra) { Show(value, 0, extra); }
};

/// Shows a caption with a count. Hidden if the count is 0.
class CaptionWidget : public Behaviour {
 public:
  Ref<platform::Text> Text;
  LocalizedKey CaptionKey;
  FIELDS(Behaviour, Text, CaptionKey)

  void Show(std::int32_t count);
};

/// The sub-panel for an item that the player has just received.
class ItemEntryPanel : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::int64_t Id = 0;
  std::int32_t Count = 0;
  std::function<void()> Callback;  // called when the player has seen the item

  void Finish();
};

/// A row that is hidden until it gets a text.
class ToggleRowView : public Behaviour {
 public:
  FIELDS(Behaviour)
  void SetValue(std::string_view text);
};

/// Shows details next to a selected entry: a title, a list or a message, and at most one sub-panel.
class ItemStatsPanel : public StatEntryListBuilder, public IComponent {
 public:
  static constexpr std::string_view FirstTrigger = "Details", SecondTrigger = "Payment", ThirdTrigger = "Result";
  static constexpr std::string_view HideAllTrigger = "HideAll";

  Ref<Text> TitleText, SubtitleText;
  Ref<GameObject> MessageObject;
  Ref<ChartLabel> ChartPanel;
  Ref<PanelCountLabel> CountPanel;
  Ref<Component> ExtraPanel, InfoPanel;
  Ref<Button> BackButton;
  Ref<ItemEntryPanel> EntityPanel;
  Ref<CaptionWidget> CountCaption;
  Ref<Animator> PanelAnimator;
  LocalizedKey DefaultTitleKey;
  Ref<GameObject> Frame;  // hidden while the panel is closed; optional
  FIELDS(StatEntryListBuilder, TitleText, SubtitleText, MessageObject, ChartPanel, CountPanel, ExtraPanel, InfoPanel,
         BackButton, EntityPanel, CountCaption, PanelAnimator, DefaultTitleKey, Frame)
  bool ExtraShown = false;

  static Ref<ItemStatsPanel> Build(GameObject& object);  // adds the panel with all its parts

  void Open();  // also shows `Frame`
  void Close();
  void ShowList(std::string_view title, std::string_view subtitle, const std::vector<StatLine>& lines);
  void ShowMessage(std::string_view title);
  void ShowDefault() { ShowMessage(DefaultTitleKey.Text()); }

  void HideAll();
  void HideExtra();
  void RestoreExtra();
  void ShowChart(std::int32_t count, double value, std::int32_t captionCount, const Boxed& extra);
  void ShowCount(std::int32_t count, std::int32_t value, std::int32_t captionCount, bool useSecondSuffix);
  void ShowEntity(std::int64_t id, std::int32_t count, std::function<void()> callback);
  void ShowExtra();
  void ShowInfo();
  void ShowBackButton();

  void PlayTrigger();
  void PlayTriggerB();
  void PlayTriggerC();

  void Start() override { BindBackButton(); }

 private:
  void BindBackButton();
  void ShowOnly(const Component& subPanel, std::int32_t captionCount = 0);
};

}  // namespace game
