/*
 * Turns events and texts from the server into lines of the news feed on the battle display. For a
 * lost vehicle, the class of the event selects a template, then the relation to the local player
 * and the coloured player name replace its placeholders. Notices, warnings and hints are posted
 * unchanged when their components arrive. The templates are shared state on the display: a battle
 * without sides overwrites some of them, which changes the later messages.
 */
#include "battle/hud/messages/battle_messages.h"

#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/messages/name_format.h"
#include "battle/world/battle_progress.h"
#include "framework/system.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/groups.h"

namespace game {

// The first four are the concrete causes of a loss. Their base class is not registered, and
// PickCauseText would throw for it.
REGISTER(CollisionLossEvent);
REGISTER(FallLossEvent);
REGISTER(ExplosionLossEvent);
REGISTER(LeftLossEvent);
REGISTER(CauseMarker);
REGISTER(SideNoticeEvent);
REGISTER(BattleNoticeText);
REGISTER(BattleWarningText);
REGISTER(BattleHintText);

// The values are localization keys, not finished texts. FeedNode requires this component, so a
// display has to get it before the systems below can post there.
void AddBattleMessageTemplates(GameObject& feed) {
  auto texts = feed.AddComponent<BattleMessageTemplates>();
  texts->MarkedCollision = {"hudLostRammed"};
  texts->Collision = {"hudLostCrashed"};
  texts->Fall = {"hudLostFell"};
  texts->DeepFall = {"hudLostFellDeep"};
  texts->Explosion = {"hudLostExploded"};
  texts->Left = {"hudLostLeft"};
  texts->Relation = {"hudSideNotice"};
  texts->FirstSide = {"hudTeam1"};
  texts->SecondSide = {"hudTeam2"};
  texts->SamePlayer = {"hudOurs"};
  texts->OtherPlayer = {"hudTheirs"};
}

namespace {

struct FeedNode : Node {
  Has<BattleMessageTemplates> Texts;
  Has<TeamColourSet> Colours;
  Has<HudMessageSinkComponent> Feed;
};

class BattleMessageSystem : public EntityLookup {
 public:
  struct PlayerNode : Node {
    Has<NameComponent> Name;
    Has<IconComponent> Icon;
    Has<TeamComponent> Team;
    Has<TeamGroupComponent> Side;
  };
  using Counterpart = All<Optional<HudNodes::LocalPlayer>>;  // empty for a spectator

  BattleMessageSystem() {
    OnArrival<&BattleMessageSystem::PostText>(*this);
    OnArrival<&BattleMessageSystem::TellWithoutSides>(*this);
    On<&BattleMessageSystem::PostCause>();
    On<&BattleMessageSystem::PostRelation>();
  }

  void PostText(EcsEvent&, AnyOf<NodeWith<BattleNoticeText>, NodeWith<BattleWarningText>> source,
                All<FeedNode> display) {
    source.Visit([&](auto& posted) { display->Feed->Sink->Post(posted.Its->Text); });
  }
  void TellWithoutSides(EcsEvent&, NodeWith<FreeForAllMarker>&, All<FeedNode> display) {
    BattleMessageTemplates& texts = *display->Texts;
    // Both causes get the same text, so CauseMarker makes no difference in a battle without sides.
    texts.MarkedCollision = texts.Collision = {"hudCrashed"};
    texts.Fall = {"hudFell"};
    texts.DeepFall = {"hudFellDeep"};
    texts.Explosion = {"hudExploded"};
    texts.Left = {"hudLeft"};
  }
  void PostCause(VehicleLostEvent& cause, PlayerNode& player, Counterpart counterpart, All<FeedNode> display) {
    // The relation is filled in before the name, so a player's name that contains {side} stays as
    // it is.
    const std::string text =
        WithRelation(PickCauseText(cause, *player.Entity, *display->Texts), counterpart, player, *display);
    display->Feed->Sink->Post(
        HudNameFormat::ColourTag(text, BattleMessageTemplates::NamePlaceholder, player.Icon->Number, player.Name->Name,
                                 HudNameFormat::TeamColour(player.Team->Team, *display->Colours)));
  }
  void PostRelation(SideNoticeEvent&, PlayerNode& player, Counterpart counterpart, All<FeedNode> display) {
    display->Feed->Sink->Post(WithRelation(display->Texts->Relation, counterpart, player, *display));
  }

 private:
  static std::string WithRelation(const LocalizedKey& text, Counterpart counterpart, const PlayerNode& player,
                                  const FeedNode& display) {
    return ReplaceAll(text.Text(), BattleMessageTemplates::RelationPlaceholder,
                      PickRelationText(counterpart, player, *display.Texts).Text());
  }
  static const LocalizedKey& PickRelationText(Counterpart counterpart, const PlayerNode& player,
                                              const BattleMessageTemplates& texts) {
    if (counterpart) return counterpart->Side->Key == player.Side->Key ? texts.SamePlayer : texts.OtherPlayer;
    // A spectator has no side to compare, so the text names the side by its number: 2 gives the
    // second side, any other number the first.
    return player.Team->Team == 2 ? texts.SecondSide : texts.FirstSide;
  }
  static const LocalizedKey& PickCauseText(const VehicleLostEvent& cause, const IEntity& subject,
                                           const BattleMessageTemplates& texts) {
    // The reference has a polymorphic type, so typeid gives the actual class of the event. The
    // match is exact: a class derived from FallLossEvent would not match and would end in the
    // exception below.
    const std::type_info& kind = typeid(cause);
    if (kind == typeid(CollisionLossEvent))
      return subject.HasComponentOf<CauseMarker>() ? texts.MarkedCollision : texts.Collision;
    if (kind == typeid(FallLossEvent))
      return static_cast<const FallLossEvent&>(cause).IsDeep ? texts.DeepFall : texts.Fall;
    if (kind == typeid(ExplosionLossEvent)) return texts.Explosion;
    if (kind == typeid(LeftLossEvent)) return texts.Left;
    // A new cause needs a branch above, a template for its text and a REGISTER line.
    throw ArgumentError("unknown cause for the loss of a vehicle: " + cause.ToText());
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, BattleMessageSystem);

// Posts each hint when its component arrives, without filling in placeholders.
class HudTextRelaySystem : public EntityLookup {
 public:
  HudTextRelaySystem() { OnArrival<&HudTextRelaySystem::PostHint>(*this); }

  void PostHint(EcsEvent&, NodeWith<BattleHintText>& hint, All<FeedNode> display) {
    display->Feed->Sink->Post(hint.Its->Text);
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, HudTextRelaySystem);

}  // namespace
}  // namespace game
