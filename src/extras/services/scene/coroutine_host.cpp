/*
 * Creates a separate object for each routine. The outer routine waits there for the given one and
 * then destroys the object, so the host lives just as long as its work.
 */
#include "extras/services/scene/coroutine_host.h"

namespace game {

Coroutine CoroutineHost::Run(Routine routine) {
  const Ref<CoroutineHost> host = GameObject::Create("Routine")->AddComponent<CoroutineHost>();
  return host->StartCoroutine(host->RunThenDestroy(std::move(routine)));
}

Routine CoroutineHost::RunThenDestroy(Routine routine) {
  co_await StartCoroutine(std::move(routine));
  Object::Destroy(GetGameObject());
}

}  // namespace game
