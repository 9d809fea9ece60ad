#include "framework/engine/engine.h"

#include "framework/engine/engine_parts.h"
#include "framework/engine/internal_systems.h"
#include "framework/entities/template_registry.h"
#include "framework/exceptions.h"

namespace game {
namespace {

template <class T>
void AddOnce(std::vector<T*>& list, T& element) {
  if (std::find(list.begin(), list.end(), &element) == list.end()) list.push_back(&element);
}

/// Assigns a kind of handler to the methods of systems. The first row that fits a method is used.
struct KindRow {
  bool Late;
  const ClassInfo* EventType;  // null for any event
  const ClassInfo* Kind;
  HandlerFactory::Make Make;
  bool IsFrameEvent;
};
template <class Kind, class Event>
KindRow Row(bool late, bool isFrameEvent = true) {
  return {late, &ClassOf<Event>(), &ClassOf<Kind>(), HandlerFactory::Maker<Kind>(), isFrameEvent};
}
const std::vector<KindRow>& KindRows() {
  static const std::vector<KindRow> rows{
      Row<EarlyFrameFirstHandler, EarlyFrameEvent>(false),
      Row<EarlyFrameLateHandler, EarlyFrameEvent>(true),
      Row<FrameFirstHandler, FrameEvent>(false),
      Row<FrameLateHandler, FrameEvent>(true),
      Row<LateFrameFirstHandler, LateFrameEvent>(false),
      Row<LateFrameLateHandler, LateFrameEvent>(true),
      Row<FixedUpdateHandler, FixedUpdateEvent>(false),
      Row<LateFixedUpdateHandler, FixedUpdateEvent>(true),
      Row<AfterFixedStepFirstHandler, AfterFixedStepEvent>(false),
      Row<AfterFixedStepLateHandler, AfterFixedStepEvent>(true),
      Row<ComponentAddedHandler, ComponentAddedEvent>(false, false),
      Row<LateComponentAddedHandler, ComponentAddedEvent>(true, false),
      Row<ComponentRemovedHandler, ComponentRemovedEvent>(false, false),
      Row<LateComponentRemovedHandler, ComponentRemovedEvent>(true, false),
      {false, nullptr, &ClassOf<FirstPhaseHandler>(), HandlerFactory::Maker<FirstPhaseHandler>(), false},
      {true, nullptr, &ClassOf<LatePhaseHandler>(), HandlerFactory::Maker<LatePhaseHandler>(), false},
  };
  return rows;
}

/// Installs the framework's own factories, handler kinds and systems, before those of the game.
class EngineSetup {
 public:
  explicit EngineSetup(Engine& engine) : engine(engine), parts(engine.GetParts()) {}

  void Setup() {
    engine.AddComponentFactory(std::make_unique<ConfigComponentFactory>());
    RegisterBuiltIns();
    RegisterHandlerKinds();
    RegisterInternalSystems();
  }

 private:
  void RegisterBuiltIns() {
    for (const KindRow& row : KindRows()) {
      if (row.EventType) {
        parts.Handlers.AddBuiltIn(std::make_unique<MarkerHandlerFactory>(row.Late, *row.EventType, row.Make));
      } else {
        parts.Handlers.AddBuiltIn(std::make_unique<HandlerFactory>(row.Late, row.Make));
      }
    }
  }
  void RegisterHandlerKinds() {
    for (const KindRow& row : KindRows()) {
      if (row.IsFrameEvent) parts.Kinds.RegisterKind(*row.Kind);
      parts.Handlers.RegisterHandlerKind(*row.Kind);
    }
  }
  void RegisterInternalSystems() {
    engine.RegisterSystem<TemplateComponentsSystem>();
    engine.RegisterSystem<ComponentCleanupSystem>(engine);
  }

  Engine& engine;
  Engine::Parts& parts;
};

}  // namespace

Engine::Parts::Parts(Engine& engine, std::shared_ptr<ITemplateRegistry> templates,
                     std::shared_ptr<IGroupRegistry> groups)
    : Templates(std::move(templates)),
      Groups(std::move(groups)),
      Kinds(Handlers, Factory),
      Cache(Factory),
      Resolver(Nodes),
      Sender(Handlers),
      Scheduler(engine),
      Root(engine),
      Systems(engine) {
  Facade.BindToEngine(Templates.get(), Scheduler);
}

Engine::Parts::~Parts() {
  for (auto& entity : Registry.AllEntities()) {
    if (entity != SharedTarget) static_cast<Entity&>(*entity).Delete();
  }
  Registry = {};
  Factory.CleanUp();
  while (!Entities.empty()) {  // entities that other code still holds outlive the engine
    Entities.back()->Delete();
    Factory.CleanUp();
    if (!Entities.empty()) Entities.back()->LoseEngine();
  }
}

Engine::Engine(std::shared_ptr<ITemplateRegistry> templates, std::shared_ptr<IGroupRegistry> groups) {
  parts = std::make_unique<Parts>(*this, std::move(templates), std::move(groups));
  EngineSetup(*this).Setup();
  Frame::Ended().AddListener([this, known = std::weak_ptr(isThere)] {
    if (!known.expired()) EndFrame();
  });
}

Engine::~Engine() = default;

void Engine::Start() {
  if (isRunning) return;
  parts->Handlers.SortHandlers();
  parts->Sender.Clear();
  std::vector<IEntityInternal*> entities(parts->Entities.begin(), parts->Entities.end());
  std::sort(entities.begin(), entities.end(), [](auto* a, auto* b) { return *a < *b; });
  parts->Kinds.Start(entities);
  isRunning = true;
  parts->SharedTarget = SystemTarget::Create();
  parts->Registry.AddEntity(parts->SharedTarget);
}

void Engine::EnsureNotRunning() const {
  if (isRunning) throw EngineRunningException();
}

void Engine::EnsureRunning() const {
  if (!isRunning) throw EngineNotRunningException();
}

void Engine::EndFrame() {
  if (!parts->Root.IsSending()) parts->Factory.CleanUp();
}

IEngine& Engine::GetEngine() { return parts->Facade; }
EntityLookup& Engine::RegisterSystem(std::unique_ptr<EntityLookup> system) {
  return parts->Systems.RegisterSystem(std::move(system));
}
void Engine::AddHandlerProcessor(IHandlerProcessor& processor) { parts->Handlers.AddProcessor(processor); }
EntityBuilder Engine::NewEntityBuilder() { return {*this, parts->Registry, parts->Templates.get()}; }
void Engine::AddListener(IEngineObserver& observer) { AddOnce(parts->Observers, observer); }
void Engine::RemoveObserver(IEngineObserver& observer) { std::erase(parts->Observers, &observer); }
void Engine::AddComponentListener(IComponentListener& listener) { AddOnce(parts->ComponentListeners, listener); }
void Engine::RemoveComponentListener(IComponentListener& listener) { std::erase(parts->ComponentListeners, &listener); }
void Engine::AddEventListener(IEventListener& listener) { AddOnce(parts->EventListeners, listener); }
void Engine::RemoveEventListener(IEventListener& listener) { std::erase(parts->EventListeners, &listener); }
void Engine::AddComponentFactory(std::unique_ptr<IComponentFactory> factory) {
  parts->ComponentFactories.push_back(std::move(factory));
}
ITemplateRegistry& Engine::Templates() {
  if (!parts->Templates) ThrowNullReference("the registry of templates");
  return *parts->Templates;
}

EntityRoot& Engine::Root() {
  EnsureRunning();
  return parts->Root;
}
EventScheduler& Engine::Scheduler() { return parts->Scheduler; }
IEntityRegistry& Engine::Registry() { return parts->Registry; }
IEntity& Engine::SharedTarget() {
  EnsureRunning();
  return *parts->SharedTarget;
}
EngineRegistry& Engine::HandlerCollector() { return parts->Handlers; }
SystemRegistry& Engine::Systems() { return parts->Systems; }

}  // namespace game
