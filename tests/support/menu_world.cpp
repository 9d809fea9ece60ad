/*
 * Builds a small menu scene on top of the real framework. The constructor registers hand-made
 * services, composes the framework, lets the test install systems, starts the engine, and then
 * creates the game objects and the lobby entity. From then on OnEvent records what the engine
 * sends, and SetText changes the texts that the localisation table returns.
 */
#include "support/menu_world.h"

#include "platform/animation/animator.h"
#include "services/loop/frame_tickers.h"
#include "services/loop/game_time.h"
#include "ui/menu/screen_events.h"

namespace test {

using namespace game;

/// Holds the localised texts.
struct MenuWorld::Texts : HandMadeNode {
  // The long qualification is needed because this struct's own name hides the member `Texts` of
  // its base.
  ConfigValue GetEntries(std::string_view key) override {
    auto entry = std::make_shared<ConfigMap>();
    entry->Add("text", ConfigValue(Texts::HandMadeNode::Texts.At(key)));
    return entry;
  }
};

MenuWorld::MenuWorld(const std::function<void(IEngineService&)>& install) : texts(std::make_shared<Texts>()) {
  auto config = std::make_shared<HandMadeConfig>();
  config->Documents.Add(std::string(Localization::TableName), texts);
  ServiceRegistry::Instance().Register<IConfigProvider>(config);
  ServiceRegistry::Instance().Register<IYamlService>(std::make_shared<ConverterList>());
  ServiceRegistry::Instance().Register<ITimeSource>(std::make_shared<EngineTimeSource>());
  FrameworkComposition::Compose();
  if (install) install(*Injected<IEngineService>());
  Injected<IEngineInternal>()->Start();
  // Listening starts before the scene exists, so events from building it are recorded too and have
  // to be cleared at the end.
  Injected<IEngineService>()->AddEventListener(*this);

  GameObject::Create("Game", [](GameObject& object) {
    object.AddComponent<PhaseTicker>();
    object.AddComponent<FrameTicker>();
    object.AddComponent<EventSystem>();
  });
  Canvas = GameObject::Create("Menu", [&](GameObject& root) {
    root.AddComponent<platform::Canvas>();
    root.AddComponent<GraphicRaycaster>();
    root.AddComponent<CanvasScaler>()->ReferenceResolution = {1920, 1080};
    root.AddComponent<CanvasGroup>();
    root.AddComponent<Animator>();
    Menu = root.AddComponent<ScreenStateManager>();
    Menu->BackButton = root.Child("Back", [](GameObject& back) { back.AddComponent<Image>(); });
    Menu->BackButton->SetActive(false);
  });
  Lobby = &Entity("Lobby");
  Lobby->AddComponent(Menu);
  // Drops what the set-up has sent, so that a test counts only events that it causes itself.
  Events.clear();
  Screens.clear();
}

// The registry is reset while the runtime still exists, because members are destroyed after this
// body.
MenuWorld::~MenuWorld() { ServiceRegistry::Reset(); }

IEngine& MenuWorld::Engine() { return Injected<IEngineService>()->GetEngine(); }

// Writes into the node that the config also holds, so the next GetEntries for this key returns the
// new text.
void MenuWorld::SetText(const std::string& key, const std::string& text) { texts->HandMadeNode::Texts[key] = text; }

Ref<GameObject> MenuWorld::Add(const std::string& name, const GameObject::Build& build) {
  return Canvas->Child(name, [&](GameObject& object) {
    object.AddComponent<RectTransform>();
    if (build) build(object);
  });
}

// A screen event is recorded twice, by name in Events and by code in Screens. Names are copied
// into strings.
void MenuWorld::OnEvent(EcsEvent& event, std::span<IEntity* const>) {
  std::string_view name = ClassOf(event).Name;
  if (name != "EntityReadyEvent") Events.emplace_back(name);
  if (auto* screen = dynamic_cast<ScreenEvent*>(&event)) Screens.push_back(screen->Code);
}

}  // namespace test
