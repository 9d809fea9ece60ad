#pragma once

namespace platform {

/// Gives a new run the data that a project sets.
void SetUpProject();

}  // namespace platform
