#pragma once

#include "framework/injected.h"

namespace game {

class IConfigProvider;
class IEngineService;

/// Compares the installed version with the newest one. Then updates the game or starts it.
class UpdateCheck : public Behaviour {
 public:
  Ref<GameObject> Updater;  // inactive until it is needed
  FIELDS(Behaviour, Updater)

  static Ref<UpdateCheck>& Instance();
  static void ProceedStatic() { Instance()->Proceed(); }
  static inline Injected<IConfigProvider> ConfigProvider;
  static inline Injected<IEngineService> EngineService;

  void Awake() override { Instance() = this; }
  void Run();
  void LoadVersions();
  bool CheckAfterUpdate();  // false if an update has just failed; the game is not started then
  void Proceed();

  static bool UpdateAllowed();
  bool VersionsDiffer() const;  // ignores the suffix of "1.2@local"

  std::string InstalledVersion, NewestVersion, PackageUrl, ExecutableName;

 private:
  void StartUpdater();
  void LoadNextScene();
};

}  // namespace game
