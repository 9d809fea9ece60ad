#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class FillBar;

/// Shows the scores of two sides as numbers and as bars.
class TeamScoreView : public Behaviour, public IComponent {
 public:
  Ref<Text> FirstText, SecondText;
  Ref<FillBar> FirstFill, SecondFill;
  FIELDS(Behaviour, FirstText, SecondText, FirstFill, SecondFill)

  static Ref<TeamScoreView> Build(GameObject& object);  // adds an entity that exists while `object` is active
  void SetCounts(int first, int second, int total);
};

/// Shows the final score. Players and spectators see different captions.
class ScoreRowView : public Behaviour, public IComponent {
 public:
  Ref<Text> FirstText, SecondText;
  Ref<GameObject> LostA, LostB, WonA, WonB;
  FIELDS(Behaviour, FirstText, SecondText, LostA, LostB, WonA, WonB)

  /// Builds the row, with the object that `between` builds in the middle. Adds an entity that exists while `object` is
  /// active.
  static Ref<ScoreRowView> Build(GameObject& object, const GameObject::Build& between);
  void Set(int first, int second, bool watched);
};

/// Shows the best player of each side.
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

// On a room while its battle is running.
struct TeamScoresComponent : PlainComponent, SharedMarker {
  std::int32_t SecondScore = 0, FirstScore = 0;
  FIELDS(PlainComponent, SecondScore, FirstScore)
};
struct ScoreGoalComponent : PlainComponent, SharedMarker {
  std::int32_t Goal = 0;
  FIELDS(PlainComponent, Goal)
};

}  // namespace game
