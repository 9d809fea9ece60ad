/*
 * Fills the tables for input, layers, gravity and quality names that the engine reads during a
 * run. The Runtime constructor calls SetUpProject after its per-run reset and before the first
 * scene is loaded, so objects of that scene find the settings in place.
 */
#include "platform/runtime/project.h"

#include "platform/machine/input.h"
#include "platform/machine/quality.h"
#include "platform/physics/layers.h"
#include "platform/physics/physics.h"

namespace platform {

static void SetUpInput() {
  using enum KeyCode;
  using Device = InputAxis::Device;
  // Axes may share keys: the right arrow moves both Horizontal and SelectionX, while D moves
  // Horizontal alone.
  Input::Define("Horizontal", {.Positive = {RightArrow, D}, .Negative = {LeftArrow, A}});
  Input::Define("Vertical", {.Positive = {UpArrow, W}, .Negative = {DownArrow, S}});
  // Arrows only, because letters are needed for typing.
  Input::Define("SelectionX", {.Positive = {RightArrow}, .Negative = {LeftArrow}});
  Input::Define("SelectionY", {.Positive = {UpArrow}, .Negative = {DownArrow}});
  Input::Define("MouseX", {.From = Device::MouseX});
  Input::Define("MouseY", {.From = Device::MouseY});
  Input::Define("MouseWheel", {.From = Device::MouseWheel});
  Input::Define("NextPage", {.Positive = {PageDown}});
  Input::Define("PreviousPage", {.Positive = {PageUp}});
  Input::Define("Submit", {.Positive = {Return, KeypadEnter}});
  Input::Define("Cancel", {.Positive = {Escape}});
}

static void SetUpPhysics() {
  LayerTable& layers = Layers();
  // This assignment replaces the whole table, so it has to come before the loop that names single
  // layers.
  layers.Names = {"Default", "TransparentEffects", "IgnoreRaycast", "", "Water", "UI"};
  for (int layer : {8, 9, 10, 11, 14, 15, 16, 17, 18, 20, 22, 23, 24, 25, 26, 28, 29, 30}) {
    layers.Names[layer] = "Layer" + std::to_string(layer);
  }
  // Each pair stands here once, with the smaller number first. Equal numbers, as in {8, 8}, are
  // for objects within one layer; 16 collides with 17 but is not listed with itself.
  constexpr std::pair<int, int> colliding[] = {{0, 0},   {0, 11},  {8, 8},   {8, 11},  {8, 20},  {9, 9},   {9, 11},
                                               {10, 10}, {10, 11}, {11, 11}, {11, 15}, {14, 26}, {16, 17}, {20, 20}};
  for (auto [a, b] : colliding) layers.SetCollides(a, b, true);
  Physics::SetGravity({0, -9.81f, 0});
}

void SetUpProject() {
  SetUpPhysics();
  SetUpInput();
  QualitySettings::SetNames({"Lowest", "Low", "Medium", "High", "Higher", "Highest"});
}

}  // namespace platform
