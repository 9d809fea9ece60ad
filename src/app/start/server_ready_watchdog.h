#pragma once

#include "framework/framework.h"

namespace game {

struct ServerReadyTimeoutException : Error {
  ServerReadyTimeoutException() : Error("") {}
};

/// Says once how long the game server took to let the game in, or that it did not.
class ServerReadyWatchdogMonitor : public Behaviour {
 public:
  float Timeout = 30;  // seconds
  FIELDS(Behaviour, Timeout)
  std::shared_ptr<const bool> Done;  // the server is ready; none: nobody knows
  float StartTime = 0;               // real seconds since the game was started

  void Start() override;
  void Update() override;

 private:
  std::string TimeoutMessage() const;
};

/// Watches over the connection of its scene. It has to wake before the engine runs.
class ServerReadyWatchdog : public Behaviour {
 public:
  float Timeout = 15;  // seconds
  FIELDS(Behaviour, Timeout)

  void Awake() override;
  void RegisterSystem();
  void SpawnMonitor();  // on an object that outlives the scene

 private:
  std::shared_ptr<const bool> done;  // of the system, which may be gone before the monitor
};

}  // namespace game
