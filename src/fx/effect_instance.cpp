/*
 * Answers a request for an effect by cloning its prefab and writing the clone's transform into the
 * request, where the sender reads it.
 */
#include "fx/effect_instance.h"

#include "framework/system.h"

namespace game {

namespace {

/// Makes the effect objects that others ask for.
class EffectSpawnSystem : public EntityLookup {
 public:
  EffectSpawnSystem() { On<&EffectSpawnSystem::SpawnEffect>(); }
  void SpawnEffect(EffectInstanceRequest& request) {
    Ref<GameObject> clone = Object::Instantiate(request.Prefab);
    request.Instance = clone->GetTransform();
    // With a lifetime of zero or less, the clone stays until someone destroys it, for example with
    // Release.
    if (request.Lifetime > 0) Object::Destroy(clone, request.Lifetime);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, EffectSpawnSystem);

void EffectInstances::Release(const Ref<GameObject>& effect) {
  if (!effect) return;
  effect->GetTransform()->SetRotation(Quaternion::Identity);
  Object::Destroy(effect);
}

}  // namespace game
