#pragma once

#include "framework/system.h"
#include "services/boot/load_step.h"

namespace platform {
class Text;
}

namespace game {

struct UpdateFailedEvent;

/// The texts of the launcher's screen.
class LauncherTextsComponent : public Behaviour, public IComponent {
 public:
  std::string Title, Note;  // keys of the texts
  FIELDS(Behaviour, Title, Note)
};

/// The labels that show the texts of the launcher's screen.
class LauncherLabelsComponent : public Behaviour, public IComponent {
 public:
  Ref<platform::Text> Title, Note;
  FIELDS(Behaviour, Title, Note)
};

class LauncherSystem : public EntityLookup {
 public:
  struct ScreenNode : Node {
    Has<LauncherTextsComponent> Texts;
    Has<LauncherLabelsComponent> Labels;
  };
  LauncherSystem();
  void OnFatal(UpdateFailedEvent& event);
  void ForwardFirst(ComponentAddedEvent& event, ScreenNode& screen);
  void ForwardSecond(ComponentAddedEvent& event, ScreenNode& screen);
};

// Steps of the launcher. The first step installs its systems; the second starts the engine with them.
class LauncherInstaller : public LoadStep {
 public:
  void Install();

 protected:
  void Run() override { Install(); }
  bool EndsWithRun() const override { return true; }
};
class LauncherEngine : public LoadStep {
 public:
  static inline Injected<IEngineInternal> Engine;

 protected:
  void Run() override;
  bool EndsWithRun() const override { return true; }
};

}  // namespace game
