/*
 * Turns score events into lines of a message feed and adds their amounts to an animated counter.
 * HudScoreFeedSystem receives an event and calls the matching post method of HudScoreFeed, which
 * updates the counter, starts the show animation, fills the placeholders of a localized template
 * and posts the text. A ScoreClearedEvent empties counter and feed together. Apart from this path,
 * HudAnimatorFlagSystem keeps an animator flag in step with the ScoreBonusMarker.
 */
#include "battle/hud/score/score_feed.h"

#include "battle/hud/hud_canvases.h"
#include "framework/system.h"
#include "ui/animation/clips.h"

namespace game {

REGISTER(HitScoreEvent);
REGISTER(AssistScoreEvent);
REGISTER(ObjectiveScoreEvent);
REGISTER(SurvivalScoreEvent);
REGISTER(DestructionScoreEvent);
REGISTER(StreakScoreEvent);
REGISTER(ScoreClearedEvent);
REGISTER(ScoreBonusMarker);

// The pending show trigger is dropped before the jump to the hidden state; otherwise an award
// posted just before could bring the score back into view.
void HudScoreFeed::Clear() {
  ResetCounter();
  Feed->Clear();
  Animator->ResetTrigger(ShowTrigger);
  Animator->Play(HiddenState);
}

// The flag is written before the trigger, so that the transition started by the trigger already
// sees the current value of Highlighted.
void HudScoreFeed::AddToCounter(int amount) {
  Counter->AnimateTo(Counter->Value() + amount);
  Animator->SetBool(ShownFlag, Highlighted);
  Animator->SetTrigger(ShowTrigger);
}

/// Removes the plus sign from the text of a loss, because the amount already has a minus sign.
static std::string SignedText(const LocalizedKey& text, int amount) {
  // With amount -5, "+{amount} points" becomes "{amount} points" and is later filled to "-5
  // points", not "+-5 points". Gains and zero keep the plus.
  const std::string plus = "+" + std::string(HudScoreFeed::AmountPlaceholder);
  return amount < 0 ? ReplaceAll(text.Text(), plus, HudScoreFeed::AmountPlaceholder) : text.Text();
}

void HudScoreFeed::PostAmount(const LocalizedKey& text, int amount) {
  AddToCounter(amount);
  Feed->Post(HudNameFormat::Fill(SignedText(text, amount), {{AmountPlaceholder, platform::ToText(amount)}}));
}

void HudScoreFeed::PostNamed(int amount, std::string_view name, int icon) {
  AddToCounter(amount);
  Feed->Post(HudNameFormat::Fill(SignedText(TemplateNamed, amount),
                                 {{AmountPlaceholder, platform::ToText(amount)},
                                  {NamePlaceholder, HudNameFormat::Token(icon, Color::White, StripName(name))}}));
}

void HudScoreFeed::PostValued(int amount, int value, std::string_view name) {
  AddToCounter(amount);
  Feed->Post(HudNameFormat::Fill(SignedText(TemplateValued, amount),
                                 {{AmountPlaceholder, platform::ToText(amount)},
                                  {ValuePlaceholder, platform::ToText(value)},
                                  {NamePlaceholder, HudNameFormat::PlainName(StripName(name))}}));
}

// Removes the prefix wherever it occurs: "[BOT]Ben" becomes "Ben", and a name without it stays as
// it is.
std::string HudScoreFeed::StripName(std::string_view name) { return ReplaceAll(name, BotPrefix, ""); }

void HudScoreFeed::PostRandomSample() {
  static constexpr std::array<std::string_view, 5> names{"Anna", "Ben", "Carla", "David", "Emma"};
  int icon = Random::Range(1, 101);
  // Relies on Range leaving out its upper bound, since index 5 lies past the last name.
  std::string_view name = names[Random::Range(0, 5)];
  switch (Random::Range(0, 4)) {
    case 0:
      return PostNamed(Random::Range(20, 40), name, icon);
    case 1: {
      // Drawn into variables first, because C++ doesn't fix the order in which the arguments of a
      // call are evaluated; this way the amount always gets the first draw.
      int amount = Random::Range(1, 20), value = Random::Range(10, 50);
      return PostValued(amount, value, name);
    }
    case 2:
      return PostTemplate1(Random::Range(20, 40));
    default:
      return PostTemplate2(Random::Range(20, 40));
  }
}

namespace {

class HudScoreFeedSystem : public EntityLookup {
 public:
  struct FeedNode : Node {
    Has<HudScoreFeed> Score;
  };

  HudScoreFeedSystem() {
    On<&HudScoreFeedSystem::Clear>();
    On<&HudScoreFeedSystem::PostHit>();
    On<&HudScoreFeedSystem::PostAssist>();
    On<&HudScoreFeedSystem::PostObjective>();
    On<&HudScoreFeedSystem::PostSurvival>();
    On<&HudScoreFeedSystem::PostDestruction>();
    On<&HudScoreFeedSystem::PostStreak>();
  }
  void Clear(ScoreClearedEvent&, Node&, All<FeedNode> feed) { feed->Score->Clear(); }
  void PostHit(HitScoreEvent& award, Node&, All<FeedNode> feed) { feed->Score->PostTemplate1(award.Amount); }
  void PostAssist(AssistScoreEvent& award, Node&, All<FeedNode> feed) { feed->Score->PostTemplate2(award.Amount); }
  void PostObjective(ObjectiveScoreEvent& award, Node&, All<FeedNode> feed) {
    feed->Score->PostTemplate5(award.Amount);
  }
  void PostSurvival(SurvivalScoreEvent& award, Node&, All<FeedNode> feed) { feed->Score->PostTemplate6(award.Amount); }
  void PostDestruction(DestructionScoreEvent& award, Node&, All<FeedNode> feed) {
    feed->Score->PostNamed(award.Amount, award.Name, award.Icon);
  }
  void PostStreak(StreakScoreEvent& award, Node&, All<FeedNode> feed) {
    feed->Score->PostValued(award.Amount, award.Value, award.Name);
  }
};

class HudAnimatorFlagSystem : public EntityLookup {
 public:
  struct BonusNode : Node {
    Has<ScoreBonusMarker> Bonus;
  };
  struct ViewNode : Node {
    Has<ScoreBonusView> View;
  };

  HudAnimatorFlagSystem() {
    OnArrival<&HudAnimatorFlagSystem::SetFlag>(*this);
    On<&HudAnimatorFlagSystem::ClearFlag>();
  }
  void SetFlag(EcsEvent&, BonusNode&, All<ViewNode> view) { Write(*view, true); }
  // Passes false itself instead of looking for the marker, so the result doesn't depend on whether
  // the marker is still on the entity during its removal.
  void ClearFlag(ComponentRemovedEvent&, BonusNode&, All<ViewNode> view) { Write(*view, false); }

 private:
  static void Write(ViewNode& view, bool on) { view.View->Animator->SetBool(ScoreBonusView::BonusFlag, on); }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, HudScoreFeedSystem);
INSTALL("HudInstaller.RegisterSystems", 500, HudAnimatorFlagSystem);

}  // namespace game
