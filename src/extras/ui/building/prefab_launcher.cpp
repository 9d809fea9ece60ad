/*
 * Prepares an inactive copy of the prefab, gives it its arguments, and attaches a helper that
 * announces them. The helper's Start runs only once the object is active, so Show is what finally
 * raises the event.
 */
#include "extras/ui/building/prefab_launcher.h"

namespace game {

void ArgumentBuilder::Start() {
  auto receiver = GetComponent<ArgumentReceiver>();
  receiver->Launched.Invoke(receiver->Arguments);
}

PerRun<Ref<GameObject>> PrefabLauncher::Prefab;

Ref<GameObject> PrefabLauncher::Show() const {
  instance->SetActive(true);
  return instance;
}

Ref<GameObject> PrefabLauncher::Create(std::vector<Boxed> arguments) {
  auto copy = Object::Instantiate(*Prefab);
  copy->SetActive(false);
  // The argument `true` includes inactive objects. The copy was deactivated just before, so the
  // receiver would not be found without it.
  Attach(*copy->GetComponentInChildren<ArgumentReceiver>(true), std::move(arguments));
  return copy;
}

void PrefabLauncher::Attach(ArgumentReceiver& receiver, std::vector<Boxed> arguments) {
  receiver.Arguments = std::move(arguments);
  receiver.GetGameObject()->AddComponent<ArgumentBuilder>();
}

}  // namespace game
