#include "framework/engine/engine.h"

namespace game {
namespace {

// The entity of these features; the server never hears of it.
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
