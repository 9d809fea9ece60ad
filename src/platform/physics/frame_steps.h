#pragma once

namespace platform {

/// The steps of the frame that this folder implements, called by `Runtime`.
struct PhysicsSteps {
  static void ReturnBodies();           // first in each fixed step: restores the poses of the last step
  static void Simulate(float seconds);  // forces, movement, contacts
  static void TellContacts();           // informs every `ContactListener`
  static void ShowBodies();             // after the fixed steps: moves bodies to the poses where they are drawn
};

}  // namespace platform
