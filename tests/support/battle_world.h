#pragma once

#include <string>
#include <vector>

#include "app/prefabs/vehicle_prefabs.h"
#include "framework/engine/engine.h"
#include "platform/machine/input.h"
#include "platform/physics/physics.h"
#include "platform/runtime/runtime.h"

namespace test {

/// Holds a vehicle with its weapon, as the server shares them.
struct BattleVehicle {
  game::IEntity* Vehicle;
  game::IEntity* Weapon;

  platform::Rigidbody& Body() const;
  platform::Vector3 Position() const;  // of the ground below the centre of the vehicle
  float Speed() const;                 // forward speed
  platform::Ref<platform::GameObject> Turret() const;
};

struct VehicleOrder {
  platform::Vector3 Position;
  float Heading = 0;      // in degrees
  float Slope = 0;        // in degrees; positive if the front is higher
  bool IsOwn = false;     // controlled by the keys of this machine
  bool IsEnabled = true;  // can drive
  bool IsGhost = false;   // just spawned, so it collides with nothing
  int Side = 1;
  // Adds further components from the server, before the vehicle gets its parts.
  std::function<void(game::IEntity& vehicle)> Extras;
};

/// A battle on this machine: all systems of the game's battle, a map made of boxes, vehicles from the game's own
/// prefabs, and a player with a keyboard. There is no server; the test takes its role.
class BattleWorld {
 public:
  /// `install` can add more systems, which is possible only before the engine starts.
  explicit BattleWorld(const std::function<void(game::IEngineService&)>& install = {});
  ~BattleWorld();

  /// Adds ground to drive on, with a second collider that stops shots.
  platform::Ref<platform::GameObject> Ground(const platform::Vector3& centre, const platform::Vector3& size,
                                             const platform::Vector3& euler = {});
  void LevelGround();  // 400 m x 400 m, with the surface at y = 0

  BattleVehicle Add(const VehicleOrder& order);  // returns when the vehicle stands at its place
  game::IEntity& AddGun(game::IEntity& vehicle);

  void Run(float seconds);  // at 60 frames per second
  void Frame(float seconds = 1 / 60.0f) { runtime.Frame(seconds); }
  void FixedStep() { runtime.FixedStep(); }  // only the fixed step, without a frame

  game::IEngine& Engine() { return engine->GetEngine(); }
  game::IEntity& Options() { return *options; }  // entity with the options of the player

 private:
  struct Services;

  platform::Runtime runtime;
  std::unique_ptr<Services> services;
  game::IEngineService* engine;
  game::IEntity* options;
};

}  // namespace test
