/*
 * Feeds the battle's news feed with messages about players, their vehicles, streaks and the
 * leader. HudNames listens for components that come and go and for events, picks a localised
 * template, fills in names coloured by team and posts the result to the sink on the message
 * entity. For the first second after the local player appears, a marker on that player keeps what
 * was already in the battle from being reported as new. A second, smaller system posts finished
 * texts that arrive on entities.
 */
#include "battle/hud/messages/player_news.h"

#include "battle/hud/hud_canvases.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/battle_progress.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/groups.h"

namespace game {

REGISTER(PlayerAwayEvent);
REGISTER(StreakComponent);
REGISTER(StreakChangedEvent);
REGISTER(BattleLeaderEvent);
REGISTER(HudTextComponent);

namespace {

struct VehicleRepairedEvent : EcsEvent {};
struct JoiningEndedEvent : EcsEvent {};
struct JoiningMarker : PlainComponent {};  // on the local player, while the server shares the battle
struct EarlierMarker : PlainComponent {};  // on vehicles that were in the battle before the player

/// Reports in the news feed what players do. Their names have the colours of their sides.
class HudNames : public EntityLookup {
 public:
  struct NameNode : Node {
    Has<NameComponent> Name;
    Has<IconComponent> Icon;
  };
  struct TeamNode : Node {
    Has<TeamComponent> Team;
  };
  struct VehicleNode : TeamNode {
    Has<PartsShownMarker> IsThere;
  };
  // Does not ask for PartsShownMarker, so a vehicle can be marked as an earlier one before its
  // parts are shown.
  struct SharedVehicleNode : TeamNode {
    Has<VehicleGroupComponent> Vehicle;
  };
  struct DestroyedNode : VehicleNode {
    Has<DestroyedComponent> IsDestroyed;
  };
  struct StreakNode : NameNode {
    Has<StreakComponent> Streak;
  };
  // The texts, the colours and the feed must be on one entity; the handlers that post rely on all
  // three.
  struct MessageNode : Node {
    Has<HudMessageTemplates> Texts;
    Has<TeamColourSet> Colours;
    Has<HudMessageSinkComponent> Feed;
    void Post(std::string_view text) const { Feed->Sink->Post(text); }
  };
  struct BattleNode : Node {
    Has<BattleComponent> Battle;
  };
  struct WaitingNode : BattleNode {
    Has<BattleWaitingComponent> IsWaiting;
  };
  struct RunningNode : BattleNode {
    Lacks<BattleWaitingComponent> IsNotWaiting;
  };
  using LocalPlayerNode = NodeWith<LocalPlayerComponent>;
  using JoiningNode = NodeWith<JoiningMarker>;
  template <class N>
  using OfPlayer = Joined<PlayerGroupComponent, N>;
  using TeamOrNone = Self<Optional<TeamNode>>;
  using Messages = All<MessageNode>;

  HudNames() {
    On<&HudNames::BeginJoining>();
    On<&HudNames::EndJoining>();
    On<&HudNames::MarkEarlierVehicle>();
    On<&HudNames::TellNewVehicle>();
    On<&HudNames::AwaitReturn>();
    On<&HudNames::TellReturnedVehicle>();
    On<&HudNames::TellJoined>();
    On<&HudNames::TellLeft>();
    On<&HudNames::TellAway>();
    On<&HudNames::OnStreak>();
    On<&HudNames::OnOptionalName>();
    On<&HudNames::OnTwoNames>();
    On<&HudNames::SendNameRecord>();
    On<&HudNames::LinkComponent>();
    On<&HudNames::ClearFeed>();
    On<&HudNames::ClearFeedForStart>();
  }

  void BeginJoining(ComponentAddedEvent&, LocalPlayerNode& player) {
    constexpr float longest = 1;  // seconds until everything has arrived that was in the battle before
    player.Entity->AddComponentIfAbsent<JoiningMarker>();
    // The event is attached to the player and arrives after one second, when EndJoining takes the
    // marker off again.
    NewEventOfType<JoiningEndedEvent>().AttachNode(player).ScheduleDelayed(longest);
  }
  void EndJoining(JoiningEndedEvent&, JoiningNode& player) { player.Entity->RemoveComponentOf<JoiningMarker>(); }
  // Needs a local player with JoiningMarker, so vehicles that arrive after that second stay
  // unmarked and are announced by TellNewVehicle.
  void MarkEarlierVehicle(ComponentAddedEvent&, SharedVehicleNode& vehicle, All<JoiningNode>) {
    vehicle.Entity->AddComponentIfAbsent<EarlierMarker>();
  }

  void TellNewVehicle(ComponentAddedEvent&, VehicleNode& vehicle, OfPlayer<NameNode> name, Messages messages,
                      All<RunningNode>) {
    // The mark outlasts the joining time, so an earlier vehicle whose parts appear late is still
    // not announced.
    if (vehicle.Entity->HasComponentOf<EarlierMarker>()) return;
    PostNameMessage(messages->Texts->InBattle, *name, vehicle.Team->Team, *messages);
  }
  /// Delays the event, so that a wreck that is being deleted never receives it.
  void AwaitReturn(ComponentRemovedEvent&, DestroyedNode& vehicle) {
    NewEventOfType<VehicleRepairedEvent>().AttachNode(vehicle).ScheduleDelayed(0);
  }
  // Does not look at EarlierMarker: a vehicle that was there before the player is reported too
  // once it returns from being destroyed.
  void TellReturnedVehicle(VehicleRepairedEvent&, VehicleNode& vehicle, OfPlayer<NameNode> name, Messages messages) {
    PostNameMessage(messages->Texts->InBattle, *name, vehicle.Team->Team, *messages);
  }
  void TellJoined(ComponentAddedEvent&, NameNode& name, TeamOrNone team, Messages messages,
                  All<Optional<JoiningNode>> joining, All<Optional<RunningNode>> running) {
    // Both conditions must hold. While the battle is still waiting, names are reported even during
    // the joining second.
    if (joining && running) return;  // the others joined before the player
    PostNameMessage(messages->Texts->Joined, name, TeamOf(team, name), *messages);
  }
  void TellLeft(ComponentRemovedEvent&, NameNode& name, TeamOrNone team, Messages messages) {
    PostNameMessage(messages->Texts->Left, name, TeamOf(team, name), *messages);
  }
  void TellAway(PlayerAwayEvent&, NameNode& name, TeamOrNone team, Messages messages) {
    PostNameMessage(messages->Texts->Away, name, TeamOf(team, name), *messages);
  }

  void OnStreak(StreakChangedEvent&, StreakNode& name, TeamOrNone team, Messages messages) {
    int count = name.Streak->Count;
    // Posts at 5, 10, 15 and so on; 7 is skipped because 7 % 5 is 2. The first test is needed for
    // 0, which is also divisible by 5.
    if (count < 5 || count % 5 != 0) return;
    messages->Post(HudNameFormat::Fill(
        messages->Texts->Streak.Text(),
        {{"{count}", ToText(count)}, {HudNameFormat::Subject, Token(name, TeamOf(team, name), *messages)}}));
  }
  void OnOptionalName(BattleLeaderEvent& leader, Node&, Messages messages) {
    const HudMessageTemplates& texts = *messages->Texts;
    messages->Post(leader.Name.empty() ? texts.NoLeader.Text()
                                       : FormatText(texts.Leader.Text(), HudNameFormat::PlainName(leader.Name)));
  }
  // Second half of the exchange begun by SendNameRecord. The player who receives the record
  // becomes {subject} and the one described in it {object}.
  void OnTwoNames(NameRecord& other, NameNode& name, TeamOrNone team, Messages messages) {
    // The record carries a team number and no colour, so the colour comes from the set on the
    // message entity here.
    const Color& colour = HudNameFormat::TeamColour(other.Team, *messages->Colours);
    messages->Post(HudNameFormat::Fill(messages->Texts->Destroyed.Text(),
                                       {{"{subject}", Token(name, TeamOf(team, name), *messages)},
                                        {"{object}", HudNameFormat::Token(other.Icon, colour, other.Name)},
                                        {"{number}", ToText(other.EntityId)}}));
  }
  // Packs the name, icon and team of the player this event reached into a record and sends it to
  // the event's receiver, where OnTwoNames writes the message.
  void SendNameRecord(PlayerKilledEvent& event, NameNode& name, TeamOrNone team) {
    NameRecord record;
    record.Icon = name.Icon->Number;
    record.Name = name.Name->Name;
    record.Team = TeamOf(team, name);
    // This is the id of the event's entity, which OnTwoNames puts in place of {number}.
    record.EntityId = event.Entity->Id();
    ScheduleEvent(record, *event.Receiver);
  }

  void LinkComponent(ComponentAddedEvent&, MessageNode& messages) {
    // Removes an existing wrapper first, so that the entity ends up with one that points to the
    // feed found beside the current texts.
    messages.Entity->RemoveComponentIfPresent<NameWrapperComponent>();
    messages.Entity->AddComponentOf<NameWrapperComponent>(
        [&](auto& wrapper) { wrapper.Feed = HudNameFormat::LinkedComponent<HudMessageFeed>(*messages.Texts); });
  }
  void ClearFeed(ComponentRemovedEvent&, BattleNode&, Messages messages) { messages->Feed->Sink->Clear(); }
  // WaitingNode stops matching when BattleWaitingComponent goes, so messages from the waiting time
  // are cleared when the battle starts.
  void ClearFeedForStart(ComponentRemovedEvent&, WaitingNode&, Messages messages) { messages->Feed->Sink->Clear(); }

 private:
  // Takes the team from the joined node if there is one, else from the player's own entity.
  // Without either the result is 0, so a player with no team still gets a message.
  static std::uint8_t TeamOf(const Optional<TeamNode>& team, const Node& node) {
    if (team) return team->Team->Team;
    auto* own = node.Entity->TryGetComponentOf<TeamComponent>();
    return own ? own->Team : 0;
  }
  static std::string Token(NameNode& name, std::uint8_t team, MessageNode& messages) {
    return HudNameFormat::Token(name.Icon->Number, HudNameFormat::TeamColour(team, *messages.Colours), name.Name->Name);
  }
  // Shared by the messages that name a single player: it puts the coloured name and the icon
  // number into the template's subject placeholder, then posts the text.
  static void PostNameMessage(const LocalizedKey& text, NameNode& name, std::uint8_t team, MessageNode& messages) {
    messages.Post(HudNameFormat::ColourTag(text.Text(), HudNameFormat::Subject, name.Icon->Number, name.Name->Name,
                                           HudNameFormat::TeamColour(team, *messages.Colours)));
  }
};

class HudTextPostSystem : public EntityLookup {
 public:
  struct TextNode : Node {
    Has<HudTextComponent> Text;
  };
  struct FeedNode : Node {
    Has<HudMessageTemplates> Texts;
    Has<HudMessageSinkComponent> Feed;
  };
  HudTextPostSystem() { OnArrival<&HudTextPostSystem::PostText>(*this); }
  // Posts the text as it came, with no template, name or colour added.
  void PostText(EcsEvent&, TextNode& source, All<FeedNode> display) { display->Feed->Sink->Post(source.Text->Text); }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, HudNames);
INSTALL("HudInstaller.RegisterSystems", 500, HudTextPostSystem);

}  // namespace game
