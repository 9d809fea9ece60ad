#include "framework/engine/composition.h"

#include "framework/engine/engine_parts.h"
#include "framework/entities/configured_entities.h"
#include "framework/entities/template_registry.h"
#include "framework/entities/type_ids.h"
#include "framework/needs/config.h"

namespace game {

void FrameworkComposition::Compose() {
  ServiceRegistry& services = ServiceRegistry::Instance();
  auto templates = std::make_shared<TemplateRegistry>();
  services.Register<ITemplateRegistry>(templates);
  services.Register(std::make_shared<ConfiguredEntityLoader>());
  auto groups = std::make_shared<GroupRegistry>();
  services.Register<IGroupRegistry>(groups);
  auto typeIndex = std::make_shared<ComponentTypeIndex>();
  services.Register(typeIndex);

  auto engine = std::make_shared<Engine>(templates, groups);
  services.Register<IEngineService>(engine);
  services.Register<IEngineInternal>(engine);
  services.Register(std::shared_ptr<INodeRegistry>(engine, &engine->GetParts().NodeDescriptions));
  services.Register(std::shared_ptr<FrameworkFactory>(engine, &engine->GetParts().Factory));
  engine->AddHandlerProcessor(*typeIndex);

  Injected<IYamlService> documents;
  documents->RegisterTypeConverter(std::make_shared<EntityYamlConverter>(engine->Registry()));
  documents->RegisterTypeConverter(std::make_shared<TemplateReferenceConverter>(*templates));
}

}  // namespace game
