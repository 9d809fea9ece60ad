#pragma once

namespace platform {

/// The steps of the frame that this folder owns, called by `Runtime`.
struct PhysicsSteps {
  static void ReturnBodies();           // first in each fixed step: to where the last one has put them
  static void Simulate(float seconds);  // forces, movement, contacts
  static void TellContacts();           // to every `ContactListener`
  static void ShowBodies();             // after the fixed steps: where they are drawn
};

}  // namespace platform
