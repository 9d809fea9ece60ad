#pragma once

#include "framework/framework.h"

namespace game {

struct ServerReadyTimeoutException : Error {
  ServerReadyTimeoutException() : Error("") {}
};

/// Logs how long the game server needed to open a session, or that it did not.
class ServerReadyWatchdogMonitor : public Behaviour {
 public:
  float Timeout = 30;  // seconds
  FIELDS(Behaviour, Timeout)
  std::shared_ptr<const bool> Done;  // whether the session is open; null if unknown
  float StartTime = 0;               // real time, in seconds since the start of the game

  void Start() override;
  void Update() override;

 private:
  std::string TimeoutMessage() const;
};

/// Watches the connection of its scene. Must be active before the engine runs, because it registers a system.
class ServerReadyWatchdog : public Behaviour {
 public:
  float Timeout = 15;  // seconds
  FIELDS(Behaviour, Timeout)

  void Awake() override;
  void RegisterSystem();
  void SpawnMonitor();  // on an object that stays when the scene changes

 private:
  std::shared_ptr<const bool> done;  // shared with the system, which can be destroyed before the monitor
};

}  // namespace game
