#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/scenes/scene_request.h"
#include "platform/physics/nav_mesh.h"
#include "services/math/mend_number.h"

namespace game {

namespace {

/// To a map whose objects have just been created.
struct MapPathsDueEvent : EcsEvent {};

/// Finds the path of every bot to its destination.
class BotPathSystem : public EntityLookup {
 public:
  struct NewBotNode : Node {
    Has<BotDestination> Destination;
    Has<BotCombat> Combat;
    Has<PartsShownMarker> IsThere;
    Lacks<BotBrain> HasNoBrain;
  };
  struct OrderedNode : Node {
    Has<BotDestination> Destination;
    Has<BotCombat> Combat;
  };
  struct BotNode : Node {
    Has<BotBrain> Brain;
    Has<RigidbodyComponent> Body;
    Has<BotDestination> Destination;
  };

  struct MapNode : Node {
    Has<MapRootComponent> Root;
  };

  BotPathSystem() {
    On<&BotPathSystem::AwaitMap>();
    On<&BotPathSystem::PreparePaths>();
    On<&BotPathSystem::RestartBots>();
    On<&BotPathSystem::AddBrain>();
    On<&BotPathSystem::RemoveBrain>();
    On<&BotPathSystem::Follow>();
  }

  /// Prepares the paths in the frame after the scene was loaded. No vehicle can be driven yet, so players do not notice
  /// the delay.
  void AwaitMap(ComponentAddedEvent&, MapNode& map) {
    NewEventOfType<MapPathsDueEvent>().AttachNode(map).ScheduleDelayed(0);
  }
  void PreparePaths(MapPathsDueEvent&, MapNode&) { NavMesh::Prepare(); }

  /// Ends the plans that bots made for a previous map. The times in these plans belong to that map's clock.
  void RestartBots(ComponentAddedEvent&, MapNode&, All<NodeList<NodeWith<BotBrain>>> bots) {
    for (auto& bot : bots) {
      IEntity& vehicle = *bot.Entity;
      vehicle.RemoveComponentOf<BotBrain>();
      vehicle.AddComponentOf<BotBrain>();
    }
  }

  void AddBrain(ComponentAddedEvent&, NewBotNode& bot) { bot.Entity->AddComponentOf<BotBrain>(); }
  /// Lets another client control the bot.
  void RemoveBrain(ComponentRemovedEvent&, OrderedNode& bot) { bot.Entity->RemoveComponentIfPresent<BotBrain>(); }

  void Follow(FixedUpdateEvent&, BotNode& bot) {
    if (!bot.Body->Rigidbody) return;
    MendVector("the destination of a bot", bot.Destination->Point, 100000);
    Vector3 destination = bot.Destination->Point;
    if (bot.Destination->FollowEntity) {
      IEntity* target = bot.Destination->Target();
      if (!target || !target->HasComponentOf<ControlEnabledComponent>()) return;
      auto* body = target->TryGetComponentOf<RigidbodyComponent>();
      if (!body) return;
      destination = body->Rigidbody->Position();
    }
    if (!bot.Brain->Path) {
      bot.Brain->Path = std::make_unique<BotPathRecord>();
      bot.Brain->Path->NextReplanTime = Time::TimeSinceLevelLoad();
    }
    FollowToPoint(bot, destination);
  }

 private:
  static void FollowToPoint(BotNode& bot, const Vector3& destination) {
    if (bot.Destination->Active) FollowPath(*bot.Brain, *bot.Body->Transform(), destination);
  }

  static void FollowPath(BotBrain& brain, const Transform& body, const Vector3& destination) {
    BotPathRecord& path = *brain.Path;
    if (!IsDue(path) && path.CornerIndex < static_cast<int>(path.Corners.size()) - 3) {
      if (IsSideways(body.Position(), At(path.Corners, path.CornerIndex), body)) {
        path.CornerIndex += 2;
        brain.TargetPoint = At(path.Corners, path.CornerIndex);
      }
      return;
    }
    std::vector<Vector3> corners;
    NavMesh::CalculatePath(body.Position(), destination, corners);
    if (corners.size() < 2) return;  // keeps the old path, and tries again in the next step
    path.Corners = std::move(corners);
    path.CornerIndex = 1;
    brain.TargetPoint = path.Corners[1];
    path.NextReplanTime = Time::TimeSinceLevelLoad() + Random::Range(0.5f, 2.0f);
  }

  static bool IsDue(const BotPathRecord& path) { return path.NextReplanTime <= Time::TimeSinceLevelLoad(); }
  static bool IsSideways(const Vector3& from, const Vector3& to, const Transform& body) {
    return std::fabs(Vector3::Dot((to - from).Normalized(), body.Forward())) < 0.2f;
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, BotPathSystem);

}  // namespace game
