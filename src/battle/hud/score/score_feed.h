#pragma once

#include "battle/hud/messages/message_feed.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "ui/numbers/animated_counter_text.h"
#include "ui/text/localization.h"

namespace game {

/// Adds up the points that the player earns in the battle, and lists the reasons.
class HudScoreFeed : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view AmountPlaceholder = "{amount}", ValuePlaceholder = "{value}",
                                    NamePlaceholder = "{name}";
  static constexpr std::string_view BotPrefix = "[BOT]";  // removed from names
  static constexpr std::string_view HiddenState = "Hidden";

  Ref<HudMessageFeed> Feed;
  Ref<AnimatedCounterText> Counter;
  Ref<platform::Animator> Animator;
  LocalizedKey Template1, Template2, TemplateNamed, TemplateValued, Template5, Template6;
  bool Highlighted = false;
  FIELDS(Behaviour, Feed, Counter, Animator, Template1, Template2, TemplateNamed, TemplateValued, Template5, Template6,
         Highlighted)

  void Clear();
  void ResetCounter() { Counter->AnimateTo(0); }
  void PostTemplate6(int amount) { PostAmount(Template6, amount); }
  void PostTemplate1(int amount) { PostAmount(Template1, amount); }
  void PostTemplate2(int amount) { PostAmount(Template2, amount); }
  void PostValued(int amount, int value, std::string_view name);
  void PostNamed(int amount, std::string_view name, int icon);
  void PostTemplate5(int amount) { PostAmount(Template5, amount); }
  void AddToCounter(int amount);
  static std::string StripName(std::string_view name);
  void PostRandomSample();
  void Start() override { Counter->SetImmediate(0); }

 private:
  void PostAmount(const LocalizedKey& text, int amount);
};

/// Lets the animations of the battle display show and hide the score.
class HudScoreFeedToggle : public Behaviour {
 public:
  Ref<HudScoreFeed> ScoreFeed;
  FIELDS(Behaviour, ScoreFeed)
  void Hide() { ScoreFeed->Highlighted = false; }
  void ResetCounter() { ScoreFeed->ResetCounter(); }
  void Show() { ScoreFeed->Highlighted = true; }
};

// From the server: points for the player, by their reason.
struct ScoreAwardEvent : EcsEvent, SharedMarker {
  int Amount = 0;
  FIELDS(EcsEvent, Amount)
};
struct HitScoreEvent : ScoreAwardEvent {};
struct AssistScoreEvent : ScoreAwardEvent {};
struct ObjectiveScoreEvent : ScoreAwardEvent {};
struct SurvivalScoreEvent : ScoreAwardEvent {};
struct DestructionScoreEvent : ScoreAwardEvent {
  std::string Name;
  int Icon = 0;
  FIELDS(ScoreAwardEvent, Name, Icon)
};
struct StreakScoreEvent : ScoreAwardEvent {
  std::string Name;
  int Value = 0;
  FIELDS(ScoreAwardEvent, Name, Value)
};
struct ScoreClearedEvent : EcsEvent, SharedMarker {};

/// On the battle display: the animator of the sign for double points.
struct ScoreBonusView : Behaviour, IComponent {
  static constexpr std::string_view BonusFlag = "Bonus";
  Ref<platform::Animator> Animator;
  FIELDS(Behaviour, Animator)
};
struct ScoreBonusMarker : PlainComponent, SharedMarker {};  // on the battle: points count double

}  // namespace game
