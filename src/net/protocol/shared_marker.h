#pragma once

namespace game {

/// Marks components and events that the client and the server exchange:
/// `struct HornComponent : PlainComponent, SharedMarker { float Pitch = 1; FIELDS(PlainComponent, Pitch) };`
/// and `REGISTER(HornComponent);` in the .cpp. Derived classes are shared, too.
struct SharedMarker {};

}  // namespace game
