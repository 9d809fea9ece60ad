#pragma once

namespace platform {

/// Sets the project's settings, such as input axes, for a new run.
void SetUpProject();

}  // namespace platform
