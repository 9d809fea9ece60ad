/*
 * Reports typing only if the selected object has an InputField that is also focused; a missing
 * event system or selection gives false.
 */
#include "ui/input/text_focus.h"

#include "framework/framework.h"
#include "platform/ui/event_system.h"
#include "platform/ui/input_field.h"

namespace game {

bool TextFocus::IsEditingText() {
  auto system = EventSystem::Current();
  auto selected = system ? system->CurrentSelectedGameObject() : Ref<GameObject>();
  auto field = selected ? selected->GetComponent<InputField>() : Ref<InputField>();
  return field && field->IsFocused();
}

}  // namespace game
