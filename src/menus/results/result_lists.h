#pragma once

#include <span>

#include "framework/component.h"
#include "platform/core/behaviour.h"
#include "platform/core/color.h"

namespace platform {
class RectTransform;
class Text;
}  // namespace platform

namespace game {

class FillBar;
class ItemEntryView;
class LinkText;
struct ResultRecord;

/// What counts in the results of a mode.
struct ResultRules {
  static constexpr std::string_view GoalPlaceholder = "{goal}";

  bool ShowsExtra;
  std::string_view GoalKey;  // of the word for what counts
  bool CountsTime;           // its scores are seconds

  std::string TitleOf(const ResultRecord& record) const;
  std::string ValueOf(const ResultRecord& record) const;
  std::string FormatLink(const std::string& text) const;
};

struct ModeRulesTable {
  static const ResultRules& For(std::uint8_t mode);
  static std::span<const int> SubPanelsOf(int mode);  // KeyNotFoundError
};

/// The user's score against the best one.
class ResultProgressView : public Behaviour, public IComponent {
 public:
  Ref<Text> LocalText, MaxText;
  Ref<FillBar> Bar;  // without it nothing is shown
  Ref<Text> TitleText;
  Ref<GameObject> ExtraObject;
  std::vector<Ref<LinkText>> Links;
  FIELDS(Behaviour, LocalText, MaxText, Bar, TitleText, ExtraObject, Links)

  static Ref<ResultProgressView> Build(GameObject& object);  // with an entity that lives while it is shown
  void SetProgress(std::int32_t local, std::int32_t max, std::string_view title);
  void FormatLinks(const std::function<std::string(const std::string&)>& formatter);
  void SetExtraVisible(bool visible);
};

/// Lists the players of the last battle when its entity appears.
class ResultListView : public Behaviour, public IComponent {
 public:
  static constexpr std::uint8_t Everybody = 0;

  Ref<RectTransform> Content;
  Ref<ItemEntryView> EntryPrefab;
  Color HighlightColour = Color::Yellow;  // of the user's own entry
  std::uint8_t Side = Everybody;          // 1: his own, 2: the other one
  FIELDS(Behaviour, Content, EntryPrefab, HighlightColour, Side)

  /// Makes the object such a list, with an entity that lives while it is shown.
  static Ref<ResultListView> Build(GameObject& object, std::uint8_t side);

  void ClearHolderChildren();
  void FitRows(std::size_t rows);  // it is as high as its rows, and scrolls where there is no room for them
};

/// All players of the last battle: by their sides, or in one list where everybody plays for himself.
class ResultTable : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Ranked, Sides;
  FIELDS(Behaviour, Ranked, Sides)

  static Ref<ResultTable> Build(GameObject& object);  // with an entity that lives while it is shown
};

/// Shows something while the user has a result, and something else too when that has earned him nothing.
class ResultNotice : public Behaviour, public IComponent {
 public:
  Ref<GameObject> First, Second;
  FIELDS(Behaviour, First, Second)
};

}  // namespace game
