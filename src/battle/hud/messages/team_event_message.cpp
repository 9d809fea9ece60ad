/*
 * Turns two player events and one battle news component into lines of the message feed. Each
 * objective event picks a text with gaps, then Announce fills them with a word for a side and with
 * the player's icon number and name in the colour of the player's side. The word depends on who
 * watches: players read about their own or the other side, spectators read the names of the sides.
 * News needs none of this and is posted as it comes.
 */
#include "battle/hud/messages/team_event_message.h"

#include "battle/hud/hud_canvases.h"
#include "battle/hud/messages/name_format.h"
#include "framework/system.h"
#include "model/battle/mode_rules.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/groups.h"

namespace game {

REGISTER(PlayerTookObjectiveEvent);
REGISTER(PlayerDeliveredObjectiveEvent);
REGISTER(BattleNewsComponent);

namespace {

/// Reports who took or delivered an objective, such as "Our flag was taken by Anna".
class TeamEventMessageSystem : public EntityLookup {
 public:
  struct NameNode : Node {
    Has<NameComponent> Name;
    Has<IconComponent> Icon;
  };
  struct SubjectNode : Node {
    Has<TeamGroupComponent> Side;
    Has<TeamComponent> Team;
  };
  // Requires a side as well, so a local player without one does not match. The handlers then get
  // an empty Optional, which SelectWord takes as the sign of a spectator.
  struct LocalNode : Node {
    Has<LocalPlayerComponent> IsLocal;
    Has<TeamGroupComponent> Side;
  };
  struct TextsNode : Node {
    Has<TeamEventTexts> Texts;
    Has<TeamColourSet> Colours;
    Has<HudMessageSinkComponent> Feed;
  };
  struct ControlNode : Node {
    Has<ControlModeMarker> HasPoints;
  };
  struct NewsNode : Node {
    Has<BattleNewsComponent> News;
  };

  TeamEventMessageSystem() {
    On<&TeamEventMessageSystem::AnnounceA>();
    On<&TeamEventMessageSystem::AnnounceB>();
    OnArrival<&TeamEventMessageSystem::PostNews>(*this);
  }

  // A player takes the objective of the other side, but delivers it for the player's own side.
  void AnnounceA(PlayerTookObjectiveEvent& event, NameNode& name, Self<SubjectNode> subject,
                 All<Optional<LocalNode>> local, All<Optional<ControlNode>> control, All<TextsNode> display) {
    // With a control point in the battle, its own text replaces the template of the event.
    const LocalizedKey& text = control ? display->Texts->PointTaken : SelectTemplate(event, *display->Texts);
    Announce(text, name, *subject, local, *display, false);
  }
  void AnnounceB(PlayerDeliveredObjectiveEvent& event, NameNode& name, Self<SubjectNode> subject,
                 All<Optional<LocalNode>> local, All<TextsNode> display) {
    Announce(SelectTemplate(event, *display->Texts), name, *subject, local, *display, true);
  }
  void PostNews(EcsEvent&, NewsNode& source, All<TextsNode> display) { display->Feed->Sink->Post(source.News->Text); }

 private:
  // Compares the exact class of the event, not its bases. A class derived from one of the two
  // events would therefore end in the exception, as would a new event without a line here.
  static const LocalizedKey& SelectTemplate(const EcsEvent& event, const TeamEventTexts& texts) {
    const ClassInfo& kind = ClassOf(event);
    if (&kind == &ClassOf<PlayerTookObjectiveEvent>()) return texts.TemplateKindA;
    if (&kind == &ClassOf<PlayerDeliveredObjectiveEvent>()) return texts.TemplateKindB;
    throw ArgumentError("no message text for the event " + std::string(kind.Name));
  }
  // Picks the word for the side that owns the objective. With `sameFirst` that is the subject's
  // own side, without it the opposite one. If a teammate takes an objective, `isSame` is true and
  // `sameFirst` false, which gives WordSecond, the other side. If an opponent takes one, both are
  // false, which gives WordFirst.
  static const LocalizedKey& SelectWord(const Optional<LocalNode>& local, SubjectNode& subject,
                                        const TeamEventTexts& texts, bool sameFirst) {
    // For spectators, a subject of team 2 who takes an objective gives WordTeam1, and one who
    // delivers gives WordTeam2. Each number other than 2 counts as team 1.
    if (!local) return (subject.Team->Team == 2) == sameFirst ? texts.WordTeam2 : texts.WordTeam1;
    bool isSame = local->Side->Key == subject.Side->Key;
    return isSame == sameFirst ? texts.WordFirst : texts.WordSecond;
  }
  static void Announce(const LocalizedKey& text, NameNode& name, SubjectNode& subject, const Optional<LocalNode>& local,
                       TextsNode& display, bool sameFirst) {
    const TeamEventTexts& texts = *display.Texts;
    const Color& colour = HudNameFormat::TeamColour(subject.Team->Team, *display.Colours);
    display.Feed->Sink->Post(HudNameFormat::Fill(
        text.Text(),
        {{TeamEventTexts::RelationPlaceholder, SelectWord(local, subject, texts, sameFirst).Text()},
         {TeamEventTexts::NamePlaceholder, HudNameFormat::Token(name.Icon->Number, colour, name.Name->Name)}}));
  }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, TeamEventMessageSystem);

}  // namespace game
