#pragma once

#include "framework/injected.h"
#include "services/boot/load_step.h"

namespace game {

class IProtocol;
class IServerValueSource;

/// All features of the game. What they are stands in their own INSTALL lines; here is in which order their lists run.
struct Composition {
  static void Install();         // systems, templates, services: before the engine starts
  static void CreateEntities();  // when the engine runs and the configuration is there

  /// Lists that stand in an INSTALL line, but nowhere else: their features would be missing.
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

/// The last module of the start. The features join first, while they still can; when everything before this step is
/// done, they make their entities, and the game connects.
class InstallerStep : public LoadStep, public IInitializable {
 public:
  Ref<GameObject> Installers;  // has behaviours that install systems of their own: wakes with the features
  Ref<GameObject> Target;      // needs the features: wakes when they are complete
  FIELDS(LoadStep, Installers, Target)
  void Initialize() override;

 protected:
  void Run() override;
  bool EndsWithRun() const override { return true; }
};

}  // namespace game
