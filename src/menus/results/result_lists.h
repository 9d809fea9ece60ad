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

/// Defines what a mode counts in its results.
struct ResultRules {
  static constexpr std::string_view GoalPlaceholder = "{goal}";

  bool ShowsExtra;
  std::string_view GoalKey;  // text key for what the mode counts
  bool CountsTime;           // scores are seconds

  std::string TitleOf(const ResultRecord& record) const;
  std::string ValueOf(const ResultRecord& record) const;
  std::string FormatLink(const std::string& text) const;
};

struct ModeRulesTable {
  static const ResultRules& For(std::uint8_t mode);
  static std::span<const int> SubPanelsOf(int mode);  // throws KeyNotFoundError for an unknown mode
};

/// Compares the user's score with the best score.
class ResultProgressView : public Behaviour, public IComponent {
 public:
  Ref<Text> LocalText, MaxText;
  Ref<FillBar> Bar;  // if null, nothing is shown
  Ref<Text> TitleText;
  Ref<GameObject> ExtraObject;
  std::vector<Ref<LinkText>> Links;
  FIELDS(Behaviour, LocalText, MaxText, Bar, TitleText, ExtraObject, Links)

  static Ref<ResultProgressView> Build(GameObject& object);  // adds an entity that exists while `object` is active
  void SetProgress(std::int32_t local, std::int32_t max, std::string_view title);
  void FormatLinks(const std::function<std::string(const std::string&)>& formatter);
  void SetExtraVisible(bool visible);
};

/// Lists the players of the last battle.
class ResultListView : public Behaviour, public IComponent {
 public:
  static constexpr std::uint8_t Everybody = 0;

  Ref<RectTransform> Content;
  Ref<ItemEntryView> EntryPrefab;
  Color HighlightColour = Color::Yellow;  // for the user's own entry
  std::uint8_t Side = Everybody;          // 1: the user's side, 2: the other side
  FIELDS(Behaviour, Content, EntryPrefab, HighlightColour, Side)

  /// Builds the list in `object`, and adds an entity that exists while `object` is active.
  static Ref<ResultListView> Build(GameObject& object, std::uint8_t side);

  void ClearHolderChildren();
  void FitRows(std::size_t rows);  // sets the height for this number of rows; the list scrolls if there is less room
};

/// Shows all players of the last battle: one list for each side, or a single list in modes without sides.
class ResultTable : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Ranked, Sides;
  FIELDS(Behaviour, Ranked, Sides)

  static Ref<ResultTable> Build(GameObject& object);  // adds an entity that exists while `object` is active
};

}  // namespace game
