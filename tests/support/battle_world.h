#pragma once

#include <string>
#include <vector>

#include "app/prefabs/vehicle_prefabs.h"
#include "framework/engine/engine.h"
#include "platform/machine/input.h"
#include "platform/physics/physics.h"
#include "platform/runtime/runtime.h"

namespace test {

/// A vehicle with its weapon, as the server shares them.
struct BattleVehicle {
  game::IEntity* Vehicle;
  game::IEntity* Weapon;

  platform::Rigidbody& Body() const;
  platform::Vector3 Position() const;  // of the point on the ground below its middle
  float Speed() const;                 // forward
  platform::Ref<platform::GameObject> Turret() const;
};

struct VehicleOrder {
  platform::Vector3 Position;
  float Heading = 0;      // degrees
  float Slope = 0;        // degrees: nose up
  bool IsOwn = false;     // driven by this machine's keys
  bool IsEnabled = true;  // drives
  bool IsGhost = false;   // has just appeared: touches nobody
  int Side = 1;
  std::function<void(game::IEntity& vehicle)> Extras;  // what the server shares with it besides, before its parts
};

/// A battle on this machine: all systems of the game's battle, a map made of boxes, vehicles made of the game's own
/// prefabs, and a player at the keys. No server: the test does what it would do.
class BattleWorld {
 public:
  /// More systems can only join before the engine starts.
  explicit BattleWorld(const std::function<void(game::IEngineService&)>& install = {});
  ~BattleWorld();

  /// What is driven on, with another collider that stops shots.
  platform::Ref<platform::GameObject> Ground(const platform::Vector3& centre, const platform::Vector3& size,
                                             const platform::Vector3& euler = {});
  void LevelGround();  // 400 m x 400 m, its surface at y = 0

  BattleVehicle Add(const VehicleOrder& order);  // it stands on its place when this returns
  game::IEntity& AddGun(game::IEntity& vehicle);

  void Run(float seconds);  // at 60 frames per second
  void Frame(float seconds = 1 / 60.0f) { runtime.Frame(seconds); }
  void FixedStep() { runtime.FixedStep(); }  // without a frame around it

  game::IEngine& Engine() { return engine->GetEngine(); }
  game::IEntity& Options() { return *options; }  // of the player

 private:
  struct Services;

  platform::Runtime runtime;
  std::unique_ptr<Services> services;
  game::IEngineService* engine;
  game::IEntity* options;
};

}  // namespace test
