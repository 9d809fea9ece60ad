#pragma once

namespace platform {

/// The steps of the frame that this folder owns, called by `Runtime` in each fixed step.
struct PhysicsSteps {
  static void Simulate(float seconds);  // forces, movement, contacts
  static void TellContacts();           // to every `ContactListener`
};

}  // namespace platform
