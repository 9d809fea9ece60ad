#include "framework/engine/engine.h"

namespace game {
namespace {

// Markers for the entity of the menu features. They exist only in the client.
struct MenuFeatureComponentA : PlainComponent {};
struct MenuFeatureComponentB : PlainComponent {};
struct MenuFeatureComponentC : PlainComponent {};

void CreateFeatureEntity(IEngineService& engine) {
  IEntity& entity = engine.GetEngine().CreateEntity("MenuFeatures");
  entity.AddComponentOf<MenuFeatureComponentA>();
  entity.AddComponentOf<MenuFeatureComponentB>();
  entity.AddComponentOf<MenuFeatureComponentC>();
}
INSTALL("MenuFolderInstaller.CreateEntities", 500, CreateFeatureEntity);

}  // namespace
}  // namespace game
