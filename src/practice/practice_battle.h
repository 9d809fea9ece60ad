#pragma once

#include <map>
#include <set>

#include "framework/make.h"
#include "menus/results/result_tables.h"
#include "model/battle/mode_rules.h"
#include "net/movement/movement_packet.h"
#include "net/server/game_server.h"
#include "practice/practice_player.h"
#include "practice/practice_rules.h"
#include "services/loop/game_time.h"

namespace game {

struct HitSnapshot;

/// A battle on the practice map, as the server leads it. Number 1 is the person, 1 to 3 are one side, 4 to 6 the other;
/// the person's machine drives them all. Smaller battles lack the last of each side. More can join, those with odd
/// numbers on his side. Where everybody fights for himself, each is a side of his own.
class PracticeBattle {
 public:
  static constexpr double Length = PracticeRules().Length;  // seconds, of usual ones
  static int& VehicleCount();                               // of usual ones: 6 to 40

  /// Ids begin above this one; 1000 are enough. Sides and places change with the number of the battle.
  PracticeBattle(ServerClient& client, double now, EntityId idsAbove, int battle, const PracticeRules& rules,
                 const PracticeVehicle& own);
  void Advance(double seconds) { timeline.AdvanceTo(seconds); }
  void OnEvent(EcsEvent& event, const std::vector<EntityPointer>& targets);
  void OnCommand(INetCommand& command);
  bool IsOver() const { return isOver; }
  bool IsLeft() const { return isLeft; }                   // the person has not fought to its end
  const IdLookupTables& Result() const { return result; }  // when it is over

 private:
  static constexpr int Person = 1;
  static constexpr double WreckTime = 5;  // seconds
  struct Role {
    int Side = 1;
    int Target = 0;  // the first that a bot hunts; the person has none
  };
  static Role RoleOf(int number);
  enum Slots { RepairKit = 0, WeaponModule = 1, HullModule = 3 };  // their places: keys 1, 3, 2

  struct Fighter {
    PracticeVehicle Vehicle;
    std::optional<MovementState> Movement;  // the last that the client has told
    double MovedAt = 0;                     // when it did
    float MoveAxis = 0;                     // what its driver did then
    MovementState Spawn;
    Vector3 Rest;  // where it has stood since then
    double RestSince = 0;
    int SpawnTries = 0;       // in this life
    std::uint32_t Life = 0;   // its number: what waits for an earlier one is off
    std::set<int> Attackers;  // in this life
    int Streak = 0;           // that runs; the result has the longest
    int Shells = 0;           // in his magazine
    bool FiresRapidly = false;
    double StrongerUntil = 0, BacksUntil = 0, UprightAt = 0;
    ResultRecord Result;
  };

  bool HasSides() const { return !ModeRules::IsZeroOrFour(static_cast<std::uint8_t>(rules.Mode)); }
  bool HasFlags() const { return rules.Mode == BattleModeKind::Flags; }
  bool HasPoints() const { return rules.Mode == BattleModeKind::Points; }
  bool HasOneLife() const { return rules.Mode == BattleModeKind::LastStanding; }
  int SideOf(int number) const { return HasSides() ? RoleOf(number).Side : number; }
  static bool IsBot(int number) { return RoleOf(number).Target > 0; }
  int TeamOf(int side) const { return side == 1 ? rules.Team : 3 - rules.Team; }
  EntityId PlayerId(int number) const { return first + 100 + number; }
  EntityId VehicleId(int number) const { return first + 200 + number; }
  EntityId WeaponId(int number) const { return first + 300 + number; }
  EntityId SideId(int side) const { return first + 10 + side; }
  EntityId SlotId(int place) const { return first + 21 + place; }
  EntityId MarkId() const { return first + 30; }
  EntityId NextObjectId() { return first + 500 + objects++ % 400; }
  ServerEntity& Battle() const { return client.Get(first + 1); }
  int NumberOf(const IEntity& entity) const;  // of a vehicle, weapon or player; 0 for others
  ServerEntity& Vehicle(int number) const { return client.Get(VehicleId(number)); }
  const PracticeVehicle& VehicleOf(int number) const { return fighters[number].Vehicle; }
  bool IsHere(int number) const;  // players can leave, and come back
  bool IsAlive(int number) const;
  int Score(int side) const;

  // What the modes have of their own (practice_goals.cpp).
  std::vector<int> Sides() const;
  void ShareGoal();
  int ScoreToWin() const;  // 0: only time ends it
  void AddPoint(int side);
  void UpdateStanding();
  int PlaceOf(int number) const;
  int CountLiving() const;
  void CountSeconds();
  void RuleOut(int victim);
  std::uint8_t Winner() const;  // 0: nobody
  void EndWhenTimeIsUp();
  void HonourWinner();
  void SumUpStanding(IdLookupTables& tables) const;

  // Flags: who brings that of the others to his own has a point (practice_flags.cpp).
  struct Flag {
    Vector3 Place;
    int Carrier = 0;
    bool IsHome = true;
    int Falls = 0;
  };
  Vector3 HomeOf(int side) const { return Vector3(15, 0, 55) * BackOf(side); }  // with room to turn around
  EntityId FlagId(int side) const { return first + 40 + side; }
  EntityId GoalMarkId() const { return first + 45; }
  void ShareFlags();
  void MoveFlags();
  void MoveFlag(int side, const Vector3& place);
  void AwaitCarrier(int side);
  void TakeFlag(int side, int number);
  void DropFlag(int side);
  void BringHome(int side, const std::shared_ptr<EcsEvent>& how);
  void ShowGoal();
  bool RunsForFlags(int number) const { return number % 3 == 2 || numbers.size() == 2; }  // of the bots
  void LeadRunner(int number);
  void DriveTo(int number, Vector3 goal, bool isThere);
  void HuntCarrier(int bot);

  // Points: a side has those that it has reached last, and each brings it more (practice_points.cpp).
  struct Point {
    Vector3 Place;
    int Side = 0;  // nobody's
  };
  EntityId PointId(int point) const { return first + 50 + point; }
  EntityId PointMarkId(int point) const { return first + 60 + point; }
  void SharePoints();
  void SharePoint(int point);
  void WatchPoints();
  void CountPoints();
  bool RunsForPoints(int number) const { return HasPoints() && IsBot(number); }
  void LeadToPoint(int number);

  // What the display tells of the battle (practice_news.cpp).
  void TellRules();
  template <class T>
  void Post(const std::string& text);
  void TellLoss(int victim, const std::shared_ptr<EcsEvent>& cause);
  void EndOverturned();
  void TellStreak(int number);
  void TellLeader();
  void RewardSurvival(int number);
  void ShowNextCrate(double pause);

  void Introduce(int number, const PracticeVehicle& own);
  int ChooseOther(int number);  // who he is, among the other players
  void Begin();                 // the client has the map
  void ShareFighter(int number);
  void ShareWeapon(int number);
  void ShareSlots();
  void ShareMark();
  void Start();
  void SyncClocks();
  void End(double secondsToLook);
  void UnshareAll();

  float BackOf(int side) const { return (side + battle) % 2 == 1 ? -1 : 1; }  // where it starts: the sign of Z
  MovementState FirstPlace(int number) const;
  std::vector<Vector3> SafePlaces(int number) const;  // the best first
  bool IsFree(const Vector3& place, float room) const;
  void Spawn(int number);
  void EndGhost(int number);
  void SetHealth(int number, float health);
  void OnShot(int shooter);
  void SetShells(int number, int shells);  // in his magazine
  float PauseOf(int number) const;         // until his next shot; seconds
  void SetPause(int number);
  void OnHits(int shooter, const std::vector<HitSnapshot>& hits, float share = 1);
  void Damage(int victim, int shooter, float amount);
  void DestroyAtBorder(int victim);
  void CountDestruction(int victim, int shooter);
  void ShowBadge(int number, int streak);
  template <class Award>
  void Reward(int number, int points, const std::function<void(Award&)>& fill = {}) {
    fighters[number].Result.Priority += points;
    ServerEntity* person = number == Person ? client.Find(PlayerId(Person)) : nullptr;
    if (!person) return;
    const auto award = Make<Award>(fill);
    award->Amount = points;
    client.Send(award, {person});
  }
  IdLookupTables SumUp() const;
  void Destroy(int victim);
  void ReviveLater(int victim);
  void Revive(int victim);
  void Heal(int number, float health);

  // Modules that are used (practice_abilities.cpp).
  const PracticeAbility& AbilityAt(int place) const;
  void UseSlot(int place);
  void AwaitLoad(int place);
  void LoadSlot(int place);
  void SetLoadRate(float rate);
  void RefillSlot(int place);
  void BlockRepairs();
  void ShowEffect(EntityId module, float seconds);
  void Use(int number, const PracticeAbility& ability);
  void Shake(bool isUpwards);
  void Mend(float healthOfAStep);
  void FireRapidly();
  void LayMine(int number, float bonus);
  bool HasRoomForShield(int number) const;
  void RaiseShield(int number, float seconds);
  bool IsShielded(const Vector3& from, const Vector3& to) const;
  void SendDrone(int number, float seconds);
  void ShootWithDrone(int number, EntityId drone);
  void ExplodeAt(const IEntity& source, const std::vector<HitSnapshot>& hits);
  void Vanish(EntityId object);
  void UseModulesOfOthers();

  // Supply crates, and barrels that burn (practice_crates.cpp).
  void PlaceBarrel(const Vector3& place);
  void AwaitFire(EntityId barrel, const Vector3& place, double pause);
  void Burn(int victim, float amount);
  void DropCrate();
  void AwaitTaker(EntityId crate, const Vector3& place);
  void TakeCrate(int number);
  void ShowSupply(EntityId supply);

  int FirstTarget(int bot) const;
  int TargetOf(int bot) const;  // 0: none
  void ChooseTarget(int bot);
  void KeepBotsApart();
  void LeadOn(int bot);

  Vector3 PositionOf(int number) const;
  Vector3 PresentPlaceOf(int number) const;  // he has gone on since he told it
  Quaternion HeadingOf(int number) const;
  std::int64_t Milliseconds() const { return static_cast<std::int64_t>(timeline.Now * 1000); }

  ServerClient& client;
  Timeline timeline;
  const EntityId first;
  const int battle;
  const PracticeRules rules;
  const int level;                // of the person
  std::vector<int> numbers;       // of those who take part
  std::vector<Fighter> fighters;  // by their numbers
  std::set<int> chosenOthers;
  struct Mine {
    int Owner = 0;  // nobody has put down the barrels
    float Damage = 0;
  };
  std::map<EntityId, Mine> mines;
  struct Shield {
    Vector3 Position;
    Quaternion Orientation;
  };
  std::map<EntityId, Shield> shields;
  struct Load {
    double Left = 0, Since = 0;  // seconds at the usual rate; when that was so
    int Number = 0;
  };
  std::map<int, Load> loads;  // by the places of slots
  float loadRate = 1;
  std::array<Flag, 3> flags;  // by their sides
  std::array<Point, 3> points{{{{-65, 0, 0}}, {{0, 0, 0}}, {{65, 0, 0}}}};
  int leader = 0;  // who was told last
  bool hasExtraTime = false;
  bool isDecided = false;       // for the person: if he leaves now, he has fought to the end
  int objects = 0, crates = 0;  // that there were
  std::size_t lastUser = 0;     // of a module, among the others
  std::int32_t lastSync = 0;
  double begin = 0;
  bool isOver = false, isLeft = false;
  IdLookupTables result;
};

/// Moments travel in the time of whatever clock this program has.
GameTime MomentOf(double serverSeconds);

}  // namespace game
