#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class FillBar;

/// The scores of two sides, as numbers and as bars.
class TeamScoreView : public Behaviour, public IComponent {
 public:
  Ref<Text> FirstText, SecondText;
  Ref<FillBar> FirstFill, SecondFill;
  FIELDS(Behaviour, FirstText, SecondText, FirstFill, SecondFill)

  static Ref<TeamScoreView> Build(GameObject& object);  // with an entity that lives while it is shown
  void SetCounts(int first, int second, int total);
};

/// The final score, with captions for who has played, or for who has only watched.
class ScoreRowView : public Behaviour, public IComponent {
 public:
  Ref<Text> FirstText, SecondText;
  Ref<GameObject> LostA, LostB, WonA, WonB;
  FIELDS(Behaviour, FirstText, SecondText, LostA, LostB, WonA, WonB)

  /// A row with something between the scores, and with an entity that lives while it is shown.
  static Ref<ScoreRowView> Build(GameObject& object, const GameObject::Build& between);
  void Set(int first, int second, bool watched);
};

/// The best player of each side.
class TopScorersPanel : public Behaviour, public IComponent {
 public:
  Ref<Text> ScoreA, NameA, ScoreB, NameB;
  Ref<GameObject> Body;
  FIELDS(Behaviour, ScoreA, NameA, ScoreB, NameB, Body)

  static Ref<TopScorersPanel> Build(GameObject& object);
  void SetVisible(bool visible);
  void SetScorers(std::string_view scoreB, std::string_view nameB, std::string_view scoreA, std::string_view nameA);
  static void SetWrapped(Text& label, std::string_view text);
};

// On a battle room whose battle is under way.
struct TeamScoresComponent : PlainComponent, SharedMarker {
  std::int32_t SecondScore = 0, FirstScore = 0;
  FIELDS(PlainComponent, SecondScore, FirstScore)
};
struct ScoreGoalComponent : PlainComponent, SharedMarker {
  std::int32_t Goal = 0;
  FIELDS(PlainComponent, Goal)
};

}  // namespace game
