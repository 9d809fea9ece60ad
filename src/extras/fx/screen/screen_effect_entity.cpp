/*
 * Connects an entity marked as a screen effect with the behaviour on its scene object, as soon as
 * the entity has both the marker and the object. An object without that behaviour only causes a
 * warning.
 */
#include "extras/fx/screen/screen_effect_entity.h"

#include "framework/needs/log.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(ScreenEffectBehaviour);
REGISTER(ScreenEffectMarker);

namespace {

class ScreenEffectBindingSystem : public EntityLookup {
 public:
  struct EffectNode : Node {
    Has<ScreenEffectMarker> IsEffect;
    Has<SceneObjectComponent> Scene;
  };

  ScreenEffectBindingSystem() { On<&ScreenEffectBindingSystem::BindEntity>(); }
  void BindEntity(ComponentAddedEvent&, EffectNode& node) {
    Ref<ScreenEffectBehaviour> binding = node.Scene->GameObject->GetComponent<ScreenEffectBehaviour>();
    if (!binding) {
      return Log::LoggerOf<ScreenEffectBindingSystem>().Format(
          LogLevel::Warn, "The object of {0} is not a screen effect", *node.Entity);
    }
    // An entity that is already attached is left alone, so it is not attached a second time.
    if (binding->Entity.get() != node.Entity) binding->AttachEntity(*node.Entity);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ScreenEffectBindingSystem);

}  // namespace game
