#pragma once

#include "framework/injected.h"
#include "services/boot/load_step.h"

namespace game {

class IProtocol;
class IServerValueSource;

/// Installs all features of the game. Their INSTALL lines name a list and a position in the list. This class defines
/// the order of the lists.
struct Composition {
  static void Install();         // installs systems, templates and services, before the engine starts
  static void CreateEntities();  // after the engine has started and the configuration is loaded

  /// Returns lists that an INSTALL line names, but that no installer runs: their features are missing in the game.
  static std::vector<std::string> ForgottenLists();
};

/// Registers the templates of a battle's entities.
class BattleTemplatesStep : public SimpleLoadStep<CompletesAtOnce> {
 public:
  static void Register();

 private:
  void Run() override { Register(); }
};

/// Connects to the game server that the client settings name.
class NetworkStartup : public Behaviour {
 public:
  void Start() override;

  static inline Injected<IProtocol> Protocol;
  static inline Injected<IServerValueSource> ServerValues;
};

/// Installs all features, as the last module of the start. `Initialize` registers their systems before the engine runs.
/// `Run` creates their entities when all other steps are done, and connects to the server.
class InstallerStep : public LoadStep, public IInitializable {
 public:
  Ref<GameObject> Installers;  // optional object with further installers; activated by `Initialize`
  Ref<GameObject> Target;      // optional object that needs the features; activated by `Run`
  FIELDS(LoadStep, Installers, Target)
  void Initialize() override;

 protected:
  void Run() override;
  bool EndsWithRun() const override { return true; }
};

}  // namespace game
