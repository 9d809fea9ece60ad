#include "services/application/input_names.h"

#include "platform/machine/input.h"

namespace game {

float InputNames::Axis0() { return Input::GetAxis(Names[0]); }
float InputNames::Axis1() { return Input::GetAxis(Names[1]); }
bool InputNames::Button2Down() { return Input::GetButtonDown(Names[2]); }
bool InputNames::Button3Down() { return Input::GetButtonDown(Names[3]); }

}  // namespace game
