/*
 * Creates the binding prefabs at the start of the scene, passes their bindings to the input
 * service, activates the starting context and adds the component that polls the service. A stored
 * preference decides which of the two registration calls is used.
 */
#include "battle/input/input_start.h"

#include "battle/input/input_service.h"
#include "platform/machine/preferences.h"

namespace game {

REGISTER(BindingSet);
REGISTER(InputBindingsLoader);
REGISTER(InputPoller);

InputBinding& BindingSet::Add(std::string_view group, std::string_view action, std::vector<KeyCode> keys,
                              std::vector<InputAxisId> axes, std::string_view context) {
  const std::string name(action);
  // The returned reference points into the vector, so a later Add can invalidate it.
  return Bindings.emplace_back(InputBinding{.Query = {name, std::string(context)},
                                            .Action = {std::string(group), name},
                                            .Keys = std::move(keys),
                                            .Axes = std::move(axes)});
}

static constexpr std::string_view FirstRunKey = "InputBindingsRegistered";

void InputBindingsLoader::Awake() {
  if (PlayerPrefs::HasKey(FirstRunKey)) {
    RegisterAllStored();
  } else {
    RegisterAll();
    PlayerPrefs::SetInt(FirstRunKey, 1);
  }
  InputService->ActivateContext(InputContexts::Start);
  GetGameObject()->AddComponent<InputPoller>();
}

template <class Register>
void InputBindingsLoader::EachBinding(Register&& add) {
  for (const Ref<GameObject>& prefab : BindingPrefabs) {
    Ref<GameObject> instance = Instantiate(prefab, GetTransform());
    for (const InputBinding& binding : instance->GetComponent<BindingSet>()->Bindings) {
      // The service gets a copy, so key changes there leave the list of the prefab instance as it
      // was.
      add(std::make_shared<InputBinding>(binding));
    }
  }
}
void InputBindingsLoader::RegisterAll() {
  EachBinding([](InputBindingPointer binding) { InputService->RegisterDefaultBinding(std::move(binding)); });
}
void InputBindingsLoader::RegisterAllStored() {
  EachBinding([](InputBindingPointer binding) { InputService->RegisterBinding(std::move(binding)); });
}

// Both update callbacks end here, and only the first call in a frame polls: in frame 8 the
// exchange returns 7, then 8. Without a service the frame isn't marked, so a later call can still
// poll.
void InputPoller::PollOnce() {
  if (InputService && std::exchange(polledFrame, Time::FrameCount()) != Time::FrameCount()) InputService->Poll();
}

}  // namespace game
