#include "platform/runtime/project.h"

#include "platform/machine/input.h"
#include "platform/machine/quality.h"

namespace platform {

static void SetUpInput() {
  using enum KeyCode;
  using Device = InputAxis::Device;
  Input::Define("Horizontal", {.Positive = {RightArrow, D}, .Negative = {LeftArrow, A}});
  Input::Define("Vertical", {.Positive = {UpArrow, W}, .Negative = {DownArrow, S}});
  Input::Define("MouseX", {.From = Device::MouseX});
  Input::Define("MouseY", {.From = Device::MouseY});
  Input::Define("MouseWheel", {.From = Device::MouseWheel});
  Input::Define("Submit", {.Positive = {Return, KeypadEnter, Space}});
  Input::Define("Cancel", {.Positive = {Escape}});
}

void SetUpProject() {
  SetUpInput();
  QualitySettings::SetNames({"Lowest", "Low", "Medium", "High", "Higher", "Highest"});
}

}  // namespace platform
